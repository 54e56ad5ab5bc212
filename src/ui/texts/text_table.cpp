/*
 * Reads texts from lines of the form "key = text" and looks them up by key. Reading has two steps:
 * ReadLines collects the entries, and FillIn then puts texts into others that name them as ${key},
 * so a text may name one from a later file. What is still open afterwards is left for the values
 * that code supplies. Each entry remembers its file and line, with which CheckTranslation reports
 * where two languages differ.
 */
#include "ui/texts/text_table.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "base/files/files.h"
#include "base/records/problems.h"
#include "base/text/lines.h"
#include "base/text/text.h"

namespace fs = std::filesystem;

namespace {

std::string Unescaped(std::string_view value) {
    if (value.find('\\') == value.npos) return std::string(value);
    std::string text;
    for (std::size_t i = 0; i < value.size(); ++i) {
        // A backslash at the very end has no next character and is kept, as is one before a letter
        // other than n or t.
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
    // The entries of a file share one copy of its name.
    const auto name = std::make_shared<const std::string>(file);
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // a byte order mark
    int number = 0, first = 0;
    std::string joined;  // of a line that goes on in the next one
    while (!text.empty()) {
        std::string_view line = TakeLine(text);
        // Counts skipped lines too, so that the problems name the right line of the file.
        ++number;
        if (line.ends_with('\r')) line.remove_suffix(1);
        // For a line of spaces the search finds nothing and returns a huge number, which the
        // minimum cuts to the length of the line.
        line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
        // This also applies within a text that goes on over several lines, so a comment may stand
        // between its parts.
        if (Trimmed(line).empty() || line.starts_with('#')) continue;
        if (joined.empty()) first = number;
        if (line.ends_with('\\')) {
            // The spaces before the next part are removed above, so "Key = one \" followed by an
            // indented "two" gives "one two".
            joined += line.substr(0, line.size() - 1);
            continue;
        }
        // From here on the line is a view of the joined text, which is why that is cleared only at
        // the end of the round.
        if (!joined.empty()) line = joined += line;

        // The first equals sign parts key and text, so the text may have more of them.
        const std::size_t equals = line.find('=');
        if (equals == line.npos) {
            problems.Add(file, first, "Invalid property: {}", line);
        } else {
            const std::string key(Trimmed(line.substr(0, equals)));
            Entry& entry = texts[key];
            if (entry.Line > 0) {
                problems.Add(file, first, "'{}' is also in {}:{}", key, *entry.File, entry.Line);
            }
            entry = {.Written = Unescaped(Trimmed(line.substr(equals + 1))), .File = name, .Line = first};
            if (entry.Written.empty()) problems.Add(file, first, "'{}' has no text", key);
        }
        joined.clear();
    }
    if (!joined.empty()) problems.Add(file, first, "Nothing follows the last line: {}", joined);
}

void TextTable::FillIn() {
    for (auto& [key, entry] : texts) {
        // Written is kept as it was, because other texts are filled from it. So the order in which
        // the entries are visited does not matter.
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
            // No text has this name, so it is taken for a value such as ${time} and stays.
            at = end;
        } else {
            result.replace(at, end + 1 - at, other->second.Written);
            // Goes on behind the inserted text, so a name within it is not filled in, and a text
            // that names itself does not loop forever.
            at += other->second.Written.size();
        }
    }
    return result;
}

const std::string* TextTable::Find(std::string_view key) const {
    const auto found = texts.find(key);
    if (found == texts.end()) return nullptr;
    // The pointer is into the entry and holds until that is replaced.
    return found->second.Filled ? &*found->second.Filled : &found->second.Written;
}

std::vector<std::string_view> TextTable::Keys() const {
    std::vector<std::string_view> keys;
    for (const auto& entry : texts) keys.push_back(entry.first);
    // Gives the problems and the pseudo-languages a fixed order. The views point at the keys of
    // the table, which must outlive them.
    std::ranges::sort(keys);
    return keys;
}

void TextTable::UseWordsForMouse() {
    constexpr std::string_view Ending = "WithMouse";
    for (const auto& [key, entry] : texts) {
        if (!key.ends_with(Ending)) continue;
        const auto other = texts.find(std::string_view(key).substr(0, key.size() - Ending.size()));
        // Copies the whole entry, so a text that was filled in stays so. The one with the ending
        // remains, and a second call changes nothing.
        if (other != texts.end()) other->second = entry;
    }
}

// The names of the values that code fills in: ${time}.
static std::set<std::string_view> ValuesIn(std::string_view text) {
    std::set<std::string_view> names;
    for (std::size_t at = 0; (at = text.find("${", at)) != text.npos; ++at) {
        names.insert(text.substr(at, text.find('}', at) - at + 1));
    }
    return names;
}

void TextTable::CheckTranslation(const TextTable& translated, const std::string& folder, Problems& problems) const {
    for (const std::string_view key : Keys()) {
        const Entry& own = texts.find(key)->second;
        const auto other = translated.texts.find(key);
        if (other == translated.texts.end()) {
            // The translation has no entry to point at, so the problem names the file of the same
            // name in its folder, with 0 as the line.
            const std::string file = fs::path(folder) / fs::path(*own.File).filename();
            problems.Add(file, 0, "'{}' is missing; in English it is \"{}\"", key, own.Written);
            continue;
        }
        // A translation may leave out a value, but a value that only it shows is misspelt in one of the two texts.
        const std::set<std::string_view> here = ValuesIn(*Find(key)), there = ValuesIn(*translated.Find(key));
        // Find has already put in the texts that exist, so a name with a point that is still here
        // belongs to none.
        for (const std::string_view value : here) {
            // The name of a text has points, and that of a value has none.
            if (value.find('.') != value.npos)
                problems.Add(*own.File, own.Line, "'{}': there is no text {}", key, value);
        }
        // Needs both sides sorted, as a std::set is. If English shows ${found} and ${total}, a
        // translation with ${found} alone passes, but one with ${fund} is reported at both texts.
        if (std::ranges::includes(here, there)) continue;
        const auto tell = [&](const Entry& entry, const auto& values, const Entry& than) {
            problems.Add(*entry.File, entry.Line, "'{}' shows {}, unlike {}:{}", key, fmt::join(values, " "),
                         *than.File, than.Line);
        };
        tell(own, here, other->second);
        tell(other->second, there, own);
    }
    // The loop above follows the English keys, so those that only the translation has need a
    // second one.
    for (const std::string_view key : translated.Keys()) {
        const Entry& entry = translated.texts.find(key)->second;
        if (!Find(key)) problems.Add(*entry.File, entry.Line, "there is no English text '{}'", key);
    }
}

TextTable ReadTextTable(const std::vector<std::string>& contents, const std::string& language, Problems& problems) {
    TextTable table;
    for (const std::string& content : contents) {
        std::vector<std::string> files;
        std::error_code missing;
        // With the error code, a folder that does not exist counts as empty instead of throwing.
        // So an unknown language gives an empty table.
        for (const auto& entry : fs::directory_iterator(fs::path(content) / "texts" / language, missing)) {
            if (entry.path().extension() == ".txt") files.push_back(entry.path());
        }
        // A folder lists its files in no certain order, and of two texts with the same key the
        // later wins.
        std::ranges::sort(files);
        for (const std::string& file : files) table.ReadLines(ReadFile(file).value_or(""), file, problems);
    }
    // Waits until the files of all folders are read, so that a text may name one from any of them.
    table.FillIn();
    return table;
}

std::vector<std::string> TextLanguages(const std::string& content) {
    std::vector<std::string> languages{"base"};
    for (const auto& entry : fs::directory_iterator(fs::path(content) / "texts")) {
        if (entry.is_directory() && entry.path().filename() != "base") languages.push_back(entry.path().filename());
    }
    // Base keeps the first place, and the others follow by name.
    std::ranges::sort(languages.begin() + 1, languages.end());
    return languages;
}
