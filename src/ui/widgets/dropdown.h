// A choice among many options. A tap opens a scrolling list of them. Put "Dropdown Country" in the template, then:
//
//   Dropdown& country = *Part<Dropdown>();
//   country.SetOptions({{.Id = "DE", .Picture = "flag-de"}, {.Id = "FR", .Text = "@Country.France"}});
//   country.SetValue(1);
//   country.Changed.Connect(WhileLinked, [](int index) { ... });
//
// For another look, register other templates with the classes Dropdown and DropdownList, and name the second in the
// first line of the first: List=SmallDropdownList.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/tasks/signal.h"
#include "engine/canvas/view.h"
#include "ui/modals/go_back.h"

class Interface;
class ScriptPlayer;

struct DropdownOption {
    std::string Id;                       // what a script's "choose" calls it
    std::string Text = {}, Picture = {};  // either may be empty
    bool IsChosen = false;                // set by the dropdown
};

class DropdownList;

class Dropdown : public View {
public:
    void Describe(Names& names) override;

    // Neither raises Changed. The value is an index, and is kept within the options.
    void SetOptions(std::vector<DropdownOption> all);
    void SetValue(int index);

    const std::vector<DropdownOption>& Options() const { return options; }
    int ChosenIndex() const { return chosen; }  // -1 without options
    int IndexOf(std::string_view id) const;     // -1 if there is no such option

    DropdownList* OpenedList() const;  // null while it is closed

    Signal<int> Changed;  // the player has chosen another option

private:
    void OnDisabled() override { CloseList(); }
    void OpenList();
    void CloseList();

    Value<std::string> Text, Picture;
    std::vector<DropdownOption> options;
    int chosen = -1;
    Widget listRoot;
};

// Covers the canvas, so that a tap beside the options closes it. The back key does the same.
class DropdownList : public View {
public:
    void Describe(Names& names) override;
    void OnLate() override;

    void Show(std::vector<DropdownOption> options, int chosen, Widget dropdown);
    Widget ScrollTo(int index);  // returns the option's row

    Signal<int> Picked;  // -1 if it is closed without a choice

private:
    void Pick(const Act& act) { Picked.Raise(act.Row); }
    void Place();

    List<DropdownOption> Options;
    Widget Panel, Scroller;
    Vec2 fullSize;  // of the panel with all options
    Widget opener;
    Rect openerBounds;  // when the list was placed
    std::optional<GoBackEntry> backEntry;
};

void AddDropdown(Interface& interface);
void AddDropdownCommand(ScriptPlayer& player);

template <class F>
void Fields(F& f, DropdownOption& o) {
    f("Text", o.Text);
    f("Picture", o.Picture);
    f("IsChosen", o.IsChosen);
}
