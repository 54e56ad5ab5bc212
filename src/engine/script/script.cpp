/*
 * Turns the text of a script into lines of words, which are split at blanks unless quoted.
 * ReadScript fetches the text and ParseScript splits it; both fail with a ScriptError.
 */
#include "engine/script/script.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "base/text/lines.h"
#include "base/text/text.h"

bool Script::Uses(std::string_view command) const {
    // Words[0] exists because ParseScript keeps no line without words.
    return std::ranges::any_of(Lines, [&](const ScriptLine& line) { return line.Words[0] == command; });
}

std::string Script::Place(const ScriptLine& line) const { return fmt::format("{}:{}", File.string(), line.Number); }

Script ReadScript(const std::filesystem::path& file) {
    std::ifstream in(file);
    std::stringstream text;
    if (!in || !(text << in.rdbuf())) Fail<ScriptError>("script '{}' cannot be read", file.string());
    return ParseScript(text.str(), file);
}

Script ParseScript(std::string_view text, const std::filesystem::path& file) {
    Script script{.File = file};
    // Blank lines and comments count too, so that the numbers match the file.
    for (int number = 1; !text.empty(); ++number) {
        std::string_view rest = Trimmed(TakeLine(text));

        ScriptLine line{.Number = number};
        // A # starts a comment only where a word would begin, so a#b stays one word.
        while (!rest.empty() && rest[0] != '#') {
            const bool quoted = rest[0] == '"';
            if (quoted) rest.remove_prefix(1);
            const std::size_t close = quoted ? rest.find('"') : std::min(rest.find_first_of(" \t"), rest.size());
            // Happens only in a quoted word, since the end of any other is capped at the end of
            // the line.
            if (close == rest.npos) Fail<ScriptError>("{}: a quotation mark is missing", script.Place(line));
            line.Words.emplace_back(rest.substr(0, close));
            // Adding quoted skips the closing quotation mark as well.
            rest = Trimmed(rest.substr(close + quoted));
        }
        if (!line.Words.empty()) script.Lines.push_back(std::move(line));
    }
    return script;
}
