/*
 * Divides the bytes by 1024 once for each step of the unit in SizeUnits and writes two decimals.
 */
#include "base/text/byte_size.h"

#include <cmath>

#include "base/text/text.h"

std::string ToByteSize(SizeUnits unit, std::int64_t bytes) {
    return FormatText("{0:0.00}", {static_cast<double>(bytes) / std::pow(1024.0, static_cast<int>(unit))});
}
