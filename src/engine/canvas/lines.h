// The text of templates and themes as a tree of lines, before anybody knows what they mean.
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

struct Spot {
    const std::string* File = nullptr;  // kept by whoever reads the files
    int Line = 0;
};

// What a line says of something.
struct Given {
    enum class Form { Nothing, Bare, Fixed, Key, Value };  // word "text" @key {Value}

    Form As = Form::Nothing;
    std::string Text;

    bool IsGiven() const { return As != Form::Nothing; }
    friend bool operator==(const Given&, const Given&) = default;
};

struct Word {
    std::string Field;  // empty for what stands alone
    Given Says;
    Spot At;
};

struct Line {
    Spot At;
    std::string Kind, Name;
    std::vector<Word> Words;
    std::string Operation, Argument;  // -> Open SettingsScreen
    std::vector<Line> Inside;
    bool IsPrivate = false;  // part of a kind of the theme: nobody outside knows its name
};

std::vector<Line> ReadLines(const std::string& file, std::string_view text, Problems& problems);

// ", did you mean 'quiet'?" or nothing when no name is near.
std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known);

}  // namespace canvas
