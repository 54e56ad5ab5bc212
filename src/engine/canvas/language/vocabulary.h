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
    LayoutKind Layout;
};
constexpr EngineKind EngineKinds[] = {
    {"row", LayoutKind::Row},      {"column", LayoutKind::Column}, {"grid", LayoutKind::Grid},
    {"stack", LayoutKind::Stack},  {"list", LayoutKind::Column},   {"label", LayoutKind::Leaf},
    {"picture", LayoutKind::Leaf}, {"space", LayoutKind::Leaf},
};

// Boolean words that set what control a node is, instead of a field of their own.
struct ControlWord {
    std::string_view Name;
    ControlKind Control;
};
constexpr ControlWord ControlWords[] = {
    {"press", ControlKind::Button}, {"switch", ControlKind::Switch},   {"choose", ControlKind::Tab},
    {"drag", ControlKind::Slider},  {"write", ControlKind::TextField},
};

struct StateWord {
    std::string_view Name;
    std::uint8_t States = 0;
    bool IsNegated = false;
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
    std::string_view ContentFor(std::string_view kind, const WrittenValue& written) const;
    std::vector<std::string_view> KnownWords(std::string_view kind) const;
    std::vector<std::string_view> LooksOf(std::string_view kind) const;

private:
    bool Takes(std::string_view kind, std::string_view content) const;

    const WidgetKinds& kinds;
};

}  // namespace canvas
