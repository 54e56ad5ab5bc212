/*
 * Turns the text of a file into Line records in two passes. ReadTopLines parses just the lines at
 * the left edge and keeps a view of the indented text below each; ReadChildren parses that view
 * later and builds the tree from the indents. Both pass single lines to a LineReader, which cuts
 * them into tokens and sorts these into kind, name, words and operation. The views point into the
 * caller's text, so it must stay in place until ReadChildren has run.
 */
#include "engine/canvas/language/lines.h"

#include <algorithm>
#include <cctype>
#include <numeric>
#include <utility>

#include "base/records/problems.h"
#include "base/text/lines.h"

namespace canvas {

namespace {

bool IsSpace(char c) { return c == ' ' || c == '\t' || c == '\r'; }

// A false result also promises a character other than a space, so callers may index line[0] and
// the first non-space without a check.
bool IsIgnored(std::string_view line) {
    const std::size_t first = line.find_first_not_of(' ');
    return first == line.npos || line[first] == '#' || line[first] == '\r';
}

class LineReader {
public:
    LineReader(const std::string& file, int number, std::string_view text, Problems& problems)
        : at{&file, number}, rest(text), problems(problems) {}

    Line Read(bool isTop) {
        Line line{.Location = at};
        line.Kind = std::string(NextToken());
        for (std::string_view token = NextToken(); !token.empty(); token = NextToken()) {
            if (token == "->") {
                line.Operation = Plain(NextToken());
                line.Argument = Plain(NextToken());
                if (line.Operation.empty()) Report("'->' names no operation");
                if (!NextToken().empty()) Report("nothing may follow the operation '{}'", line.Operation);
                break;
            }
            const bool mayBeName = line.Name.empty() && line.Words.empty();
            // A capital marks a name only directly after the kind: in "picture clock Big" the word
            // clock comes first, so Big is a word too. A quoted name is accepted only at the left
            // edge; deeper down, a quoted token becomes a word.
            if (mayBeName && (std::isupper(static_cast<unsigned char>(token[0])) || (isTop && token[0] == '"')) &&
                token.find('=') == token.npos) {
                line.Name = Plain(token);
            } else if (constexpr std::string_view Named = "named="; token.starts_with(Named)) {
                line.Name = Plain(token.substr(Named.size()));
            } else {
                line.Words.push_back(ReadWord(token));
            }
        }
        return line;
    }

private:
    template <class... Args>
    void Report(fmt::format_string<Args...> text, const Args&... args) {
        problems.Add(*at.File, at.Line, text, args...);
    }

    // A token ends at a space outside of quotes and braces.
    std::string_view NextToken() {
        while (!rest.empty() && IsSpace(rest[0])) rest.remove_prefix(1);
        // A '#' starts a comment only where a token would begin, so a#b stays whole. Emptying rest
        // makes further calls return empty too.
        if (rest.empty() || rest[0] == '#') return rest = {};
        std::size_t end = 0;
        char until = 0;
        for (; end < rest.size() && (until || !IsSpace(rest[end])); ++end) {
            const char c = rest[end];
            if (until == '"' && c == '\\') {
                ++end;
            } else if (until) {
                if (c == until) until = 0;
            } else if (c == '"' || c == '{') {
                until = c == '{' ? '}' : c;
            }
        }
        if (until) Report("'{}' has no end", until == '}' ? '{' : '"');
        // A backslash that ends the line inside an open quote still skips a character, which moves
        // end one past the size.
        end = std::min(end, rest.size());
        const std::string_view token = rest.substr(0, end);
        rest.remove_prefix(end);
        return token;
    }

    Word ReadWord(std::string_view token) {
        // An '=' inside quotes or braces belongs to the text.
        const std::size_t equals = token.find_first_of("=\"{@");
        if (equals == token.npos || equals == 0 || token[equals] != '=') return {{}, ReadValue(token), at};
        return {std::string(token.substr(0, equals)), ReadValue(token.substr(equals + 1)), at};
    }

    static WrittenValue ReadValue(std::string_view token) {
        if (token.empty()) return {};
        if (token[0] == '@') return {WrittenValue::Notation::Key, std::string(token.substr(1))};
        if (token[0] == '"') return {WrittenValue::Notation::Text, Plain(token)};
        // Only a token that is a single placeholder counts as one. In {Found}/{Total} the first
        // '}' is not the last character, so the token stays a word and keeps its braces for
        // Replace to find.
        if (token[0] == '{' && token.find('}') == token.size() - 1) {
            return {WrittenValue::Notation::Placeholder, std::string(token.substr(1, token.size() - 2))};
        }
        return {WrittenValue::Notation::Word, std::string(token)};
    }

    static std::string Plain(std::string_view token) {
        if (token.empty() || token[0] != '"') return std::string(token);
        std::string text;
        for (std::size_t i = 1; i < token.size() && token[i] != '"'; ++i) {
            if (token[i] == '\\' && i + 1 < token.size()) {
                ++i;
                text += token[i] == 'n' ? '\n' : token[i];
            } else {
                text += token[i];
            }
        }
        return text;
    }

    SourceLocation at;
    std::string_view rest;
    Problems& problems;
};

}  // namespace

std::string LocationText(const SourceLocation& at, std::string_view templateName) {
    return fmt::format("{}:{}  {}", *at.File, at.Line, templateName);
}

std::vector<TopLine> ReadTopLines(const std::string& file, std::string_view text, Problems& problems) {
    std::vector<TopLine> lines;
    const char* inside = text.data();  // where the text inside the last one begins
    for (int number = 1; !text.empty(); ++number) {
        const std::string_view line = TakeLine(text);
        if (IsIgnored(line)) continue;
        if (line[0] != ' ' && line[0] != '\t') {
            lines.push_back({LineReader(file, number, line, problems).Read(true), {}});
            inside = line.data() + line.size();
        } else if (lines.empty()) {
            problems.Add(file, number, "the first line must not be indented");
        } else {
            // Stretches the view to the end of this line. Blank lines and comments in between are
            // thus inside it, which ReadChildren needs to count line numbers correctly.
            lines.back().UnreadText = {inside, line.data() + line.size()};
        }
    }
    return lines;
}

void ReadChildren(TopLine& top, Problems& problems) {
    const std::string& file = *top.Line.Location.File;
    int number = top.Line.Location.Line - 1;  // the text begins with the end of the top line itself
    struct Level {
        std::size_t Indent;
        std::vector<Line>* Lines;
    };
    // The pointers stay valid while lists grow: each leads to the Children of top or of a line
    // that is the last in its own list, and a list gets another line only after all deeper levels
    // are closed.
    std::vector<Level> open;  // the innermost last
    Line* previous = &top.Line;
    // Taking the text out of top means that a second call adds nothing.
    for (std::string_view text = std::exchange(top.UnreadText, {}); !text.empty();) {
        ++number;
        const std::string_view line = TakeLine(text);
        if (IsIgnored(line)) continue;
        const std::size_t indent = line.find_first_not_of(' ');
        if (line[indent] == '\t') {
            problems.Add(file, number, "indent with spaces, not tabs");
            continue;
        }
        // A deeper indent makes a child of the previous line. Any other indent must match that of an open ancestor.
        if (open.empty() || indent > open.back().Indent) {
            open.push_back({indent, &previous->Children});
        } else if (const auto level = std::ranges::find(open, indent, &Level::Indent); level != open.end()) {
            // With indents 2, 4, 2 the third line closes level 4 and becomes a sibling of the
            // first.
            open.erase(level + 1, open.end());
        } else {
            // After indents 2 and 6, a line at 4 fits no open level. It is skipped and previous
            // stays, so the next line is placed relative to the last accepted one.
            problems.Add(file, number, "stands under no line above it");
            continue;
        }
        previous =
            &open.back().Lines->emplace_back(LineReader(file, number, line.substr(indent), problems).Read(false));
    }
}

}  // namespace canvas
