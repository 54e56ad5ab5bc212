#pragma once

#include <cstdint>
#include <string>

enum class SizeUnits { Byte, KB, MB, GB, TB, PB, EB, ZB, YB };

std::string ToByteSize(SizeUnits unit, std::int64_t bytes);  // "1.50" for 1536 bytes in KB
