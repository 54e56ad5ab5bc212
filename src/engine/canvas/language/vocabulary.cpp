/*
 * Decides what bare words and unnamed values of a template line mean by walking from a widget kind
 * through its Base down to a built-in kind. MeaningOf and ContentFor settle one word or value and
 * both ask Takes, while LooksOf and KnownWords gather names along the same path. Nothing is stored
 * here: the methods read the theme's kinds by reference, and returned looks and parameters are
 * views into those kinds, so they must not outlive them.
 */
#include "engine/canvas/language/vocabulary.h"

#include "engine/canvas/tree/fields.h"

namespace canvas {

// Field names that the builder handles itself and that are not in the field table.
static constexpr std::string_view OtherFields[] = {"size", "type", "text",    "value", "id",
                                                   "page", "open", "pressed", "each",  "look"};

// The nearest kind wins: a parameter of a derived kind hides a look of the same name in its base.
// The chain of bases must not form a ring, or the walk would not end.
Meaning Vocabulary::MeaningOf(std::string_view kind, std::string_view word) const {
    for (std::string_view at = kind; !at.empty();) {
        const auto found = kinds.find(at);
        if (found == kinds.end()) break;
        if (found->second.Looks.contains(word)) return Meaning::Look;
        if (found->second.Parameters.contains(word)) return Meaning::Flag;
        at = found->second.Base;
    }
    const int field = FieldNumber(word);
    const bool isFlag =
        field >= 0 && (FieldRows()[field].Type == FieldType::Bool || FieldRows()[field].Type == FieldType::Edges);
    if (isFlag || word == "grow" || word == "open" || word == "pressed" ||
        FindRow(ControlWords, word) != std::end(ControlWords))
        return Meaning::Flag;
    // The picture itself is not looked up, so a misspelt look also comes out as Picture if the
    // kind takes one.
    return Takes(kind, "picture") ? Meaning::Picture : Meaning::Unknown;
}

bool Vocabulary::Takes(std::string_view kind, std::string_view content) const {
    const auto found = kinds.find(kind);
    // Without a base the name decides: a label takes text, a picture takes picture, a row neither.
    if (found == kinds.end() || found->second.Base.empty()) return kind == (content == "text" ? "label" : content);
    return found->second.Parameters.contains(content) || Takes(found->second.Base, content);
}

// A {Value} without a field name binds to the first of value, text and picture that the kind accepts.
std::string_view Vocabulary::ContentFor(std::string_view kind, const WrittenValue& written) const {
    if (written.Type != WrittenValue::Notation::Placeholder) return "text";
    for (const std::string_view content : {"value", "text", "picture"}) {
        if (Takes(kind, content)) return content;
    }
    return "text";
}

std::vector<std::string_view> Vocabulary::LooksOf(std::string_view kind) const {
    std::vector<std::string_view> looks;
    for (std::string_view at = kind; !at.empty();) {
        const auto found = kinds.find(at);
        if (found == kinds.end()) break;
        for (const auto& entry : found->second.Looks) looks.push_back(entry.first);
        at = found->second.Base;
    }
    return looks;
}

// Names may occur twice, for instance a look that both a kind and its base define.
std::vector<std::string_view> Vocabulary::KnownWords(std::string_view kind) const {
    std::vector<std::string_view> words = LooksOf(kind);
    for (std::string_view at = kind; !at.empty();) {
        const auto found = kinds.find(at);
        if (found == kinds.end()) break;
        words.insert(words.end(), found->second.Parameters.begin(), found->second.Parameters.end());
        at = found->second.Base;
    }
    for (const FieldRow& row : FieldRows()) words.push_back(row.Name);
    for (const ControlWord& row : ControlWords) words.push_back(row.Name);
    words.insert(words.end(), std::begin(OtherFields), std::end(OtherFields));
    return words;
}

}  // namespace canvas
