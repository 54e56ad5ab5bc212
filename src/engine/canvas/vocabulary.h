// What the words of a line mean to a kind of widget.
#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/lines.h"
#include "engine/canvas/node.h"

namespace canvas {

struct EngineKind {
    std::string_view Name;
    Arrange Arranged;
};
constexpr EngineKind EngineKinds[] = {
    {"row", Arrange::Row},     {"column", Arrange::Column}, {"grid", Arrange::Grid},    {"stack", Arrange::Stack},
    {"list", Arrange::Column}, {"label", Arrange::Leaf},    {"picture", Arrange::Leaf}, {"space", Arrange::Leaf},
};

// Yes/no words that are more than one field.
struct UseWord {
    std::string_view Name;
    Use Is;
};
constexpr UseWord UseWords[] = {
    {"press", Use::Press}, {"switch", Use::Switch}, {"choose", Use::Choose}, {"drag", Use::Drag}, {"write", Use::Write},
};

struct StateWord {
    std::string_view Name;
    std::uint8_t States;
    bool Not;
};
constexpr StateWord StateWords[] = {
    {"on", IsOn, false},           {"off", IsOn, true},
    {"pressed", IsPressed, false}, {"disabled", IsDisabled, false},
    {"written", IsWritten, false}, {"empty", IsWritten, true},
};

template <class Rows>
auto FindRow(const Rows& rows, std::string_view name) {
    return std::find_if(std::begin(rows), std::end(rows), [&](const auto& row) { return row.Name == name; });
}
inline bool IsEngineKind(std::string_view kind) { return FindRow(EngineKinds, kind) != std::end(EngineKinds); }

// A kind of widget that the theme makes from another one, or looks of one that the engine knows.
struct WidgetKind {
    std::string Base;  // empty: the engine's own
    Line Head;
    std::map<std::string, Line, std::less<>> Looks;
    std::set<std::string, std::less<>> Parameters;  // the small {names} it uses
};
using WidgetKinds = std::map<std::string, WidgetKind, std::less<>>;

// A word that stands alone is a look, a yes/no field or the picture to show, in that order.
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
