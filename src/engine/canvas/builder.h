// Builds the prototype of one template. It expands the theme's widget kinds until only the engine's built-in kinds
// remain, then parses their settings.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/records/problems.h"
#include "engine/canvas/library.h"

namespace canvas {

class Builder {
public:
    Builder(Library& library, Prototype& to, Problems& problems) : library(library), to(&to), problems(&problems) {}

    void Build(const Line& top);
    void RefreshTexts();  // after a change of language
    void AddAnimation(const Line& line);

private:
    void Add(const Line& line, int parent);
    void AddVaried(const Line& line, const Word& look, int parent);
    std::vector<std::string> LooksFor(const Line& line, const Word& look, Variation& variation);
    void NoteDifferences(Variation& variation, const std::vector<Prototype>& others, std::size_t firstNode,
                         std::size_t firstCell);
    void AddTemplate(const Line& line, int parent);
    bool HoldsItself(std::string_view name, const Spot& at);
    void AddNode(const Line& line, int parent);
    void AddTrack(Animation& to, const Line& line);
    void AddMotion(Animation& to, const Line& line, const Animation& motion);
    Line Rewrite(const WidgetKind& kind, const Line& line);

    void SetWord(int node, const Line& line, const Word& word);
    void SetField(int node, const Word& word, int field, std::uint8_t states, bool isNot);
    void SetContent(int node, const Line& line, const Word& word);
    void SetText(int node, const Given& says);
    void SetValue(int node, const Word& word);
    bool ReadSetting(const Given& says, int field, const Word& word, Setting& setting);
    void ConnectWires();
    void FinishCells(std::size_t first);

    std::uint16_t SlotOf(std::string_view name);
    std::vector<Piece> PiecesOf(const Given& says);

    template <class... Args>
    void Report(const Spot& at, fmt::format_string<Args...> text, const Args&... args) {
        ReportLine(at, fmt::vformat(text, fmt::make_format_args(args...)));
    }
    void ReportLine(const Spot& at, const std::string& message);

    Library& library;
    Prototype* to;
    Problems* problems;
    Spot spot;           // the template line being built
    std::string widget;  // that line's widget kind
    int depth = 0;       // the kinds expanded so far for that line
    int levels = 0;      // the total nesting depth
};

}  // namespace canvas
