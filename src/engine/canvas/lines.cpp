/*
 * Turns the indented text of a file into a tree of lines without knowing what the words mean.
 * ReadLines finds the parent of each line by its indent and hands the rest to a LineReader, which
 * cuts it into tokens and sorts them into kind, name, words and operation. Mistakes go to Problems
 * with file and line, and reading continues after them. DidYouMean stands apart: it picks the
 * closest known name for a message.
 */
#include "engine/canvas/lines.h"

#include <algorithm>
#include <cctype>
#include <numeric>

#include "base/records/problems.h"

namespace canvas {

namespace {

bool IsSpace(char c) { return c == ' ' || c == '\t' || c == '\r'; }

class LineReader {
public:
    // Every Spot made here keeps the address of the file name, so that string must outlive the
    // lines.
    LineReader(const std::string& file, int number, std::string_view text, Problems& problems)
        : at{&file, number}, rest(text), problems(problems) {}

    Line Read(bool isTop) {
        Line line{.At = at};
        line.Kind = std::string(NextToken());
        // An empty token means the end of the line. An empty text in quotes still has its two
        // quote characters here, so it does not end the loop.
        for (std::string_view token = NextToken(); !token.empty(); token = NextToken()) {
            if (token == "->") {
                line.Operation = Plain(NextToken());
                line.Argument = Plain(NextToken());
                if (line.Operation.empty()) Report("'->' names no operation");
                if (!NextToken().empty()) Report("nothing may follow the operation '{}'", line.Operation);
                break;
            }
            const bool mayBeName = line.Name.empty() && line.Words.empty();
            // Only the token right after the kind can be a name this way. A token with '=' is left
            // to be a field, and a quoted name counts only in a line without indent, because
            // elsewhere it is a text to show.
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
        // A '#' starts a comment only where a token would begin; inside a token it is an ordinary
        // character.
        if (rest.empty() || rest[0] == '#') return rest = {};
        std::size_t end = 0;
        char until = 0;
        for (; end < rest.size() && (until || !IsSpace(rest[end])); ++end) {
            const char c = rest[end];
            // A backslash takes the next character with it, so an escaped quote does not close the
            // text. Inside braces it has no such effect.
            if (until == '"' && c == '\\') {
                ++end;
            } else if (until) {
                if (c == until) until = 0;
            } else if (c == '"' || c == '{') {
                until = c == '{' ? '}' : c;
            }
        }
        if (until) Report("'{}' has no end", until == '}' ? '{' : '"');
        // A backslash at the very end of the line pushes the index one past the end.
        end = std::min(end, rest.size());
        const std::string_view token = rest.substr(0, end);
        rest.remove_prefix(end);
        return token;
    }

    Word ReadWord(std::string_view token) {
        // An '=' inside quotes or braces belongs to the text.
        const std::size_t equals = token.find_first_of("=\"{@");
        // The '=' separates a field only if it comes before any quote, brace or '@'. So size=170
        // gives the field "size" with the bare word "170", while "a=b" in quotes stays one text
        // without a field.
        if (equals == token.npos || equals == 0 || token[equals] != '=') return {{}, ReadGiven(token), at};
        return {std::string(token.substr(0, equals)), ReadGiven(token.substr(equals + 1)), at};
    }

    static Given ReadGiven(std::string_view token) {
        if (token.empty()) return {};
        if (token[0] == '@') return {Given::Form::Key, std::string(token.substr(1))};
        if (token[0] == '"') return {Given::Form::Fixed, Plain(token)};
        // The first closing brace must be the last character: {Done} is a value, but {A}/{B} stays
        // a bare word with its braces.
        if (token[0] == '{' && token.find('}') == token.size() - 1) {
            return {Given::Form::Value, std::string(token.substr(1, token.size() - 2))};
        }
        return {Given::Form::Bare, std::string(token)};
    }

    static std::string Plain(std::string_view token) {
        if (token.empty() || token[0] != '"') return std::string(token);
        std::string text;
        for (std::size_t i = 1; i < token.size() && token[i] != '"'; ++i) {
            if (token[i] == '\\' && i + 1 < token.size()) {
                ++i;
                // Only \n has a meaning of its own; any other escaped character stands for itself.
                text += token[i] == 'n' ? '\n' : token[i];
            } else {
                text += token[i];
            }
        }
        return text;
    }

    Spot at;
    std::string_view rest;
    Problems& problems;
};

// Keeps three rows of the table: the current one, the one before it and the one before that, which
// the swap of letters needs. "lable" and "label" are 1 apart, not 2.
int Distance(std::string_view a, std::string_view b) {
    // Edit distance in which swapping two adjacent letters counts as one edit.
    std::vector<int> before(b.size() + 1), row(b.size() + 1), last(b.size() + 1);
    std::iota(last.begin(), last.end(), 0);
    for (std::size_t i = 1; i <= a.size(); ++i) {
        row[0] = static_cast<int>(i);
        for (std::size_t j = 1; j <= b.size(); ++j) {
            row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + (a[i - 1] != b[j - 1])});
            if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1])
                row[j] = std::min(row[j], before[j - 2] + 1);
        }
        // The two swaps move each row back by one and leave the oldest as scratch space for the
        // next round.
        std::swap(before, last);
        std::swap(last, row);
    }
    return last[b.size()];
}

}  // namespace

std::vector<Line> ReadLines(const std::string& file, std::string_view text, Problems& problems) {
    std::vector<Line> top;
    struct Open {
        std::size_t Indent;
        std::vector<Line>* Inside;
    };
    // The stack holds the lists that can still grow, from the top level to the deepest. Indents
    // rise strictly along it.
    std::vector<Open> open{{0, &top}};
    int number = 0;
    while (!text.empty()) {
        ++number;
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));

        const std::size_t indent = line.find_first_not_of(' ');
        // Skipped lines were already counted, so reported numbers match the file. The '\r' catches
        // blank lines of files with Windows line ends.
        if (indent == line.npos || line[indent] == '#' || line[indent] == '\r') continue;
        if (line[indent] == '\t') {
            problems.Add(file, number, "indent with spaces, not tabs");
            continue;
        }
        // A deeper indent makes a child of the previous line. Any other indent must match that of an open ancestor.
        std::vector<Line>* inside = open.back().Inside;
        if (indent > open.back().Indent) {
            if (inside->empty()) {
                problems.Add(file, number, "the first line must not be indented");
                continue;
            }
            // This pointer into a list stays valid because a list grows only when it is on top of
            // the stack, after the entries for its children were popped.
            open.push_back({indent, &inside->back().Inside});
        } else {
            while (open.back().Indent > indent) open.pop_back();
            // The bottom entry has indent 0 and is never popped. Indents of 0, 4 and 2 fail here:
            // 4 is popped, and 2 does not match the 0 that remains.
            if (open.back().Indent != indent) {
                problems.Add(file, number, "stands under no line above it");
                continue;
            }
        }
        open.back().Inside->push_back(LineReader(file, number, line.substr(indent), problems).Read(indent == 0));
    }
    return top;
}

std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known) {
    std::string_view nearest;
    // Longer words may be further off: 4 letters allow 2 edits, 9 letters allow 4. The distance
    // must also be less than the length of the known name, or a short name would match almost
    // anything. Among equals the first one stays.
    int least = static_cast<int>(wrong.size()) / 3 + 1;
    for (const std::string_view name : known) {
        if (const int distance = Distance(wrong, name); distance <= least && distance < static_cast<int>(name.size())) {
            if (nearest.empty() || distance < least) nearest = name;
            least = distance;
        }
    }
    return nearest.empty() ? std::string() : fmt::format(", did you mean '{}'?", nearest);
}

}  // namespace canvas
