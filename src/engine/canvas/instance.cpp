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

template <class T>
T& MemberOf(View& view, const ViewClass::Member& member) {
    return *reinterpret_cast<T*>(reinterpret_cast<char*>(&view) + member.Offset);
}

// True for fields that need a repaint but no new layout.
bool IsOnlyLook(const Node& node, int field) {
    constexpr std::string_view Numbers[] = {"alpha",   "turn",    "zoom",    "shine",
                                            "shift-x", "shift-y", "scale-x", "scale-y"};
    const FieldRow& row = FieldRows()[field];
    return row.Is == Form::Color || row.Is == Form::Vector || row.Is == Form::Moves ||
           (row.Is == Form::Number && std::ranges::find(Numbers, row.Name) != std::end(Numbers)) ||
           (row.Is == Form::Picture && node.Arranged != Arrange::Leaf);
}

}  // namespace

bool IsSeen(const Node& node) {
    for (const Node* at = &node; at; at = at->Parent()) {
        if (!at->TakesRoom()) return false;
    }
    return true;
}

// --- values

void Instance::SetValue(std::uint16_t slot, Shown value) {
    if (slot >= Values.size() || Values[slot] == value) return;
    Values[slot] = std::move(value);
    const auto first = std::lower_bound(Made->Wires.begin(), Made->Wires.end(), slot,
                                        [](const Wire& wire, std::uint16_t wanted) { return wire.Slot < wanted; });
    for (auto wire = first; wire != Made->Wires.end() && wire->Slot == slot; ++wire) Apply(*wire);
}

void Instance::Apply(const Wire& wire) {
    const Shown& value = Values[wire.Slot];
    switch (wire.Goes) {
        case Wire::To::Text:
            return ApplyText(Made->Texts[wire.Row]);
        case Wire::To::Field:
            return ApplyField(Made->Fields[wire.Row]);
        case Wire::To::Value:
            return Of->ShowValue(At(Made->Values[wire.Row].first), value);
        case Wire::To::Variation: {
            const Expression& says = Made->Variations[wire.Row].Says;
            const std::string& chosen = value.IsTrue() != says.Not ? says.Yes : says.No;
            return Choose(wire.Row, says.Chooses ? chosen : value.Text);
        }
        case Wire::To::Inner:
            return HandIn(wire.Row);
    }
}

// A text is shown only once all its values are set.
void Instance::ApplyText(const TextRow& row) {
    std::string& text = Of->Buffer;
    text.clear();
    for (const Piece& piece : row.Pieces) {
        if (piece.Slot == None) {
            text += piece.Fixed;
            continue;
        }
        const Shown& value = Values[piece.Slot];
        const bool isKey = value.Is == Shown::Kind::Text && value.Text.starts_with('@');
        const std::string* found = isKey ? Of->Templates->FindText(std::string_view(value.Text).substr(1)) : nullptr;
        if (found) {
            text += *found;
        } else if (piece.Says.Chooses) {
            text += value.IsTrue() != piece.Says.Not ? piece.Says.Yes : piece.Says.No;
        } else if (value.Is == Shown::Kind::Nothing) {
            text.clear();
            break;
        } else {
            AddShown(text, value, piece.Says.Format, Of->Templates->GroupSeparator());
        }
    }
    Of->SetText(At(row.Node), text);
}

void Instance::ApplyField(const FieldBinding& binding) {
    const Shown& value = Values[binding.Slot];
    Node& node = At(binding.Node);
    const FieldRow& row = FieldRows()[binding.Field];
    if (binding.Chooses) {
        Of->SetField(node, binding.Field, value.IsTrue() != binding.Not ? binding.Yes : binding.No);
        return;
    }
    if (value.Is == Shown::Kind::Nothing) return;
    const auto number =
        static_cast<float>(value.Is == Shown::Kind::Number ? value.Number : static_cast<double>(value.Whole));
    switch (row.Is) {
        case Form::Picture: {
            std::string name = value.Text;
            if (const std::size_t star = binding.Pattern.find('*'); star != std::string::npos && !name.empty()) {
                name = binding.Pattern.substr(0, star) + name + binding.Pattern.substr(star + 1);
            }
            return Of->SetField(node, binding.Field, SettingOf(name.empty() ? nullptr : Of->AllPictures.Find(name)));
        }
        case Form::Color: {
            Color own;
            const bool isOwn = value.Text.starts_with('#') && FromText(value.Text, own);
            const Tone tone = isOwn ? Tone::Of(own) : Tone::Named(Of->Look.ColorNumber(value.Text));
            return Of->SetField(node, binding.Field, SettingOf(tone));
        }
        case Form::Number:
        case Form::Length:
            return Of->SetField(node, binding.Field, SettingOf(number));
        case Form::Pair: {
            const auto length = static_cast<std::int16_t>(number);
            return Of->SetField(node, binding.Field, SettingOf(std::array{length, length}));
        }
        case Form::Vector:
            return Of->SetField(node, binding.Field, SettingOf(Vec2{number, number}));
        default:
            logger.Error("{}: '{}' cannot follow a value", Made->Name, row.Name);
    }
}

// Passes values to a nested view.
void Instance::HandIn(std::size_t inner) {
    Instance* part = Parts[inner].get();
    if (!part) return;
    for (const InnerRow::Handed& handed : Made->Inner[inner].Values) {
        const int slot = part->Made->FindSlot(handed.Name);
        if (slot < 0) continue;
        // A key is passed on untranslated, so that it follows language changes.
        const bool isKey = handed.Says.As == Given::Form::Key;
        Shown value{.Is = Shown::Kind::Text, .Text = isKey ? "@" + handed.Says.Text : handed.Says.Text};
        if (handed.Pieces.size() == 1 && handed.Pieces[0].Slot != None) value = Values[handed.Pieces[0].Slot];
        part->Take(static_cast<std::uint16_t>(slot), value);
    }
}

// Sets a value from outside the view class, and updates the class's member too.
void Instance::Take(std::uint16_t slot, const Shown& value) {
    if (Code && Made->Class && slot < Made->Class->Values.size()) {
        MemberOf<ValueBase>(*Code, Made->Class->Values[slot]).Take(value);
    }
    SetValue(slot, value);
}

void Instance::Connect() {
    if (!Code || !Made->Class) return;
    const ViewClass& type = *Made->Class;
    for (std::size_t i = 0; i < type.Values.size(); ++i) {
        ValueBase& value = MemberOf<ValueBase>(*Code, type.Values[i]);
        value.instance = this;
        value.slot = static_cast<std::uint16_t>(i);
        Values[i] = value.Read();
    }
    for (const ViewClass::Member& member : type.Lists) {
        const int node = Made->FindNode(member.Name);
        if (node >= 0) MemberOf<ListBase>(*Code, member).list = Widget(&Root[node]);
    }
    for (const ViewClass::Member& member : type.Widgets) {
        const int node = Made->FindNode(member.Name);
        if (node >= 0) MemberOf<Widget>(*Code, member) = Widget(&Root[node]);
    }
}

void Instance::Disconnect() {
    if (!Code || !Made->Class) return;
    for (const ViewClass::Member& value : Made->Class->Values) MemberOf<ValueBase>(*Code, value).instance = nullptr;
}

// --- states and looks

const Setting& Instance::SettingOfCell(const Cell& cell) const {
    if (cell.Variation == None) return cell.Says;
    return Made->Variations[cell.Variation].Choices[Chosen[cell.Variation]].Settings[cell.Place];
}

void Instance::ApplyCells(std::uint16_t owner) {
    const std::vector<Cell>& cells = Made->Cells;
    for (std::size_t first = 0, end = 0; first < cells.size(); first = end) {
        const Cell& base = cells[first];
        bool isMeant = owner == None;
        for (; end < cells.size() && cells[end].Node == base.Node && cells[end].Field == base.Field; ++end) {
            isMeant = isMeant || (cells[end].States && cells[end].Owner == owner);
        }
        if (!isMeant) continue;
        const Cell& fitting = FittingCell(cells, first, end, Root);
        Of->SetField(At(base.Node), base.Field, SettingOfCell(fitting));
        if (fitting.States) continue;
        // A value that is bound to the field replaces its default.
        for (const FieldBinding& binding : Made->Fields) {
            if (binding.Node == base.Node && binding.Field == base.Field && !binding.Chooses) ApplyField(binding);
        }
    }
}

void Instance::SetState(Node& node, State state, bool on) {
    const auto states = static_cast<std::uint8_t>(on ? node.States | state : node.States & ~state);
    if (node.States == states) return;
    node.States = states;
    ApplyCells(node.Number);
}

void Instance::Choose(std::size_t variation, std::string_view look) {
    const auto& choices = Made->Variations[variation].Choices;
    const auto found =
        std::find_if(choices.begin(), choices.end(), [&](const auto& choice) { return choice.Look == look; });
    if (found == choices.end()) {
        logger.Warn("{}:{}  {}: has no look '{}'", *Made->At.File, Made->At.Line, Made->Name, look);
        return;
    }
    const auto chosen = static_cast<std::uint8_t>(found - choices.begin());
    if (Chosen[variation] == chosen) return;
    Chosen[variation] = chosen;
    ApplyCells(None);
}

// --- lists

Instance::Rows* Instance::RowsOf(const Node& list) {
    const auto found = std::find_if(Lists.begin(), Lists.end(), [&](const Rows& rows) { return rows.List == &list; });
    return found == Lists.end() ? nullptr : &*found;
}

void Instance::Fill(Rows& rows, int count, const ListBase::Reader& read) {
    const Prototype* made = Of->Find(rows.From->Template);
    if (!made) return;
    while (static_cast<int>(rows.All.size()) > count) {
        const std::unique_ptr<Instance> gone = std::move(rows.All.back());
        rows.All.pop_back();
        Of->End(*gone);
    }
    for (int i = 0; i < count; ++i) {
        if (i == static_cast<int>(rows.All.size())) rows.All.push_back(Of->Make(*made, *On, *rows.List, this, false));
        Instance& row = *rows.All[static_cast<std::size_t>(i)];
        row.Row = i;
        for (std::size_t slot = 0; slot < row.Values.size(); ++slot) {
            const std::string& name = made->Slots[slot];
            Shown value;
            if (name == "Index") {
                value = ToShown(i + 1);
            } else if (name == "Odd") {
                value = ToShown(i % 2 == 0);
            } else if (name == "Last") {
                value = ToShown(i == count - 1);
            } else if (!read(i, name, value)) {
                if (i == 0 && !made->Class) {
                    logger.Error("{}:{}  {}: its records have no '{}'", *made->At.File, made->At.Line, made->Name,
                                 name);
                }
                continue;
            }
            row.Take(static_cast<std::uint16_t>(slot), value);
        }
    }
    Of->MarkStale(*rows.List);
}

// --- making and ending

const Prototype* Runtime::Find(std::string_view name) {
    ::Problems found;
    const Prototype* prototype = Templates->Find(name, found);
    for (const std::string& line : found.Lines()) logger.Error("{}", line);
    return prototype;
}

std::unique_ptr<Instance> Runtime::Make(const Prototype& prototype, Sheet& on, Node& inside, Instance* outer,
                                        bool isView, std::unique_ptr<View> code) {
    auto made = std::make_unique<Instance>();
    Instance& instance = *made;
    instance.Of = this;
    instance.Made = &prototype;
    instance.On = &on;
    instance.Outer = outer;
    instance.Root = Nodes.Take(prototype.Nodes);
    instance.Values.resize(prototype.Slots.size());
    instance.Chosen.resize(prototype.Variations.size());
    for (std::size_t i = 0; i < prototype.Nodes.size(); ++i) {
        instance.Root[i].In = &instance;
        if (instance.Root[i].Scrolls) instance.Root[i].Scroll = new Scrolling;
        if (instance.Root[i].Moves) Moving.UpdateIdleAnimation(instance.Root[i]);
    }
    for (const TextRow& row : prototype.Texts) instance.At(row.Node).Text = Share(row.Shared);
    for (const NamedNode& id : prototype.Ids) Ids.emplace_back(id.Name, Widget(&instance.At(id.Node)));
    inside.Add(*instance.Root);

    const bool isNew = !code;
    if (code) {
        instance.Code = std::move(code);
    } else if (prototype.Class) {
        instance.Code = prototype.Class->Make();
        prototype.Class->Register(Behaviours, *instance.Code);
    } else if (isView) {
        instance.Code = PlainClass.Make();
        PlainClass.Register(Behaviours, *instance.Code);
    }
    if (instance.Code) instance.Code->root = Widget(instance.Root);
    if (instance.Code && isNew) instance.Code->pose = Pose::Shown;
    instance.Connect();

    instance.Parts.resize(prototype.Inner.size());
    for (std::size_t i = 0; i < prototype.Inner.size(); ++i) {
        const InnerRow& inner = prototype.Inner[i];
        Node& frame = instance.At(inner.Node);
        if (inner.IsList) {
            instance.Lists.push_back({&frame, &inner, {}});
        } else if (const Prototype* part = Find(inner.Template)) {
            instance.Parts[i] = Make(*part, on, frame, &instance, true);
            instance.HandIn(i);
        }
    }
    // Conditions hold before anything is set; texts and pictures wait for their values.
    for (const Wire& wire : prototype.Wires) {
        const bool isCondition = wire.Goes == Wire::To::Field || wire.Goes == Wire::To::Variation;
        if (isCondition || instance.Values[wire.Slot].Is != Shown::Kind::Nothing) instance.Apply(wire);
    }
    for (const auto& [tab, page] : prototype.Pages) {
        const int shown = prototype.FindNode(page);
        if (shown >= 0) instance.Root[shown].Shown = (instance.At(tab).States & IsOn) != 0;
    }
    if (prototype.FollowsScreen) instance.SetState(*instance.Root, IsOnLandscape, IsLandscape());
    RefreshEnabled(*instance.Root);
    MarkStale(*instance.Root);
    return made;
}

void Runtime::End(Instance& instance) {
    if (instance.Code) Behaviours.End(*instance.Code);
    for (const auto& part : instance.Parts) {
        if (part) End(*part);
    }
    for (const Instance::Rows& rows : instance.Lists) {
        for (const auto& row : rows.All) End(*row);
    }

    if (Node* around = instance.Root->Parent()) MarkStale(*around);
    instance.Root->Leave();
    const std::size_t count = instance.Made->Nodes.size();
    for (std::size_t i = 0; i < count; ++i) {
        Release(instance.Root[i].Text);
        delete instance.Root[i].Scroll;
        delete instance.Root[i].Special;
    }
    Nodes.GiveBack(instance.Root, count);
    if (!instance.Made->Ids.empty()) {
        std::erase_if(Ids, [](const auto& id) { return !id.second.Exists(); });
    }
    // Deletion is deferred because the view may be closing itself and still be on the stack.
    instance.Disconnect();
    if (instance.Code) Behaviours.DeleteLater(std::shared_ptr<View>(std::move(instance.Code)));
}

// --- changes

void Runtime::Changed(Node& node) {
    if (!node.In) return;
    Instance* view = node.In->Outermost();
    view->IsDirty = view->On->IsDirty = true;
}

void Runtime::MarkStale(Node& node) {
    node.MarkStale();
    Changed(node);
}

void Runtime::SetField(Node& node, int field, const Setting& setting) {
    if (Get(node, field) == setting) return;
    const bool wasSeen = node.TakesRoom();
    Put(node, field, setting);
    if (node.Scrolls && !node.Scroll) node.Scroll = new Scrolling;
    if (FieldRows()[field].Is == Form::Moves) Moving.UpdateIdleAnimation(node);
    if (IsOnlyLook(node, field)) {
        Changed(node);
    } else {
        MarkStale(node);
        if (wasSeen != node.TakesRoom()) SwitchViews(node);
        if (FieldRows()[field].Name == "enabled") RefreshEnabled(node);
    }
}

void Runtime::SetText(Node& node, std::string_view text) {
    if (node.Text ? node.Text->Text == text : text.empty()) return;
    if (!node.Text || node.Text->Users > 1) {
        Release(node.Text);
        node.Text = MakeNodeText(std::string(text));
    } else {
        // Reuse the old text's allocation.
        node.Text->Text = text;
        node.Text->OneLine = node.Text->LaidWidth = -1;
    }
    Changed(node);
    // If the width is unchanged, which is common for counters, no new layout is needed.
    const float wanted = node.WantedWidth;
    const bool wasLine = !node.Stale && wanted > 0 && node.Width >= wanted && !text.empty();
    if (wasLine && node.FixedWidth < 0 && Text.OneLineWidth(node) == wanted) {
        Text.Fit(node, node.Width, node.WantedHeight > node.Height ? node.Height : -1);  // as the layout did
        return;
    }
    MarkStale(node);
}

void Runtime::SetShown(Node& node, bool shown) {
    if (node.Shown == shown) return;
    node.Shown = shown;
    MarkStale(node);
    SwitchViews(node);
}

// Switches nested views on or off to match their visibility.
void Runtime::SwitchViews(Node& changed) {
    if (!changed.In) return;
    const auto visit = [&](const auto& self, Instance& instance) -> void {
        if (instance.Code) Behaviours.Switch(*instance.Code, IsSeen(*instance.Root));
        for (std::size_t i = 0; i < instance.Parts.size(); ++i) {
            if (instance.Parts[i]) self(self, *instance.Parts[i]);
        }
        for (std::size_t list = 0; list < instance.Lists.size(); ++list) {
            for (std::size_t i = 0; i < instance.Lists[list].All.size(); ++i) {
                Instance& row = *instance.Lists[list].All[i];
                if (!row.Code && row.Parts.empty() && row.Lists.empty()) break;  // all rows have the same structure
                self(self, row);
            }
        }
    };
    visit(visit, *changed.In);
}

void Runtime::RefreshEnabled(Node& node) {
    bool enabled = true;
    for (const Node* at = node.Parent(); at; at = at->Parent()) enabled = enabled && at->Enabled;
    const auto visit = [](const auto& self, Node& at, bool isEnabled) -> void {
        isEnabled = isEnabled && at.Enabled;
        if (at.Used != Use::None) at.In->SetState(at, IsDisabled, !isEnabled);
        for (Node* child = at.First(); child; child = child->Next()) self(self, *child, isEnabled);
    };
    visit(visit, node, enabled);
}

// --- what bars, switches and text fields show

void Runtime::ShowValue(Node& node, const Shown& value) {
    switch (node.Used) {
        case Use::Switch:
        case Use::Choose:
            node.In->SetState(node, IsOn, value.IsTrue());
            break;
        case Use::Write:
            if (Node* label = LabelOf(node)) SetText(*label, value.Text);
            node.In->SetState(node, IsWritten, !value.Text.empty());
            break;
        default: {
            const auto fill =
                static_cast<float>(value.Is == Shown::Kind::Number ? value.Number : static_cast<double>(value.Whole));
            const bool glides = node.Glides && node.Width > 0 && IsSeen(node);
            if (glides) {
                Moving.Move(node, Transition::Of::Fill, {fill, 0}, Look.TransitionOf("barFill"));
            } else {
                SetFill(node, fill);
            }
        }
    }
}

void Runtime::SetFill(Node& node, float fill) {
    if (node.Fill == fill) return;
    node.Fill = fill;
    MarkStale(node);
}

void Runtime::MoveSlider(Node& node, float fill) {
    fill = std::clamp(fill, 0.0f, 1.0f);
    if (fill == node.Fill) return;
    SetFill(node, fill);
    const Widget widget(&node);
    TakeValue(node, ToShown(fill));
    if (widget.Exists()) Run(node, {.By = widget, .Number = fill});
}

void Runtime::TakeValue(Node& node, const Shown& value) {
    for (const auto& [shows, slot] : node.In->Made->Values) {
        if (shows == node.Number) node.In->Take(slot, value);
    }
}

// The first label of a text field holds the text. A second one may be a placeholder.
Node* Runtime::LabelOf(Node& field) {
    for (Node* child = field.First(); child; child = child->Next()) {
        if (child->Arranged == Arrange::Leaf && child->LetterSize > 0) return child;
    }
    return nullptr;
}

}  // namespace canvas
