#include "services/publisher/storage/model_edit.h"

#include <cmath>
#include <limits>

#include "base/records/json.h"
#include "services/publisher/storage/storage_records.h"

namespace {

struct Member {
    const ::Type* Type = nullptr;
    void* Value = nullptr;

    // The value inside an optional that has one; otherwise the member itself.
    Member Unwrapped() const {
        const bool isFilled = Type->Kind == Kind::Optional && Type->Count(Value) > 0;
        return isFilled ? Member{&Type->ElementType(), Type->At(Value, 0)} : *this;
    }
};

// A 64-bit integer does not count, so an edit without an operation sets it.
bool IsNumeric(const Type& type) {
    return type.Kind == Kind::Float || type.Kind == Kind::Double ||
           (type.Kind == Kind::Int && type.Size == sizeof(std::int32_t));
}

// The content of a JSON string; any other value as it is written.
std::string PlainText(const RawJson& value) {
    std::string text;
    Problems ignored;
    return ReadJson(value.Text, text, ignored) ? text : value.Text;
}

// A fraction for an integer member is rounded to the nearest whole number, halves to even.
bool StoreNumber(Member member, const RawJson& value, bool adds) {
    double number = 0, current = 0;
    if (!FromText(PlainText(value), number)) return false;
    if (member.Type->Kind == Kind::Int) number = std::nearbyint(number);
    if (adds && FromText(ToText(*member.Type, member.Value), current)) number += current;

    const double largest = member.Type->Kind == Kind::Int     ? std::numeric_limits<std::int32_t>::max() + 1.0
                           : member.Type->Kind == Kind::Float ? std::numeric_limits<float>::max()
                                                              : std::numeric_limits<double>::max();
    if (!(std::abs(number) <= largest)) return false;
    if (member.Type->Kind == Kind::Int) return member.Type->SetNumber(member.Value, static_cast<std::int64_t>(number));
    return FromText(*member.Type, member.Value, ToText(number));
}

bool StoreValue(Member member, const RawJson& value) {
    if (value.Text.empty()) return false;
    if (FromText(*member.Type, member.Value, PlainText(value))) return true;

    const std::string before = WriteJson(*member.Type, member.Value);
    Problems problems;
    if (ReadJson(value.Text, *member.Type, member.Value, problems)) return true;
    ReadJson(before, *member.Type, member.Value, problems);  // the failed read may have set some of the fields
    return false;
}

}  // namespace

std::string ApplyEdit(const Type& type, void* model, const KV& edit) {
    if (edit.Key.empty()) return {};

    Member member{&type, model};
    for (const std::string_view segment : Split(edit.Key, '/')) {
        if (member.Type->Kind == Kind::Optional) return {};
        const Field* const field = member.Type->Find(segment);
        if (!field) return fmt::format("Member '{}' not found.", segment);
        member = Member{&field->ValueType(), field->In(member.Value)}.Unwrapped();
    }

    const std::string operation = LowerCase(edit.Operation);
    if (!operation.empty() && operation != "add" && operation != "set") {
        return fmt::format("Unknown operation: {} for key: {}", operation, edit.Key);
    }
    const bool isNumeric = IsNumeric(*member.Type);
    if (operation == "add" && !isNumeric) {
        return "Cannot perform 'add' operation on non-numeric type for key: " + edit.Key;
    }
    const bool fits = isNumeric ? StoreNumber(member, edit.Value, operation != "set") : StoreValue(member, edit.Value);
    return fits ? "" : fmt::format("The value {} does not fit key: {}", edit.Value.Text, edit.Key);
}
