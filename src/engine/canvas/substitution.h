// Puts what a line says in the place of the small {names} in a kind of the theme, or of the values in a template that
// is pasted.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/lines.h"

namespace canvas {

// {Done}, {!Done}, {Own ? own : plain}, {Time:00}
struct Expression {
    std::string Name, Yes, No, Format;
    bool Not = false, Chooses = false;

    static Expression Read(std::string_view text);
    std::string Written() const;
};

// What was given, by name.
struct Givens {
    std::vector<Word> Words;

    const Word* FindWord(std::string_view name) const;
    const Given* Find(std::string_view name) const;
    void Set(const std::string& name, const Given& says, const Spot& at);
};

bool Replace(Given& says, const Givens& givens);  // false: nobody gave it
bool Replace(Line& line, const Givens& givens);   // false: it is left out

// A template that is pasted knows only the values that it was handed.
void SetMissing(const Line& line, Givens& handed);

// What the user of a kind put inside goes where the kind says "slot", else to the end.
void FillSlot(std::vector<Line>& lines, const std::vector<Line>& with);
Line* FindNamed(std::vector<Line>& lines, std::string_view name);

bool IsCapital(std::string_view name);  // values and templates, not fields and kinds
bool IsNo(const Given& says);

}  // namespace canvas
