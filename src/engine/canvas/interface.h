// All canvases, and what they share: templates, theme, texts, pictures, the fingers.
//
// Each frame: Touch... with the input of the frame, Step, Layout, then draw each canvas in order.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/math.h"
#include "engine/canvas/canvas.h"
#include "engine/input/pointer_surface.h"

class Texts;
class Theme;

class Interface : public PointerSurface {
public:
    Interface();
    ~Interface();
    Interface(const Interface&) = delete;
    Interface& operator=(const Interface&) = delete;

    // --- content
    // Reads all templates and theme files (*.ui) and theme.json of a folder. What is wrong is logged as "file:line
    // ..."; with errors in a reload the old ones stay.
    bool Load(const std::string& folder);
    bool ReloadChanged();  // looks for files that changed since; open views are made anew
    const std::vector<std::string>& Problems() const;

    // The class of a template, by default the one of the same name.
    template <class V>
    void AddClass(std::string_view name = {});

    // What a template says of itself in its first line, Booster=Compass; empty when it says nothing.
    std::string_view Fact(std::string_view templateName, std::string_view fact) const;
    bool HasTemplate(std::string_view name) const;

    void SetTexts(const Texts* texts);        // again after a change of language
    void SetTheme(std::string_view palette);  // "Default", "Dark"
    const Theme& CurrentTheme() const;

    std::function<void(std::string_view sound)> OnSound;  // a widget or a motion asks for one of the theme's sounds

    // --- window
    void Resize(Vec2 pixels, SafeArea safe = {});

    // --- fingers, in pixels of the screen from its lower left corner; 0 is the first one or the mouse
    bool Press(int finger, Vec2 at);  // true: the interface has it, up to its release
    void Move(int finger, Vec2 at);
    void Release(int finger, Vec2 at);
    void Cancel(int finger);
    bool Wheel(Vec2 at, Vec2 notches);
    void Type(std::string_view text);  // into the text field that has the cursor
    bool Key(std::string_view name);   // "Backspace", "Return", "Left", "Right"; true: used
    bool IsTyping() const;

    bool Covers(Vec2 at) const;  // a widget that catches input lies there
    Widget At(Vec2 at) const;    // the topmost one
    std::vector<Widget> AllAt(Vec2 at) const;

    // --- frame
    void Step();                            // motion, scrolling; after the input
    void Layout();                          // what changed
    std::vector<Canvas*> Canvases() const;  // in the order in which they are drawn

    // A widget by the id its template gives it (id=Crown_slot): the first one seen, else the first one.
    Widget WithId(std::string_view id) const;

private:
    friend class Canvas;
};
