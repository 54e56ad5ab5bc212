#include "app/config/remote_values.h"

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

static const Logger logger{"RemoteValues"};

const std::string* RemoteValues::Find(std::string_view key) const {
    const auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}

RemoteValues ReadRemoteValues(const std::string& file) {
    RemoteValues remote;
    const std::optional<std::string> text = ReadFile(file);
    if (!text) return remote;

    Problems problems;
    OrderedMap<std::string, RawJson> values;
    ReadJson(*text, values, problems, {.File = file});
    for (const auto& [key, json] : values) {
        if (json.Text.empty()) continue;  // null: nothing there
        std::string value = json.Text;    // a number or flag is its own text
        if (json.Text.starts_with('"')) ReadJson(json.Text, value, problems);
        remote.Set(key, value);
    }
    if (problems.Any()) logger.Warn("{}", problems.Text());
    return remote;
}
