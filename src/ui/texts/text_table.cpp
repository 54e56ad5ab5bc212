#include "ui/texts/text_table.h"

#include <algorithm>
#include <filesystem>

#include "base/files/files.h"
#include "base/records/problems.h"
#include "base/text/take_line.h"
#include "base/text/text.h"

namespace fs = std::filesystem;

namespace {

std::string Unescaped(std::string_view value) {
    if (value.find('\\') == value.npos) return std::string(value);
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
    ReadLines(text, file, problems);
    FillIn();
}

void TextTable::ReadLines(std::string_view text, std::string_view file, Problems& problems) {
    int number = 0, first = 0;
    std::string joined;  // of a line that goes on in the next one
    while (!text.empty()) {
        std::string_view line = TakeLine(text);
        ++number;
        if (line.ends_with('\r')) line.remove_suffix(1);
        line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
        if (Trimmed(line).empty() || line.starts_with('#')) continue;
        if (joined.empty()) first = number;
        if (line.ends_with('\\')) {
            joined += line.substr(0, line.size() - 1);
            continue;
        }
        if (!joined.empty()) line = joined += line;

        const std::size_t equals = line.find('=');
        if (equals == line.npos) {
            problems.Add(file, first, "Invalid property: {}", line);
        } else {
            Entry& entry = texts[std::string(Trimmed(line.substr(0, equals)))];
            entry = {.Written = Unescaped(Trimmed(line.substr(equals + 1)))};
        }
        joined.clear();
    }
    if (!joined.empty()) problems.Add(file, first, "Nothing follows the last line: {}", joined);
}

void TextTable::FillIn() {
    for (auto& [key, entry] : texts) {
        if (entry.Written.find("${") != entry.Written.npos) entry.Filled = Filled(entry.Written);
    }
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
            result.replace(at, end + 1 - at, other->second.Written);
            at += other->second.Written.size();
        }
    }
    return result;
}

const std::string* TextTable::Find(std::string_view key) const {
    const auto found = texts.find(key);
    if (found == texts.end()) return nullptr;
    return found->second.Filled ? &*found->second.Filled : &found->second.Written;
}

std::vector<std::string_view> TextTable::Keys() const {
    std::vector<std::string_view> keys;
    for (const auto& entry : texts) keys.push_back(entry.first);
    std::ranges::sort(keys);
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
        for (const std::string& file : files) table.ReadLines(ReadFile(file).value_or(""), file, problems);
    }
    table.FillIn();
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
