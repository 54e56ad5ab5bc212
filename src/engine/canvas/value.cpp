#include "engine/canvas/value.h"

#include <fmt/format.h>

#include "base/records/fields.h"
#include "engine/canvas/runtime.h"

bool Shown::IsTrue() const {
    switch (Is) {
        case Kind::Nothing:
            return false;
        case Kind::Truth:
        case Kind::Whole:
        case Kind::Span:
            return Whole != 0;
        case Kind::Number:
            return Number != 0;
        case Kind::Text:
            return !Text.empty();
    }
    return false;
}

void ValueBase::Send(Shown value) {
    if (instance) instance->SetValue(slot, std::move(value));
}

// --- lists

int ListBase::Count() const { return list ? list.ChildCount() : 0; }
Widget ListBase::Row(int index) const { return list.Child(index); }

void ListBase::Fill(int rows, Reader read) {
    count = rows;
    reader = std::move(read);
    canvas::Node* const node = list.Get();
    canvas::Instance::Rows* const into = node ? node->In->RowsOf(*node) : nullptr;
    if (into) node->In->Fill(*into, count, reader);
}

bool ReadField(const Type& type, const void* record, std::string_view name, Shown& value) {
    const Field* const field = type.Find(name);
    if (!field) return false;
    const Type* is = &field->ValueType();
    const void* at = field->In(record);
    if (is->Kind == Kind::Optional) {
        if (is->Count(at) == 0) {
            value = {};
            return true;
        }
        at = is->ElementAt(at, 0);
        is = &is->ElementType();
    }
    if (is == &TypeOf<TimeSpan>()) {
        value = ToShown(*static_cast<const TimeSpan*>(at));
        return true;
    }
    switch (is->Kind) {
        case Kind::Bool:
            value = ToShown(*static_cast<const bool*>(at));
            break;
        case Kind::Int:
            value = {.Is = Shown::Kind::Whole, .Whole = is->Number(at)};
            break;
        case Kind::Enum:
            value = {.Is = Shown::Kind::Whole, .Whole = is->Number(at), .Text = ToText(*is, at)};
            break;
        case Kind::Float:
            value = ToShown(*static_cast<const float*>(at));
            break;
        case Kind::Double:
            value = ToShown(*static_cast<const double*>(at));
            break;
        default:
            value = {.Is = Shown::Kind::Text, .Text = ToText(*is, at)};
    }
    return true;
}

namespace canvas {

void AddShown(std::string& text, const Shown& value, std::string_view format, std::string_view groupSeparator) {
    const auto formatted = [&](const TextValue& number) {
        return ReplaceAll(FormatValue(number, format), ",", groupSeparator);
    };
    switch (value.Is) {
        case Shown::Kind::Nothing:
            break;
        case Shown::Kind::Text:
            text += value.Text;
            break;
        case Shown::Kind::Span:
            text += FormatValue(TimeSpan(value.Whole), format);
            break;
        case Shown::Kind::Number:
            text += format.empty() ? ToText(static_cast<float>(value.Number)) : formatted(value.Number);
            break;
        case Shown::Kind::Truth:
            text += value.Whole ? "yes" : "no";
            break;
        case Shown::Kind::Whole:
            if (!value.Text.empty() && format.empty()) {
                text += value.Text;
            } else if (format.empty()) {
                text += ToText(value.Whole);
            } else {
                text += formatted(value.Whole);
            }
    }
}

}  // namespace canvas
