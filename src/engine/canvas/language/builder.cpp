#include "engine/canvas/language/builder.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <tuple>
#include <utility>

#include "base/text/did_you_mean.h"
#include "base/text/text.h"
#include "engine/canvas/language/substitution.h"
#include "engine/canvas/language/texts.h"
#include "engine/canvas/tree/theme.h"
#include "engine/draw/picture.h"

namespace canvas {

void Builder::ReportLine(const Spot& at, const std::string& message) {
    const Spot& place = spot.File ? spot : at;
    std::string line = fmt::format("{}:{}  {}", *place.File, place.Line, to->Name);
    if (!widget.empty()) line += " " + widget;
    line += ": " + message;
    if (at.File && (at.File != place.File || at.Line != place.Line)) line += fmt::format(" ({}:{})", *at.File, at.Line);
    problems->Add({}, 0, "{}", line);
}

// --- lines

void Builder::Build(const Line& top) {
    to->Name = top.Name;
    to->Kind = top.Kind;
    to->At = top.At;
    if (to->Class) {
        for (const ViewClass::Member& value : to->Class->Values) to->Slots.push_back(value.Name);
    }
    Line root = top;
    std::erase_if(root.Inside, [](const Line& line) { return line.Kind == "animate"; });
    Add(root, -1);
    for (const Line& line : top.Inside) {
        if (line.Kind == "animate") AddAnimation(line);
    }
    spot = top.At;
    widget.clear();
    FinishCells();
    for (const auto& [node, slot] : to->Values) {
        Node& shows = to->Nodes[node];
        const bool isBar = shows.Used == Use::None || shows.Used == Use::Drag || shows.Used == Use::Press;
        if (isBar) shows.Fill = std::max(shows.Fill, 0.0f);
    }
    // A button without an operation has no press effect. Listening to Clicked turns it back into a button.
    for (Node& node : to->Nodes) {
        const bool acts = std::ranges::find(to->Events, node.Number, &EventRow::Node) != to->Events.end();
        if (node.Used == Use::Press && !acts) node.Used = Use::None;
    }

    ConnectWires();
}

void Builder::RefreshTexts() {
    spot = to->At;
    for (TextRow& row : to->Texts) {
        if (row.Says.As == Given::Form::Key) row.Pieces = PiecesOf(row.Says);
    }
    ConnectWires();
}

// Builds the table from each value slot to everything that depends on it.
void Builder::ConnectWires() {
    to->Wires.clear();
    for (std::size_t i = 0; i < to->Texts.size(); ++i) {
        for (const Piece& piece : to->Texts[i].Pieces) {
            if (piece.Slot != None) to->Wires.push_back({piece.Slot, Wire::To::Text, static_cast<std::uint16_t>(i)});
        }
    }
    for (std::size_t i = 0; i < to->Fields.size(); ++i) {
        to->Wires.push_back({to->Fields[i].Slot, Wire::To::Field, static_cast<std::uint16_t>(i)});
    }
    for (std::size_t i = 0; i < to->Variations.size(); ++i) {
        const std::uint16_t slot = to->Variations[i].Slot;
        if (slot != None) to->Wires.push_back({slot, Wire::To::Variation, static_cast<std::uint16_t>(i)});
    }
    for (std::size_t i = 0; i < to->Values.size(); ++i) {
        to->Wires.push_back({to->Values[i].second, Wire::To::Value, static_cast<std::uint16_t>(i)});
    }
    for (std::size_t i = 0; i < to->Inner.size(); ++i) {
        for (const InnerRow::Handed& handed : to->Inner[i].Values) {
            for (const Piece& piece : handed.Pieces) {
                if (piece.Slot != None)
                    to->Wires.push_back({piece.Slot, Wire::To::Inner, static_cast<std::uint16_t>(i)});
            }
        }
    }
    std::sort(to->Wires.begin(), to->Wires.end(), [](const Wire& a, const Wire& b) {
        return std::tuple(a.Slot, a.Goes, a.Row) < std::tuple(b.Slot, b.Goes, b.Row);
    });
}

static void TakeWord(const Word& word, bool isArgument, Arguments& arguments, Line& line) {
    if (isArgument) {
        arguments.Set(word.Field, word.Says, word.At);
    } else {
        line.Words.push_back(word);
    }
}

static void TakeOperation(Line& to, const Line& from) {
    if (from.Operation.empty()) return;
    to.Operation = from.Operation;
    to.Argument = from.Argument;
}

void Builder::Add(const Line& line, int parent) {
    const Spot outerSpot = spot;
    const std::string outerWidget = widget;
    if (!line.IsPrivate && line.At.File != nullptr && depth == 0) {
        spot = line.At;
        widget = line.Kind;
    }
    const auto look =
        std::find_if(line.Words.begin(), line.Words.end(), [](const Word& w) { return w.Field == "look"; });

    if (look != line.Words.end()) {
        AddVaried(line, *look, parent);
    } else if (IsCapital(line.Kind)) {
        AddTemplate(line, parent);
    } else if (const auto kind = library.kinds.find(line.Kind);
               kind != library.kinds.end() && !kind->second.Base.empty()) {
        ++depth;
        Add(Rewrite(kind->second, line), parent);
        --depth;
    } else if (IsEngineKind(line.Kind)) {
        const int outerDepth = depth;
        depth = 0;
        AddNode(line, parent);
        depth = outerDepth;
    } else {
        std::vector<std::string_view> names;
        for (const auto& entry : library.kinds) names.push_back(entry.first);
        for (const EngineKind& row : EngineKinds) names.push_back(row.Name);
        Report(line.At, "there is no widget '{}'{}", line.Kind, DidYouMean(line.Kind, names));
    }
    spot = outerSpot;
    widget = outerWidget;
}

// Expands one level: returns the line rewritten in terms of the kind's base kind.
Line Builder::Rewrite(const WidgetKind& kind, const Line& line) {
    Line next = line;
    next.Kind = kind.Base;
    next.Words.clear();
    next.Inside = kind.Head.Inside;
    if (next.Operation.empty()) TakeOperation(next, kind.Head);

    Arguments arguments;
    for (const Word& word : kind.Head.Words) {
        // size={size} forwards the caller's argument; size=100 sets its default.
        const bool isItself = word.Says.As == Given::Form::Value && word.Says.Text == word.Field;
        const bool handsOn = isItself || word.Says.Text.find("{" + word.Field + "}") != std::string::npos;
        TakeWord(word, !handsOn && kind.Parameters.contains(word.Field), arguments, next);
    }
    std::vector<Word> own;
    for (const Word& word : line.Words) AddWithField(word, kind, line.Kind, own);
    for (const Word& word : own) TakeWord(word, kind.Parameters.contains(word.Field), arguments, next);

    // A parameter may be made from another one: deep=button-{hue}.
    for (Word& word : arguments.Words) {
        if (word.Says.As == Given::Form::Bare && word.Says.Text.find('{') != std::string::npos)
            Replace(word.Says, arguments);
    }
    std::erase_if(next.Words, [&](Word& word) { return !Replace(word.Says, arguments); });
    std::erase_if(next.Inside, [&](Line& inside) { return !Replace(inside, arguments); });
    FillSlot(next.Inside, line.Inside);
    return next;
}

// Adds the word with the field that it stands for, if it has none. Instead of a look, the words of the look are added.
void Builder::AddWithField(const Word& word, const WidgetKind& kind, std::string_view kindName,
                           std::vector<Word>& all) {
    const Given& says = word.Says;
    if (!word.Field.empty()) return all.push_back(word);
    if (says.As != Given::Form::Bare) {
        return all.push_back({std::string(library.words.ContentFor(kindName, says)), says, word.At});
    }
    if (const auto look = kind.Looks.find(says.Text); look != kind.Looks.end()) {
        for (const Word& inside : look->second.Words) AddWithField(inside, kind, kindName, all);
        return;
    }
    const Meaning meaning = library.words.MeaningOf(kindName, says.Text);
    if (meaning == Meaning::Flag && kind.Parameters.contains(says.Text)) {
        all.push_back({says.Text, {Given::Form::Bare, "yes"}, word.At});
    } else if (meaning == Meaning::Picture) {
        all.push_back({"picture", says, word.At});
    } else {
        all.push_back(word);
    }
}

void Builder::AddTemplate(const Line& line, int parent) {
    if (!library.Has(line.Kind)) {
        Report(line.At, "there is no template '{}'{}", line.Kind, DidYouMean(line.Kind, library.Names()));
        return;
    }
    if (HoldsItself(line.Kind, line.At)) return;
    Arguments handed;
    Line settings = line;  // without the values, which are handed to the template
    std::erase_if(settings.Words, [&](const Word& word) {
        const bool isValue = IsCapital(word.Field);
        if (isValue) handed.Set(word.Field, word.Says, word.At);
        return isValue;
    });
    const bool isView = library.ClassOf(line.Kind) != nullptr;
    isView ? AddNestedView(settings, handed, parent) : AddInlined(settings, handed, parent);
}

// The named template with the changes that stand inside the line that uses it.
Line Builder::ChangedTemplate(const Line& line) {
    Line copy = library.ReadWhole(line.Kind, *problems);
    std::vector<Line> inside;
    for (const Line& change : line.Inside) {
        if (change.Kind[0] != '.') {
            inside.push_back(change);
        } else if (Line* part = FindNamed(copy.Inside, std::string_view(change.Kind).substr(1))) {
            part->Words.insert(part->Words.end(), change.Words.begin(), change.Words.end());
            part->Inside.insert(part->Inside.end(), change.Inside.begin(), change.Inside.end());
            TakeOperation(*part, change);
        } else {
            spot = change.At;
            Report(change.At, "nothing in {} is called '{}'", line.Kind, change.Kind.substr(1));
        }
    }
    if (!inside.empty()) FillSlot(copy.Inside, inside);
    return copy;
}

// A template with a class becomes a nested view, inside a wrapper node that has the line's settings.
void Builder::AddNestedView(const Line& line, const Arguments& handed, int parent) {
    InnerRow row{.Node = static_cast<std::uint16_t>(to->Nodes.size()), .Template = line.Kind, .At = line.At};
    if (!line.Inside.empty()) {
        row.Template = fmt::format("{}@{}:{}", line.Kind, *line.At.File, line.At.Line);
        library.templates[row.Template] = {ChangedTemplate(line), {}};
    }
    for (const Word& word : handed.Words) row.Values.push_back({word.Field, word.Says, PiecesOf(word.Says)});
    Line frame = line;
    frame.Kind = "stack";
    frame.Operation.clear();
    frame.Inside.clear();
    ++depth;
    Add(frame, parent);
    --depth;
    to->Inner.push_back(std::move(row));
}

// Any other template is copied into this one.
void Builder::AddInlined(const Line& line, Arguments& handed, int parent) {
    Line copy = ChangedTemplate(line);
    // drop the template's attributes
    std::erase_if(copy.Words, [](const Word& word) { return IsCapital(word.Field); });
    std::erase_if(copy.Inside, [](const Line& part) { return part.Kind == "animate"; });
    copy.Words.insert(copy.Words.end(), line.Words.begin(), line.Words.end());
    copy.Name = line.Name;
    TakeOperation(copy, line);
    SetMissing(copy, handed);
    if (!Replace(copy, handed)) return;
    ++depth;
    library.buildStack.push_back(line.Kind);
    Add(copy, parent);
    library.buildStack.pop_back();
    --depth;
}

// Reports a template that includes itself, which would recurse forever.
bool Builder::HoldsItself(std::string_view name, const Spot& at) {
    const bool holds = std::ranges::find(library.buildStack, name) != library.buildStack.end();
    if (holds) Report(at, "'{}' is made from itself", name);
    return holds;
}

// Builds the line once per look and records the differences, so that the look can change at runtime.
void Builder::AddVaried(const Line& line, const Word& look, int parent) {
    Variation variation{.Node = static_cast<std::uint16_t>(to->Nodes.size())};
    const std::vector<std::string> looks = LooksFor(line, look, variation);
    if (looks.empty()) return;
    const auto with = [&](const std::string& name) {
        Line varied = line;
        std::erase_if(varied.Words, [](const Word& word) { return word.Field == "look"; });
        if (!name.empty()) varied.Words.insert(varied.Words.begin(), Word{{}, {Given::Form::Bare, name}, look.At});
        return varied;
    };

    const Prototype before = *to;
    const std::size_t firstNode = to->Nodes.size(), firstCell = to->Cells.size();
    Add(with(looks[0]), parent);
    variation.Choices.push_back({looks[0], {}});

    // A look whose widgets differ from the first look's cannot be switched to.
    std::vector<Prototype> others;
    Problems unheard;  // discarded: already reported for the first look
    for (std::size_t i = 1; i < looks.size(); ++i) {
        Prototype other = before;
        Prototype* const own = std::exchange(to, &other);
        Problems* const heard = std::exchange(problems, problems->Any() ? &unheard : problems);
        Add(with(looks[i]), parent);
        to = own;
        problems = heard;
        if (other.Nodes.size() == to->Nodes.size() && other.Cells.size() == to->Cells.size() &&
            other.Texts.size() == to->Texts.size()) {
            others.push_back(std::move(other));
            variation.Choices.push_back({looks[i], {}});
        } else if (variation.Says.Chooses) {
            Report(look.At, "looks '{}' and '{}' differ in more than fields", looks[0], looks[1]);
        }
    }
    NoteDifferences(variation, others, firstNode, firstCell);
    to->Variations.push_back(std::move(variation));
}

// The looks that the line may take, starting with the initial one.
std::vector<std::string> Builder::LooksFor(const Line& line, const Word& look, Variation& variation) {
    if (look.Says.As == Given::Form::Value) {
        variation.Says = Expression::Read(look.Says.Text);
        variation.Slot = SlotOf(variation.Says.Name);
        if (variation.Says.Chooses) return {variation.Says.No, variation.Says.Yes};
    }
    const std::vector<std::string_view> known = library.words.LooksOf(line.Kind);
    std::vector<std::string> looks{""};
    looks.insert(looks.end(), known.begin(), known.end());
    if (look.Says.As != Given::Form::Value) {
        const auto first = std::find(looks.begin(), looks.end(), look.Says.Text);
        if (first == looks.end()) {
            Report(look.At, "{} has no look '{}'{}", line.Kind, look.Says.Text, DidYouMean(look.Says.Text, known));
            return {};
        }
        std::iter_swap(looks.begin(), first);
    }
    return looks;
}

// Each field that is not the same with all looks gets a cell that knows its value for each of them.
void Builder::NoteDifferences(Variation& variation, const std::vector<Prototype>& others, std::size_t firstNode,
                              std::size_t firstCell) {
    const auto differs = [&](const Setting& own, const auto& settingIn) {
        return std::any_of(others.begin(), others.end(),
                           [&](const Prototype& other) { return settingIn(other) != own; });
    };
    const auto vary = [&](std::size_t number, const auto& settingIn) {
        Cell& cell = to->Cells[number];
        cell.Variation = static_cast<std::uint16_t>(to->Variations.size());
        cell.Place = static_cast<std::uint16_t>(variation.Cells.size());
        variation.Cells.push_back(static_cast<std::uint16_t>(number));
        variation.Choices[0].Settings.push_back(cell.Says);
        for (std::size_t i = 0; i < others.size(); ++i) {
            variation.Choices[i + 1].Settings.push_back(settingIn(others[i]));
        }
    };
    for (std::size_t i = firstCell; i < to->Cells.size(); ++i) {
        const auto settingIn = [&](const Prototype& other) { return other.Cells[i].Says; };
        const bool isFree = to->Cells[i].Variation == None;  // otherwise a nested variation owns it
        if (isFree && differs(to->Cells[i].Says, settingIn)) vary(i, settingIn);
    }
    for (std::size_t i = firstNode; i < to->Nodes.size(); ++i) {
        for (int field = 0; field < static_cast<int>(FieldRows().size()); ++field) {
            const auto settingIn = [&](const Prototype& other) { return Get(other.Nodes[i], field); };
            const Setting own = settingIn(*to);
            // "face" and "picture" are one value. A second cell would replace what the states of the first have chosen.
            const auto isOtherName = [&](const Cell& cell) {
                return cell.Node == i && cell.Field != field &&
                       FieldRows()[cell.Field].Offset == FieldRows()[field].Offset;
            };
            if (!differs(own, settingIn) || std::ranges::any_of(to->Cells, isOtherName)) continue;
            to->Cells.push_back({.Node = static_cast<std::uint16_t>(i),
                                 .Owner = None,
                                 .Field = static_cast<std::uint8_t>(field),
                                 .Says = own});
            vary(to->Cells.size() - 1, settingIn);
        }
    }
}

void Builder::AddNode(const Line& line, int parent) {
    const int index = static_cast<int>(to->Nodes.size());
    to->Nodes.emplace_back();
    to->Lines.push_back(spot);
    Node& node = to->Nodes.back();
    node.Number = static_cast<std::uint16_t>(index);
    node.Arranged = FindRow(EngineKinds, line.Kind)->Arranged;
    if (line.Kind == "space") node.Grow = 1;
    if (line.Kind == "label") {
        const Lettering* body = library.theme.Values().Letters.Find("body");
        node.LetterSize = body ? static_cast<std::int16_t>(body->Size) : 34;
        node.Weight = body ? static_cast<std::int16_t>(body->Weight) : 600;
    }
    if (parent >= 0) to->Nodes[static_cast<std::size_t>(parent)].Add(node);
    if (!line.IsPrivate && !line.Name.empty()) to->Names.push_back({line.Name, node.Number});

    for (const Word& word : line.Words) SetWord(index, line, word);
    if (!line.Operation.empty()) {
        to->Events.push_back({static_cast<std::uint16_t>(index), line.Operation, line.Argument, line.At});
        if (to->Nodes[static_cast<std::size_t>(index)].Used == Use::None) {
            to->Nodes[static_cast<std::size_t>(index)].Used = Use::Press;
        }
    }
    for (const Line& inside : line.Inside) Add(inside, index);
}

// --- settings

// The words that are more than one field, or none.
const Builder::Setter Builder::Setters[] = {
    {"when", &Builder::SetWhen},          {"size", &Builder::SetSize},   {"type", &Builder::SetLettering},
    {"text", &Builder::SetContent},       {"value", &Builder::SetValue}, {"id", &Builder::SetId},
    {"page", &Builder::SetPage},          {"each", &Builder::SetRows},   {"open", &Builder::SetFirstState},
    {"pressed", &Builder::SetFirstState},
};

void Builder::SetWord(int index, const Line& line, const Word& word) {
    if (word.Field.empty()) return SetBareWord(index, line, word);
    if (IsCapital(word.Field)) {
        if (index > 0) Report(word.At, "'{}' would be handed to a template, but {} is none", word.Field, line.Kind);
        return;  // an attribute of the whole template
    }
    // field.state=value
    const std::size_t dot = std::min(word.Field.find('.'), word.Field.size());
    const std::string_view name = std::string_view(word.Field).substr(0, dot);
    const StateWord* const when = dot < word.Field.size() ? FindState(word, word.Field.substr(dot + 1)) : &Always;
    if (!when) return;

    Node& node = to->Nodes[static_cast<std::size_t>(index)];
    const WordOf setting{static_cast<std::uint16_t>(index), line, word, *when};
    if (const auto setter = FindRow(Setters, name); setter != std::end(Setters)) {
        (this->*setter->Set)(setting);
    } else if (const auto use = FindRow(UseWords, name); use != std::end(UseWords)) {
        if (!IsNo(word.Says)) node.Used = use->Is;
    } else if (const int field = FieldNumber(name); field >= 0) {
        SetField(setting, field);
        if (name == "across" && node.Across) node.Arranged = Arrange::Row;
        if (name == "columns" && node.Columns > 0) node.Arranged = Arrange::Grid;
    } else {
        Report(word.At, "'{}' is no field{}", name, DidYouMean(name, library.words.KnownWords(line.Kind)));
    }
}

void Builder::SetBareWord(int index, const Line& line, const Word& word) {
    const Given& says = word.Says;
    if (says.As != Given::Form::Bare) return SetContent({static_cast<std::uint16_t>(index), line, word, Always});
    switch (library.words.MeaningOf(line.Kind, says.Text)) {
        case Meaning::Look:
            for (const Word& inside : library.kinds.find(line.Kind)->second.Looks.find(says.Text)->second.Words) {
                SetWord(index, line, inside);
            }
            return;
        case Meaning::Flag:
            return SetWord(index, line, {says.Text, {Given::Form::Bare, "yes"}, word.At});
        case Meaning::Picture:
            return SetWord(index, line, {"picture", says, word.At});
        case Meaning::Unknown:
            break;
    }
    Report(word.At, "'{}' is no look or field{}", says.Text,
           DidYouMean(says.Text, library.words.KnownWords(line.Kind)));
}

// Returns null and reports it if there is no such state.
const StateWord* Builder::FindState(const Word& word, std::string_view state) {
    const StateWord* const found = FindRow(StateWords, state);
    if (found != std::end(StateWords)) return found;
    std::vector<std::string_view> names;
    for (const StateWord& known : StateWords) names.push_back(known.Name);
    Report(word.At, "'{}' is no state{}", state, DidYouMean(state, names));
    return nullptr;
}

void Builder::SetWhen(const WordOf& setting) {
    const StateWord* const when = FindState(setting.Is, setting.Is.Says.Text);
    if (!when) return;
    to->Nodes[setting.Node].FitsState = false;
    AddCell(setting.Node, FieldNumber("when"), *when, SettingOf(true));
}

void Builder::SetSize(const WordOf& setting) {
    if (setting.In.Kind == "label") return SetField(setting, FieldNumber("letters"));
    const auto parts = Split(setting.Is.Says.Text);
    for (const std::string_view side : {"width", "height"}) {
        Word one = setting.Is;
        if (one.Says.As == Given::Form::Bare) one.Says.Text = side == "width" ? parts.front() : parts.back();
        SetField({setting.Node, setting.In, one, setting.When}, FieldNumber(side));
    }
}

void Builder::SetLettering(const WordOf& setting) {
    const std::string& name = setting.Is.Says.Text;
    const Lettering* letters = library.theme.Values().Letters.Find(name);
    if (!letters) return Report(setting.Is.At, "the theme has no letters '{}'", name);
    to->Nodes[setting.Node].LetterSize = static_cast<std::int16_t>(letters->Size);
    to->Nodes[setting.Node].Weight = static_cast<std::int16_t>(letters->Weight);
}

void Builder::SetId(const WordOf& setting) { to->Ids.push_back({setting.Is.Says.Text, setting.Node}); }

void Builder::SetPage(const WordOf& setting) { to->Pages.emplace_back(setting.Node, setting.Is.Says.Text); }

void Builder::SetFirstState(const WordOf& setting) {
    if (!IsNo(setting.Is.Says)) to->Nodes[setting.Node].States |= setting.Is.Field == "open" ? IsOn : IsPressed;
}

// The template of a list's rows.
void Builder::SetRows(const WordOf& setting) {
    const Word& word = setting.Is;
    const std::string& row = word.Says.Text;
    if (HoldsItself(row, word.At)) return;
    to->Inner.push_back({.Node = setting.Node, .Template = row, .IsList = true, .Values = {}, .At = word.At});
    if (!library.Has(row)) Report(word.At, "there is no template '{}'{}", row, DidYouMean(row, library.Names()));
}

void Builder::SetField(const WordOf& setting, int field) {
    const Word& word = setting.Is;
    if (word.Says.As == Given::Form::Value) return BindField(setting, field);
    Setting value;
    if (!ReadSetting(word.Says, field, word, value)) return;
    if (setting.When.States) {
        AddCell(setting.Node, field, setting.When, value);
    } else {
        Put(to->Nodes[setting.Node], field, value);
    }
}

void Builder::BindField(const WordOf& setting, int field) {
    const Word& word = setting.Is;
    if (setting.When.States) return Report(word.At, "a value cannot depend on a state: use a look");
    const Expression e = Expression::Read(word.Says.Text);
    FieldBinding binding{.Slot = SlotOf(e.Name),
                         .Node = setting.Node,
                         .Field = static_cast<std::uint8_t>(field),
                         .Not = e.Not,
                         .Chooses = e.Chooses};
    if (FieldRows()[field].Is == Form::Truth && !e.Chooses) {
        binding.Chooses = true;
        binding.Yes = SettingOf(true);
        binding.No = SettingOf(false);
    } else if (e.Chooses) {
        // Without an else the field keeps what it has.
        binding.No = Get(to->Nodes[setting.Node], field);
        if (!ReadSetting({Given::Form::Bare, e.Yes}, field, word, binding.Yes)) return;
        if (!e.No.empty() && !ReadSetting({Given::Form::Bare, e.No}, field, word, binding.No)) return;
    }
    binding.Pattern = e.Format;
    to->Fields.push_back(std::move(binding));
}

void Builder::AddCell(std::uint16_t node, int field, const StateWord& when, const Setting& value) {
    to->Cells.push_back({.Node = node,
                         .Field = static_cast<std::uint8_t>(field),
                         .States = when.States,
                         .Not = when.Not,
                         .Says = value});
}

// Also reports unknown pictures, since a misspelled look is taken for a picture name.
bool Builder::ReadSetting(const Given& says, int field, const Word& word, Setting& setting) {
    const bool isPicture = FieldRows()[field].Is == Form::Picture && !says.Text.empty() && says.Text != "none";
    if (isPicture && library.knowsPictures && !library.pictures.Has(says.Text)) {
        Report(word.At, "'{}' is no picture, look or field{}", says.Text,
               DidYouMean(says.Text, library.words.KnownWords(widget)));
    }
    std::string fault;
    if (FieldRows()[field].Is == Form::Moves) {
        setting = SettingOf(library.MovesNumber(says.Text, fault));
    } else {
        fault = library.settings.Read(says.Text, field, setting);
    }
    if (!fault.empty()) Report(word.At, "{}", fault);
    return fault.empty();
}

void Builder::SetContent(const WordOf& setting) {
    if (setting.In.Kind == "label") {
        SetText(setting.Node, setting.Is.Says);
    } else if (setting.In.Kind == "picture") {
        SetField(setting, FieldNumber("picture"));
    } else {
        Report(setting.Is.At, "{} shows no text", setting.In.Kind);
    }
}

void Builder::SetText(std::uint16_t node, const Given& says) {
    std::erase_if(to->Texts, [&](const TextRow& row) { return row.Node == node; });
    to->Texts.push_back({.Node = node, .Says = says, .Pieces = PiecesOf(says)});
}

// Sets or binds the value of a bar, switch, slider or text field. The binding is two-way.
void Builder::SetValue(const WordOf& setting) {
    Node& node = to->Nodes[setting.Node];
    const Given& says = setting.Is.Says;
    if (says.As == Given::Form::Value) {
        to->Values.emplace_back(setting.Node, SlotOf(Expression::Read(says.Text).Name));
    } else if (float fill = 0; FromText(says.Text, fill)) {
        node.Fill = fill;
    } else if (!IsNo(says)) {
        node.States |= IsOn;
    }
}

std::uint16_t Builder::SlotOf(std::string_view name) {
    const int known = to->FindSlot(name);
    if (known >= 0) {
        if (to->Class) library.used.insert(fmt::format("{}.{}", to->Class->Name, name));
        return static_cast<std::uint16_t>(known);
    }
    if (to->Class) {
        Report(spot, "{} has no value '{}'{}", to->Class->Name, name,
               DidYouMean(name, {to->Slots.begin(), to->Slots.end()}));
    }
    to->Slots.emplace_back(name);
    return static_cast<std::uint16_t>(to->Slots.size() - 1);
}

std::vector<Piece> Builder::PiecesOf(const Given& says) {
    std::vector<Piece> pieces;
    const auto addValue = [&](Expression e) {
        const std::uint16_t slot = SlotOf(e.Name);
        pieces.push_back({.Fixed = {}, .Slot = slot, .Says = std::move(e)});
    };
    if (says.As == Given::Form::Value) {
        addValue(Expression::Read(says.Text));
        return pieces;
    }
    std::string_view text = says.Text;
    if (says.As == Given::Form::Key) {
        const std::string* found = library.texts ? library.texts->Find(says.Text) : nullptr;
        if (found) text = *found;
    }
    const auto addFixed = [&](std::string_view fixed) {
        if (!fixed.empty()) pieces.push_back({.Fixed = std::string(fixed)});
    };
    while (std::optional<Placeholder> found = Placeholder::FindIn(text)) {
        // In a translation, ${points} refers to the value Points.
        const bool isOfTable = found->Before.ends_with('$');
        if (isOfTable) found->Before.remove_suffix(1);
        addFixed(found->Before);
        Expression e = Expression::Read(found->Inside);
        if (isOfTable && !e.Name.empty())
            e.Name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(e.Name[0])));
        addValue(std::move(e));
        text = found->After;
    }
    if (!pieces.empty()) addFixed(text);
    return pieces;
}

// Adds a default cell for each state-dependent field, and gives each cell the node whose state it follows.
void Builder::FinishCells() {
    for (std::size_t i = 0; i < to->Cells.size(); ++i) {
        Cell& cell = to->Cells[i];
        if (!cell.States) continue;
        const bool isOfScreen = cell.States == IsOnLandscape;
        const Node* owner = &to->Nodes[isOfScreen ? 0 : cell.Node];
        while (owner && !isOfScreen && owner->Used == Use::None) owner = owner->Parent();
        to->FollowsScreen |= isOfScreen;
        if (!owner) {
            Report(spot, "a state needs a button, switch, tab or field round it");
            cell.States = 0;
            continue;
        }
        cell.Owner = owner->Number;
        const bool hasBase = std::any_of(to->Cells.begin(), to->Cells.end(), [&](const Cell& other) {
            return other.Node == cell.Node && other.Field == cell.Field && !other.States;
        });
        if (!hasBase) {
            const Cell base{
                .Node = cell.Node, .Owner = None, .Field = cell.Field, .Says = Get(to->Nodes[cell.Node], cell.Field)};
            to->Cells.push_back(base);
        }
    }
    // Variations refer to cells by index, so the indices are remapped after sorting.
    std::vector<std::uint16_t> order(to->Cells.size()), places(to->Cells.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = static_cast<std::uint16_t>(i);
    std::sort(order.begin(), order.end(), [&](std::uint16_t a, std::uint16_t b) {
        const Cell &x = to->Cells[a], &y = to->Cells[b];
        return std::tuple(x.Node, x.Field, x.States != 0, a) < std::tuple(y.Node, y.Field, y.States != 0, b);
    });
    std::vector<Cell> sorted;
    for (std::size_t i = 0; i < order.size(); ++i) {
        sorted.push_back(to->Cells[order[i]]);
        places[order[i]] = static_cast<std::uint16_t>(i);
    }
    to->Cells = std::move(sorted);
    for (Variation& variation : to->Variations) {
        for (std::uint16_t& cell : variation.Cells) cell = places[cell];
    }
}

// animate Name repeat
//   Trophy scale 0=0.3 0.35=1.15 0.5=1
//   GoButton Rise at=0.4
//   call at=1.2 -> Cheer
void Builder::AddAnimation(const Line& line) {
    spot = line.At;
    widget = "animate";
    Animation& animation = to->Animations.emplace_back();
    animation.Name = line.Name;
    for (const Word& word : line.Words) {
        const std::string& says = word.Field.empty() ? word.Says.Text : word.Field;
        if (says == "repeat") {
            animation.End = LoopType::Loop;
        } else if (says == "turn") {
            animation.End = LoopType::PingPong;
        } else if (says != "rest" || !FromText(word.Says.Text, animation.Rest)) {
            Report(word.At, "'{}' means nothing here, did you mean 'repeat', 'turn' or 'rest=0.5'?", says);
        }
    }
    for (const Line& inside : line.Inside) {
        inside.Operation.empty() ? AddTrack(animation, inside) : AddCall(animation, inside);
    }
}

void Builder::AddCall(Animation& animation, const Line& line) {
    spot = line.At;
    if (to->Nodes.empty()) return Report(line.At, "a motion of the theme calls no operation");
    AnimationCall call{.Does = {None, line.Operation, line.Argument, line.At}};
    const bool isTimed =
        line.Words.size() == 1 && line.Words[0].Field == "at" && FromText(line.Words[0].Says.Text, call.At);
    if (line.Kind != "call" || !isTimed) {
        return Report(line.At, "an operation is called like this: call at=0.5 -> {}", line.Operation);
    }
    animation.Calls.push_back(std::move(call));
}

void Builder::AddTrack(Animation& animation, const Line& line) {
    spot = line.At;
    // A theme motion applies to whichever widget uses it, so its lines have no widget name and begin with the field.
    const bool isOfTheme = to->Nodes.empty();
    std::span<const Word> words = line.Words;
    std::string_view name = line.Kind;
    if (!isOfTheme) {
        if (to->FindNode(line.Kind) < 0) {
            std::vector<std::string_view> names;
            for (const NamedNode& named : to->Names) names.push_back(named.Name);
            return Report(line.At, "nothing is called '{}'{}", line.Kind, DidYouMean(line.Kind, names));
        }
        name = line.Name.empty() && !words.empty() ? std::string_view(words[0].Says.Text) : std::string_view(line.Name);
        if (const Animation* motion = library.FindMotion(name, *problems)) return AddMotion(animation, line, *motion);
        if (line.Name.empty() && !words.empty()) words = words.subspan(1);
    }
    const int field = FieldNumber(name);
    if (field < 0 || !Moves(field)) {
        return Report(line.At, "'{}' does not move: use scale, shift, turn, alpha, fill, tint or a motion of the theme",
                      name);
    }

    struct Key {
        float At = 0;
        std::vector<float> Value;
    };
    std::vector<Key> keys;
    EaseName ease{ease::OutQuad};
    for (const Word& word : words) {
        Key key;
        Setting setting;
        if (word.Field == "ease") {
            if (!FromText(word.Says.Text, ease)) Report(word.At, "'{}' is no ease", word.Says.Text);
        } else if (!FromText(word.Field, key.At)) {
            Report(word.At, "'{}' is no time", word.Field);
        } else if (ReadSetting(word.Says, field, word, setting)) {
            key.Value = NumbersOf(setting, field);
            keys.push_back(key);
        }
    }
    // One track per pair of keys. A single key holds its value from its time on.
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (i + 1 == keys.size() && i > 0) break;
        const Key &from = keys[i], &next = i + 1 < keys.size() ? keys[i + 1] : from;
        AnimationTrack<MovedField>& track = animation.Tracks.emplace_back();
        track.Delay = from.At;
        track.Duration = next.At - from.At;
        track.Ease = ease;
        track.Part = isOfTheme ? std::string() : line.Kind;
        track.Shows = {.Field = static_cast<std::uint8_t>(field), .IsBeside = isOfTheme};
        track.From = from.Value;
        track.To = next.Value;
    }
}

void Builder::AddMotion(Animation& animation, const Line& line, const Animation& motion) {
    float at = 0, step = 0;
    for (const Word& word : line.Words) {
        if (word.Field.empty()) continue;
        if ((word.Field != "at" && word.Field != "step") || !FromText(word.Says.Text, word.Field == "at" ? at : step)) {
            Report(word.At, "'{}' means nothing here, did you mean 'at=0.5' or 'step=0.1'?", word.Field);
        }
    }
    for (AnimationTrack<MovedField> track : motion.Tracks) {
        track.Part = line.Kind;
        track.Delay += at;
        track.Shows.Step = step;
        animation.Tracks.push_back(std::move(track));
    }
}

}  // namespace canvas
