/*
 * Keeps remote texts in two layers, local ones and those from the server, and looks in the local
 * layer first. Init merges a server response into its layer, so several can be loaded in turn,
 * while ReadRemoteValues fills the local layer from a plain JSON file. PlainNumber brings
 * formatted numbers into a form that can be parsed.
 */
#include "app/config/remote_values.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

static const Logger logger{"RemoteValues"};

namespace {

struct RemoteParameters {
    std::vector<std::string> Keys;
    // Matched to Keys by position. A null is kept as an empty optional, since it means that the
    // key is to be removed.
    std::vector<std::optional<std::string>> Values;
};
template <class F>
void Fields(F& f, RemoteParameters& r) {
    f("keys", r.Keys);
    f("values", r.Values);
}

struct ConfigResponse {
    std::string Tag = "NO_TAG";
    RemoteParameters Data;
};
template <class F>
void Fields(F& f, ConfigResponse& r) {
    f("tag", r.Tag);
    f("data", r.Data);
}

}  // namespace

const std::string* RemoteValues::Find(std::string_view key) const {
    for (const Texts* texts : {&local, &fromServer}) {
        if (const auto found = texts->find(key); found != texts->end()) return &found->second;
    }
    return nullptr;
}

RemoteValues::Texts RemoteValues::All() const {
    Texts all = local;
    // insert skips keys that are already there, so local texts win as they do in Find.
    all.insert(fromServer.begin(), fromServer.end());
    return all;
}

bool RemoteValues::Init(std::string_view json) {
    if (json.empty()) return false;
    ConfigResponse config;
    // Read into a temporary, so malformed text leaves the tag and all values as they were.
    if (Problems problems; !ReadJson(json, config, problems, {.File = "remote configuration"})) {
        logger.Warn("{}", problems.Text());
        return false;
    }

    // Set before the pairs are checked, so a response with too few values still changes the tag.
    tag = config.Tag;
    const auto& [keys, values] = config.Data;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (i == values.size()) {
            logger.Warn("remote configuration: '{}' and the keys after it have no values", keys[i]);
            return false;
        }
        if (values[i]) {
            fromServer.insert_or_assign(keys[i], *values[i]);
        } else {
            // Takes back what an earlier response gave; a local text for the key remains.
            fromServer.erase(keys[i]);
        }
    }
    return true;
}

std::string RemoteValues::PlainNumber(std::string_view text) {
    constexpr std::string_view CurrencySign = "\u00A4";
    std::string number(Trimmed(ReplaceFirst(text, CurrencySign, "")));
    // Accounting style for negative numbers: "(2.5)" loses its last letter and becomes "-2.5".
    if (number.starts_with('(') && number.ends_with(')')) {
        number.pop_back();
        number.front() = '-';
    } else if (number.ends_with('-') || number.ends_with('+')) {
        // Moves a trailing sign to the front: "3-" becomes "-3".
        std::ranges::rotate(number, number.end() - 1);
    }

    // Thousands separators count only in the whole part.
    const auto wholeEnd = std::ranges::find_if(number, [](char letter) { return letter == '.' || letter == 'e'; });
    // "1,234.5" becomes "1234.5", but "0.1,5" keeps its comma and so fails to parse later.
    number.erase(std::remove(number.begin(), wholeEnd, ','), wholeEnd);
    return number;
}

RemoteValues ReadRemoteValues(const std::string& file) {
    RemoteValues remote;
    const std::optional<std::string> text = ReadFile(file);
    if (!text) return remote;

    Problems problems;
    // Values stay raw JSON at first, so numbers, flags, texts and whole objects can stand side by
    // side.
    OrderedMap<std::string, RawJson> values;
    ReadJson(*text, values, problems, {.File = file});
    for (const auto& [key, json] : values) {
        if (json.Text.empty()) continue;  // null: nothing there
        std::string value = json.Text;    // a number or flag is its own text
        // Reading it as JSON removes the quotes and resolves escapes.
        if (json.Text.starts_with('"')) ReadJson(json.Text, value, problems);
        remote.Set(key, value);
    }
    if (problems.Any()) logger.Warn("{}", problems.Text());
    return remote;
}
