// A handle to a widget of an open view, for what a template cannot express, such as tweens or content set by code. It
// is safe to keep: once the widget is destroyed, setters do nothing and getters answer as for a hidden widget.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/math/math.h"
#include "base/tasks/signal.h"

namespace canvas {
struct Node;
struct Instance;
class Runtime;
}  // namespace canvas
class View;
struct Act;
struct Gradient;
struct Quad;

// A touch event on a widget. A widget with a listener consumes all of them, so its ancestors get none.
struct TouchEvent {
    enum class Action { Down, Up, Click, Exit, BeginDrag, Drag, EndDrag, Wheel };
    Action Type = Action::Down;
    int Finger = 0;
    Vec2 Position, Movement;   // in canvas units; BeginDrag has the movement since the press, Wheel has notches
    bool IsCancelled = false;  // of Up and EndDrag: the touch was interrupted, for example by a call
};

class Widget {
public:
    Widget() = default;
    explicit Widget(canvas::Node* node);

    bool Exists() const;
    explicit operator bool() const { return Exists(); }
    friend bool operator==(const Widget&, const Widget&) = default;

    std::string_view Name() const;  // as in the template; empty for parts of the theme's kinds
    View* Owner() const;
    Widget Parent() const;
    int ChildCount() const;
    Widget Child(int index) const;
    Widget Find(std::string_view name) const;  // searches its descendants

    // --- what it shows
    void SetText(std::string_view text) const;  // literal text; placeholders are not expanded
    void SetKey(std::string_view key) const;    // a translated text that follows language changes
    std::string Text() const;
    void SetPicture(std::string_view name) const;
    std::string_view Picture() const;
    void SetLook(std::string_view look) const;  // a look of its theme kind, such as "own" or "plain"
    void SetTint(Color tint) const;
    Color Tint() const;
    void SetFill(float fraction) const;  // of a bar, a slider, a picture that fills
    float Fill() const;

    // --- whether it takes room, is seen and can be used
    void Show(bool shown = true) const;  // hidden ones take no room
    void Hide() const { Show(false); }
    bool IsShown() const;  // its own flag
    bool IsSeen() const;   // whether it and all its ancestors are shown
    void SetEnabled(bool enabled) const;
    bool IsEnabled() const;     // whether it and all its ancestors are enabled
    void SetOn(bool on) const;  // sets a switch or tab without running its operation
    bool IsOn() const;
    void SetAlpha(float alpha) const;  // also affects its descendants
    float Alpha() const;

    // --- visual transform, for animations; it does not affect the layout
    void SetShift(Vec2 shift) const;
    Vec2 Shift() const;
    void SetScale(Vec2 scale) const;
    void SetScale(float scale) const { SetScale(Vec2{scale, scale}); }
    Vec2 Scale() const;
    void SetTurn(float degrees) const;
    float Turn() const;

    // --- effects, applied to everything that is painted for the widget
    void SetGrey(float grey) const;    // 0 to 1
    void SetWhite(float white) const;  // 0 to 1: flashes
    void SetShine(float way) const;    // the progress of a highlight sweep; invisible at 0 and 1
    void SetOutline(float width, Color color) const;
    void SetGradient(const Gradient* gradient, float degrees = 90) const;  // null: none
    // Cuts a hole into the widget, in canvas units.
    void SetHole(const Rect& hole, float radius, float softness) const;
    // Sets custom quads in canvas units, such as sparks and trails. They are drawn below its children.
    void SetQuads(std::span<const Quad> quads) const;

    // --- its place in units of the canvas, from the lower left corner, as last laid out
    Rect Bounds() const;
    Vec2 Centre() const { return Bounds().Centre(); }
    // Sets its shift so that its centre lies at a point of the canvas, wherever its parent has put it. Another `part`
    // is a fraction of its size: 0,0 is its lower left corner.
    void PlaceAt(Vec2 point, Vec2 part = {0.5f, 0.5f}) const { SetShift(ShiftTo(point, part)); }
    Vec2 ShiftTo(Vec2 point, Vec2 part = {0.5f, 0.5f}) const;  // that shift, for tweens
    void SetSize(Vec2 size) const;                             // a negative value fits the content
    void MoveTo(int index) const;                              // among its siblings
    int Index() const;

    // --- scroll views: 1 is the top, 0 the left; 0 when nothing scrolls
    void SetScroll(Vec2 position) const;
    Vec2 Scroll() const;
    // the scroll position that puts `descendant` at this fraction of the view
    Vec2 ScrollFor(Widget descendant, Vec2 at = {0.5f, 0.5f}) const;

    // --- touches. Listening to Clicked makes the widget a button; listening to Touched keeps its touches from a list.
    Signal<const Act&>& Clicked() const;
    Signal<const TouchEvent&>& Touched() const;
    std::string LinkAt(Vec2 place) const;  // the id of the <link="id"> at this canvas position, or empty

    canvas::Node* Get() const;  // internal to the canvas; null once destroyed

private:
    canvas::Node* node = nullptr;
    std::uint32_t serial = 0;
};

Scope* LifeOf(const Widget& widget);  // the Life of its view; null once destroyed

// Targets for tweens: tweens.To<WidgetAlpha>(card, 0, 0.2)
struct WidgetAlpha {
    using Value = float;
    static float Get(const Widget& widget) { return widget.Alpha(); }
    static void Set(Widget widget, float value) { widget.SetAlpha(value); }
};
struct WidgetScale {
    using Value = Vec2;
    static Vec2 Get(const Widget& widget) { return widget.Scale(); }
    static void Set(Widget widget, Vec2 value) { widget.SetScale(value); }
};
struct WidgetShift {
    using Value = Vec2;
    static Vec2 Get(const Widget& widget) { return widget.Shift(); }
    static void Set(Widget widget, Vec2 value) { widget.SetShift(value); }
};
struct WidgetTurn {
    using Value = float;
    static float Get(const Widget& widget) { return widget.Turn(); }
    static void Set(Widget widget, float value) { widget.SetTurn(value); }
};
struct WidgetFill {
    using Value = float;
    static float Get(const Widget& widget) { return widget.Fill(); }
    static void Set(Widget widget, float value) { widget.SetFill(value); }
};
struct WidgetTint {
    using Value = Color;
    static Color Get(const Widget& widget) { return widget.Tint(); }
    static void Set(Widget widget, Color value) { widget.SetTint(value); }
};
struct WidgetScroll {
    using Value = Vec2;
    static Vec2 Get(const Widget& widget) { return widget.Scroll(); }
    static void Set(Widget widget, Vec2 value) { widget.SetScroll(value); }
};
