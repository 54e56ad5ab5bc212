/*
 * Converts values between C++ members, record fields and the text that a template shows, with
 * BoundValue as the common form. Value members reach their slot through Send, while lists pass on
 * a reader that fetches fields on demand, which ReadField does from the record's type description.
 * AppendValue finally turns a BoundValue into text.
 */
#include "engine/canvas/value.h"

#include <fmt/format.h>

#include "base/records/fields.h"
#include "engine/canvas/runtime.h"

bool BoundValue::IsTrue() const {
    switch (Type) {
        case DataType::Nothing:
            return false;
        case DataType::Bool:
        case DataType::Integer:
        case DataType::TimeSpan:
            // These types all keep their value in Integer. An enumeration value counts by its
            // number too, so one numbered 0 is false although it has a name.
            return Integer != 0;
        case DataType::Number:
            return Number != 0;
        case DataType::Text:
            return !Text.empty();
    }
    return false;
}

void ValueBase::Send(BoundValue value) {
    // Without an instance nothing is sent, but the Value has already stored the new value and Read
    // can still supply it.
    if (instance) instance->SetValue(slot, std::move(value));
}

// --- lists

int ListBase::Count() const { return list ? list.ChildCount() : 0; }
Widget ListBase::Row(int index) const { return list.Child(index); }

void ListBase::Fill(int rows, Reader read) {
    // Count and reader are stored even if there is no list widget yet, so that the rows can be
    // filled later.
    count = rows;
    reader = std::move(read);
    canvas::Node* const node = list.Get();
    canvas::Instance::Rows* const into = node ? node->Instance->RowsOf(*node) : nullptr;
    if (into) node->Instance->FillRows(*into, count, reader);
}

bool ReadField(const Type& type, const void* record, std::string_view name, BoundValue& value) {
    const Field* const field = type.Find(name);
    if (!field) return false;
    const Type* valueType = &field->ValueType();
    const void* at = field->In(record);
    if (valueType->Kind == Kind::Optional) {
        // An empty optional is a field that exists but is unset, so the result is true with a
        // value of type Nothing.
        if (valueType->Count(at) == 0) {
            value = {};
            return true;
        }
        at = valueType->ElementAt(at, 0);
        valueType = &valueType->ElementType();
    }
    // Tested before the switch, so that the value keeps its own type and AppendValue can format it
    // as a time. Optional time spans get here too, as they are already unwrapped.
    if (valueType == &TypeOf<TimeSpan>()) {
        value = ToBoundValue(*static_cast<const TimeSpan*>(at));
        return true;
    }
    switch (valueType->Kind) {
        case Kind::Bool:
            value = ToBoundValue(*static_cast<const bool*>(at));
            break;
        case Kind::Int:
            value = {.Type = BoundValue::DataType::Integer, .Integer = valueType->Number(at)};
            break;
        case Kind::Enum:
            // Keeps both forms: IsTrue tests the number, and AppendValue shows the name if there
            // is no format.
            value = {.Type = BoundValue::DataType::Integer,
                     .Integer = valueType->Number(at),
                     .Text = ToText(*valueType, at)};
            break;
        case Kind::Float:
            value = ToBoundValue(*static_cast<const float*>(at));
            break;
        case Kind::Double:
            value = ToBoundValue(*static_cast<const double*>(at));
            break;
        default:
            value = {.Type = BoundValue::DataType::Text, .Text = ToText(*valueType, at)};
    }
    return true;
}

namespace canvas {

void AppendValue(std::string& text, const BoundValue& value, std::string_view format, std::string_view groupSeparator) {
    const auto formatted = [&](const TextValue& number) {
        // With a space as separator, "12,500" becomes "12 500".
        return ReplaceAll(FormatValue(number, format), ",", groupSeparator);
    };
    switch (value.Type) {
        case BoundValue::DataType::Nothing:
            break;
        case BoundValue::DataType::Text:
            text += value.Text;
            break;
        case BoundValue::DataType::TimeSpan:
            text += FormatValue(TimeSpan(value.Integer), format);
            break;
        case BoundValue::DataType::Number:
            // A bound float was widened to double, which turns 0.1f into about 0.100000001.
            // Narrowing it again restores the original float before it is printed.
            text += format.empty() ? ToText(static_cast<float>(value.Number)) : formatted(value.Number);
            break;
        case BoundValue::DataType::Bool:
            text += value.Integer ? "yes" : "no";
            break;
        case BoundValue::DataType::Integer:
            if (!value.Text.empty() && format.empty()) {
                text += value.Text;
            } else if (format.empty()) {
                text += ToText(value.Integer);
            } else {
                text += formatted(value.Integer);
            }
    }
}

}  // namespace canvas
