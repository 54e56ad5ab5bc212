/*
 * Builds the debug pages and shows them in a panel, where a tester, or the script command cheat,
 * uses their options. DebugPanel makes the pages and carries out options; the view turns them into
 * rows and hands taps and entries back to it. The open page's name lives in DebugPanel, so it
 * outlasts the view. After each use the view reads the pages again and so shows changed values.
 */
#include "ui/debug/debug_panel.h"

#include <algorithm>
#include <optional>

#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/records/fields.h"
#include "base/text/did_you_mean.h"
#include "engine/canvas/interface.h"
#include "engine/input/input.h"
#include "engine/script/script_player.h"
#include "ui/modals/go_back.h"
#include "ui/views/views.h"

static const Logger logger{"DebugPanel"};

namespace {

constexpr std::string_view Template = "DebugPanel";

struct PageRow {
    std::string Name;
    bool IsOpen = false;
};
struct OptionRow {
    std::string Name, Value;
    bool IsButton = false, IsSwitch = false, IsField = false, IsFact = false, IsOn = false;
};
template <class F>
void Fields(F& f, PageRow& p) {
    f("Name", p.Name);
    f("IsOpen", p.IsOpen);
}
template <class F>
void Fields(F& f, OptionRow& o) {
    f("Name", o.Name);
    f("Value", o.Value);
    f("IsOn", o.IsOn);
    f("IsButton", o.IsButton);
    f("IsSwitch", o.IsSwitch);
    f("IsField", o.IsField);
    f("IsFact", o.IsFact);
}

// The functions an option has decide its row: Run makes a button, a writer without IsSwitch a
// field, no writer a fact. A button returns before Read is called, as it has no value to show.
OptionRow Describe(const DebugOption& option) {
    OptionRow row{.Name = option.Name, .IsButton = bool(option.Run)};
    if (row.IsButton) return row;
    row.Value = option.Value.Read();
    row.IsSwitch = option.Value.IsSwitch;
    row.IsOn = row.Value == "true";
    row.IsField = option.Value.Write && !row.IsSwitch;
    row.IsFact = !option.Value.Write;
    return row;
}

class DebugPanelView : public View {
public:
    void Describe(Names& names) override {
        names("Pages", Pages)("Options", Options)("Trouble", Trouble);
        names("OpenPage", &DebugPanelView::OpenPage)("Use", &DebugPanelView::Use);
        names("Switch", &DebugPanelView::Switch)("Enter", &DebugPanelView::Enter);
    }

    void OnCreated() override {
        backEntry.emplace(*this, [this] { Close(); });
        Show();
    }

private:
    void Show() {
        const std::vector<DebugPage> pages = The<DebugPanel>().Pages();
        // If the remembered page is gone or none is remembered, the first one opens. Without
        // pages, open is the end, but the loop that dereferences it has no turns.
        auto open = std::ranges::find(pages, The<DebugPanel>().OpenPage, &DebugPage::Name);
        if (open == pages.end()) open = pages.begin();
        std::vector<PageRow> pageRows;
        for (const DebugPage& page : pages) pageRows.push_back({page.Name, &page == &*open});
        Pages.Show(std::move(pageRows));

        // Kept because Pages makes new options on each call, while an act's row number must index
        // the options last shown.
        options = open == pages.end() ? std::vector<DebugOption>() : open->Options;
        std::vector<OptionRow> rows;
        for (const DebugOption& option : options) rows.push_back(::Describe(option));
        Options.Show(std::move(rows));
    }

    void OpenPage(const Act& act) {
        The<DebugPanel>().OpenPage = Pages[act.Row].Name;
        Trouble = "";
        Show();
    }

    void Use(const Act& act) { Use(act, {}); }
    void Switch(const Act& act) { Use(act, act.IsOn ? "true" : "false"); }
    void Enter(const Act& act) { Use(act, act.Text); }
    void Use(const Act& act, std::string_view value) {
        // This refers into the vector that Show replaces, so Show must come after the last use of
        // option, the catch block included.
        const DebugOption& option = options.at(static_cast<std::size_t>(act.Row));
        try {
            Trouble = "";
            The<DebugPanel>().Use(option, value);
        } catch (const std::exception& error) {
            logger.Error("{}: {}", option.Name, error.what());
            Trouble = std::string(error.what());
        }
        Show();
    }

    List<PageRow> Pages;
    List<OptionRow> Options;
    Value<std::string> Trouble;
    std::vector<DebugOption> options;  // of the open page
    std::optional<GoBackEntry> backEntry;
};

View* OpenPanel() { return The<Views>().On(CanvasType::AppUnsafe).Find(Template); }

// cheat "04_Device Time" Add1DayToDeviceTime, cheat Currency GC 500
bool Cheat(ScriptCall& call) {
    const std::string& pageName = call.Word(0, "the page");
    const std::string& optionName = call.Word(1, "the option");
    DebugPanel* panel = Maybe<DebugPanel>();
    call.WaitsFor = "the debug panel";
    if (!panel) return false;

    const auto find = [](const auto& all, const std::string& name, const char* what) {
        const auto found = std::ranges::find(all, name, [](const auto& one) { return one.Name; });
        if (found != all.end()) return found;
        std::vector<std::string_view> names;
        for (const auto& one : all) names.push_back(one.Name);
        Fail<ScriptError>("there is no {} '{}'{}", what, name, DidYouMean(name, names));
    };
    const std::vector<DebugPage> pages = panel->Pages();
    const DebugPage& page = *find(pages, pageName, "debug page");
    const DebugOption& option = *find(page.Options, optionName, "debug option");
    // A button takes no value, so the third word is asked for only when the option has no Run.
    panel->Use(option, option.Run ? std::string_view() : call.Word(2, "the value"));
    return true;
}

}  // namespace

void DebugPanel::Execute(const Input& input, const Clock& clock) {
    const float before = threeFingers;
    // Any other number of touches sets the time back to 0. The toggle happens just in the frame
    // that crosses 1: 0.98 plus a delta of 0.03 gives 1.01, and in the next frame before is 1.01,
    // so holding on does nothing more.
    threeFingers = input.Touches().size() == 3 ? before + clock.UnscaledDelta() : 0;
    const bool haveRested = before < 1 && threeFingers >= 1;
    if (haveRested || input.WentDown("F1")) Toggle();
}

void DebugPanel::Toggle() {
    if (OpenPanel()) return Close();
    The<Views>().On(CanvasType::AppUnsafe).Open(Template);
}

void DebugPanel::Close() {
    if (View* open = OpenPanel()) open->Close();
}

std::vector<DebugPage> DebugPanel::Pages() const {
    std::vector<DebugPage> pages;
    for (const DebugPageMaker make : makers) {
        // A maker that fails loses just its own page. The returns leave this lambda, not Pages: a
        // page without options is dropped, and one whose name is already listed adds its options
        // to the first.
        Guarded(logger, "a page", [&] {
            DebugPage made = make();
            if (made.Options.empty()) return;
            const auto same = std::ranges::find(pages, made.Name, &DebugPage::Name);
            if (same == pages.end()) return void(pages.push_back(std::move(made)));
            std::ranges::move(made.Options, std::back_inserter(same->Options));
        });
    }
    return pages;
}

// Run goes before Write, and an option with neither fails. A failure skips ClosesPanel, so the
// panel stays open to show the message.
void DebugPanel::Use(const DebugOption& option, std::string_view value) {
    if (option.Run) {
        option.Run();
    } else if (option.Value.Write) {
        option.Value.Write(value);
    } else {
        Fail("'{}' cannot be changed", option.Name);
    }
    if (option.ClosesPanel) Close();
}

void AddDebugPanelView(Interface& interface) { interface.AddClass<DebugPanelView>(Template); }

void AddDebugCommands(ScriptPlayer& player) { player.AddCommand("cheat", Cheat); }
