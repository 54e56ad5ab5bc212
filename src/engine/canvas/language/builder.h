// Builds the prototype of one template. It expands the theme's widget kinds until only the engine's built-in kinds
// remain, then parses their settings.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/records/problems.h"
#include "engine/canvas/language/library.h"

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
    Line ChangedTemplate(const Line& line);
    void AddNestedView(const Line& line, const Arguments& handed, int parent);
    void AddInlined(const Line& line, Arguments& handed, int parent);
    bool HoldsItself(std::string_view name, const Spot& at);
    void AddNode(const Line& line, int parent);
    void AddTrack(Animation& to, const Line& line);
    void AddCall(Animation& to, const Line& line);
    void AddMotion(Animation& to, const Line& line, const Animation& motion);
    Line Rewrite(const WidgetKind& kind, const Line& line);
    void AddWithField(const Word& word, const WidgetKind& kind, std::string_view kindName, std::vector<Word>& all);

    // A word of a line, the node that the line makes, and the state in which the word applies.
    struct WordOf {
        std::uint16_t Node;
        const Line& In;
        const Word& Is;
        const StateWord& When;
    };
    static constexpr StateWord Always{};
    struct Setter {
        std::string_view Name;
        void (Builder::*Set)(const WordOf&);
    };
    static const Setter Setters[];
    void SetWord(int node, const Line& line, const Word& word);
    void SetBareWord(int node, const Line& line, const Word& word);
    const StateWord* FindState(const Word& word, std::string_view state);
    void SetWhen(const WordOf& setting);
    void SetSize(const WordOf& setting);
    void SetLettering(const WordOf& setting);
    void SetContent(const WordOf& setting);
    void SetValue(const WordOf& setting);
    void SetId(const WordOf& setting);
    void SetPage(const WordOf& setting);
    void SetRows(const WordOf& setting);
    void SetFirstState(const WordOf& setting);
    void SetField(const WordOf& setting, int field);
    void BindField(const WordOf& setting, int field);
    void AddCell(std::uint16_t node, int field, const StateWord& when, const Setting& value);
    void SetText(std::uint16_t node, const Given& says);
    bool ReadSetting(const Given& says, int field, const Word& word, Setting& setting);
    void ConnectWires();
    void FinishCells();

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
};

}  // namespace canvas
