// All canvases, and what they share: templates, theme, texts, pictures, the fingers.
//
// Each frame: Press, Move and Release with its fingers, then Step and Layout; then each canvas is drawn in order.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "engine/canvas/canvas.h"
#include "engine/input/pointer_surface.h"
#include "engine/scene/lifecycle.h"

class Texts;
class Theme;
struct CheckedLanguage;

class Interface : public PointerSurface {
public:
    Interface();
    ~Interface() override;
    Interface(const Interface&) = delete;
    Interface& operator=(const Interface&) = delete;

    // --- content
    // Reads all templates and theme files (*.ui) and theme.json of these folders. What is wrong is logged as "file:line
    // ..."; with errors in a reload the old ones stay.
    bool Load(const std::vector<std::string>& folders);
    bool Load(const std::string& folder) { return Load(std::vector{folder}); }
    bool ReloadChanged();       // looks for files that changed since; open views are made anew
    bool WatchesFiles = false;  // does so by itself, twice a second
    const std::vector<std::string>& Problems() const;

    // The class of a template, by default the one of the same name. Before Load.
    template <class V>
    void AddClass(std::string_view name = {}) {
        AddClass(name.empty() ? behaviour_detail::NameOf<V>() : name, &New<V>, &Register<V>);
    }

    // The class of screens and popups that have none of their own.
    template <class V>
    void SetPlainClass() {
        SetPlainClass(&New<V>, &Register<V>);
    }

    // What a template says of itself in its first line, Booster=Compass; empty when it says nothing.
    std::string_view Fact(std::string_view templateName, std::string_view fact) const;
    bool HasTemplate(std::string_view name) const;
    bool Slides(std::string_view templateName) const;  // as screens do

    void SetTexts(const Texts* texts);        // again after a change of language
    void SetTheme(std::string_view palette);  // "Default", "Dark"
    const Theme& CurrentTheme() const;

    // "-> Open Name" in a template; who answers false leaves it to the canvas.
    std::function<bool(std::string_view name)> OnOpen;
    std::function<void(bool on)> OnWriting;               // a text field wants the keyboard
    std::function<void(std::string_view sound)> OnSound;  // a widget or a motion asks for one of the theme's sounds

    // For <sprite=0>, <sprite=1> ... in labels with tags.
    void SetTextPictures(const std::vector<std::string>& names);

    // --- window
    void Resize(Vec2 pixels, SafeArea safe = {});
    SafeArea Safe() const;
    Signal<> Resized;  // the window or the safe area

    // --- fingers, in pixels of the screen from its lower left corner; 0 is the first one or the mouse
    bool Press(int finger, Vec2 at) override;  // true: the interface has it, up to its release
    void Move(int finger, Vec2 at) override;
    void Release(int finger, Vec2 at) override;
    void Cancel(int finger) override;
    bool Wheel(Vec2 at, Vec2 notches) override;
    void Type(std::string_view text);  // into the text field that has the cursor
    bool Key(std::string_view name);   // "Backspace", "Return", "Left", "Right"; true: used
    bool IsTyping() const;

    bool Covers(Vec2 at) const override;  // a widget that catches input lies there
    Widget At(Vec2 at) const;             // the topmost one
    std::vector<Widget> AllAt(Vec2 at) const;

    // What a player would tap for this name: a widget by its name, its operation or what is written on it,
    // "View/Widget" for one of a certain view; in the topmost view that has one. Empty when it is not there, not seen
    // or cannot be used now.
    Widget ToTap(std::string_view name) const;
    // The main button of the topmost view, if that is a popup, or says GoOn=yes in its template's first line: the last
    // of its buttons. Empty when nothing waits for the player.
    Widget ToGoOn() const;
    // Of all canvases, the top one first. What no finger can touch does not count: flying icons, a bubble.
    std::vector<View*> OpenViews() const;

    // A bubble that points at a widget, until something is touched. Another template may show more than a text; null
    // where nobody would see it.
    View* ShowTip(Widget over, std::string_view text, std::string_view templateName = "Tip");

    // --- frame
    void Step();                                   // motion, scrolling; after the input
    void Layout();                                 // what changed
    const std::vector<Canvas*>& Canvases() const;  // in the order in which they are drawn

    // A widget by the id its template gives it (id=Crown_slot): the first one seen, else the first one.
    Widget WithId(std::string_view id) const;

private:
    friend class Canvas;
    friend std::vector<std::string> CheckTemplates(Interface& interface, const std::vector<CheckedLanguage>& languages);
    template <class V>
    static std::unique_ptr<View> New() {
        return std::unique_ptr<View>(new V);
    }
    template <class V>
    static void Register(Lifecycle& lifecycle, View& view) {
        lifecycle.Add(static_cast<V&>(view));
    }
    void AddClass(std::string_view name, std::unique_ptr<View> (*make)(), void (*add)(Lifecycle&, View&));
    void SetPlainClass(std::unique_ptr<View> (*make)(), void (*add)(Lifecycle&, View&));

    std::unique_ptr<canvas::Runtime> runtime;
};
