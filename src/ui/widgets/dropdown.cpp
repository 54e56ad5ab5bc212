/*
 * Shows one option out of many and lets the player change it through a list that exists while it
 * is open. OpenList makes a DropdownList, hands it a copy of the options and connects to its
 * Picked signal. The picked index comes back that way, closes the list, goes through SetValue and
 * is then announced by Changed. listRoot is the state that tells whether a list is open. For
 * scripts, Choose takes the same path with taps spread over several calls.
 */
#include "ui/widgets/dropdown.h"

#include <algorithm>

#include "base/containers/lists.h"
#include "base/records/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/script/script_player.h"

void Dropdown::Describe(Names& names) { names("Text", Text)("Picture", Picture)("OpenList", &Dropdown::OpenList); }

void Dropdown::SetOptions(std::vector<DropdownOption> all) {
    // An open list holds a copy of the old options, so an index picked there might not fit the new
    // ones.
    CloseList();
    options = std::move(all);
    // Keeps the old index where it still fits, and reads Text and Picture afresh from the new
    // options.
    SetValue(chosen);
}

void Dropdown::SetValue(int index) {
    chosen = ClampedIndex(index, options.size());
    const DropdownOption* option = At(options, chosen);
    Text = option ? option->Text : "";
    Picture = option ? option->Picture : "";
}

int Dropdown::IndexOf(std::string_view id) const {
    const auto found = std::ranges::find(options, id, &DropdownOption::Id);
    return found == options.end() ? -1 : static_cast<int>(found - options.begin());
}

DropdownList* Dropdown::OpenedList() const { return listRoot ? static_cast<DropdownList*>(listRoot.Owner()) : nullptr; }

void Dropdown::OpenList() {
    // Without options chosen is -1, which Show would use as an index. A further tap while the list
    // is open must not make a second one.
    if (options.empty() || listRoot) return;
    const std::string_view own = The<Interface>().Attribute(TemplateName(), "List");
    DropdownList& list = OwnCanvas().Make<DropdownList>(own.empty() ? "DropdownList" : own);
    listRoot = list.Root();
    list.Show(options, chosen, Root());
    list.Picked.Connect(WhileOn, [this](int index) {
        CloseList();
        // Both -1 and the option already chosen just close the list. Otherwise SetValue comes
        // before Changed, so that a listener already reads the new ChosenIndex.
        if (index < 0 || index == chosen) return;
        SetValue(index);
        Changed.Raise(index);
    });
}

void Dropdown::CloseList() {
    if (DropdownList* list = OpenedList()) list->OwnCanvas().End(*list);
    listRoot = {};
}

void DropdownList::Describe(Names& names) {
    names("Options", Options)("Panel", Panel)("Scroller", Scroller)("Pick", &DropdownList::Pick);
}

void DropdownList::Show(std::vector<DropdownOption> options, int chosen, Widget dropdown) {
    // This is the list's own copy, so the mark does not reach the options of the dropdown.
    options[chosen].IsChosen = true;
    Options.Show(std::move(options));
    // The panel must be laid out with all its rows before it is measured. Place then starts from
    // fullSize each time, not from a size it has already cut down.
    The<Interface>().Layout();
    fullSize = Panel.Bounds().Size();
    opener = dropdown;
    Place();
    ScrollTo(chosen);
    backEntry.emplace(*this, [this] { Picked.Raise(-1); });
}

// The dropdown moves when the window is resized or a banner appears.
void DropdownList::OnLate() {
    if (opener.Bounds() != openerBounds) Place();
}

// The panel is as wide as the dropdown, or wider to the left if an option needs it. It hangs below the dropdown, or
// stands above it where there is no room.
void DropdownList::Place() {
    openerBounds = opener.Bounds();
    const Vec2 size{std::max(fullSize.X, openerBounds.Width()), std::min(fullSize.Y, OwnCanvas().Size().Y / 3)};
    Panel.SetSize(size);
    // The right edges line up unless the panel would stick out on the left. For a dropdown from
    // 300 to 500 and a panel 600 wide, right becomes 600 and the panel starts at 0.
    const float right = std::max(openerBounds.Max.X, size.X);
    if (openerBounds.Min.Y >= size.Y) {
        Panel.PlaceAt({right, openerBounds.Min.Y}, {1, 1});
    } else {
        Panel.PlaceAt({right, openerBounds.Max.Y}, {1, 0});
    }
}

Widget DropdownList::ScrollTo(int index) {
    const Widget row = Options.Row(index);
    Scroller.SetScroll(Scroller.ScrollFor(row));
    return row;
}

void AddDropdown(Interface& interface) {
    interface.AddClass<Dropdown>();
    interface.AddClass<DropdownList>();
}

namespace {

// The line that includes a dropdown gives its name to the widget around it.
const Dropdown* DropdownIn(Widget widget) {
    if (const auto* own = dynamic_cast<Dropdown*>(widget.Owner())) return own;
    return widget.ChildCount() > 0 ? dynamic_cast<Dropdown*>(widget.Child(0).Owner()) : nullptr;
}

// Opens the list, scrolls to the option and taps it.
class Choose {
public:
    explicit Choose(const ScriptPlayer& player) : player(player) {}

    bool operator()(ScriptCall& call) {
        const std::string &name = call.Word(0, "the dropdown"), &id = call.Word(1, "the option");
        // The object keeps its state between calls, so a new run must forget the widgets and the
        // tap of the last one.
        if (call.Frame == 0) {
            button = row = {};
            tap = {};
        }
        if (tap) {
            if (!tap()) return false;
            tap = {};
            if (isLastTap) return true;
        }
        call.WaitsFor = fmt::format("the dropdown '{}' with the option '{}'", name, id);
        // Each call takes one step at most: tap the button, then wait for the list and scroll to
        // the row, then tap the row. While the option or the list is not there, the last branch is
        // tried again.
        if (!button) {
            button = The<Interface>().FindToTap(name);
            if (button) Tap(button, false);
        } else if (row) {
            Tap(row, true);
        } else if (const auto* dropdown = DropdownIn(button)) {
            const int index = dropdown->IndexOf(id);
            if (index >= 0 && dropdown->OpenedList()) row = dropdown->OpenedList()->ScrollTo(index);
        }
        return false;
    }

private:
    void Tap(Widget widget, bool isLast) {
        const Canvas& canvas = widget.Owner()->OwnCanvas();
        const Vec2 at = canvas.ToScreen(widget.Centre());
        // Turns the height from the lower edge into one from the upper edge: on a screen 1000
        // high, 300 becomes 700.
        tap = player.Start(fmt::format("tap {} {}", at.X, canvas.ToScreen(canvas.Size()).Y - at.Y));
        isLastTap = isLast;
    }

    const ScriptPlayer& player;
    Widget button, row;
    std::function<bool()> tap;
    bool isLastTap = false;
};

}  // namespace

void AddDropdownCommand(ScriptPlayer& player) { player.AddCommand("choose", Choose(player)); }
