// The user interface: all canvases and what they share (templates, theme, texts, pictures and touch input).
//
// Each frame calls Press, Move and Release for the touches, then Step and Layout, and then draws the canvases in order.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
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
    // Loads all templates and theme files (*.ui) and theme.json from these folders. Errors are logged as "file:line
    // ...", those inside a template when it is first used. A reload finds all of them, and then the previous templates
    // stay in use.
    bool Load(const std::vector<std::string>& folders);
    bool Load(const std::string& folder) { return Load(std::vector{folder}); }
    bool ReloadChanged();       // reloads if a file has changed, and rebuilds the open views
    bool WatchesFiles = false;  // calls ReloadChanged twice a second
    const std::vector<std::string>& Problems() const;

    // Registers the view class of a template, by default the template with the class's name. Call it before Load.
    template <class V>
    void AddClass(std::string_view name = {}) {
        AddClass(name.empty() ? behaviour_detail::NameOf<V>() : name, sizeof(V), &New<V>, &Register<V>);
    }

    // Sets the default class for screens and popups that have none.
    template <class V>
    void SetPlainClass() {
        SetPlainClass(&New<V>, &Register<V>);
    }

    // Reads an attribute from a template's first line, such as Booster=Compass. Returns empty if it is not set.
    std::string_view Attribute(std::string_view templateName, std::string_view attribute) const;
    bool HasTemplate(std::string_view name) const;
    bool HaveSameClass(std::string_view one, std::string_view other) const;  // also if neither template has one
    bool IsPopup(std::string_view templateName) const;
    std::vector<std::string_view> Popups() const;  // all templates that are

    // Views open faster when their templates are built already. Builds one of those that nothing has needed so far; for
    // frames with time to spare.
    void BuildNextTemplate();

    // Begins to load the pictures of a view that will soon be made.
    void PrefetchPicturesOf(std::string_view templateName);

    void SetTexts(const Texts* texts);        // call again after a change of language
    void SetTheme(std::string_view palette);  // "Default", "Dark"
    const Theme& CurrentTheme() const;

    // Handles "-> Open Name" in a template. If it returns false, the canvas opens the view itself.
    std::function<bool(std::string_view name)> OnOpen;
    std::function<void(bool on)> OnKeyboardNeeded;
    std::function<void(std::string_view sound)> OnSound;  // a widget or a motion asks for one of the theme's sounds

    // For <sprite=0>, <sprite=1> ... in labels with tags.
    void SetTextPictures(const std::vector<std::string>& names);

    // --- window
    void Resize(Vec2 pixels, SafeArea safe = {});
    SafeArea Safe() const;
    bool IsLandscape() const;     // wider than high, as a desktop's window; templates know it as the state "landscape"
    Signal<> Resized;             // raised when the window or the safe area changes
    Signal<> OrientationChanged;  // raised before Resized

    // --- input, in screen pixels from the lower left corner; finger 0 is the first touch or the mouse
    bool Press(int finger, Vec2 at) override;  // returns true if it captures the finger until release
    void Move(int finger, Vec2 at) override;
    void Release(int finger, Vec2 at) override;
    void Cancel(int finger) override;
    bool Wheel(Vec2 at, Vec2 notches) override;
    bool Hover(std::optional<Vec2> mouse);  // returns true over what can be pressed; empty if there is no mouse
    // These go to the focused text field. It handles the keys Left, Right, Home, End, SelectAll, Backspace and Delete,
    // and Return and Escape leave it. Key returns true if it was handled.
    void Type(std::string_view text);
    bool Key(std::string_view name);
    bool IsTyping() const;

    bool Covers(Vec2 at) const override;  // whether a widget that catches input is there
    Widget WidgetAt(Vec2 at) const;       // the topmost one

    // Finds a widget to tap by its name, operation or text, in the topmost view that has one. "View/Widget" restricts
    // the search to one view. The result is empty if the widget is missing, hidden or not usable now.
    Widget FindToTap(std::string_view name) const;
    // The same in the top view, also while the widget is scrolled out of sight. Scrolls it into sight.
    void ScrollTo(std::string_view name) const;
    // Every widget that a tap at its centre would use now, in all open views.
    std::vector<Widget> FindAllToTap() const;
    // The main button of the topmost view, if that is a popup, or says GoOn=yes in its template's first line: the last
    // of its buttons. Empty when nothing waits for the player.
    Widget FindGoOnButton() const;
    // The open views of all canvases, topmost first. Views that take no input, such as flying icons, are left out.
    std::vector<View*> OpenViews() const;

    // Shows a tooltip that points at a widget until the next touch. A custom template can show more than text. Returns
    // null if the tooltip would not be visible.
    View* ShowTip(Widget target, std::string_view text, std::string_view templateName = "Tip");

    // --- frame
    void Step();                                   // advances animations and scrolling; call it after the input
    void Layout();                                 // lays out and paints what has changed
    const std::vector<Canvas*>& Canvases() const;  // those of one mode in the order in which they are drawn

    // Finds a widget by its template id (id=Crown_slot). A visible match is preferred to a hidden one.
    Widget FindById(std::string_view id) const;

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
    void AddClass(std::string_view name, std::size_t size, std::unique_ptr<View> (*make)(),
                  void (*add)(Lifecycle&, View&));
    void SetPlainClass(std::unique_ptr<View> (*make)(), void (*add)(Lifecycle&, View&));

    std::unique_ptr<canvas::Runtime> runtime;
};
