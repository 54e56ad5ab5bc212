// Interprets the words of a template line for each widget kind.
#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/language/lines.h"
#include "engine/canvas/tree/node.h"

namespace canvas {

struct EngineKind {
    std::string_view Name;
    Arrange Arranged;
};
constexpr EngineKind EngineKinds[] = {
    {"row", Arrange::Row},     {"column", Arrange::Column}, {"grid", Arrange::Grid},    {"stack", Arrange::Stack},
    {"list", Arrange::Column}, {"label", Arrange::Leaf},    {"picture", Arrange::Leaf}, {"space", Arrange::Leaf},
};

// Boolean words that set a node's Use instead of a field of their own.
struct UseWord {
    std::string_view Name;
    Use Is;
};
constexpr UseWord UseWords[] = {
    {"press", Use::Press}, {"switch", Use::Switch}, {"choose", Use::Choose}, {"drag", Use::Drag}, {"write", Use::Write},
};

struct StateWord {
    std::string_view Name;
    std::uint8_t States = 0;
    bool Not = false;
};
constexpr StateWord StateWords[] = {
    {"on", IsOn, false},
    {"off", IsOn, true},
    {"pressed", IsPressed, false},
    {"disabled", IsDisabled, false},
    {"written", IsWritten, false},
    {"empty", IsWritten, true},
    {"landscape", IsOnLandscape, false},
    {"upright", IsOnLandscape, true},
};

template <class Rows>
auto FindRow(const Rows& rows, std::string_view name) {
    return std::find_if(std::begin(rows), std::end(rows), [&](const auto& row) { return row.Name == name; });
}
inline bool IsEngineKind(std::string_view kind) { return FindRow(EngineKinds, kind) != std::end(EngineKinds); }

// A widget kind that the theme derives from another, or the theme's looks for a built-in kind.
struct WidgetKind {
    std::string Base;  // empty for a built-in kind
    Line Head;
    std::map<std::string, Line, std::less<>> Looks;
    std::set<std::string, std::less<>> Parameters;  // the lower-case {parameters} it uses
};
using WidgetKinds = std::map<std::string, WidgetKind, std::less<>>;

// A bare word is tried as a look, then as a boolean field, then as a picture name.
enum class Meaning { Look, Flag, Picture, Unknown };

class Vocabulary {
public:
    explicit Vocabulary(const WidgetKinds& kinds) : kinds(kinds) {}

    Meaning MeaningOf(std::string_view kind, std::string_view word) const;
    std::string_view ContentFor(std::string_view kind, const Given& says) const;
    std::vector<std::string_view> KnownWords(std::string_view kind) const;
    std::vector<std::string_view> LooksOf(std::string_view kind) const;

private:
    bool Takes(std::string_view kind, std::string_view content) const;

    const WidgetKinds& kinds;
};

}  // namespace canvas
