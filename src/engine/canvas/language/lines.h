// Parses template and theme files into a tree of lines, without interpreting them.
//
//     popup OfflinePopup @offline.title       kind, name, words
//       picture clock size=170                what is indented deeper lies inside
//       button big @retry -> Close            an operation
#pragma once

#include <string>
#include <string_view>
#include <vector>

class Problems;

namespace canvas {

struct SourceLocation {
    const std::string* File = nullptr;  // owned by the caller of ReadTopLines
    int Line = 0;
};

// "screens.ui:4  Quiz", as at the beginning of each message about a template.
std::string LocationText(const SourceLocation& at, std::string_view templateName);

// A value as it is written in a line.
struct WrittenValue {
    enum class Notation { Nothing, Word, Text, Key, Placeholder };  // word "text" @key {Value}

    Notation Type = Notation::Nothing;
    std::string Text;

    bool IsGiven() const { return Type != Notation::Nothing; }
    friend bool operator==(const WrittenValue&, const WrittenValue&) = default;
};

struct Word {
    std::string Field;  // empty for a word without "field="
    WrittenValue Value;
    SourceLocation Location;
};

struct Line {
    SourceLocation Location;
    std::string Kind, Name;
    std::vector<Word> Words;
    std::string Operation, Argument;  // -> Open SettingsScreen
    std::vector<Line> Children;
    bool IsPrivate = false;  // comes from a theme kind, so its name is hidden from templates
};

// A line at the left edge. What stands inside it is read when it is first needed, because a session shows only a part
// of all templates.
struct TopLine {
    canvas::Line Line;
    std::string_view UnreadText;  // the text inside it
    bool IsChangedCopy = false;   // a template with the changes that another one makes to it
};

std::vector<TopLine> ReadTopLines(const std::string& file, std::string_view text, Problems& problems);
void ReadChildren(TopLine& top, Problems& problems);

}  // namespace canvas
