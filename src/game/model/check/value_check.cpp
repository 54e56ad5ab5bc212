/*
 * Looks for mistakes that can be seen in values alone, whatever class a record has. CheckValues
 * first runs CheckIds over all records to find repeated ids, then builds one ValueCheck per
 * record, which walks down the record's type description and value together. Texts and numbers at
 * the ends of that walk are judged by the name of the field that holds them. Findings go to the
 * shared Problems, with the line found by reading the record's file again.
 */
#include "game/model/check/value_check.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "app/assets/asset_files.h"
#include "base/files/files.h"
#include "engine/canvas/language/texts.h"

namespace {

// A key of a text has parts like "Events.Fair.Name".
bool IsTextKey(std::string_view text) {
    // std::isalnum is undefined for negative values, which a plain char can have in UTF-8 text,
    // hence the cast. The size test comes first because it protects text[0] and the subtraction
    // from an empty text. "Gold" is no key, as find gives npos, and neither is "Done.", whose only
    // dot is at the end.
    const auto isInKey = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '.' || c == '_'; };
    return text.size() > 1 && std::isupper(static_cast<unsigned char>(text[0])) && text.find('.') < text.size() - 1 &&
           std::ranges::all_of(text, isInKey);
}

// Compares the ending and its case: "Amount" and "RewardAmount" count, "Amounts" does not.
bool IsAmount(std::string_view field) {
    return std::ranges::any_of(std::initializer_list<std::string_view>{"Price", "Cost", "Amount"},
                               [field](std::string_view ending) { return field.ends_with(ending); });
}

class ValueCheck {
public:
    ValueCheck(const AssetFiles::Record& record, const Texts& texts, Problems& problems)
        : record(record), texts(texts), problems(problems) {}

    // Descends until it meets a single value. The field name is empty for the record itself, so
    // nothing counts as an amount before a field has been entered.
    void Look(const Type& type, const void* value, std::string_view field = {}) {
        switch (type.Kind) {
            case Kind::Optional:
            case Kind::List:
            case Kind::Map:
                for (std::size_t i = 0; i < type.Count(value); ++i) {
                    // Elements keep the name of the field that holds the container, so each number
                    // in a list called "Cost" is checked as a cost.
                    Look(type.ElementType(), type.ElementAt(value, i), field);
                }
                break;
            case Kind::Record:
                for (const Field& inner : type.Fields) Look(inner.ValueType(), inner.In(value), inner.Name);
                break;
            case Kind::Choice:
                // A choice without a chosen class has nothing to look into and is passed over.
                if (const Type* chosen = type.ClassOf(value)) Look(*chosen, type.RecordOf(value), field);
                break;
            case Kind::Text:
                LookAtText(ToText(type, value), field);
                break;
            default:
                // Testing the written form for a minus sign serves whole numbers and fractions
                // alike: "-5" and "-0.5" are reported, "0" is not.
                if (IsAmount(field) && ToText(type, value).starts_with('-')) {
                    Tell(field, "{} is {}, and must not be below 0", field, ToText(type, value));
                }
        }
    }

private:
    void LookAtText(const std::string& text, std::string_view field) {
        // A LocName is only a piece of a key, as in "Trovara.Objects.key.Name", so looking it up
        // alone would give false reports.
        const bool isPartOfKey = field == "LocName";
        if (!isPartOfKey && IsTextKey(text) && !texts.Find(text))
            Tell(text, "{}: there is no text '{}' in content/texts", field, text);
    }

    template <class... Args>
    void Tell(std::string_view name, fmt::format_string<Args...> text, const Args&... args) {
        // The file is read only when there is something to tell. If it cannot be read, the search
        // runs on an empty text and the problem is still added.
        const int line = LineOf(ReadFile(record.File).value_or(""), {record.Key, name});
        problems.Add(record.File, line, "{}: {}", record.Key, fmt::vformat(text, fmt::make_format_args(args...)));
    }

    // References only, so a ValueCheck must not outlive what it was given. CheckValues uses it as
    // a temporary within one call.
    const AssetFiles::Record& record;
    const Texts& texts;
    Problems& problems;
};

// Saves tell records apart by their ids. An author who copies a record may forget to change its id.
void CheckIds(const AssetFiles& assets, Problems& problems) {
    // Maps file, class and id to the key of the first record that has them. Equal ids in different
    // files or of different classes do not clash.
    std::map<std::tuple<std::string, std::string_view, std::string>, std::string> keys;
    assets.ForEach([&](const AssetFiles::Record& record) {
        const Field* field = record.Type.Find("Id");
        if (!field || field->ValueType().Kind != Kind::Text) return;
        const std::string id = ToText(field->ValueType(), field->In(record.Value));
        // try_emplace leaves an existing entry alone. If 'park' comes first and 'sea' in the same
        // file repeats its Id, the report is on 'sea' and names 'park'; a third copy would name
        // 'park' too.
        const auto [other, isNew] = keys.try_emplace({record.File, record.Type.Name, id}, record.Key);
        // Records with an empty Id share one entry, but are not reported as copies.
        if (isNew || id.empty()) return;
        const int line = LineOf(ReadFile(record.File).value_or(""), {record.Key, "Id"});
        problems.Add(record.File, line, "{}: its Id is that of '{}'", record.Key, other->second);
    });
}

}  // namespace

void CheckValues(const AssetFiles& assets, const Texts& texts, Problems& problems) {
    CheckIds(assets, problems);
    assets.ForEach(
        [&](const AssetFiles::Record& record) { ValueCheck(record, texts, problems).Look(record.Type, record.Value); });
}
