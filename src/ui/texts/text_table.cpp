#include "ui/texts/text_table.h"

#include <algorithm>
#include <filesystem>

#include "base/files/files.h"
#include "base/records/problems.h"
#include "base/text/text.h"

namespace fs = std::filesystem;

namespace {

std::string Unescaped(std::string_view value) {
    std::string text;
    for (std::size_t i = 0; i < value.size(); ++i) {
        const char next = value[i] == '\\' && i + 1 < value.size() ? value[i + 1] : '\0';
        if (next == 'n' || next == 't') {
            text += next == 'n' ? '\n' : '\t';
            ++i;
        } else {
            text += value[i];
        }
    }
    return text;
}

}  // namespace

void TextTable::Read(std::string_view text, std::string_view file, Problems& problems) {
    int number = 0, first = 0;
    std::string line;  // with those that continue it
    for (std::string_view part : Split(text, '\n')) {
        ++number;
        if (part.ends_with('\r')) part.remove_suffix(1);
        part.remove_prefix(std::min(part.find_first_not_of(' '), part.size()));
        if (Trimmed(part).empty() || part.starts_with('#')) continue;
        if (line.empty()) first = number;
        line += part;
        if (line.ends_with('\\')) {
            line.pop_back();
            continue;
        }
        const std::size_t equals = line.find('=');
        if (equals == line.npos) {
            problems.Add(file, first, "Invalid property: {}", line);
        } else {
            written[std::string(Trimmed(line.substr(0, equals)))] = Unescaped(Trimmed(line.substr(equals + 1)));
        }
        line.clear();
    }

    for (const auto& [key, value] : written) {
        std::string& filled = texts[key] = value;
        for (std::size_t at = 0; (at = filled.find("${", at)) != filled.npos;) {
            const std::size_t end = filled.find('}', at);
            const auto other = written.find(std::string_view(filled).substr(at + 2, end - at - 2));
            if (end == filled.npos) break;
            if (other == written.end()) {
                at = end;
            } else {
                filled.replace(at, end + 1 - at, other->second);
                at += other->second.size();
            }
        }
    }
}

const std::string* TextTable::Find(std::string_view key) const {
    const auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}

std::vector<std::string_view> TextTable::Keys() const {
    std::vector<std::string_view> keys;
    for (const auto& entry : texts) keys.push_back(entry.first);
    return keys;
}

TextTable ReadTextTable(const std::vector<std::string>& contents, const std::string& language, Problems& problems) {
    TextTable table;
    for (const std::string& content : contents) {
        std::vector<std::string> files;
        std::error_code missing;
        for (const auto& entry : fs::directory_iterator(fs::path(content) / "texts" / language, missing)) {
            if (entry.path().extension() == ".txt") files.push_back(entry.path());
        }
        std::ranges::sort(files);
        for (const std::string& file : files) table.Read(ReadFile(file).value_or(""), file, problems);
    }
    return table;
}

std::vector<std::string> TextLanguages(const std::string& content) {
    std::vector<std::string> languages{"base"};
    for (const auto& entry : fs::directory_iterator(fs::path(content) / "texts")) {
        if (entry.is_directory() && entry.path().filename() != "base") languages.push_back(entry.path().filename());
    }
    std::ranges::sort(languages.begin() + 1, languages.end());
    return languages;
}
