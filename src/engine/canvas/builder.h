// Makes the prototype of one template: replaces the theme's kinds by what they stand for, until only the engine's own
// are left, and reads their settings.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/problems.h"
#include "engine/canvas/library.h"

namespace canvas {

class Builder {
public:
    Builder(Library& library, Prototype& to, Problems& problems) : library(library), to(&to), problems(&problems) {}

    void Build(const Line& top);
    void Retext();  // after a change of language

    static bool IsEngineKind(std::string_view kind);

private:
    // What a kind was given for its small {names}.
    struct Givens {
        std::vector<Word> Words;
        const Word* FindWord(std::string_view name) const;
        const Given* Find(std::string_view name) const;
        void Set(const std::string& name, const Given& says, const Spot& at);
    };

    void Add(const Line& line, int parent);
    void AddVaried(const Line& line, const Word& look, int parent);
    void AddTemplate(const Line& line, int parent);
    void AddNode(const Line& line, int parent);
    void AddAnimation(const Line& line);
    Line Rewrite(const WidgetKind& kind, const Line& line);

    void SetWord(int node, const Line& line, const Word& word);
    void SetField(int node, const Word& word, int field, std::uint8_t states, bool isNot);
    void SetContent(int node, const Line& line, const Word& word);
    void SetText(int node, const Given& says);
    void SetValue(int node, const Word& word);
    bool ReadSetting(const Given& says, int field, const Word& word, Setting& setting);
    void ConnectWires();
    void FinishCells(std::size_t first);

    // A word that stands alone is a look, a yes/no field or the picture to show, in that order.
    enum class Meaning { Look, Flag, Picture, Unknown };
    Meaning MeaningOf(std::string_view kind, std::string_view word) const;
    bool Takes(std::string_view kind, std::string_view content) const;
    std::string_view ContentFor(std::string_view kind, const Given& says) const;
    std::vector<std::string_view> KnownWords(std::string_view kind) const;
    std::vector<std::string_view> LooksOf(std::string_view kind) const;

    bool Replace(Given& says, const Givens& givens);  // false: nobody gave it
    bool Replace(Line& line, const Givens& givens);
    void SetMissing(const Line& line, Givens& handed) const;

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
    Spot spot;           // of the template's own line that is being built
    std::string widget;  // and its kind
    int depth = 0;       // kinds that were replaced since that line
    int levels = 0;      // all lines round this one
};

}  // namespace canvas
