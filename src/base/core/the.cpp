/*
 * Turns a failed lookup into an error naming the requested type.
 */
#include "base/core/the.h"

#include "base/core/error.h"

void FailMissingService(const char* where) {
    Fail("nobody provides the service asked for in {}: is its feature or its loader missing in src/program?", where);
}
