/*
 * Turns the lines of one template into a prototype: an array of nodes with tables for values,
 * texts, state rules, looks, nested templates and animations. Add decides by a line's kind whether
 * to vary, copy, nest or expand it, and calls itself with the result until an engine kind remains,
 * which becomes a node. The words of that line are then stored in the node or in one of the
 * tables. State rules are sorted and dependents collected at the end, when the tables are
 * complete. The current prototype, location, widget and depth are members that the methods change
 * for a while and put back. Faults are reported and building mostly goes on, so one run finds
 * many.
 */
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

void Builder::ReportLine(const SourceLocation& at, const std::string& message) {
    const SourceLocation& place = location.File ? location : at;
    std::string line = LocationText(place, prototype->Name);
    if (!widget.empty()) line += " " + widget;
    line += ": " + message;
    if (at.File && (at.File != place.File || at.Line != place.Line)) line += fmt::format(" ({}:{})", *at.File, at.Line);
    problems->Add({}, 0, "{}", line);
}

// --- lines

void Builder::Build(const Line& top) {
    prototype->Name = top.Name;
    prototype->Kind = top.Kind;
    prototype->Location = top.Location;
    if (prototype->Class) {
        // The class's values take the first slots in their own order, so slot i belongs to
        // Values[i]. Without a class, SlotOf adds a slot for each new name it meets.
        for (const ViewClass::Member& value : prototype->Class->Values) prototype->Slots.push_back(value.Name);
    }
    Line root = top;
    // Add knows no widget "animate" and would report it. The animations follow after the nodes,
    // because AddTrack looks up the names of widgets among them.
    std::erase_if(root.Children, [](const Line& line) { return line.Kind == "animate"; });
    Add(root, -1);
    for (const Line& line : top.Children) {
        if (line.Kind == "animate") AddAnimation(line);
    }
    // The animations have left their own location and widget name behind, which would otherwise
    // appear in reports about state rules.
    location = top.Location;
    widget.clear();
    FinishStateRules();
    // Brings the bindings of one field together. The sort is stable, so those of the same node and
    // field stay in the order in which they were written.
    std::ranges::stable_sort(prototype->Fields, {},
                             [](const auto& bound) { return std::pair(bound.Node, bound.Field); });
    for (const auto& [node, slot] : prototype->Values) {
        Node& shows = prototype->Nodes[node];
        const bool isBar = shows.Control == ControlKind::None || shows.Control == ControlKind::Slider ||
                           shows.Control == ControlKind::Button;
        // Gives the node a fill even before a value arrives: a negative one becomes 0, while 0.4
        // stays.
        if (isBar) shows.Fill = std::max(shows.Fill, 0.0f);
    }
    // A button without an operation has no press effect. Listening to Clicked turns it back into a button.
    for (Node& node : prototype->Nodes) {
        const bool acts = std::ranges::find(prototype->OperationCalls, node.Number, &OperationCall::Node) !=
                          prototype->OperationCalls.end();
        // Must come after FinishStateRules, which looks for a node with a control as the owner of
        // each state. If the button had already lost its control, its pressed looks would be
        // reported as having none.
        if (node.Control == ControlKind::Button && !acts) node.Control = ControlKind::None;
    }

    CollectDependents();
}

void Builder::RefreshTexts() {
    location = prototype->Location;
    for (TextRow& row : prototype->Texts) {
        // Only texts given by key depend on the language. A translation may use other values than
        // the last one did, so the table of dependents is built again below.
        if (row.Value.Type == WrittenValue::Notation::Key) row.Pieces = PiecesOf(row.Value);
    }
    CollectDependents();
}

// Builds the table from each value slot to everything that depends on it.
void Builder::CollectDependents() {
    prototype->Dependents.clear();
    for (std::size_t i = 0; i < prototype->Texts.size(); ++i) {
        // A text such as "{Coins} of {Price}" gets an entry for each of the two slots, so a change
        // of either shows it again. Literal pieces have the slot None and are skipped.
        for (const TextPiece& piece : prototype->Texts[i].Pieces) {
            if (piece.Slot != None)
                prototype->Dependents.push_back({piece.Slot, Dependent::Table::Text, static_cast<std::uint16_t>(i)});
        }
    }
    for (std::size_t i = 0; i < prototype->Fields.size(); ++i) {
        prototype->Dependents.push_back(
            {prototype->Fields[i].Slot, Dependent::Table::Field, static_cast<std::uint16_t>(i)});
    }
    for (std::size_t i = 0; i < prototype->Variations.size(); ++i) {
        const std::uint16_t slot = prototype->Variations[i].Slot;
        if (slot != None)
            prototype->Dependents.push_back({slot, Dependent::Table::Variation, static_cast<std::uint16_t>(i)});
    }
    for (std::size_t i = 0; i < prototype->Values.size(); ++i) {
        prototype->Dependents.push_back(
            {prototype->Values[i].second, Dependent::Table::Value, static_cast<std::uint16_t>(i)});
    }
    for (std::size_t i = 0; i < prototype->InnerTemplates.size(); ++i) {
        // The arguments of a nested view are listed under the slots of the outer view, so a change
        // there can be passed on.
        for (const InnerTemplate::Argument& argument : prototype->InnerTemplates[i].Arguments) {
            for (const TextPiece& piece : argument.Pieces) {
                if (piece.Slot != None)
                    prototype->Dependents.push_back(
                        {piece.Slot, Dependent::Table::InnerTemplate, static_cast<std::uint16_t>(i)});
            }
        }
    }
    // Everything that depends on one slot ends up side by side, ordered by table and then by row.
    std::sort(prototype->Dependents.begin(), prototype->Dependents.end(), [](const Dependent& a, const Dependent& b) {
        return std::tuple(a.Slot, a.Target, a.Row) < std::tuple(b.Slot, b.Target, b.Row);
    });
}

// Words that name a parameter fill the arguments, and the others stay settings of the line.
static void TakeWord(const Word& word, bool isArgument, Arguments& arguments, Line& line) {
    if (isArgument) {
        arguments.Set(word.Field, word.Value, word.Location);
    } else {
        line.Words.push_back(word);
    }
}

static void TakeOperation(Line& to, const Line& from) {
    // A line without an operation leaves the one that is already there, so an operation given by a
    // template survives unless its user names another.
    if (from.Operation.empty()) return;
    to.Operation = from.Operation;
    to.Argument = from.Argument;
}

void Builder::Add(const Line& line, int parent) {
    const SourceLocation outerLocation = location;
    const std::string outerWidget = widget;
    // Only a line that the author wrote, met outside any expansion, becomes the place for reports.
    // The lines that a kind or an inlined template brings along are reported under the line that
    // used them.
    if (!line.IsPrivate && line.Location.File != nullptr && depth == 0) {
        location = line.Location;
        widget = line.Kind;
    }
    const auto look =
        std::find_if(line.Words.begin(), line.Words.end(), [](const Word& w) { return w.Field == "look"; });

    // Looks come first, since the whole line has to be built once for each of them. AddVaried
    // removes the word and calls Add again, which then takes one of the other branches.
    if (look != line.Words.end()) {
        AddVaried(line, *look, parent);
    } else if (IsCapital(line.Kind)) {
        AddTemplate(line, parent);
    } else if (const auto kind = library.kinds.find(line.Kind);
               kind != library.kinds.end() && !kind->second.Base.empty()) {
        // Only one level is expanded at a time. A kind based on another kind comes back here until
        // its base is an engine kind.
        ++depth;
        Add(Expand(kind->second, line), parent);
        --depth;
    } else if (IsEngineKind(line.Kind)) {
        const int outerDepth = depth;
        // The children of a node may be the author's own lines again, so they start at depth 0 and
        // can name their own location. The old depth returns for what follows the node.
        depth = 0;
        AddNode(line, parent);
        depth = outerDepth;
    } else {
        std::vector<std::string_view> names;
        for (const auto& entry : library.kinds) names.push_back(entry.first);
        for (const EngineKind& row : EngineKinds) names.push_back(row.Name);
        Report(line.Location, "there is no widget '{}'{}", line.Kind, DidYouMean(line.Kind, names));
    }
    location = outerLocation;
    widget = outerWidget;
}

// Expands one level: returns the line in terms of the kind's base kind.
Line Builder::Expand(const WidgetKind& kind, const Line& line) {
    // Starts as the caller's line but takes kind, words and children from the definition. The
    // definition's words come first and the caller's after them, so the caller wins where both set
    // a field.
    Line next = line;
    next.Kind = kind.Base;
    next.Words.clear();
    next.Children = kind.Head.Children;
    // The operation in the definition is just a default for a line that names none.
    if (next.Operation.empty()) TakeOperation(next, kind.Head);

    Arguments arguments;
    for (const Word& word : kind.Head.Words) {
        // size={size} forwards the caller's argument; size=100 sets its default.
        const bool isItself = word.Value.Type == WrittenValue::Notation::Placeholder && word.Value.Text == word.Field;
        // A word that passes its own parameter on, such as picture=icon-{picture}, must stay a
        // setting. Taken as a default, it would refer to itself.
        const bool forwards = isItself || word.Value.Text.find("{" + word.Field + "}") != std::string::npos;
        TakeWord(word, !forwards && kind.Parameters.contains(word.Field), arguments, next);
    }
    std::vector<Word> own;
    // The caller's looks are resolved into their words and given field names first, so that those
    // words can fill parameters too.
    for (const Word& word : line.Words) AddWithField(word, kind, line.Kind, own);
    for (const Word& word : own) TakeWord(word, kind.Parameters.contains(word.Field), arguments, next);

    // A parameter may be made from another one: deep=button-{hue}.
    for (Word& word : arguments.Words) {
        // With hue=red, the argument deep=button-{hue} becomes button-red here, before the words
        // and children that use deep are filled in.
        if (word.Value.Type == WrittenValue::Notation::Word && word.Value.Text.find('{') != std::string::npos)
            Replace(word.Value, arguments);
    }
    // Replace returns false if a placeholder has no argument. The word is then dropped, so a
    // parameter that is not given leaves the field at its default.
    std::erase_if(next.Words, [&](Word& word) { return !Replace(word.Value, arguments); });
    // A child line whose argument is missing goes as a whole, which makes optional parts possible.
    std::erase_if(next.Children, [&](Line& inside) { return !Replace(inside, arguments); });
    // The caller's children are put in after the replacement, so their placeholders still name
    // values of the view and not parameters of the kind.
    InsertAtSlot(next.Children, line.Children);
    return next;
}

// Adds the word with the field that it stands for, if it has none. Instead of a look, the words of the look are added.
void Builder::AddWithField(const Word& word, const WidgetKind& kind, std::string_view kindName,
                           std::vector<Word>& all) {
    const WrittenValue& written = word.Value;
    if (!word.Field.empty()) return all.push_back(word);
    if (written.Type != WrittenValue::Notation::Word) {
        // Quoted text, a text key or a placeholder without a field goes to the field that holds
        // the content of this kind.
        return all.push_back({std::string(library.vocabulary.ContentFor(kindName, written)), written, word.Location});
    }
    if (const auto look = kind.Looks.find(written.Text); look != kind.Looks.end()) {
        // A look may itself contain bare words, including other looks, so its words take the same
        // path.
        for (const Word& inside : look->second.Words) AddWithField(inside, kind, kindName, all);
        return;
    }
    const Meaning meaning = library.vocabulary.MeaningOf(kindName, written.Text);
    // A bare flag is turned into "=yes" here only if the kind has a parameter of that name.
    // Otherwise it stays bare and is settled at a lower level or in SetBareWord.
    if (meaning == Meaning::Flag && kind.Parameters.contains(written.Text)) {
        all.push_back({written.Text, {WrittenValue::Notation::Word, "yes"}, word.Location});
    } else if (meaning == Meaning::Picture) {
        all.push_back({"picture", written, word.Location});
    } else {
        all.push_back(word);
    }
}

void Builder::AddTemplate(const Line& line, int parent) {
    if (!library.Has(line.Kind)) {
        Report(line.Location, "there is no template '{}'{}", line.Kind, DidYouMean(line.Kind, library.Names()));
        return;
    }
    // Checked before anything is read or copied, since a template within itself would never end.
    if (IsRecursive(line.Kind, line.Location)) return;
    Arguments arguments;
    Line settings = line;  // without the values, which are handed to the template
    std::erase_if(settings.Words, [&](const Word& word) {
        // A capital letter tells a value for the template from a setting of the widget: in "Card
        // Title=Hello width=200", Title is handed over and width stays on the line.
        const bool isValue = IsCapital(word.Field);
        if (isValue) arguments.Set(word.Field, word.Value, word.Location);
        return isValue;
    });
    const std::set<std::string, std::less<>> values = ValuesOf(line.Kind);
    for (const Word& word : arguments.Words) {
        if (values.contains(word.Field)) continue;
        // An unknown value is reported but stays among the arguments, so the rest of the line is
        // still built.
        Report(word.Location, "{} has no value '{}'{}", line.Kind, word.Field,
               DidYouMean(word.Field, {values.begin(), values.end()}));
    }
    // A template with a class keeps its own values at runtime and so becomes a view of its own.
    // One without a class is dissolved into this prototype.
    if (library.ClassOf(line.Kind)) return AddNestedView(settings, arguments, parent);
    // Those that are not given must not be taken from the view around it.
    for (const std::string& name : values) {
        if (!arguments.Find(name)) arguments.Set(name, {}, line.Location);
    }
    AddInlined(settings, arguments, parent);
}

// The values that a line can hand to a template.
std::set<std::string, std::less<>> Builder::ValuesOf(std::string_view templateName) {
    std::set<std::string, std::less<>> values;
    if (const ViewClass* const type = library.ClassOf(templateName)) {
        // A class says through Describe which values it has. Without one, the names are gathered
        // from the template's text.
        for (const ViewClass::Member& value : type->Values) values.insert(value.Name);
    } else {
        CollectNames(library.ReadWhole(templateName, *problems), true, values);
    }
    return values;
}

// Makes the changes that stand inside the line that uses a template.
void Builder::Change(Line& copy, const Line& line) {
    std::vector<Line> inside;
    for (const Line& change : line.Children) {
        // A line such as ".Title size=40" changes the part called Title. Any other line is new
        // content for the template's slot.
        if (change.Kind[0] != '.') {
            inside.push_back(change);
        } else if (Line* part = FindNamed(copy.Children, std::string_view(change.Kind).substr(1))) {
            // The added words stand behind the part's own, so they win when the words are applied
            // in order.
            part->Words.insert(part->Words.end(), change.Words.begin(), change.Words.end());
            part->Children.insert(part->Children.end(), change.Children.begin(), change.Children.end());
            TakeOperation(*part, change);
        } else {
            location = change.Location;
            const std::string name = change.Kind.substr(1);
            // Reads the template once more, untouched, to tell two faults apart: the part exists
            // but was dropped because an argument is missing, or no part has that name.
            if (Line whole = library.ReadWhole(line.Kind, *problems); FindNamed(whole.Children, name)) {
                Report(change.Location, "{} leaves out '{}', whose text or picture is not given", line.Kind, name);
            } else {
                Report(change.Location, "nothing in {} is called '{}'", line.Kind, name);
            }
        }
    }
    if (!inside.empty()) InsertAtSlot(copy.Children, inside);
}

// A template with a class becomes a nested view, inside a wrapper node that has the line's settings.
void Builder::AddNestedView(const Line& line, const Arguments& arguments, int parent) {
    // Nodes.size() is the number that the wrapper will get, since Add below appends it next.
    InnerTemplate row{
        .Node = static_cast<std::uint16_t>(prototype->Nodes.size()), .Template = line.Kind, .Location = line.Location};
    if (!line.Children.empty()) {
        row.Template = fmt::format("{}@{}:{}", line.Kind, *line.Location.File, line.Location.Line);
        Line copy = library.ReadWhole(line.Kind, *problems);
        Change(copy, line);
        // The changed copy is stored as a template of its own, so it can be found and built by
        // this name like any other.
        library.templates[row.Template] = {.Line = std::move(copy), .IsChangedCopy = true};
    }
    // The pieces are made with this prototype's slots, because the arguments name values of the
    // outer view.
    for (const Word& word : arguments.Words) row.Arguments.push_back({word.Field, word.Value, PiecesOf(word.Value)});
    Line frame = line;
    // The wrapper is a plain stack with the line's settings. What stood inside the line has
    // already gone into the changed copy.
    frame.Kind = "stack";
    frame.Operation.clear();
    frame.Children.clear();
    // The wrapper counts as part of an expansion, so faults in its settings are reported under the
    // line that uses the template and not as a "stack".
    ++depth;
    Add(frame, parent);
    --depth;
    prototype->InnerTemplates.push_back(std::move(row));
}

// Any other template is copied into this one.
void Builder::AddInlined(const Line& line, const Arguments& arguments, int parent) {
    Line copy = library.ReadWhole(line.Kind, *problems);
    // drop the template's attributes
    std::erase_if(copy.Words, [](const Word& word) { return IsCapital(word.Field); });
    // An inlined template has no animations of its own, and Add would report these lines as
    // unknown widgets.
    std::erase_if(copy.Children, [](const Line& part) { return part.Kind == "animate"; });
    // If a placeholder in the top line has no argument, the whole template is left out, just as a
    // part would be.
    if (!Replace(copy, arguments)) return;
    // What stands in and below the line that uses it names values of the view around it.
    Change(copy, line);
    // The words of the using line come last, so they override the settings in the template's top
    // line.
    copy.Words.insert(copy.Words.end(), line.Words.begin(), line.Words.end());
    // The top node carries the name given where the template is used, so two copies can be told
    // apart.
    copy.Name = line.Name;
    TakeOperation(copy, line);
    ++depth;
    // The name stays on the stack while the copy is built, so IsRecursive also finds a template
    // that contains itself through others.
    library.buildStack.push_back(line.Kind);
    Add(copy, parent);
    library.buildStack.pop_back();
    --depth;
}

// Reports a template that includes itself, which would recurse forever.
bool Builder::IsRecursive(std::string_view name, const SourceLocation& at) {
    const bool holds = std::ranges::find(library.buildStack, name) != library.buildStack.end();
    if (holds) Report(at, "'{}' is made from itself", name);
    return holds;
}

// Builds the line once per look and records the differences, so that the look can change at runtime.
void Builder::AddVaried(const Line& line, const Word& look, int parent) {
    Variation variation{.Node = static_cast<std::uint16_t>(prototype->Nodes.size())};
    const std::vector<std::string> looks = LooksFor(line, look, variation);
    // LooksFor has reported an unknown look already, and the line is left out.
    if (looks.empty()) return;
    const auto with = [&](const std::string& name) {
        Line varied = line;
        std::erase_if(varied.Words, [](const Word& word) { return word.Field == "look"; });
        // The look goes in front of the other words, so a field written on the line itself wins
        // over the same field in the look. An empty name stands for the line without a look.
        if (!name.empty())
            varied.Words.insert(varied.Words.begin(), Word{{}, {WrittenValue::Notation::Word, name}, look.Location});
        return varied;
    };

    // Each look is built from this same state, so the same widget gets the same node number in all
    // of them and fields can be compared by number.
    const Prototype before = *prototype;
    const std::size_t firstNode = prototype->Nodes.size(), firstRule = prototype->StateRules.size();
    Add(with(looks[0]), parent);
    variation.Choices.push_back({looks[0], {}});

    // A look whose widgets differ from the first look's cannot be switched to.
    std::vector<Prototype> others;
    Problems discarded;  // already reported for the first look
    for (std::size_t i = 1; i < looks.size(); ++i) {
        Prototype other = before;
        // The other look is built into a scratch prototype by pointing the builder at it. Both
        // members have to be put back before the result is compared.
        Prototype* const ownPrototype = std::exchange(prototype, &other);
        Problems* const ownProblems = std::exchange(problems, problems->Any() ? &discarded : problems);
        Add(with(looks[i]), parent);
        prototype = ownPrototype;
        problems = ownProblems;
        // Fields are compared one by one under equal numbers, which makes sense only if both looks
        // have as many nodes, state rules and texts.
        if (other.Nodes.size() == prototype->Nodes.size() && other.StateRules.size() == prototype->StateRules.size() &&
            other.Texts.size() == prototype->Texts.size()) {
            // others and Choices grow together, so others[i] always belongs to Choices[i + 1],
            // which NoteDifferences relies on. Choice 0 is the look that the prototype itself
            // holds.
            others.push_back(std::move(other));
            variation.Choices.push_back({looks[i], {}});
        } else if (variation.Value.IsChoice) {
            Report(look.Location, "looks '{}' and '{}' differ in more than fields", looks[0], looks[1]);
        }
    }
    // Must run before the variation is added, because it takes the present size of Variations as
    // the variation's number.
    NoteDifferences(variation, others, firstNode, firstRule);
    prototype->Variations.push_back(std::move(variation));
}

// The looks that the line may take, starting with the initial one.
std::vector<std::string> Builder::LooksFor(const Line& line, const Word& look, Variation& variation) {
    if (look.Value.Type == WrittenValue::Notation::Placeholder) {
        variation.Value = Expression::Read(look.Value.Text);
        // The value that picks the look gets a slot, so CollectDependents can list the variation
        // under it.
        variation.Slot = SlotOf(variation.Value.Name);
        // A choice between two looks needs only those two. The one for "no" comes first, so it is
        // what shows until a value arrives.
        if (variation.Value.IsChoice) return {variation.Value.No, variation.Value.Yes};
    }
    const std::vector<std::string_view> known = library.vocabulary.LooksOf(line.Kind);
    // The empty name, for no look at all, is always a candidate and comes first when a value
    // chooses the look by name.
    std::vector<std::string> looks{""};
    looks.insert(looks.end(), known.begin(), known.end());
    if (look.Value.Type != WrittenValue::Notation::Placeholder) {
        const auto first = std::find(looks.begin(), looks.end(), look.Value.Text);
        if (first == looks.end()) {
            Report(look.Location, "{} has no look '{}'{}", line.Kind, look.Value.Text,
                   DidYouMean(look.Value.Text, known));
            return {};
        }
        // Brings the written look to the front: with "", gold and blue known, look=blue gives
        // blue, gold and "". The others follow so that the look can still be changed later.
        std::iter_swap(looks.begin(), first);
    }
    return looks;
}

// Each field that is not the same with all looks gets a rule that knows its value for each of them.
void Builder::NoteDifferences(Variation& variation, const std::vector<Prototype>& others, std::size_t firstNode,
                              std::size_t firstRule) {
    // Compares with the first look's value, so a single look that deviates is enough.
    const auto differs = [&](const FieldValue& own, const auto& valueIn) {
        return std::any_of(others.begin(), others.end(), [&](const Prototype& other) { return valueIn(other) != own; });
    };
    // Makes a rule follow the variation. ValueIndex is its place in the Values of each choice, so
    // with the chosen look c its value is Choices[c].Values[ValueIndex]. All choices therefore
    // need their values in the same order.
    const auto vary = [&](std::size_t number, const auto& valueIn) {
        StateRule& rule = prototype->StateRules[number];
        rule.Variation = static_cast<std::uint16_t>(prototype->Variations.size());
        rule.ValueIndex = static_cast<std::uint16_t>(variation.Rules.size());
        variation.Rules.push_back(static_cast<std::uint16_t>(number));
        variation.Choices[0].Values.push_back(rule.Value);
        for (std::size_t i = 0; i < others.size(); ++i) {
            variation.Choices[i + 1].Values.push_back(valueIn(others[i]));
        }
    };
    // First come the rules written with a state, such as a pressed colour that is different in
    // each look. Equal counts were checked before, so rule i is the same rule in each of them.
    for (std::size_t i = firstRule; i < prototype->StateRules.size(); ++i) {
        const auto valueIn = [&](const Prototype& other) { return other.StateRules[i].Value; };
        const bool isFree = prototype->StateRules[i].Variation == None;  // otherwise a nested variation owns it
        if (isFree && differs(prototype->StateRules[i].Value, valueIn)) vary(i, valueIn);
    }
    // Then come the plain fields of the nodes. One that differs gets a new rule without a state,
    // which holds whatever state the widget is in.
    for (std::size_t i = firstNode; i < prototype->Nodes.size(); ++i) {
        for (int field = 0; field < static_cast<int>(FieldRows().size()); ++field) {
            const auto valueIn = [&](const Prototype& other) { return Get(other.Nodes[i], field); };
            const FieldValue own = valueIn(*prototype);
            // "face" and "picture" are one value. A second rule would replace what the states of the first have chosen.
            const auto isOtherName = [&](const StateRule& rule) {
                return rule.Node == i && rule.Field != field &&
                       FieldRows()[rule.Field].Offset == FieldRows()[field].Offset;
            };
            if (!differs(own, valueIn) || std::ranges::any_of(prototype->StateRules, isOtherName)) continue;
            prototype->StateRules.push_back({.Node = static_cast<std::uint16_t>(i),
                                             .Owner = None,
                                             .Field = static_cast<std::uint8_t>(field),
                                             .Value = own});
            // The new rule is the last one, and its number is passed instead of a reference
            // because the table may move as it grows.
            vary(prototype->StateRules.size() - 1, valueIn);
        }
    }
}

void Builder::AddNode(const Line& line, int parent) {
    const int index = static_cast<int>(prototype->Nodes.size());
    prototype->Nodes.emplace_back();
    // Grows in step with Nodes, so a node's number also finds its location.
    prototype->NodeLocations.push_back(location);
    Node& node = prototype->Nodes.back();
    node.Number = static_cast<std::uint16_t>(index);
    node.Layout = FindRow(EngineKinds, line.Kind)->Layout;
    if (line.Kind == "space") node.Grow = 1;
    if (line.Kind == "label") {
        const FontStyle* body = library.theme.Values().FontStyles.Find("body");
        // The theme's "body" style sets the letters of a label. Without such a style, size 34 and
        // weight 600 apply. Words of the line can change both below.
        node.FontSize = body ? static_cast<std::int16_t>(body->Size) : 34;
        node.Weight = body ? static_cast<std::int16_t>(body->Weight) : 600;
    }
    if (parent >= 0) prototype->Nodes[static_cast<std::size_t>(parent)].Add(node);
    // Names inside a widget kind are private and are not entered, so a template cannot reach them
    // by name.
    if (!line.IsPrivate && !line.Name.empty()) prototype->Names.push_back({line.Name, node.Number});

    // The order counts: a later word overwrites the field that an earlier one has set.
    for (const Word& word : line.Words) SetWord(index, line, word);
    if (!line.Operation.empty()) {
        prototype->OperationCalls.push_back(
            {static_cast<std::uint16_t>(index), line.Operation, line.Argument, line.Location});
        // Any widget with an operation can be pressed. A switch, tab or other control keeps its
        // own kind.
        if (prototype->Nodes[static_cast<std::size_t>(index)].Control == ControlKind::None) {
            prototype->Nodes[static_cast<std::size_t>(index)].Control = ControlKind::Button;
        }
    }
    // The children follow after the node is complete, so each subtree takes up one unbroken run of
    // numbers that begins with its top node.
    for (const Line& inside : line.Children) Add(inside, index);
}

// --- settings

// The words that are more than one field, or none.
const Builder::Setter Builder::Setters[] = {
    {"when", &Builder::SetWhen},          {"size", &Builder::SetSize},   {"type", &Builder::SetFontStyle},
    {"text", &Builder::SetContent},       {"value", &Builder::SetValue}, {"id", &Builder::SetId},
    {"page", &Builder::SetPage},          {"each", &Builder::SetRows},   {"open", &Builder::SetFirstState},
    {"pressed", &Builder::SetFirstState},
};

void Builder::SetWord(int index, const Line& line, const Word& word) {
    if (word.Field.empty()) return SetBareWord(index, line, word);
    if (IsCapital(word.Field)) {
        // A capital word at the top node is an attribute of the template. Further down it means
        // that someone took a plain widget for a template.
        if (index > 0)
            Report(word.Location, "'{}' would be handed to a template, but {} is none", word.Field, line.Kind);
        return;  // an attribute of the whole template
    }
    // field.state=value
    const std::size_t dot = std::min(word.Field.find('.'), word.Field.size());
    const std::string_view name = std::string_view(word.Field).substr(0, dot);
    // "tint.pressed" has its dot at 4, which gives the field "tint" and the state "pressed".
    // Without a dot, the whole word is the field and the rule for any state applies.
    const StateWord* const when = dot < word.Field.size() ? FindState(word, word.Field.substr(dot + 1)) : &AnyState;
    if (!when) return;

    Node& node = prototype->Nodes[static_cast<std::size_t>(index)];
    const NodeSetting setting{static_cast<std::uint16_t>(index), line, word, *when};
    // The special words are tried before the controls and plain fields, so "size" reaches SetSize
    // and never the table of fields.
    if (const auto setter = FindRow(Setters, name); setter != std::end(Setters)) {
        (this->*setter->Set)(setting);
    } else if (const auto control = FindRow(ControlWords, name); control != std::end(ControlWords)) {
        // With button=no the control stays as it was, so the word can be switched off by a
        // parameter.
        if (!IsNo(word.Value)) node.Control = control->Control;
    } else if (const int field = FieldNumber(name); field >= 0) {
        SetField(setting, field);
        // These two fields also choose how the children are arranged. The node's stored value is
        // tested, so a field that is merely bound to a value changes nothing here.
        if (name == "across" && node.Across) node.Layout = LayoutKind::Row;
        if (name == "columns" && node.Columns > 0) node.Layout = LayoutKind::Grid;
    } else {
        Report(word.Location, "'{}' is no field{}", name, DidYouMean(name, library.vocabulary.KnownWords(line.Kind)));
    }
}

void Builder::SetBareWord(int index, const Line& line, const Word& word) {
    const WrittenValue& written = word.Value;
    // Quoted text, a key or a placeholder without a field is the widget's content.
    if (written.Type != WrittenValue::Notation::Word)
        return SetContent({static_cast<std::uint16_t>(index), line, word, AnyState});
    switch (library.vocabulary.MeaningOf(line.Kind, written.Text)) {
        case Meaning::Look:
            // Both lookups rely on MeaningOf, which has just found the word to be a look of this
            // kind. The look's words are then set as if they stood on the line.
            for (const Word& inside : library.kinds.find(line.Kind)->second.Looks.find(written.Text)->second.Words) {
                SetWord(index, line, inside);
            }
            return;
        case Meaning::Flag:
            return SetWord(index, line, {written.Text, {WrittenValue::Notation::Word, "yes"}, word.Location});
        case Meaning::Picture:
            return SetWord(index, line, {"picture", written, word.Location});
        case Meaning::Unknown:
            break;
    }
    Report(word.Location, "'{}' is no look or field{}", written.Text,
           DidYouMean(written.Text, library.vocabulary.KnownWords(line.Kind)));
}

// Returns null and reports it if there is no such state.
const StateWord* Builder::FindState(const Word& word, std::string_view state) {
    const StateWord* const found = FindRow(StateWords, state);
    if (found != std::end(StateWords)) return found;
    std::vector<std::string_view> names;
    for (const StateWord& known : StateWords) names.push_back(known.Name);
    Report(word.Location, "'{}' is no state{}", state, DidYouMean(state, names));
    return nullptr;
}

void Builder::SetWhen(const NodeSetting& setting) {
    const StateWord* const when = FindState(setting.Word, setting.Word.Value.Text);
    if (!when) return;
    // The node starts out as not fitting, and the rule sets it to fitting while the state holds.
    // FinishStateRules adds the rule that takes it back afterwards.
    prototype->Nodes[setting.Node].FitsState = false;
    AddStateRule(setting.Node, FieldNumber("when"), *when, FieldValueOf(true));
}

void Builder::SetSize(const NodeSetting& setting) {
    // For a label, size means the size of its letters and not its width and height.
    if (setting.Line.Kind == "label") return SetField(setting, FieldNumber("letters"));
    const auto parts = Split(setting.Word.Value.Text);
    for (const std::string_view side : {"width", "height"}) {
        Word one = setting.Word;
        // Two parts give width and height. With a single part, front and back are the same, so it
        // serves for both sides. A placeholder keeps its whole text and binds both sides to the
        // same value.
        if (one.Value.Type == WrittenValue::Notation::Word)
            one.Value.Text = side == "width" ? parts.front() : parts.back();
        SetField({setting.Node, setting.Line, one, setting.State}, FieldNumber(side));
    }
}

void Builder::SetFontStyle(const NodeSetting& setting) {
    const std::string& name = setting.Word.Value.Text;
    const FontStyle* style = library.theme.Values().FontStyles.Find(name);
    if (!style) return Report(setting.Word.Location, "the theme has no letters '{}'", name);
    // Size and weight are written at once, so a size that follows on the line still changes the
    // style's own.
    prototype->Nodes[setting.Node].FontSize = static_cast<std::int16_t>(style->Size);
    prototype->Nodes[setting.Node].Weight = static_cast<std::int16_t>(style->Weight);
}

void Builder::SetId(const NodeSetting& setting) { prototype->Ids.push_back({setting.Word.Value.Text, setting.Node}); }

void Builder::SetPage(const NodeSetting& setting) {
    prototype->Pages.emplace_back(setting.Node, setting.Word.Value.Text);
}

void Builder::SetFirstState(const NodeSetting& setting) {
    // Only "open" and "pressed" lead here. The bit is added to the node's states, and a "no"
    // leaves them as they are.
    if (!IsNo(setting.Word.Value))
        prototype->Nodes[setting.Node].States |= setting.Word.Field == "open" ? IsOn : IsPressed;
}

// The template of a list's rows.
void Builder::SetRows(const NodeSetting& setting) {
    const Word& word = setting.Word;
    const std::string& row = word.Value.Text;
    if (IsRecursive(row, word.Location)) return;
    // The rows are not nodes of this prototype. Only the list's node and the row's template are
    // noted, and each row becomes an instance of that template.
    prototype->InnerTemplates.push_back(
        {.Node = setting.Node, .Template = row, .IsList = true, .Arguments = {}, .Location = word.Location});
    if (!library.Has(row)) Report(word.Location, "there is no template '{}'{}", row, DidYouMean(row, library.Names()));
}

void Builder::SetField(const NodeSetting& setting, int field) {
    const Word& word = setting.Word;
    // A field's value goes one of three ways: a placeholder becomes a binding, a value with a
    // state becomes a rule, and anything else is written into the node at once.
    if (word.Value.Type == WrittenValue::Notation::Placeholder) return BindField(setting, field);
    FieldValue value;
    if (!ReadFieldValue(word.Value, field, word, value)) return;
    if (setting.State.States) {
        AddStateRule(setting.Node, field, setting.State, value);
    } else {
        Put(prototype->Nodes[setting.Node], field, value);
    }
}

void Builder::BindField(const NodeSetting& setting, int field) {
    const Word& word = setting.Word;
    // A binding has no room for a state, so "tint.pressed={Colour}" is refused.
    if (setting.State.States) return Report(word.Location, "a value cannot depend on a state: use a look");
    const Expression e = Expression::Read(word.Value.Text);
    FieldBinding binding{.Slot = SlotOf(e.Name),
                         .Node = setting.Node,
                         .Field = static_cast<std::uint8_t>(field),
                         .IsNegated = e.IsNegated,
                         .IsChoice = e.IsChoice};
    // A yes-or-no field bound to a plain value is treated as a choice between true and false, so
    // both kinds take the same path later.
    if (FieldRows()[field].Type == FieldType::Bool && !e.IsChoice) {
        binding.IsChoice = true;
        binding.Yes = FieldValueOf(true);
        binding.No = FieldValueOf(false);
    } else if (e.IsChoice) {
        if (!ReadFieldValue({WrittenValue::Notation::Word, e.Yes}, field, word, binding.Yes)) return;
        // If the choice names nothing for "no", binding.No stays empty and the field falls back to
        // what it would show without the binding.
        if (!e.No.empty() && !ReadFieldValue({WrittenValue::Notation::Word, e.No}, field, word, binding.No.emplace()))
            return;
    }
    binding.Pattern = e.Format;
    prototype->Fields.push_back(std::move(binding));
}

void Builder::AddStateRule(std::uint16_t node, int field, const StateWord& when, const FieldValue& value) {
    // The owner is not known yet, as a control may still be set by a later word. FinishStateRules
    // fills it in.
    prototype->StateRules.push_back({.Node = node,
                                     .Field = static_cast<std::uint8_t>(field),
                                     .States = when.States,
                                     .IsNegated = when.IsNegated,
                                     .Value = value});
}

// Also reports unknown pictures, since a misspelled look is taken for a picture name.
bool Builder::ReadFieldValue(const WrittenValue& written, int field, const Word& word, FieldValue& value) {
    // An empty name and "none" both mean no picture and need no check.
    const bool isPicture =
        FieldRows()[field].Type == FieldType::Picture && !written.Text.empty() && written.Text != "none";
    if (isPicture && library.checksPictureNames && !library.pictures.Has(written.Text)) {
        Report(word.Location, "'{}' is no picture, look or field{}", written.Text,
               DidYouMean(written.Text, library.vocabulary.KnownWords(widget)));
    }
    std::string fault;
    if (FieldRows()[field].Type == FieldType::Motions) {
        // A motion is stored in the field as a number that the library gives out, so it cannot be
        // read like the other fields.
        value = FieldValueOf(library.MotionsNumber(written.Text, fault));
    } else {
        fault = library.fieldValues.Read(written.Text, field, value);
    }
    if (!fault.empty()) Report(word.Location, "{}", fault);
    // On false the value may be unset, so callers must drop it.
    return fault.empty();
}

void Builder::SetContent(const NodeSetting& setting) {
    if (setting.Line.Kind == "label") {
        SetText(setting.Node, setting.Word.Value);
    } else if (setting.Line.Kind == "picture") {
        SetField(setting, FieldNumber("picture"));
    } else {
        Report(setting.Word.Location, "{} shows no text", setting.Line.Kind);
    }
}

void Builder::SetText(std::uint16_t node, const WrittenValue& written) {
    // A node has at most one text. The last one written wins, which lets the user of a template
    // replace the text that it sets itself.
    std::erase_if(prototype->Texts, [&](const TextRow& row) { return row.Node == node; });
    prototype->Texts.push_back({.Node = node, .Value = written, .Pieces = PiecesOf(written)});
}

// Sets or binds the value of a bar, switch, slider or text field. The binding is two-way.
void Builder::SetValue(const NodeSetting& setting) {
    Node& node = prototype->Nodes[setting.Node];
    const WrittenValue& written = setting.Word.Value;
    if (written.Type == WrittenValue::Notation::Placeholder) {
        prototype->Values.emplace_back(setting.Node, SlotOf(Expression::Read(written.Text).Name));
    } else if (float fill = 0; FromText(written.Text, fill)) {
        // A number is a fill level and any other word but "no" switches the widget on: value=0.6
        // fills 60 percent and value=yes sets IsOn.
        node.Fill = fill;
    } else if (!IsNo(written)) {
        node.States |= IsOn;
    }
}

std::uint16_t Builder::SlotOf(std::string_view name) {
    const int known = prototype->FindSlot(name);
    if (known >= 0) {
        // Notes which members of the class the templates really use, under names such as
        // "ShopView.Coins".
        if (prototype->Class) library.usedMembers.insert(fmt::format("{}.{}", prototype->Class->Name, name));
        return static_cast<std::uint16_t>(known);
    }
    if (prototype->Class) {
        Report(location, "{} has no value '{}'{}", prototype->Class->Name, name,
               DidYouMean(name, {prototype->Slots.begin(), prototype->Slots.end()}));
    }
    // An unknown name gets a slot even after the report. The caller then has a valid number, and
    // the next use of the same name finds it and is not reported again.
    prototype->Slots.emplace_back(name);
    return static_cast<std::uint16_t>(prototype->Slots.size() - 1);
}

std::vector<TextPiece> Builder::PiecesOf(const WrittenValue& written) {
    std::vector<TextPiece> pieces;
    const auto addValue = [&](Expression e) {
        const std::uint16_t slot = SlotOf(e.Name);
        pieces.push_back({.Literal = {}, .Slot = slot, .Value = std::move(e)});
    };
    // A placeholder that is the whole value gives exactly one piece, with no text around it.
    if (written.Type == WrittenValue::Notation::Placeholder) {
        addValue(Expression::Read(written.Text));
        return pieces;
    }
    std::string_view text = written.Text;
    if (written.Type == WrittenValue::Notation::Key) {
        // If the key has no text, the key itself stays as the text and so shows up on the screen.
        const std::string* found = library.texts ? library.texts->Find(written.Text) : nullptr;
        if (found) text = *found;
    }
    const auto addLiteral = [&](std::string_view literal) {
        if (!literal.empty()) pieces.push_back({.Literal = std::string(literal)});
    };
    // Cuts the text from left to right: "Level {Level} of 9" gives the literal "Level ", the value
    // Level and the literal " of 9".
    while (std::optional<Placeholder> found = Placeholder::FindIn(text)) {
        // In a translation, ${points} refers to the value Points.
        const bool isOfTable = found->Before.ends_with('$');
        if (isOfTable) found->Before.remove_suffix(1);
        addLiteral(found->Before);
        Expression e = Expression::Read(found->Content);
        if (isOfTable && !e.Name.empty())
            e.Name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(e.Name[0])));
        addValue(std::move(e));
        text = found->After;
    }
    // Text without any value gives no pieces at all. An empty result thus means that the text is
    // constant, not that it is empty.
    if (!pieces.empty()) addLiteral(text);
    return pieces;
}

// Adds a default rule for each state-dependent field, and gives each rule the node whose state it follows.
void Builder::FinishStateRules() {
    // Counts by index, since the loop appends rules to the table it walks through. The added ones
    // have no state and are skipped when it reaches them.
    for (std::size_t i = 0; i < prototype->StateRules.size(); ++i) {
        StateRule& rule = prototype->StateRules[i];
        if (!rule.States) continue;
        const bool isOfScreen = rule.States == IsOnLandscape;
        // The nearest node with a control, from the rule's own node upwards, is the one whose
        // state counts: a label in a button follows the button. Landscape is a state of the whole
        // view, so there node 0 is the owner.
        const Node* owner = &prototype->Nodes[isOfScreen ? 0 : rule.Node];
        while (owner && !isOfScreen && owner->Control == ControlKind::None) owner = owner->Parent();
        prototype->DependsOnOrientation |= isOfScreen;
        if (!owner) {
            Report(location, "a state needs a button, switch, tab or field round it");
            rule.States = 0;
            continue;
        }
        rule.Owner = owner->Number;
        // A field may have several state rules but needs only one base. Rules made for looks have
        // no state and count as one too.
        const bool hasBase =
            std::any_of(prototype->StateRules.begin(), prototype->StateRules.end(), [&](const StateRule& other) {
                return other.Node == rule.Node && other.Field == rule.Field && !other.States;
            });
        if (!hasBase) {
            // Keeps what the node shows without any state, so that the field can return to it. If
            // a white picture turns red while pressed, the base rule holds white.
            const StateRule base{.Node = rule.Node,
                                 .Owner = None,
                                 .Field = rule.Field,
                                 .Value = Get(prototype->Nodes[rule.Node], rule.Field)};
            // This may move the table, so `rule` must not be used after it.
            prototype->StateRules.push_back(base);
        }
    }
    // Variations refer to rules by index, so the indices are remapped after sorting.
    std::vector<std::uint16_t> order(prototype->StateRules.size()), places(prototype->StateRules.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = static_cast<std::uint16_t>(i);
    // Puts the rules of one field together, the base first and the others as written. The last
    // fitting rule decides, so the base gives way to any state that holds. The index at the end of
    // the key makes the order definite.
    std::sort(order.begin(), order.end(), [&](std::uint16_t a, std::uint16_t b) {
        const StateRule &x = prototype->StateRules[a], &y = prototype->StateRules[b];
        return std::tuple(x.Node, x.Field, x.States != 0, a) < std::tuple(y.Node, y.Field, y.States != 0, b);
    });
    std::vector<StateRule> sorted;
    for (std::size_t i = 0; i < order.size(); ++i) {
        sorted.push_back(prototype->StateRules[order[i]]);
        // Records the new place for each old index. If order is 2, 0, 1, then old rule 2 is now at
        // 0, rule 0 at 1 and rule 1 at 2.
        places[order[i]] = static_cast<std::uint16_t>(i);
    }
    prototype->StateRules = std::move(sorted);
    for (Variation& variation : prototype->Variations) {
        // Without this, a change of look would write its values into the wrong rules after the
        // sort.
        for (std::uint16_t& rule : variation.Rules) rule = places[rule];
    }
}

// animate Name repeat
//   Trophy scale 0=0.3 0.35=1.15 0.5=1
//   GoButton Rise at=0.4
//   call at=1.2 -> Cheer
void Builder::AddAnimation(const Line& line) {
    location = line.Location;
    widget = "animate";
    Animation& animation = prototype->Animations.emplace_back();
    animation.Name = line.Name;
    for (const Word& word : line.Words) {
        // "repeat" and "turn" stand alone while "rest=0.5" has a field, so the option's name is
        // taken from whichever part holds it.
        const std::string& option = word.Field.empty() ? word.Value.Text : word.Field;
        if (option == "repeat") {
            animation.End = LoopType::Loop;
        } else if (option == "turn") {
            // Without "repeat" or "turn", End keeps its default. If both are given, the later one
            // counts.
            animation.End = LoopType::PingPong;
        } else if (option != "rest" || !FromText(word.Value.Text, animation.Rest)) {
            Report(word.Location, "'{}' means nothing here, did you mean 'repeat', 'turn' or 'rest=0.5'?", option);
        }
    }
    for (const Line& inside : line.Children) {
        // A line with an operation is a timed call, and any other moves a widget.
        inside.Operation.empty() ? AddTrack(animation, inside) : AddCall(animation, inside);
    }
}

void Builder::AddCall(Animation& animation, const Line& line) {
    location = line.Location;
    // Without nodes, this is a motion from the theme, which has no view whose operations it could
    // call.
    if (prototype->Nodes.empty()) return Report(line.Location, "a motion of the theme calls no operation");
    // The call belongs to a moment in the animation and not to a widget, so its node is None.
    AnimationCall call{.Call = {None, line.Operation, line.Argument, line.Location}};
    // Exactly one word is allowed, and it must be a readable time. FromText stores the time in the
    // call while testing it.
    const bool isTimed =
        line.Words.size() == 1 && line.Words[0].Field == "at" && FromText(line.Words[0].Value.Text, call.Seconds);
    if (line.Kind != "call" || !isTimed) {
        return Report(line.Location, "an operation is called like this: call at=0.5 -> {}", line.Operation);
    }
    animation.Calls.push_back(std::move(call));
}

void Builder::AddTrack(Animation& animation, const Line& line) {
    location = line.Location;
    // A theme motion applies to whichever widget uses it, so its lines have no widget name and begin with the field.
    const bool isOfTheme = prototype->Nodes.empty();
    std::span<const Word> words = line.Words;
    std::string_view name = line.Kind;
    if (!isOfTheme) {
        if (prototype->FindNode(line.Kind) < 0) {
            return Report(line.Location, "nothing is called '{}'{}", line.Kind,
                          DidYouMean(line.Kind, prototype->NodeNames()));
        }
        // In "GoButton Rise at=0.4" the second word is the line's name, and in "Trophy scale
        // 0=0.3" it is the first bare word. Both say what the widget is to do.
        name =
            line.Name.empty() && !words.empty() ? std::string_view(words[0].Value.Text) : std::string_view(line.Name);
        // Motions of the theme are tried before fields, and a match hands the whole line to
        // AddMotion.
        if (const Animation* motion = library.FindMotion(name, *problems)) return AddMotion(animation, line, *motion);
        // The field's name is dropped, so that only times and the ease remain for the loop below.
        if (line.Name.empty() && !words.empty()) words = words.subspan(1);
    }
    const int field = FieldNumber(name);
    if (field < 0 || !CanAnimate(field)) {
        return Report(line.Location,
                      "'{}' does not move: use scale, shift, turn, alpha, fill, tint or a motion of the theme", name);
    }

    struct Key {
        float Seconds = 0;
        std::vector<float> Value;
    };
    std::vector<Key> keys;
    // One ease holds for all tracks of the line, wherever it stands, because the tracks are made
    // after all words are read.
    EaseName ease{ease::OutQuad};
    for (const Word& word : words) {
        Key key;
        FieldValue value;
        if (word.Field == "ease") {
            if (!FromText(word.Value.Text, ease)) Report(word.Location, "'{}' is no ease", word.Value.Text);
        } else if (!FromText(word.Field, key.Seconds)) {
            Report(word.Location, "'{}' is no time", word.Field);
        } else if (ReadFieldValue(word.Value, field, word, value)) {
            key.Value = NumbersOf(value, field);
            keys.push_back(key);
        }
    }
    // One track per pair of keys. A single key holds its value from its time on.
    for (std::size_t i = 0; i < keys.size(); ++i) {
        // The last key only ends the track before it. With 0=0.3 0.35=1.15 0.5=1 there are two
        // tracks: 0.3 to 1.15 from 0 on for 0.35 seconds, then 1.15 to 1 from 0.35 on for 0.15.
        if (i + 1 == keys.size() && i > 0) break;
        const Key &from = keys[i], &next = i + 1 < keys.size() ? keys[i + 1] : from;
        AnimationTrack<AnimatedField>& track = animation.Tracks.emplace_back();
        track.Delay = from.Seconds;
        // Keys are used in the order written, so their times should rise. A single key is its own
        // successor and gives a track of no length.
        track.Duration = next.Seconds - from.Seconds;
        track.Ease = ease;
        // A motion of the theme does not know its widget yet. AddMotion enters the name in its
        // copy of the track.
        track.Part = isOfTheme ? std::string() : line.Kind;
        track.Property = {.Field = static_cast<std::uint8_t>(field), .IsRelative = isOfTheme};
        track.From = from.Value;
        track.To = next.Value;
    }
}

void Builder::AddMotion(Animation& animation, const Line& line, const Animation& motion) {
    float at = 0, step = 0;
    for (const Word& word : line.Words) {
        // The motion's own name may stand here as a bare word and is not a setting.
        if (word.Field.empty()) continue;
        if ((word.Field != "at" && word.Field != "step") ||
            !FromText(word.Value.Text, word.Field == "at" ? at : step)) {
            Report(word.Location, "'{}' means nothing here, did you mean 'at=0.5' or 'step=0.1'?", word.Field);
        }
    }
    // Each track is copied, since the motion is shared by all animations that use it.
    for (AnimationTrack<AnimatedField> track : motion.Tracks) {
        track.Part = line.Kind;
        // Shifts the whole motion and keeps the distances within it: with at=0.4, a track that
        // begins at 0.2 starts at 0.6.
        track.Delay += at;
        track.Property.Step = step;
        animation.Tracks.push_back(std::move(track));
    }
}

}  // namespace canvas
