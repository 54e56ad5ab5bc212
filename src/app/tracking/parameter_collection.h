// Reads analytics parameters from JSON, as [{"ParameterName": "level", "ValueType": "Long", "LongValue": 3}].
#pragma once

#include <string_view>

#include "app/tracking/tracking.h"

enum class ParameterDataType { Long = 0, Double = 1, String = 2 };

// Anything but an array gives no parameters. It fails if a name comes twice.
FendralParameters ReadParameterCollection(std::string_view json);
