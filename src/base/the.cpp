/*
 * Reports a missing service through Fail, naming the place that asked.
 */
#include "base/the.h"

#include "base/error.h"

void FailMissingService(const char* where) { Fail("nobody provides the service asked for in {}", where); }
