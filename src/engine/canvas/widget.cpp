/*
 * Turns a light handle into reads and changes of a node in the canvas tree. Nearly every call
 * first resolves the handle through Get and ends quietly when the node is gone; the two touch
 * signals fail instead. Setters write the node or go through its runtime, which is asked for a
 * layout where sizes or order change and for a repaint where just the look does. Text and picture
 * calls descend to the first fitting leaf, so they also work on a whole button.
 */
#include "engine/canvas/widget.h"

#include <algorithm>

#include "base/core/error.h"
#include "engine/canvas/runtime.h"
#include "engine/canvas/tree/effects.h"
#include "engine/draw/picture.h"

using canvas::Node;
using canvas::Runtime;

namespace canvas {

// The node's upper left corner in canvas units without its own shift, allowing for the scrolling of its ancestors.
static Vec2 UnshiftedCornerOf(const Node& node) {
    // Y grows upwards while Top counts down from the parent's upper edge, so Top is subtracted and
    // the root's corner lies at its own height. Scrolling moves content left and up: in a root 100
    // high, a child with Top 10 has its corner at 90, or at 120 once the root is scrolled by 30.
    const Node* around = node.Parent();
    if (!around) return {0, node.Height};
    const Vec2 scrolled = around->Scroll ? Vec2{-around->Scroll->Offset.X, around->Scroll->Offset.Y} : Vec2{};
    return UnshiftedCornerOf(*around) + around->Shift + scrolled + Vec2{node.Left, -node.Top};
}

// Shifts of the node and its ancestors are included, scale and turn are not.
Rect BoundsOf(const Node& node) {
    const Vec2 corner = UnshiftedCornerOf(node) + node.Shift;
    return {{corner.X, corner.Y - node.Height}, {corner.X + node.Width, corner.Y}};
}

}  // namespace canvas

static Runtime& RuntimeOf(Node& node) { return *node.Instance->Runtime; }

Widget::Widget(Node* node) : node(node), serial(node ? node->Serial : 0) {}

// Reads the serial through the kept pointer even after the widget was destroyed, so a node's
// memory must stay readable and its serial must differ by the time it is used again.
Node* Widget::Get() const { return node && node->Serial == serial ? node : nullptr; }
bool Widget::Exists() const { return Get() != nullptr; }

std::string_view Widget::Name() const {
    const Node* at = Get();
    if (!at || !at->Instance->Prototype) return {};
    for (const canvas::NamedNode& named : at->Instance->Prototype->Names) {
        if (named.Node == at->Number) return named.Name;
    }
    return {};
}

Scope* LifeOf(const Widget& widget) {
    View* view = widget.Owner();
    return view ? &view->Life : nullptr;
}

View* Widget::Owner() const {
    const Node* at = Get();
    // Instances nest; one without a view of its own belongs to the nearest outer one that has it.
    for (canvas::Instance* instance = at ? at->Instance : nullptr; instance; instance = instance->Outer) {
        if (instance->View) return instance->View.get();
    }
    return nullptr;
}

Widget Widget::Parent() const {
    Node* at = Get();
    return Widget(at ? at->Parent() : nullptr);
}

int Widget::ChildCount() const {
    int count = 0;
    if (Node* at = Get()) {
        for (Node* child = at->First(); child; child = child->Next()) ++count;
    }
    return count;
}

Widget Widget::Child(int index) const {
    Node* child = Get() ? Get()->First() : nullptr;
    // Running off the end leaves null and thus an empty handle; a negative index gives the first
    // child, as 0 does.
    for (; child && index > 0; --index) child = child->Next();
    return Widget(child);
}

// Depth first: a child is compared before its descendants, and the first match wins.
Widget Widget::Find(std::string_view name) const {
    const Node* at = Get();
    if (!at) return {};
    for (Node* child = const_cast<Node*>(at)->First(); child; child = child->Next()) {
        const Widget inside(child);
        if (inside.Name() == name) return inside;
        if (const Widget found = inside.Find(name)) return found;
    }
    return {};
}

// --- what it shows

// A button's text is that of the label in it.
static Node* LabelIn(Node& node) {
    // Among leaves, a font size above 0 marks a label. PictureIn takes the others, even while they
    // show no picture yet.
    if (node.Layout == canvas::LayoutKind::Leaf) return node.FontSize > 0 ? &node : nullptr;
    for (Node* child = node.First(); child; child = child->Next()) {
        if (Node* label = LabelIn(*child)) return label;
    }
    return nullptr;
}

static Node* PictureIn(Node& node) {
    if (node.Layout == canvas::LayoutKind::Leaf) return node.FontSize > 0 ? nullptr : &node;
    for (Node* child = node.First(); child; child = child->Next()) {
        if (Node* picture = PictureIn(*child)) return picture;
    }
    return nullptr;
}

void Widget::SetText(std::string_view text) const {
    Node* label = Get() ? LabelIn(*Get()) : nullptr;
    if (!label) return;
    RuntimeOf(*label).SetText(*label, text);
    // Literal text must not keep following the old key. A record with several users is left alone,
    // since clearing its key would affect the others too.
    if (label->Text && label->Text->Users == 1) label->Text->Key.clear();
}

void Widget::SetKey(std::string_view key) const {
    Node* label = Get() ? LabelIn(*Get()) : nullptr;
    if (!label) return;
    Runtime& runtime = RuntimeOf(*label);
    const std::string shown = runtime.Templates->ShownText({canvas::WrittenValue::Notation::Key, std::string(key)});
    // The old record is released, not edited, because other labels may share it; the key goes only
    // to the new one.
    canvas::Release(label->Text);
    label->Text = canvas::MakeNodeText(shown);
    label->Text->Key = key;
    runtime.RequestLayout(*label);
}

std::string Widget::Text() const {
    const Node* label = Get() ? LabelIn(*Get()) : nullptr;
    return label && label->Text ? label->Text->Text : std::string();
}

void Widget::SetPicture(std::string_view name) const {
    Node* picture = Get() ? PictureIn(*Get()) : nullptr;
    if (!picture) return;
    Runtime& runtime = RuntimeOf(*picture);
    const ::Picture* found = name.empty() ? nullptr : runtime.AllPictures.Find(name);
    runtime.SetField(*picture, canvas::FieldNumber("picture"), canvas::FieldValueOf(found));
}

std::string_view Widget::Picture() const {
    const Node* picture = Get() ? PictureIn(*Get()) : nullptr;
    return picture && picture->Picture ? std::string_view(picture->Picture->Name) : std::string_view();
}

void Widget::SetLook(std::string_view look) const {
    Node* at = Get();
    if (!at) return;
    const auto& variations = at->Instance->Prototype->Variations;
    for (std::size_t i = 0; i < variations.size(); ++i) {
        if (variations[i].Node == at->Number) return at->Instance->ChooseLook(i, look);
    }
    Fail("'{}' has no looks to choose from: say look=... in its template", Name());
}

// --- plain settings; they do nothing for a destroyed widget

template <class T>
static void Change(Node* node, T Node::* member, T value) {
    // An equal value ends here, so a tween that holds still causes no repaint. The layout does not
    // depend on these members.
    if (!node || node->*member == value) return;
    node->*member = value;
    RuntimeOf(*node).RequestRepaint(*node);
}

void Widget::SetTint(Color tint) const { Change(Get(), &Node::Tint, canvas::ColorRef::Of(tint)); }
void Widget::SetAlpha(float alpha) const { Change(Get(), &Node::Alpha, alpha); }
void Widget::SetShift(Vec2 shift) const { Change(Get(), &Node::Shift, shift); }
void Widget::SetScale(Vec2 scale) const { Change(Get(), &Node::Scale, scale); }
void Widget::SetTurn(float degrees) const { Change(Get(), &Node::Turn, degrees); }

Color Widget::Tint() const {
    const Node* at = Get();
    if (!at || !at->Tint.IsSet()) return {};
    return at->Tint.IsNamed() ? at->Instance->Runtime->Theme.ColorOf(at->Tint.Number()) : Color::FromHex(at->Tint.Bits);
}
float Widget::Alpha() const { return Get() ? Get()->Alpha : 0; }
Vec2 Widget::Shift() const { return Get() ? Get()->Shift : Vec2{}; }
Vec2 Widget::Scale() const { return Get() ? Get()->Scale : Vec2{}; }
float Widget::Turn() const { return Get() ? Get()->Turn : 0; }
float Widget::Fill() const { return Get() ? std::max(Get()->Fill, 0.0f) : 0; }

void Widget::SetFill(float fraction) const {
    if (Node* at = Get()) RuntimeOf(*at).SetFill(*at, fraction);
}

void Widget::Show(bool shown) const {
    if (Node* at = Get()) RuntimeOf(*at).SetShown(*at, shown);
}
bool Widget::IsShown() const { return Get() && Get()->Shown; }
bool Widget::IsSeen() const { return Get() && canvas::IsSeen(*Get()); }

void Widget::SetEnabled(bool enabled) const {
    Node* at = Get();
    if (!at || at->Enabled == enabled) return;
    at->Enabled = enabled;
    RuntimeOf(*at).RefreshEnabled(*at);
}
bool Widget::IsEnabled() const {
    const Node* at = Get();
    for (const Node* around = at; around; around = around->Parent()) {
        if (!around->Enabled) return false;
    }
    return at != nullptr;
}

void Widget::SetOn(bool on) const {
    if (Node* at = Get()) RuntimeOf(*at).SetOn(*at, on);
}
bool Widget::IsOn() const { return Get() && (Get()->States & canvas::IsOn); }

// --- places

Rect Widget::Bounds() const { return Get() ? canvas::BoundsOf(*Get()) : Rect{}; }

Vec2 Widget::ShiftTo(Vec2 point, Vec2 part) const {
    Node* at = Get();
    if (!at) return {};
    // Places and sizes must be current before they are measured below.
    RuntimeOf(*at).LayOut(*at->Instance->Sheet);
    // The corner leaves out the widget's own shift, so the result replaces that shift instead of
    // adding to it. With the corner at 20,90 and a size of 100 by 40, the centre is at 70,70;
    // bringing it to 100,100 takes 30,30.
    return point - canvas::UnshiftedCornerOf(*at) - Vec2{part.X * at->Width, (part.Y - 1) * at->Height};
}

void Widget::SetSize(Vec2 size) const {
    Node* at = Get();
    if (!at || (at->FixedWidth == size.X && at->FixedHeight == size.Y)) return;
    at->FixedWidth = size.X;
    at->FixedHeight = size.Y;
    RuntimeOf(*at).RequestLayout(*at);
}

void Widget::MoveTo(int index) const {
    Node* at = Get();
    Node* const around = at ? at->Parent() : nullptr;
    if (!around || Index() == index) return;
    // Detached first, so that the index counts only the other siblings: moving A of A B C D to 2
    // finds D in B C D and gives B C A D.
    at->Detach();
    Node* before = around->First();
    for (; before && index > 0; --index) before = before->Next();
    around->Add(*at, before);
    RuntimeOf(*at).RequestLayout(*at);
}

int Widget::Index() const {
    int index = 0;
    for (Node* at = Get() ? Get()->Previous() : nullptr; at; at = at->Previous()) ++index;
    return index;
}

// --- scroll views

void Widget::SetScroll(Vec2 position) const {
    Node* at = Get();
    if (!at || !at->Scroll) return;
    const Vec2 range = canvas::ScrollRange(*at);
    at->Scroll->Speed = {};
    // Positions count from the bottom, offsets from the top: with a range of 400, position 0.75
    // becomes offset 100.
    RuntimeOf(*at).ScrollTo(*at, {position.X * range.X, (1 - position.Y) * range.Y});
}

Vec2 Widget::Scroll() const {
    const Node* at = Get();
    if (!at || !at->Scroll) return {};
    const Vec2 range = canvas::ScrollRange(*at);
    return {range.X > 0 ? at->Scroll->Offset.X / range.X : 0, range.Y > 0 ? 1 - at->Scroll->Offset.Y / range.Y : 0};
}

Vec2 Widget::ScrollFor(Widget descendant, Vec2 part) const {
    const Node *at = Get(), *target = descendant.Get();
    if (!at || !at->Scroll || !target) return {};
    const Rect view = canvas::BoundsOf(*at), place = canvas::BoundsOf(*target);
    const Vec2 range = canvas::ScrollRange(*at), offset = at->Scroll->Offset;
    // Bounds already include the current scrolling, so adding the offset gives the target's place
    // in the content. In a view 200 high at offset 50, a target centred 350 below the upper edge
    // lies 400 down; part 0.5 needs offset 300, which in a range of 600 is position 0.5.
    const float left = offset.X + place.Centre().X - view.Min.X - part.X * at->Width;
    const float up = offset.Y + view.Max.Y - place.Centre().Y - (1 - part.Y) * at->Height;
    return {range.X > 0 ? std::clamp(left / range.X, 0.0f, 1.0f) : 0,
            range.Y > 0 ? 1 - std::clamp(up / range.Y, 0.0f, 1.0f) : 0};
}

Signal<const TouchEvent&>& Widget::Touched() const {
    Node* at = Get();
    // A reference must be returned, so a destroyed widget cannot be passed over quietly here.
    if (!at) Fail("a widget that is gone feels no fingers");
    at->HasListener = true;
    return RuntimeOf(*at).TouchInput.ListenTo(*at).Touched;
}

Signal<const Act&>& Widget::Clicked() const {
    Node* at = Get();
    if (!at) Fail("a widget that is gone cannot be clicked");
    // A widget that already is some kind of control keeps its kind.
    if (at->Control == canvas::ControlKind::None) at->Control = canvas::ControlKind::Button;
    return RuntimeOf(*at).TouchInput.ListenTo(*at).Clicked;
}

std::string Widget::LinkAt(Vec2 place) const {
    const Node* label = Get() ? LabelIn(*Get()) : nullptr;
    if (!label || !label->Text) return {};
    const LaidText& laid = label->Text->Laid;
    const Rect box = canvas::BoundsOf(*label);
    // The laid text is centred in the label's box, and links are looked up from its own lower left
    // corner. With the box centred at 100,50 and a text of 80 by 20, place 70,45 becomes 10,5.
    const LaidText::Link* link = laid.LinkAt(place - (box.Centre() - laid.Size * 0.5f));
    return link ? link->Id : std::string();
}

// --- effects

static canvas::Effects* EffectsOf(Node* node) {
    // The record is made on first use. The repaint is requested here for the setters, before they
    // write their values, so call this only for a change.
    if (!node) return nullptr;
    if (!node->Effects) node->Effects = new canvas::Effects;
    RuntimeOf(*node).RequestRepaint(*node);
    return node->Effects;
}

void Widget::SetGrey(float grey) const {
    if (canvas::Effects* effects = EffectsOf(Get())) effects->Grey = grey;
}
void Widget::SetWhite(float white) const {
    if (canvas::Effects* effects = EffectsOf(Get())) effects->White = white;
}
void Widget::SetShine(float way) const {
    if (Node* at = Get()) {
        at->Shine = way;
        RuntimeOf(*at).RequestRepaint(*at);
    }
}
void Widget::SetOutline(float width, Color color) const {
    if (canvas::Effects* effects = EffectsOf(Get())) {
        effects->Outline = width;
        effects->OutlineColor = color;
    }
}
void Widget::SetGradient(const Gradient* gradient, float degrees) const {
    canvas::Effects* effects = EffectsOf(Get());
    if (!effects) return;
    effects->Colours = gradient ? std::optional(*gradient) : std::nullopt;
    effects->Degrees = degrees;
}
void Widget::SetHole(const Rect& hole, float radius, float softness) const {
    const Node* at = Get();
    const canvas::Effects* before = at ? at->Effects : nullptr;
    // An unchanged hole returns before EffectsOf, which would make a record and request a repaint.
    if (!at || (before && before->Hole == hole && before->HoleRadius == radius && before->HoleSoftness == softness))
        return;
    canvas::Effects& effects = *EffectsOf(Get());
    effects.Hole = hole;
    effects.HoleRadius = radius;
    effects.HoleSoftness = softness;
}
void Widget::SetQuads(std::span<const Quad> quads) const {
    const Node* at = Get();
    // Clearing quads that are not there must not create a record.
    if (!at || (quads.empty() && (!at->Effects || at->Effects->Quads.empty()))) return;
    EffectsOf(Get())->Quads.assign(quads.begin(), quads.end());
}
