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
            const std::string key(Trimmed(std::string_view(line).substr(0, equals)));
            std::string& text = texts[key] = Unescaped(Trimmed(std::string_view(line).substr(equals + 1)));
            if (text.find("${") != text.npos) {
                filled.try_emplace(key);
            } else {
                filled.erase(key);
            }
        }
        line.clear();
    }
    for (auto& [key, text] : filled) text = Filled(texts.find(key)->second);
}

std::string TextTable::Filled(const std::string& text) const {
    std::string result = text;
    for (std::size_t at = 0; (at = result.find("${", at)) != result.npos;) {
        const std::size_t end = result.find('}', at);
        if (end == result.npos) break;
        const auto other = texts.find(std::string_view(result).substr(at + 2, end - at - 2));
        if (other == texts.end()) {
            at = end;
        } else {
            result.replace(at, end + 1 - at, other->second);
            at += other->second.size();
        }
    }
    return result;
}

const std::string* TextTable::Find(std::string_view key) const {
    if (const auto found = filled.find(key); found != filled.end()) return &found->second;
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
