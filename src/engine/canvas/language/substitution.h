// Substitutes arguments for the lower-case {parameters} of a theme kind, and for the values of an inlined template.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/language/lines.h"

namespace canvas {

// {Done}, {!Done}, {Own ? own : plain}, {Time:00}
struct Expression {
    std::string Name, Yes, No, Format;
    bool IsNegated = false, IsChoice = false;

    static Expression Read(std::string_view text);
    std::string ToText() const;
};

// The first {placeholder} in a text, without its braces, and what stands around it. A brace without an end is plain
// text.
struct Placeholder {
    std::string_view Before, Content, After;

    static std::optional<Placeholder> FindIn(std::string_view text);
};

// The named arguments of a substitution.
struct Arguments {
    std::vector<Word> Words;

    const Word* FindWord(std::string_view name) const;
    const WrittenValue* Find(std::string_view name) const;
    void Set(const std::string& name, const WrittenValue& written, const SourceLocation& at);
};

bool Replace(WrittenValue& written, const Arguments& arguments);  // returns false if the argument was not given
bool Replace(Line& line, const Arguments& arguments);             // returns false if the line must be dropped

// Collects the {Values} of a template, which are capital, or the {parameters} of a kind.
void CollectNames(const Line& line, bool areCapital, std::set<std::string, std::less<>>& names);

// Inserts the children of a widget at its kind's "slot" line, or at the end if there is none.
void InsertAtSlot(std::vector<Line>& lines, const std::vector<Line>& with);
Line* FindNamed(std::vector<Line>& lines, std::string_view name);

bool IsCapital(std::string_view name);  // true for values and templates, false for fields and kinds
bool IsNo(const WrittenValue& written);

}  // namespace canvas
