/*
 * Keeps the theme's and the views' source files and builds prototypes from them on demand. Read
 * sorts the top lines into widget kinds, looks, motions and templates; the children of a template
 * wait until ReadWhole. CheckKinds takes loops out of the kinds, so it belongs after reading and
 * before the first Find. Find has a Builder make the prototype, builds the templates inside it,
 * checks the operations it calls and keeps the result. Those checks also note which class members
 * are used, and CheckClasses reports the others, so it makes sense only once the templates are
 * built. SetTexts renews the texts of finished prototypes.
 */
#include "engine/canvas/language/library.h"

#include <algorithm>

#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/records/problems.h"
#include "base/text/did_you_mean.h"
#include "base/text/text.h"
#include "engine/canvas/language/builder.h"
#include "engine/canvas/language/texts.h"
#include "engine/canvas/tree/node_text.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

// Collects the templates that this one uses, inlined or as list rows.
void CollectParts(const Line& line, std::set<std::string, std::less<>>& names) {
    // A kind with a capital letter names another template, which is inlined here. The rows of a
    // list are named by the word "each" instead.
    if (IsCapital(line.Kind)) names.insert(line.Kind);
    for (const Word& word : line.Words) {
        if (word.Field == "each") names.insert(word.Value.Text);
    }
    for (const Line& inside : line.Children) CollectParts(inside, names);
}

// Reports the widget kinds that stand in their own definition, also by way of others, and takes them out of it: to
// build one would never end.
class LoopBreaker {
public:
    // The whole work is done in the constructor. The walk changes what the kinds hold but adds and
    // removes none, so iterating over the map stays valid.
    LoopBreaker(WidgetKinds& kinds, Problems& problems) : kinds(kinds), problems(problems) {
        for (const auto& [name, kind] : kinds) Visit(name);
    }

private:
    void Visit(const std::string& name) {
        const auto found = kinds.find(name);
        // Engine kinds have no entry, and an entry made by looks alone has no base; both end the
        // walk. The insert stands last, so that only kinds with a definition are marked as
        // visited.
        if (found == kinds.end() || found->second.Base.empty() || !visited.insert(name).second) return;
        WidgetKind& kind = found->second;
        open.insert(name);
        // Only the link that closes the loop is cut. If a = b and b = a, the walk goes from a to
        // b, finds a still open, and makes b from "stack"; a stays made from b. The base must not
        // become empty, since that marks an entry with looks alone.
        if (IsLoop(kind.Base, kind.Head)) kind.Base = "stack";
        Visit(kind.Base);
        Enter(kind.Head);
        open.erase(name);
    }

    void Enter(Line& line) {
        // Children that close a loop go first, with all that is inside them, so the walk below
        // never follows one.
        std::erase_if(line.Children, [this](const Line& inside) { return IsLoop(inside.Kind, inside); });
        for (Line& inside : line.Children) {
            Visit(inside.Kind);
            Enter(inside);
        }
    }

    bool IsLoop(const std::string& name, const Line& line) {
        if (!open.contains(name)) return false;
        problems.Add(*line.Location.File, line.Location.Line, "'{}' is made from itself", name);
        return true;
    }

    WidgetKinds& kinds;
    Problems& problems;
    // A kind in visited is not walked again, and one in open is still being walked. A kind that is
    // used in two places is found in visited but no longer in open, so it is not taken for a loop.
    std::set<std::string> visited, open;
};

// Read marks the lines of kinds and looks in this way, but not those of templates and motions.
void MakePrivate(Line& line) {
    line.IsPrivate = true;
    for (Line& inside : line.Children) MakePrivate(inside);
}

}  // namespace

// The rows don't give back their node texts themselves, so those made in Find and SetTexts are
// released here.
Library::~Library() {
    for (const auto& [name, prototype] : prototypes) {
        for (const TextRow& row : prototype->Texts) Release(row.Shared);
    }
}

void Library::Read(const std::string& name, std::string text, Problems& problems) {
    // The file is stored first and read from there, so that its name and text outlive this call: a
    // line's location is a pointer, and the children of a template are read later.
    const File& file = files.emplace_back(name, std::move(text));
    for (TopLine& top : ReadTopLines(file.Name, file.Text, problems)) {
        Line& line = top.Line;
        const std::size_t dot = line.Kind.find('.');
        const bool isKind = !line.Words.empty() && line.Words[0].Field.empty() && line.Words[0].Value.Text == "=";
        // "chip.big" is the look "big" of the kind "chip". A dot at the very start doesn't make a
        // look.
        const bool isLook = dot != std::string::npos && dot > 0;
        // Kinds, looks and motions need their children at once, because MakePrivate and
        // CollectNames below go through the whole line before it is moved away.
        if (isKind || isLook || line.Kind == "animate") ReadChildren(top, problems);
        if (isKind) {
            WidgetKind& kind = kinds[line.Kind];
            // The entry may exist already because a look was read before its kind, so the base
            // decides whether this is a second definition. The later definition replaces the
            // earlier one.
            if (!kind.Base.empty()) problems.Add(name, line.Location.Line, "there is another '{}'", line.Kind);
            if (line.Words.size() < 2 || !line.Words[1].Field.empty()) {
                problems.Add(name, line.Location.Line, "'{} =' needs a kind to be made from", line.Kind);
                continue;
            }
            kind.Base = line.Words[1].Value.Text;
            // Removes the "=" and the base. From "chip = row pad=4", the base is "row" and the
            // head keeps pad=4.
            line.Words.erase(line.Words.begin(), line.Words.begin() + 2);
            MakePrivate(line);
            CollectNames(line, false, kind.Parameters);
            kind.Head = std::move(line);
        } else if (isLook) {
            // This may create the entry, for a look that comes before its kind or that belongs to
            // an engine kind. The definition and its looks collect their names in the same
            // Parameters.
            WidgetKind& kind = kinds[line.Kind.substr(0, dot)];
            const std::string look = line.Kind.substr(dot + 1);
            if (kind.Looks.contains(look)) problems.Add(name, line.Location.Line, "there is another '{}'", line.Kind);
            MakePrivate(line);
            CollectNames(line, false, kind.Parameters);
            kind.Looks[look] = std::move(line);
        } else if (line.Name.empty()) {
            problems.Add(name, line.Location.Line, "a template needs a name: {} MyScreen", line.Kind);
        } else if (templates.contains(line.Name) || motionLines.contains(line.Name)) {
            // Templates and motions share one set of names. Here the first one stays, unlike with
            // kinds and looks, where the last one does.
            problems.Add(name, line.Location.Line, "there is another '{}'", line.Name);
        } else if (line.Kind == "animate") {
            motionLines[line.Name] = std::move(line);
        } else {
            // The line is a part of top and is moved away with it, so the name for unread is taken
            // from the key in the map.
            const std::string_view key = templates.emplace(line.Name, std::move(top)).first->first;
            unread.insert(key);
        }
    }
}

// The name must be that of a known template, as the result of the search is used unchecked.
const Line& Library::ReadWhole(std::string_view name, Problems& problems) {
    TopLine& top = templates.find(name)->second;
    // The erase succeeds once per template, so its children are read, and their errors reported, a
    // single time.
    if (unread.erase(name) > 0) {
        ReadChildren(top, problems);
        CollectParts(top.Line, parts);
    }
    return top.Line;
}

// ReadWhole takes the name out of unread, so each round sees a new first entry and the loop ends.
void Library::ReadAll(Problems& problems) {
    while (!unread.empty()) ReadWhole(*unread.begin(), problems);
}

void Library::CheckKinds(Problems& problems) {
    // Comes first, so that the check below sees the bases as they are after the loops are cut.
    LoopBreaker(kinds, problems);
    std::vector<std::string_view> names;
    for (const auto& entry : kinds) names.push_back(entry.first);
    for (const auto& [name, kind] : kinds) {
        const Line& line = kind.Base.empty() ? kind.Looks.begin()->second : kind.Head;
        const std::string_view base = kind.Base.empty() ? std::string_view(name) : std::string_view(kind.Base);
        // A defined kind may be made from an engine kind or from another entry. An entry with
        // looks alone has to be an engine kind, as looking it up among the kinds would just find
        // itself: "chip.big" without any "chip =" is reported.
        if (!IsEngineKind(base) && (kind.Base.empty() || !kinds.contains(base))) {
            problems.Add(*line.Location.File, line.Location.Line, "there is no widget '{}'{}", base,
                         DidYouMean(base, names));
        }
    }
}

// The Class attribute goes before the template's own name. Null can mean that there are no
// classes, no such template or no class of that name; Find looks at the attribute again to report
// the last case.
const ViewClass* Library::ClassOf(std::string_view name) const {
    const auto found = templates.find(name);
    if (!classes || found == templates.end()) return nullptr;
    const std::string_view named = Attribute(name, "Class");
    const auto type = classes->find(named.empty() ? found->second.Line.Name : named);
    return type == classes->end() ? nullptr : &type->second;
}

// Returns null for an unknown name and for a template whose first line fails. Such a failure is
// not stored, so the next call builds again and reports again. The library owns the result.
const Prototype* Library::Find(std::string_view name, Problems& problems) {
    if (const auto made = prototypes.find(name); made != prototypes.end()) return made->second.get();
    const auto found = templates.find(name);
    if (found == templates.end()) return nullptr;
    const Line& top = ReadWhole(name, problems);

    auto prototype = std::make_unique<Prototype>();
    prototype->Class = ClassOf(name);
    if (const std::string_view named = Attribute(name, "Class"); classes && !named.empty() && !prototype->Class) {
        problems.Add(*top.Location.File, top.Location.Line, "{}: no class has been added for '{}'", name, named);
    }
    // Every way out from here has to take the name off again, or later templates would seem to be
    // inside this one.
    buildStack.push_back(found->first);
    Builder(*this, *prototype, problems).Build(top);
    if (prototype->Nodes.empty()) {  // the template's first line has an error
        buildStack.pop_back();
        return nullptr;
    }
    prototype->Name = name;
    prototype->ApplyInitialStates();
    for (TextRow& row : prototype->Texts) {
        if (row.Pieces.empty()) row.Shared = MakeNodeText(ShownText(row.Value));
    }
    // Builds the inner templates while this one is in the stack, to report those that lead back to it.
    for (const InnerTemplate& inner : prototype->InnerTemplates) Find(inner.Template, problems);
    // A part without a class of its own is checked where it is used, beside what it may show or play there.
    if (prototype->Class || !IsPart(name)) CheckOperations(*prototype, prototype->Class, problems);
    buildStack.pop_back();
    // Stored last. While the inner templates are built, a search for this name finds no prototype
    // yet, so a way back to it has to be noticed through buildStack.
    return (prototypes[std::string(name)] = std::move(prototype)).get();
}

// Goes through the templates in the order of their names and skips those already built.
// lastUnbuilt moves on even if the caller's build then fails, so a faulty template is not handed
// out again and again. An empty name means the end.
std::string_view Library::NextUnbuilt() {
    auto next = templates.upper_bound(lastUnbuilt);
    while (next != templates.end() && prototypes.contains(next->first)) ++next;
    if (next == templates.end()) return {};
    return lastUnbuilt = next->first;
}

// The motion is built in a throwaway prototype and moved into motions. Later calls return the
// stored one, so its problems are reported on the first call only.
const Animation* Library::FindMotion(std::string_view name, Problems& problems) {
    if (const auto made = motions.find(name); made != motions.end()) return &made->second;
    const auto found = motionLines.find(name);
    if (found == motionLines.end()) return nullptr;
    Prototype empty;
    Builder(*this, empty, problems).AddAnimation(found->second);
    return &(motions[found->first] = std::move(empty.Animations.front()));
}

// The number is an index into motionSets. Order counts: the same two motions named the other way
// round are another set. "none" stands for the empty set.
std::uint16_t Library::MotionsNumber(std::string_view names, std::string& fault) {
    std::vector<const Animation*> wanted;
    Problems problems;
    for (const std::string_view name : names == "none" ? std::vector<std::string_view>() : Split(names)) {
        if (const Animation* motion = FindMotion(name, problems)) {
            wanted.push_back(motion);
        } else {
            std::vector<std::string_view> known;
            for (const auto& entry : motionLines) known.push_back(entry.first);
            fault = fmt::format("'{}' is no motion of the theme{}", name, DidYouMean(name, known));
        }
    }
    // Errors inside a motion replace the message about an unknown name. In either case a set is
    // still stored and numbered, without the unknown names.
    if (problems.Any()) fault = problems.Text();
    // Compares addresses, not contents. That works because FindMotion returns the same stored
    // animation for a name each time.
    const auto found = std::find(motionSets.begin(), motionSets.end(), wanted);
    const auto number = static_cast<std::uint16_t>(found - motionSets.begin());
    if (found == motionSets.end()) motionSets.push_back(std::move(wanted));
    return number;
}

const Prototype* Library::Placeholder(std::string_view name) {
    Problems discarded;
    const std::string own = fmt::format("Missing {}", name);
    // Read runs once per name. A second time it would store another file and then refuse the
    // template as a duplicate.
    if (!templates.contains(own)) {
        Read("missing",
             fmt::format("row \"{}\" at=centre pad=40 tint=coral radius=30 -> Close\n  label \"{}\"", own, own),
             discarded);
    }
    return Find(own, discarded);
}

void Library::SetTexts(const Texts* value, Problems& problems) {
    // Must be set before the loop, which looks up its texts through it. With null, every key is
    // shown as it is written.
    texts = value;
    for (const auto& [name, prototype] : prototypes) {
        Builder(*this, *prototype, problems).RefreshTexts();
        for (TextRow& row : prototype->Texts) {
            // The node text is changed in place, so whatever shares it gets the new words without
            // a new prototype.
            if (row.Shared && row.Pieces.empty()) {
                row.Shared->Text = ShownText(row.Value);
                // The measured widths belong to the old words, and no real width is negative, so
                // -1 marks them as unknown.
                row.Shared->OneLineWidth = row.Shared->LaidWidth = -1;
            } else if (row.Pieces.empty()) {
                // Find gives every row without pieces a shared text. A row that has neither had
                // pieces in the earlier language and lost them in the new one.
                row.Shared = MakeNodeText(ShownText(row.Value));
            }
        }
    }
}

const std::string* Library::FindText(std::string_view key) {
    if (!texts) return nullptr;
    const std::string* found = texts->Find(key);
    // The insert succeeds the first time only, so a missing key is logged once, however often it
    // is shown. Without any texts nothing is logged.
    if (!found && missingTexts.emplace(key).second) logger.Warn("there is no text '{}'", key);
    return found;
}

// Asks the texts directly and not through FindText, so a language without a separator of its own
// gets the comma and no warning. The view may point into the texts and should not be kept over a
// change of language.
std::string_view Library::GroupSeparator() const {
    const std::string* found = texts ? texts->Find("Number.GroupSeparator") : nullptr;
    return found ? std::string_view(*found) : ",";
}

std::string Library::ShownText(const WrittenValue& written) {
    if (written.Type != WrittenValue::Notation::Key) return written.Text;
    const std::string* found = FindText(written.Text);
    return found ? *found : written.Text;
}

std::vector<std::string_view> Library::Names() const {
    std::vector<std::string_view> names;
    for (const auto& entry : templates) {
        // Copies changed by the builder are left out, so that hints offer just the names that can
        // be found in the source.
        if (!entry.second.IsChangedCopy) names.push_back(entry.first);
    }
    return names;
}

// The words of the top line are there before its children are read, so this also works for an
// unread template. An absent attribute and an empty one look the same.
std::string_view Library::Attribute(std::string_view name, std::string_view attribute) const {
    const auto found = templates.find(name);
    if (found == templates.end()) return {};
    for (const Word& word : found->second.Line.Words) {
        if (word.Field == attribute) return word.Value.Text;
    }
    return {};
}

// Rows and inlined templates call the operations of their enclosing view.
void Library::CheckOperations(const Prototype& prototype, const ViewClass* type, Problems& problems) {
    // The problem is added without a file or line, because LocationText already puts the place
    // into the message.
    const auto report = [&](const SourceLocation& at, const std::string& message) {
        problems.Add({}, 0, "{}: {}", LocationText(at, prototype.Name), message);
    };
    const auto check = [&](const OperationCall& call) {
        const std::string& name = call.Operation;
        // The class is asked first, so its own operation hides a built-in one of the same name.
        if (type && type->FindOperation(name)) {
            // CheckClasses puts together the same key from class name, dot and member, so the two
            // must change together.
            usedMembers.insert(type->Name + "." + name);
            return;
        }
        const std::optional<BuiltInOperation> builtIn = FindBuiltIn(name);
        if (!builtIn) {
            std::vector<std::string_view> names;
            for (const EnumValue& known : ValuesOf<BuiltInOperation>()) names.push_back(known.Name);
            if (type) {
                for (const ViewClass::NamedOperation& run : type->Operations) names.push_back(run.Name);
            }
            return report(call.Location, fmt::format("'{}' is no operation{}{}", name, DidYouMean(name, names),
                                                     type ? "" : ", and no class has been added for the template"));
        }
        switch (*builtIn) {
            case BuiltInOperation::Close:
                break;
            case BuiltInOperation::Open:
                if (templates.contains(call.Argument)) break;
                report(call.Location,
                       fmt::format("there is no template '{}'{}", call.Argument, DidYouMean(call.Argument, Names())));
                break;
            case BuiltInOperation::Show:
            case BuiltInOperation::Hide:
            case BuiltInOperation::Toggle:
                // Searches this prototype alone. An operation in a list row can't name a node of
                // the view around it.
                if (prototype.FindNode(call.Argument) >= 0) break;
                report(call.Location, fmt::format("nothing is called '{}'", call.Argument));
                break;
            case BuiltInOperation::Play:
                // This case declares a variable without braces, so it has to stay last: a label
                // after it would jump over the declaration and not compile.
                const std::vector<std::string_view> names = prototype.AnimationNames();
                if (std::ranges::find(names, call.Argument) != names.end()) break;
                report(call.Location, call.Argument.empty() ? "there is no animation without a name"
                                                            : fmt::format("there is no animation '{}'{}", call.Argument,
                                                                          DidYouMean(call.Argument, names)));
        }
    };
    for (const OperationCall& call : prototype.OperationCalls) check(call);
    for (const Animation& animation : prototype.Animations) {
        for (const AnimationCall& call : animation.Calls) check(call.Call);
    }
    for (const auto& [tab, page] : prototype.Pages) {
        if (prototype.FindNode(page) >= 0) continue;
        report(prototype.NodeLocations[tab],
               fmt::format("nothing is called '{}'{}", page, DidYouMean(page, prototype.NodeNames())));
    }
    for (const InnerTemplate& inner : prototype.InnerTemplates) {
        // A row with a class of its own was checked in Find. One without borrows the class of this
        // view, so a row that two views use is checked once for each.
        if (const Prototype* row = Find(inner.Template, problems); row && !row->Class) {
            CheckOperations(*row, type, problems);
        }
    }
    // Lists and widgets are found by the names of the view's own nodes. A row checked with a
    // borrowed class stops here, so its nodes don't count as members of that class.
    if (!type || type != prototype.Class) return;
    for (const ViewClass::Member& member : type->Lists) {
        if (prototype.FindNode(member.Name) >= 0) usedMembers.insert(type->Name + "." + member.Name);
    }
    for (const ViewClass::Member& member : type->Widgets) {
        if (prototype.FindNode(member.Name) >= 0) usedMembers.insert(type->Name + "." + member.Name);
    }
}

void Library::CheckClasses(Problems& problems) {
    if (!classes) return;
    for (const auto& [name, type] : *classes) {
        const auto found = templates.find(name);
        if (found == templates.end()) {
            problems.Add({}, 0, "{}: has a class but no template{}", name, DidYouMean(name, Names()));
            continue;
        }
        const auto built = prototypes.find(name);
        const auto widgets = built == prototypes.end() ? std::vector<std::string_view>() : built->second->NodeNames();
        const auto check = [&](std::string_view member, std::string_view what,
                               const std::vector<std::string_view>& known = {}) {
            // A class may serve several templates, and one that uses the member is enough.
            for (const auto& [otherName, other] : *classes) {
                // Templates served by the same class have the same Make. If two of them share one
                // and only the first calls an operation, neither reports it.
                if (other.Make == type.Make && usedMembers.contains(fmt::format("{}.{}", other.Name, member))) return;
            }
            problems.Add({}, 0, "{}: nothing {} {}{}", LocationText(found->second.Line.Location, name), what, member,
                         DidYouMean(member, known));
        };
        for (const ViewClass::NamedOperation& run : type.Operations) check(run.Name, "calls");
        for (const ViewClass::Member& value : type.Values) check(value.Name, "shows");
        for (const ViewClass::Member& list : type.Lists) check(list.Name, "is called", widgets);
        for (const ViewClass::Member& widget : type.Widgets) check(widget.Name, "is called", widgets);
    }
}

const ViewClass::NamedOperation* ViewClass::FindOperation(std::string_view name) const {
    const auto found =
        std::find_if(Operations.begin(), Operations.end(), [&](const NamedOperation& run) { return run.Name == name; });
    return found == Operations.end() ? nullptr : &*found;
}

// Expects at least one rule. The first is the fallback, whatever its states say, and of the later
// ones the last that fits wins. A later rule without states never fits.
const StateRule& FittingRule(std::span<const StateRule> rules, const Node* nodes) {
    const StateRule* fits = &rules[0];
    for (const StateRule& rule : rules.subspan(1)) {
        // All states of the rule must be set in its owner, which may be another node than the one
        // that changes. With rule states 6, an owner at 7 fits, since 7 & 6 is 6, and one at 2
        // does not. IsNegated turns this around.
        if (rule.States && ((nodes[rule.Owner].States & rule.States) == rule.States) != rule.IsNegated) fits = &rule;
    }
    return *fits;
}

// Find calls this after Build, because it reads the states of the finished nodes and needs the
// rules in their final order.
void Prototype::ApplyInitialStates() {
    for (const StateRule& rule : StateRules) {
        Put(Nodes[rule.Node], rule.Field, FittingRule(RulesOf(rule.Node, rule.Field), Nodes.data()).Value);
    }
}

// Searches by halves, so the rows must be sorted by node, then field. The span points into them
// and is empty if there are none.
static auto RowsOf(const auto& rows, std::uint16_t node, std::uint8_t field) {
    const auto found = std::ranges::equal_range(rows, std::pair(node, field), {},
                                                [](const auto& row) { return std::pair(row.Node, row.Field); });
    return std::span(found.begin(), found.end());
}
std::span<const FieldBinding> Prototype::BindingsOf(std::uint16_t node, std::uint8_t field) const {
    return RowsOf(Fields, node, field);
}
std::span<const StateRule> Prototype::RulesOf(std::uint16_t node, std::uint8_t field) const {
    return RowsOf(StateRules, node, field);
}

// The names come from the enum itself. A new value is recognised here at once, but its argument
// goes unchecked until CheckOperations has a case for it.
std::optional<BuiltInOperation> FindBuiltIn(std::string_view operation) {
    for (const EnumValue& known : ValuesOf<BuiltInOperation>()) {
        if (known.Name == operation) return static_cast<BuiltInOperation>(known.Number);
    }
    return std::nullopt;
}

int Prototype::FindSlot(std::string_view name) const {
    const auto found = std::find(Slots.begin(), Slots.end(), name);
    return found == Slots.end() ? -1 : static_cast<int>(found - Slots.begin());
}

// Gives -1 if there is none, which callers test with >= 0, as 0 is a valid node. If a name occurs
// twice, the first node is found.
int Prototype::FindNode(std::string_view name) const {
    const auto found =
        std::find_if(Names.begin(), Names.end(), [&](const NamedNode& named) { return named.Name == name; });
    return found == Names.end() ? -1 : found->Node;
}

std::vector<std::string_view> Prototype::NodeNames() const {
    std::vector<std::string_view> names;
    for (const NamedNode& named : Names) names.push_back(named.Name);
    return names;
}

// An unnamed animation adds an empty name, which is how CheckOperations finds it for a Play
// without an argument. The views borrow from the animations.
std::vector<std::string_view> Prototype::AnimationNames() const {
    std::vector<std::string_view> names;
    for (const Animation& animation : Animations) names.push_back(animation.Name);
    return names;
}

}  // namespace canvas
