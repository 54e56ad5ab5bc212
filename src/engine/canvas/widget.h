// A widget of an open view, by hand: what a template cannot say (a thing flies to it, it jumps, it is filled by code).
// A small handle that may be kept: once the widget is gone, its setters do nothing and its getters answer as for
// something unseen.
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

// A finger on a widget. Who listens hears all of them, and they reach nothing round it.
struct Touching {
    enum class Step { Down, Up, Click, Exit, BeginDrag, Drag, EndDrag, Wheel };
    Step Is = Step::Down;
    int Finger = 0;
    Vec2 At, Moved;  // in units of the canvas; a drag begins with all that it moved; the wheel counts in notches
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
    Widget Find(std::string_view name) const;  // below it

    // --- what it shows
    void SetText(std::string_view text) const;  // as it is, never read as a format
    void SetKey(std::string_view key) const;    // in the player's language, also after it changes
    std::string Text() const;
    void SetPicture(std::string_view name) const;
    std::string_view Picture() const;
    void SetLook(std::string_view look) const;  // of the theme's kind: "own", "plain"
    void SetTint(Color tint) const;
    Color Tint() const;
    void SetFill(float fraction) const;  // of a bar, a slider, a picture that fills
    float Fill() const;

    // --- whether it takes room, is seen and can be used
    void Show(bool shown = true) const;  // hidden ones take no room
    void Hide() const { Show(false); }
    bool IsShown() const;  // itself
    bool IsSeen() const;   // with all that it lies in
    void SetEnabled(bool enabled) const;
    bool IsEnabled() const;     // with all that it lies in
    void SetOn(bool on) const;  // a switch or tab, without telling anybody
    bool IsOn() const;
    void SetAlpha(float alpha) const;  // with all that lies in it
    float Alpha() const;

    // --- drawn elsewhere than it lies: for motion, the layout does not notice
    void SetShift(Vec2 shift) const;
    Vec2 Shift() const;
    void SetScale(Vec2 scale) const;
    void SetScale(float scale) const { SetScale(Vec2{scale, scale}); }
    Vec2 Scale() const;
    void SetTurn(float degrees) const;
    float Turn() const;

    // --- looks for a while: all that is painted of it changes at once
    void SetGrey(float grey) const;    // 0 to 1
    void SetWhite(float white) const;  // 0 to 1: flashes
    void SetShine(float way) const;    // a band of light on its way over it; 0 and 1: not there
    void SetOutline(float width, Color color) const;
    void SetGradient(const Gradient* gradient, float degrees = 90) const;  // null: none
    // It covers all but a hole, in units of the canvas.
    void SetHole(const Rect& hole, float radius, float softness) const;
    // Under what lies in it, in units of the canvas: sparks and trails that code plays.
    void SetQuads(std::span<const Quad> quads) const;

    // --- its place in units of the canvas, from the lower left corner, as last laid out
    Rect Bounds() const;
    Vec2 Centre() const { return Bounds().Centre(); }
    void SetSize(Vec2 size) const;  // below 0: as the content wants
    void MoveTo(int index) const;   // among its siblings
    int Index() const;

    // --- scroll views: 1 is the top, 0 the left; 0 when nothing scrolls
    void SetScroll(Vec2 position) const;
    Vec2 Scroll() const;
    Vec2 ScrollFor(Widget inside, Vec2 at = {0.5f, 0.5f}) const;  // the position that shows it at this part of the view
    Signal<>& Scrolled() const;                                   // whatever moved it

    // --- fingers. Code that listens to clicks makes a button of it; who listens to all touches takes them from a list.
    Signal<const Act&>& Clicked() const;
    Signal<const Touching&>& Touched() const;
    std::string LinkAt(Vec2 place) const;  // the id of <link="id"> in its text, in units of the canvas; empty: none

    canvas::Node* Get() const;  // for the canvas itself; null once it is gone

private:
    canvas::Node* node = nullptr;
    std::uint32_t serial = 0;
};

Scope* LifeOf(const Widget& widget);  // of its view; null once it is gone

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
