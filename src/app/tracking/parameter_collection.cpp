/*
 * Reads a JSON array into plain stored parameters, picks one value of each by its type, and
 * refuses repeated names.
 */
#include "app/tracking/parameter_collection.h"

#include <algorithm>

#include "base/core/error.h"
#include "base/records/json.h"

namespace {

struct StoredParameter {
    std::string ParameterName;
    std::int64_t LongValue = 0;
    double DoubleValue = 0;
    std::string StringValue;
    // An entry that names no type counts as Long, with 0 if it has no LongValue either.
    ParameterDataType ValueType = ParameterDataType::Long;
};

template <class F>
void Fields(F& f, StoredParameter& p) {
    f("ParameterName", p.ParameterName);
    f("LongValue", p.LongValue);
    f("DoubleValue", p.DoubleValue);
    f("StringValue", p.StringValue);
    f("ValueType", p.ValueType);
}

// The type alone decides: type 2 with StringValue "x" and LongValue 5 gives "x". Any type other
// than Double or String reads as Long.
FendralParameter Typed(const StoredParameter& stored) {
    if (stored.ValueType == ParameterDataType::Double) return {stored.ParameterName, stored.DoubleValue};
    if (stored.ValueType == ParameterDataType::String) return {stored.ParameterName, stored.StringValue};
    return {stored.ParameterName, stored.LongValue};
}

}  // namespace

FendralParameters ReadParameterCollection(std::string_view json) {
    std::vector<StoredParameter> stored;
    // Problems in the JSON are collected and dropped, so an object instead of an array leaves the
    // list empty.
    Problems ignored;
    ReadJson(json, stored, ignored);
    FendralParameters parameters;
    for (const StoredParameter& each : stored) {
        if (std::ranges::find(parameters, each.ParameterName, &FendralParameter::Name) != parameters.end()) {
            Fail<ArgumentError>("the parameter '{}' comes twice", each.ParameterName);
        }
        parameters.push_back(Typed(each));
    }
    return parameters;
}
