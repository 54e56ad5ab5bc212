// Builds the prototype of one template. It expands the theme's widget kinds until only the engine's built-in kinds
// remain, then parses their settings.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/records/problems.h"
#include "engine/canvas/language/library.h"

namespace canvas {

// Borrows the library, the prototype and the problems and owns none of them, so all three must
// outlive it. Library makes a builder for a single job and then drops it: Build for a template,
// AddAnimation for a motion, RefreshTexts for a prototype that is already built.
class Builder {
public:
    Builder(Library& library, Prototype& prototype, Problems& problems)
        : library(library), prototype(&prototype), problems(&problems) {}

    void Build(const Line& top);
    // SetTexts redoes the shared texts right after this call and looks at each row's pieces to
    // decide how, so the pieces must be up to date by then.
    void RefreshTexts();  // after a change of language
    // Library::FindMotion takes the front of Animations after this call without a test, so an
    // animation has to be there even if the line has errors.
    void AddAnimation(const Line& line);

private:
    void Add(const Line& line, int parent);
    void AddVaried(const Line& line, const Word& look, int parent);
    std::vector<std::string> LooksFor(const Line& line, const Word& look, Variation& variation);
    void NoteDifferences(Variation& variation, const std::vector<Prototype>& others, std::size_t firstNode,
                         std::size_t firstRule);
    void AddTemplate(const Line& line, int parent);
    std::set<std::string, std::less<>> ValuesOf(std::string_view templateName);
    void Change(Line& copy, const Line& line);
    void AddNestedView(const Line& line, const Arguments& arguments, int parent);
    void AddInlined(const Line& line, const Arguments& arguments, int parent);
    bool IsRecursive(std::string_view name, const SourceLocation& at);
    void AddNode(const Line& line, int parent);
    void AddTrack(Animation& animation, const Line& line);
    void AddCall(Animation& animation, const Line& line);
    void AddMotion(Animation& animation, const Line& line, const Animation& motion);
    Line Expand(const WidgetKind& kind, const Line& line);
    void AddWithField(const Word& word, const WidgetKind& kind, std::string_view kindName, std::vector<Word>& all);

    // A word of a line, the node that the line makes, and the state in which the word applies.
    struct NodeSetting {
        std::uint16_t Node;
        // Borrowed, like the word and the state below, so a setting must not be kept longer than
        // the line it was made from.
        const canvas::Line& Line;
        const canvas::Word& Word;
        const StateWord& State;
    };
    // Static, so that a NodeSetting can refer to it for as long as it likes.
    static constexpr StateWord AnyState{};
    // The table can hold just the setters that need nothing but the setting. SetField and
    // BindField also take a field number, so their signature does not fit.
    struct Setter {
        std::string_view Name;
        void (Builder::*Set)(const NodeSetting&);
    };
    static const Setter Setters[];
    void SetWord(int node, const Line& line, const Word& word);
    void SetBareWord(int node, const Line& line, const Word& word);
    const StateWord* FindState(const Word& word, std::string_view state);
    void SetWhen(const NodeSetting& setting);
    void SetSize(const NodeSetting& setting);
    void SetFontStyle(const NodeSetting& setting);
    void SetContent(const NodeSetting& setting);
    void SetValue(const NodeSetting& setting);
    void SetId(const NodeSetting& setting);
    void SetPage(const NodeSetting& setting);
    void SetRows(const NodeSetting& setting);
    void SetFirstState(const NodeSetting& setting);
    void SetField(const NodeSetting& setting, int field);
    void BindField(const NodeSetting& setting, int field);
    // Among the rules for one field of a node the first is the fallback and the last fitting one
    // wins, so their order matters. Prototype::RulesOf also needs the finished rows sorted by
    // node, then field.
    void AddStateRule(std::uint16_t node, int field, const StateWord& when, const FieldValue& value);
    void SetText(std::uint16_t node, const WrittenValue& written);
    bool ReadFieldValue(const WrittenValue& written, int field, const Word& word, FieldValue& value);
    void CollectDependents();
    void FinishStateRules();

    std::uint16_t SlotOf(std::string_view name);
    std::vector<TextPiece> PiecesOf(const WrittenValue& written);

    // The compiler checks the text against the arguments. They are named references because newer
    // versions of fmt take no temporaries in make_format_args.
    template <class... Args>
    void Report(const SourceLocation& at, fmt::format_string<Args...> text, const Args&... args) {
        ReportLine(at, fmt::vformat(text, fmt::make_format_args(args...)));
    }
    void ReportLine(const SourceLocation& at, const std::string& message);

    Library& library;
    Prototype* prototype;
    Problems* problems;
    SourceLocation location;  // the template line being built
    std::string widget;       // that line's widget kind
    int depth = 0;            // the kinds expanded so far for that line
};

}  // namespace canvas
