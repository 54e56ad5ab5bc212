/*
 * Turns prototypes into live node trees and keeps those trees in step with the values bound to
 * them. Runtime::Make copies the nodes, connects the view and its class members, builds nested
 * parts and applies what is bound. Later changes enter at SetValue, which looks up what depends on
 * the slot and passes it on to texts, fields, looks, controls or nested parts. Node states and
 * chosen looks pick between rules, ShowField settles the result, and SetField decides between a
 * repaint and a new layout. Input goes the other way, from WriteBack through Receive to the
 * class's member and the slot. Runtime::End takes an instance apart again, in an order that its
 * steps depend on.
 */
#include "engine/canvas/instance.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/text/text.h"
#include "engine/canvas/runtime.h"
#include "engine/canvas/tree/effects.h"
#include "engine/draw/picture.h"
#include "engine/scene/lifecycle.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

// Offset counts bytes from the View part of the object. Nothing checks T, so it must fit the list
// the member came from: ValueBase for Values, ListBase for Lists, Widget for Widgets.
template <class T>
T& MemberOf(View& view, const ViewClass::Member& member) {
    return *reinterpret_cast<T*>(reinterpret_cast<char*>(&view) + member.Offset);
}

// True for fields that need a repaint but no new layout.
bool IsOnlyLook(const Node& node, int field) {
    // A number field missing from this list gets a new layout in SetField.
    constexpr std::string_view Numbers[] = {"alpha",   "turn",    "zoom",    "shine",
                                            "shift-x", "shift-y", "scale-x", "scale-y"};
    const FieldRow& row = FieldRows()[field];
    // A picture counts as mere look only on a node that is not a leaf. On a leaf, a new picture
    // leads to a new layout.
    return row.Type == FieldType::Color || row.Type == FieldType::Vector || row.Type == FieldType::Motions ||
           (row.Type == FieldType::Number && std::ranges::find(Numbers, row.Name) != std::end(Numbers)) ||
           (row.Type == FieldType::Picture && node.Layout != LayoutKind::Leaf);
}

}  // namespace

// A node is seen only if it and all its ancestors take room. The walk crosses instance borders,
// because Make hangs each root below a node of its surroundings.
bool IsSeen(const Node& node) {
    for (const Node* at = &node; at; at = at->Parent()) {
        if (!at->TakesRoom()) return false;
    }
    return true;
}

// --- values

void Instance::SetValue(std::uint16_t slot, BoundValue value) {
    // An equal value stops here, so setting it again costs neither layout nor repaint. Unknown
    // slots are ignored.
    if (slot >= Values.size() || Values[slot] == value) return;
    Values[slot] = std::move(value);
    // The binary search needs Dependents sorted by slot. With slots 0, 2, 2, 5 and a change of
    // slot 2, it starts at the second entry, and the loop below stops at the 5.
    const auto first =
        std::lower_bound(Prototype->Dependents.begin(), Prototype->Dependents.end(), slot,
                         [](const Dependent& dependent, std::uint16_t wanted) { return dependent.Slot < wanted; });
    for (auto dependent = first; dependent != Prototype->Dependents.end() && dependent->Slot == slot; ++dependent)
        Apply(*dependent);
}

// Target names the table of the prototype, and Row is the index in that table.
void Instance::Apply(const Dependent& dependent) {
    const BoundValue& value = Values[dependent.Slot];
    switch (dependent.Target) {
        case Dependent::Table::Text:
            return ApplyText(Prototype->Texts[dependent.Row]);
        case Dependent::Table::Field: {
            const FieldBinding& binding = Prototype->Fields[dependent.Row];
            return ShowField(binding.Node, binding.Field);
        }
        case Dependent::Table::Value:
            return Runtime->ShowValue(NodeAt(Prototype->Values[dependent.Row].first), value);
        case Dependent::Table::Variation: {
            const Expression& expression = Prototype->Variations[dependent.Row].Value;
            // Negation swaps the two: a true value picks Yes normally and No when negated. Without
            // a choice, the value's text is itself the name of the look.
            const std::string& chosen = value.IsTrue() != expression.IsNegated ? expression.Yes : expression.No;
            return ChooseLook(dependent.Row, expression.IsChoice ? chosen : value.Text);
        }
        case Dependent::Table::InnerTemplate:
            return PassArguments(dependent.Row);
    }
}

// A text is shown only once all its values are set.
void Instance::ApplyText(const TextRow& row) {
    // The buffer is shared by the whole runtime to save allocations, so one text must be finished
    // before the next is begun. SetText copies it.
    std::string& text = Runtime->Buffer;
    text.clear();
    for (const TextPiece& piece : row.Pieces) {
        if (piece.Slot == None) {
            text += piece.Literal;
            continue;
        }
        const BoundValue& value = Values[piece.Slot];
        // "@save" looks up the text "save". If there is none, the value is treated like any other,
        // with its '@'.
        const bool isKey = value.Type == BoundValue::DataType::Text && value.Text.starts_with('@');
        const std::string* found =
            isKey ? Runtime->Templates->FindText(std::string_view(value.Text).substr(1)) : nullptr;
        if (found) {
            text += *found;
        } else if (piece.Value.IsChoice) {
            text += value.IsTrue() != piece.Value.IsNegated ? piece.Value.Yes : piece.Value.No;
        } else if (value.Type == BoundValue::DataType::Nothing) {
            // One unset value empties the whole text, including pieces already added: "Level "
            // with an unset number shows nothing at all. Choices are tested earlier, so an unset
            // value does not clear them.
            text.clear();
            break;
        } else {
            AppendValue(text, value, piece.Value.Format, Runtime->Templates->GroupSeparator());
        }
    }
    Runtime->SetText(NodeAt(row.Node), text);
}

// Returns the field's value under one binding. What the field would have without the binding comes
// in as otherwise, and comes back when the value is unset or a choice has no No.
FieldValue Instance::ValueOf(const FieldBinding& binding, const FieldValue& otherwise) const {
    const BoundValue& value = Values[binding.Slot];
    const FieldRow& row = FieldRows()[binding.Field];
    if (binding.IsChoice) return value.IsTrue() != binding.IsNegated ? binding.Yes : binding.No.value_or(otherwise);
    if (value.Type == BoundValue::DataType::Nothing) return otherwise;
    // A float holds whole numbers exactly only up to 16777216; larger ones may be rounded.
    const auto number = static_cast<float>(
        value.Type == BoundValue::DataType::Number ? value.Number : static_cast<double>(value.Integer));
    switch (row.Type) {
        case FieldType::Picture: {
            std::string name = value.Text;
            // Only the first star is replaced: "icon-*" with "gold" gives "icon-gold". An empty
            // name skips the pattern and ends as no picture.
            if (const std::size_t star = binding.Pattern.find('*'); star != std::string::npos && !name.empty()) {
                name = binding.Pattern.substr(0, star) + name + binding.Pattern.substr(star + 1);
            }
            return FieldValueOf(name.empty() ? nullptr : Runtime->AllPictures.Find(name));
        }
        case FieldType::Color: {
            Color own;
            // A text with '#' that cannot be read as a color is looked up in the theme like a
            // name.
            const bool isOwn = value.Text.starts_with('#') && FromText(value.Text, own);
            return FieldValueOf(isOwn ? ColorRef::Of(own) : ColorRef::Named(Runtime->Theme.ColorNumber(value.Text)));
        }
        case FieldType::Number:
        case FieldType::Length:
            return FieldValueOf(number);
        case FieldType::Pair: {
            // The fraction is cut off, so 12.7 gives 12 for both halves. The number must fit into
            // 16 bits.
            const auto length = static_cast<std::int16_t>(number);
            return FieldValueOf(std::array{length, length});
        }
        case FieldType::Vector:
            return FieldValueOf(Vec2{number, number});
        default:
            logger.Error("{}: '{}' cannot follow a value", Prototype->Name, row.Name);
            return otherwise;
    }
}

// Passes values to a nested view.
void Instance::PassArguments(std::size_t inner) {
    // The entry is null for lists and for templates that were not found, because Make leaves it
    // empty.
    Instance* part = Parts[inner].get();
    if (!part) return;
    for (const InnerTemplate::Argument& argument : Prototype->InnerTemplates[inner].Arguments) {
        // Arguments without a slot of that name in the nested template are skipped.
        const int slot = part->Prototype->FindSlot(argument.Name);
        if (slot < 0) continue;
        // A key is passed on untranslated, so that it follows language changes.
        const bool isKey = argument.Value.Type == WrittenValue::Notation::Key;
        BoundValue value{.Type = BoundValue::DataType::Text,
                         .Text = isKey ? "@" + argument.Value.Text : argument.Value.Text};
        // An argument that is just one slot hands on the value itself, so a number stays a number
        // and can still be formatted inside.
        if (argument.Pieces.size() == 1 && argument.Pieces[0].Slot != None) value = Values[argument.Pieces[0].Slot];
        part->Receive(static_cast<std::uint16_t>(slot), value);
    }
}

// Sets a value from outside the view class, and updates the class's member too.
void Instance::Receive(std::uint16_t slot, const BoundValue& value) {
    // The first slots are the class's values, in the same order; Connect relies on this too.
    // Higher slots exist only in the template and have no member.
    if (View && Prototype->Class && slot < Prototype->Class->Values.size()) {
        MemberOf<ValueBase>(*View, Prototype->Class->Values[slot]).Receive(value);
    }
    SetValue(slot, value);
}

// Links the members of the view class to this instance. Root and Values must already have their
// full size.
void Instance::Connect() {
    if (!View || !Prototype->Class) return;
    const ViewClass& type = *Prototype->Class;
    for (std::size_t i = 0; i < type.Values.size(); ++i) {
        ValueBase& value = MemberOf<ValueBase>(*View, type.Values[i]);
        value.instance = this;
        value.slot = static_cast<std::uint16_t>(i);
        // Written directly and not through SetValue, because nested parts do not exist yet. Make
        // applies the dependents afterwards.
        Values[i] = value.Read();
    }
    for (const ViewClass::Member& member : type.Lists) {
        const int node = Prototype->FindNode(member.Name);
        // A member whose name has no node in the template is left as it was.
        if (node >= 0) MemberOf<ListBase>(*View, member).list = Widget(&Root[node]);
    }
    for (const ViewClass::Member& member : type.Widgets) {
        const int node = Prototype->FindNode(member.Name);
        if (node >= 0) MemberOf<Widget>(*View, member) = Widget(&Root[node]);
    }
}

// The view can outlive its instance, since End defers the deletion. Its values must not keep a
// pointer to the instance by then.
void Instance::Disconnect() {
    if (!View || !Prototype->Class) return;
    for (const ViewClass::Member& value : Prototype->Class->Values)
        MemberOf<ValueBase>(*View, value).instance = nullptr;
}

// --- states and looks

const FieldValue& Instance::ValueOfRule(const StateRule& rule) const {
    // A rule tied to a variation takes its value from the chosen look. ChosenLooks starts at 0, so
    // the first look holds until another is chosen.
    if (rule.Variation == None) return rule.Value;
    return Prototype->Variations[rule.Variation].Choices[ChosenLooks[rule.Variation]].Values[rule.ValueIndex];
}

// Works out a field anew from its rules, the prototype's own value and the bindings, so callers
// need only say which field may have changed.
void Instance::ShowField(std::uint16_t node, std::uint8_t field) {
    const std::span<const StateRule> rules = Prototype->RulesOf(node, field);
    const StateRule* const fitting = rules.empty() ? nullptr : &FittingRule(rules, Root);
    FieldValue value = fitting ? ValueOfRule(*fitting) : Get(Prototype->Nodes[node], field);
    // A rule for a state beats the bindings, a default does not. With a default of 10, a bound 40
    // and a state rule of 20, the field is 20 in that state and 40 otherwise. Each binding gets
    // the previous result as its fallback, so the last one that yields a value wins.
    if (!fitting || !fitting->States) {
        for (const FieldBinding& binding : Prototype->BindingsOf(node, field)) value = ValueOf(binding, value);
    }
    Runtime->SetField(NodeAt(node), field, value);
    Runtime->Animations.UpdateOwnValue(NodeAt(node), field);
}

// With None as owner, it refreshes the fields that have a default rule, as needed after a change
// of look. Otherwise it refreshes those with a rule for a state of that node, which may lie on
// other nodes.
void Instance::ApplyStateRules(std::uint16_t owner) {
    for (const StateRule& rule : Prototype->StateRules) {
        // Each field has one default.
        const bool isAffected = owner == None ? !rule.States : rule.States && rule.Owner == owner;
        // The rule only tells which field to refresh. ShowField chooses among all rules again, so
        // this also works when a state goes off.
        if (isAffected) ShowField(rule.Node, rule.Field);
    }
}

// The node must belong to this instance, because its Number is compared with the owners in this
// prototype's rules.
void Instance::SetState(Node& node, State state, bool on) {
    // The other flags stay as they are: with flags 5, switching off 4 leaves 1.
    const auto states = static_cast<std::uint8_t>(on ? node.States | state : node.States & ~state);
    if (node.States == states) return;
    node.States = states;
    ApplyStateRules(node.Number);
}

void Instance::ChooseLook(std::size_t variation, std::string_view look) {
    const auto& choices = Prototype->Variations[variation].Choices;
    const auto found =
        std::find_if(choices.begin(), choices.end(), [&](const auto& choice) { return choice.Look == look; });
    // An unknown name keeps the present look.
    if (found == choices.end()) {
        logger.Warn("{}: has no look '{}'", LocationText(Prototype->Location, Prototype->Name), look);
        return;
    }
    // The index is stored in one byte, which allows 256 looks for each variation.
    const auto chosen = static_cast<std::uint8_t>(found - choices.begin());
    if (ChosenLooks[variation] == chosen) return;
    ChosenLooks[variation] = chosen;
    ApplyStateRules(None);
}

// --- lists

Instance::Rows* Instance::RowsOf(const Node& list) {
    const auto found = std::find_if(Lists.begin(), Lists.end(), [&](const Rows& rows) { return rows.List == &list; });
    return found == Lists.end() ? nullptr : &*found;
}

// Brings a list to the given number of rows and fills their slots, reusing the rows that exist.
// Going from 5 rows to 2 ends the last three and refills the first two. The count must not be
// negative.
void Instance::FillRows(Rows& rows, int count, const ListBase::Reader& read) {
    const canvas::Prototype* prototype = Runtime->FindPrototype(rows.Template->Template);
    if (!prototype) return;
    while (static_cast<int>(rows.Instances.size()) > count) {
        // The row leaves the list before End runs but stays alive until the end of this pass,
        // because End still reads it.
        const std::unique_ptr<Instance> gone = std::move(rows.Instances.back());
        rows.Instances.pop_back();
        Runtime->End(*gone);
    }
    for (int i = 0; i < count; ++i) {
        // At most one row is missing here, since each earlier pass has added its own.
        if (i == static_cast<int>(rows.Instances.size()))
            rows.Instances.push_back(Runtime->Make(*prototype, *Sheet, *rows.List, this, false));
        Instance& row = *rows.Instances[static_cast<std::size_t>(i)];
        row.Row = i;
        for (std::size_t slot = 0; slot < row.Values.size(); ++slot) {
            const std::string& name = prototype->Slots[slot];
            BoundValue value;
            // These three names are answered here and are never asked of the reader.
            if (name == "Index") {
                value = ToBoundValue(i + 1);
            } else if (name == "Odd") {
                // Rows count from 1 for this, so the first row, with i = 0, is odd.
                value = ToBoundValue(i % 2 == 0);
            } else if (name == "Last") {
                value = ToBoundValue(i == count - 1);
            } else if (!read(i, name, value)) {
                // Reported for the first row only, to avoid one line per record. With a class, the
                // slot may be filled by a member instead. The slot keeps the value it had.
                if (i == 0 && !prototype->Class) {
                    logger.Error("{}: its records have no '{}'", LocationText(prototype->Location, prototype->Name),
                                 name);
                }
                continue;
            }
            row.Receive(static_cast<std::uint16_t>(slot), value);
        }
    }
    Runtime->RequestLayout(*rows.List);
}

// --- making and ending

const Prototype* Runtime::FindPrototype(std::string_view name) {
    ::Problems found;
    // Problems are logged even when a prototype is found. Callers must expect null.
    const Prototype* prototype = Templates->Find(name, found);
    for (const std::string& line : found.Lines()) logger.Error("{}", line);
    return prototype;
}

// The order matters: nodes hang in the tree before values are applied, and parts exist before
// anything is passed to them. The caller owns the result and has to call End before dropping it,
// as only End gives the nodes back.
std::unique_ptr<Instance> Runtime::Make(const Prototype& prototype, Sheet& sheet, Node& parent, Instance* outer,
                                        bool isView, std::unique_ptr<View> view) {
    auto made = std::make_unique<Instance>();
    Instance& instance = *made;
    instance.Runtime = this;
    instance.Prototype = &prototype;
    instance.Sheet = &sheet;
    instance.Outer = outer;
    // The nodes form one block in the prototype's order, so a node number from any of its tables
    // is also an index into Root.
    instance.Root = Nodes.Take(prototype.Nodes);
    instance.Values.resize(prototype.Slots.size());
    instance.ChosenLooks.resize(prototype.Variations.size());
    for (std::size_t i = 0; i < prototype.Nodes.size(); ++i) {
        instance.Root[i].Instance = &instance;
        // The node holds a plain pointer, which End deletes. SetField creates one too when a node
        // starts to scroll later.
        if (instance.Root[i].Scrolls) instance.Root[i].Scroll = new Scrolling;
        if (instance.Root[i].Motions) Animations.UpdateIdleAnimation(instance.Root[i]);
    }
    // The text is shared at first. SetText makes a separate one before it changes a text with
    // several users.
    for (const TextRow& row : prototype.Texts) instance.NodeAt(row.Node).Text = Share(row.Shared);
    for (const NamedNode& id : prototype.Ids) Ids.emplace_back(id.Name, Widget(&instance.NodeAt(id.Node)));
    parent.Add(*instance.Root);

    // Must be read before the move below, which empties view.
    const bool isNew = !view;
    if (view) {
        // A view handed in is neither registered nor given a new pose here; that is done only for
        // views made below.
        instance.View = std::move(view);
    } else if (prototype.Class) {
        instance.View = prototype.Class->Make();
        prototype.Class->Register(Behaviours, *instance.View);
    } else if (isView) {
        // A nested part without a class still gets a view, so that SwitchViews and End can treat
        // it like the others. List rows without a class get none.
        instance.View = PlainClass.Make();
        PlainClass.Register(Behaviours, *instance.View);
    }
    if (instance.View) instance.View->root = Widget(instance.Root);
    if (instance.View && isNew) instance.View->pose = Pose::Shown;
    instance.Connect();

    instance.Parts.resize(prototype.InnerTemplates.size());
    for (std::size_t i = 0; i < prototype.InnerTemplates.size(); ++i) {
        const InnerTemplate& inner = prototype.InnerTemplates[i];
        Node& frame = instance.NodeAt(inner.Node);
        if (inner.IsList) {
            // A list starts without rows; FillRows makes them.
            instance.Lists.push_back({&frame, &inner, {}});
        } else if (const Prototype* part = FindPrototype(inner.Template)) {
            instance.Parts[i] = Make(*part, sheet, frame, &instance, true);
            // Arguments written as plain text depend on no slot, so the loop over the dependents
            // would not deliver them.
            instance.PassArguments(i);
        }
    }
    // Conditions hold before anything is set; texts and pictures wait for their values.
    for (const Dependent& dependent : prototype.Dependents) {
        const bool isCondition =
            dependent.Target == Dependent::Table::Field || dependent.Target == Dependent::Table::Variation;
        if (isCondition || instance.Values[dependent.Slot].Type != BoundValue::DataType::Nothing)
            instance.Apply(dependent);
    }
    // Runs after the dependents, because a bound value may just have switched a tab on. Shown is
    // set directly, as the whole root gets a new layout below.
    for (const auto& [tab, page] : prototype.Pages) {
        const int shown = prototype.FindNode(page);
        if (shown >= 0) instance.Root[shown].Shown = (instance.NodeAt(tab).States & IsOn) != 0;
    }
    if (prototype.DependsOnOrientation) instance.SetState(*instance.Root, IsOnLandscape, IsLandscape());
    // This also looks at the nodes above the root, so a part placed in a disabled panel starts
    // disabled.
    RefreshEnabled(*instance.Root);
    RequestLayout(*instance.Root);
    return made;
}

// The view ends first, while its nodes and nested parts still exist, and inner instances end
// before the nodes they hang on are given back.
void Runtime::End(Instance& instance) {
    if (instance.View) Behaviours.End(*instance.View);
    instance.ForEachInside([this](Instance& inner) { End(inner); });

    // Asked before Detach, which cuts the link to the parent.
    if (Node* around = instance.Root->Parent()) RequestLayout(*around);
    instance.Root->Detach();
    const std::size_t count = instance.Prototype->Nodes.size();
    for (std::size_t i = 0; i < count; ++i) {
        // These are held through plain pointers, so they must be freed before the block goes back
        // to the pool.
        Release(instance.Root[i].Text);
        delete instance.Root[i].Scroll;
        delete instance.Root[i].Effects;
    }
    Nodes.GiveBack(instance.Root, count);
    if (!instance.Prototype->Ids.empty()) {
        // Comes after GiveBack, so that the widgets of this instance no longer exist and drop out.
        std::erase_if(Ids, [](const auto& id) { return !id.second.Exists(); });
    }
    // Deletion is deferred because the view may be closing itself and still be on the stack.
    instance.Disconnect();
    // Moved out last, because Disconnect does nothing once View is empty.
    if (instance.View) Behaviours.DeleteLater(std::shared_ptr<View>(std::move(instance.View)));
}

// --- changes

void Runtime::RequestRepaint(Node& node) {
    // A node outside any instance has no view to mark. Otherwise both the outermost view and its
    // sheet are marked.
    if (!node.Instance) return;
    Instance* view = node.Instance->Outermost();
    view->NeedsRepaint = view->Sheet->NeedsRepaint = true;
}

void Runtime::RequestLayout(Node& node) {
    node.RequestLayout();
    RequestRepaint(node);
}

// The common way to change a field: it compares, stores and then triggers no more work than the
// field needs.
void Runtime::SetField(Node& node, int field, const FieldValue& value) {
    if (Get(node, field) == value) return;
    // Read before the change, since nested views need switching only when the node starts or stops
    // taking room.
    const bool wasSeen = node.TakesRoom();
    Put(node, field, value);
    if (node.Scrolls && !node.Scroll) node.Scroll = new Scrolling;
    if (FieldRows()[field].Type == FieldType::Motions) Animations.UpdateIdleAnimation(node);
    if (IsOnlyLook(node, field)) {
        RequestRepaint(node);
    } else {
        RequestLayout(node);
        if (wasSeen != node.TakesRoom()) SwitchViews(node);
        if (FieldRows()[field].Name == "enabled") RefreshEnabled(node);
    }
}

void Runtime::SetText(Node& node, std::string_view text) {
    // A node without a text object counts as empty, so clearing it does nothing.
    if (node.Text ? node.Text->Text == text : text.empty()) return;
    // Writing into a text with several users would change it for all of them.
    if (!node.Text || node.Text->Users > 1) {
        Release(node.Text);
        node.Text = MakeNodeText(std::string(text));
    } else {
        // Reuse the old text's allocation.
        node.Text->Text = text;
        // The widths belong to the old text; -1 marks them as not measured.
        node.Text->OneLineWidth = node.Text->LaidWidth = -1;
    }
    // A counter mostly keeps its size.
    Layout.PlaceText(node) ? RequestRepaint(node) : RequestLayout(node);
}

void Runtime::SetShown(Node& node, bool shown) {
    if (node.Shown == shown) return;
    // Set before SwitchViews, which reads it through IsSeen.
    node.Shown = shown;
    RequestLayout(node);
    SwitchViews(node);
}

// Switches nested views on or off to match their visibility.
void Runtime::SwitchViews(Node& changed) {
    // Visits the whole instance around the node, not just what lies below it. Each view is judged
    // by its own root, so those unaffected get the same answer as before.
    if (!changed.Instance) return;
    const auto visit = [&](const auto& self, Instance& instance) -> void {
        if (instance.View) Behaviours.Switch(*instance.View, IsSeen(*instance.Root));
        instance.ForEachInside([&](Instance& inner) { self(self, inner); });
    };
    visit(visit, *changed.Instance);
}

// A control is disabled if it or any ancestor is. An enabled button in a disabled panel gets
// IsDisabled although its own Enabled stays true.
void Runtime::RefreshEnabled(Node& node) {
    bool enabled = true;
    for (const Node* at = node.Parent(); at; at = at->Parent()) enabled = enabled && at->Enabled;
    const auto visit = [](const auto& self, Node& at, bool isEnabled) -> void {
        isEnabled = isEnabled && at.Enabled;
        // The state is set through the node's own instance, because the walk also enters nested
        // ones, whose rules are in other prototypes.
        if (at.Control != ControlKind::None) at.Instance->SetState(at, IsDisabled, !isEnabled);
        for (Node* child = at.First(); child; child = child->Next()) self(self, *child, isEnabled);
    };
    visit(visit, node, enabled);
}

// --- what bars, switches and text fields show

void Runtime::ShowValue(Node& node, const BoundValue& value) {
    switch (node.Control) {
        case ControlKind::Switch:
        case ControlKind::Tab:
            node.Instance->SetState(node, IsOn, value.IsTrue());
            break;
        case ControlKind::TextField:
            // The state below is set even when the field has no label to show the text.
            if (Node* label = LabelOf(node)) SetText(*label, value.Text);
            node.Instance->SetState(node, IsWritten, !value.Text.empty());
            break;
        default: {
            const auto fill = static_cast<float>(
                value.Type == BoundValue::DataType::Number ? value.Number : static_cast<double>(value.Integer));
            // Glides only when the node has been laid out and is visible; otherwise the fill jumps
            // to its value.
            const bool glides = node.Glides && node.Width > 0 && IsSeen(node);
            if (glides) {
                Animations.StartTransition(node, Transition::Effect::Fill, {fill, 0}, Theme.TransitionOf("barFill"));
            } else {
                SetFill(node, fill);
            }
        }
    }
}

void Runtime::SetFill(Node& node, float fill) {
    if (node.Fill == fill) return;
    node.Fill = fill;
    RequestLayout(node);
}

// Called with the wanted fill: 1.3 becomes 1, and if the slider is already there, nothing is
// written or run.
void Runtime::MoveSlider(Node& node, float fill) {
    fill = std::clamp(fill, 0.0f, 1.0f);
    if (fill == node.Fill) return;
    SetFill(node, fill);
    // Writing the value back can set off changes that end this node, so the handle is checked
    // before the node is used again.
    const Widget widget(&node);
    WriteBack(node, ToBoundValue(fill));
    if (widget.Exists()) Run(node, {.Widget = widget, .Number = fill});
}

// The reverse of ShowValue. It uses Receive and not SetValue, so that the class's member learns
// the value too. A node bound to several slots writes to each.
void Runtime::WriteBack(Node& node, const BoundValue& value) {
    for (const auto& [shows, slot] : node.Instance->Prototype->Values) {
        if (shows == node.Number) node.Instance->Receive(slot, value);
    }
}

// The first label of a text field holds the text. A second one may be a placeholder.
Node* Runtime::LabelOf(Node& field) {
    // Looks at direct children only. A leaf without a font size, such as a picture, is passed
    // over.
    for (Node* child = field.First(); child; child = child->Next()) {
        if (child->Layout == LayoutKind::Leaf && child->FontSize > 0) return child;
    }
    return nullptr;
}

}  // namespace canvas
