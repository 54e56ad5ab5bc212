/*
 * Gives scripts a way to drive the home screen and to read its state. The two prints copy live
 * game state into plain structs, whose Fields functions supply the JSON keys, and write them out
 * as text. The tap commands share TapInTopView, which is called again frame after frame and gets
 * its widget from one of the Find functions. These return an empty widget when there is no match,
 * and the command then goes on waiting.
 */
#include "game/menu/home/home_commands.h"

#include <algorithm>

#include "app/device/taptic_feedback.h"
#include "app/startup/registry.h"
#include "base/records/json.h"
#include "base/text/text.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "engine/script/engine_commands.h"
#include "engine/script/script_player.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/flow/map_modes_popup.h"
#include "game/level/navigation/home_records.h"
#include "game/map/music/music_records.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/main_menu_view.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

namespace {

// The structs from here to PlayerLine hold the output of the "player" print and are filled anew
// for each call.
struct WorldLine {
    std::string Id;
    bool Unlocked = false, Completed = false;
};
struct SettingsLine {
    bool Music = false, Sound = false, Vibration = false;
    std::string Language, Theme;
};
struct PlayerLine {
    int Coins = 0;
    OrderedMap<std::string, int> Consumables;
    std::vector<WorldLine> Worlds;
    SettingsLine Settings;
};

// The strings are the keys in the JSON output, so a member can be renamed without changing what a
// script sees.
template <class F>
void Fields(F& f, WorldLine& w) {
    f("id", w.Id);
    f("unlocked", w.Unlocked);
    f("completed", w.Completed);
}
template <class F>
void Fields(F& f, SettingsLine& s) {
    f("music", s.Music);
    f("sound", s.Sound);
    f("vibration", s.Vibration);
    f("language", s.Language);
    f("theme", s.Theme);
}
template <class F>
void Fields(F& f, PlayerLine& p) {
    f("coins", p.Coins);
    f("consumables", p.Consumables);
    f("worlds", p.Worlds);
    f("settings", p.Settings);
}

// Needs a running game, since it reads the records and services directly. The worlds are those of
// the default progression, and "completed" refers to their classic mode alone.
std::string PrintPlayer() {
    PlayerLine line{.Coins = static_cast<int>(MainCurrencyBalance()),
                    .Settings = {.Music = !Game().Has<MusicMuted>(),
                                 .Sound = !The<AudioService>().IsMuted(),
                                 .Vibration = IsVibrationEnabled(),
                                 .Language = The<LocalizationService>().Language(),
                                 .Theme = The<Interface>().CurrentTheme().Palette()}};
    for (const WorldData* world : WorldsOnProgression(ProgressionType::Default)) {
        line.Worlds.push_back(
            {world->Id, IsUnlocked(*world), IsModeCompleted(*world, GameMode::Classic, ProgressionType::Default)});
    }
    for (const InventoryCategoryData& category : Game().Get<Inventory>().Value.Categories) {
        // Categories are merged into one map. An id that occurs in two of them keeps the count of
        // the later one.
        for (const InventoryEntryData& entry : category.Entries) line.Consumables[entry.Id] = entry.Count;
    }
    return WriteJson(line);
}

// Creates the request once, at frame 0, and ends at frame 2, so that the request has had frames in
// which to be handled.
bool GoHome(ScriptCall& call) {
    if (call.Frame == 0) Game().Create(HomeRequest{});
    return call.Frame == 2;
}

struct PageLine {
    std::string Id;
    bool Open = false, News = false;
};
struct CardLine {
    std::string Id, State;
};
// Output of the "home" print. `Tab` and `Section` say what is showing, while the lists tell the
// state of everything on offer.
struct HomeLine {
    std::string Tab, Section;
    std::vector<PageLine> Tabs, Sections;
    std::vector<CardLine> Cards;
    std::string Banner;
    std::vector<std::string> Buttons, Popups;
};

template <class F>
void Fields(F& f, PageLine& p) {
    f("id", p.Id);
    f("open", p.Open);
    f("news", p.News);
}
template <class F>
void Fields(F& f, CardLine& c) {
    f("id", c.Id);
    f("state", c.State);
}
template <class F>
void Fields(F& f, HomeLine& h) {
    f("tab", h.Tab);
    f("section", h.Section);
    f("tabs", h.Tabs);
    f("sections", h.Sections);
    f("cards", h.Cards);
    f("banner", h.Banner);
    f("buttons", h.Buttons);
    f("popups", h.Popups);
}

// Null while there is no modal service or no home screen, so that PrintHome can answer "{}"
// instead of failing.
const TrovaraMainMenuView* Home() {
    if (!Maybe<ModalService>()) return nullptr;
    const GameEntity home = The<ModalService>().GetScreenEntity<TrovaraMainMenuView>();
    return home ? ViewOf<TrovaraMainMenuView>(home) : nullptr;
}

std::string PrintHome() {
    const TrovaraMainMenuView* home = Home();
    if (!home) return "{}";
    const TabSwipeLevel* worlds = home->FindPart<TabSwipeLevel>();
    // A home screen without the worlds page reports the main section.
    HomeLine line{.Tab = std::string(NameOf(home->OpenTab())),
                  .Section = worlds ? worlds->SectionId() : std::string(MainSection),
                  .Popups = Game().Get<HomeVisit>().Popups};
    for (int i = 0; i < home->TabRows().Count(); ++i) {
        const TabRow& tab = home->TabRows()[i];
        // "open" means that the tab has no lock at the moment, not that it is the one showing. The
        // sections below use the word in the same way.
        line.Tabs.push_back({std::string(NameOf(tab.Type)), !RulesOfTab(tab.Type).CurrentLock(), tab.HasNews});
    }
    for (const HomeSection& section : ShownHomeSections()) {
        line.Sections.push_back({section.Id, !section.Rules.CurrentLock(), section.Rules.ShowsNews()});
    }
    // Only the page that is showing is searched, so the cards change with the tab.
    for (const HomeLevelGridElement* card : CardsIn(home->OpenPage())) {
        line.Cards.push_back({card->Map()->Id, LowerCase(NameOf(card->CurrentState()))});
    }
    // There is room for one banner: with several in the slot the last one is printed, and with
    // none the text stays empty.
    for (const GameEntity item : ShownInSlot(UiSlot::HomeBanner)) line.Banner = item.Get<UiSlotItem>().Template;
    for (const GameEntity item : ShownInSlot(UiSlot::HomeButtons))
        line.Buttons.push_back(item.Get<UiSlotItem>().Template);
    return WriteJson(line);
}

Widget FindTab(const View& top, const std::string& id) {
    const auto* home = dynamic_cast<const TrovaraMainMenuView*>(&top);
    // The test of `home` in the condition skips the loop when another screen or a popup is on top.
    for (int i = 0; home && i < home->TabRows().Count(); ++i) {
        if (NameOf(home->TabRows()[i].Type) == id) return home->TabRows().Row(i);
    }
    return {};
}

Widget FindSection(const View& top, const std::string& id) {
    const TabSwipeLevel* worlds = top.FindPart<TabSwipeLevel>();
    return worlds ? worlds->SectionButton(id) : Widget();
}

// The popup of map modes looks up its own rows and ends the search, whatever it finds. Elsewhere a
// card whose map has this id comes first, and only then is the open tab page asked for a card of
// its own.
Widget FindCard(const View& top, const std::string& id) {
    if (const auto* modes = dynamic_cast<const MapModesPopupView*>(&top)) return modes->RowOf(id);
    for (const HomeLevelGridElement* card : CardsIn(top)) {
        if (card->Map()->Id == id) return card->Root();
    }
    const auto* home = dynamic_cast<const TrovaraMainMenuView*>(&top);
    const auto* page = home ? dynamic_cast<const TabScreen*>(&home->OpenPage()) : nullptr;
    return page ? page->CardOf(id) : Widget();
}

// Taps a widget of the top screen or popup, once it has been scrolled into view and has come to rest.
class TapInTopView {
public:
    // Without a `name`, the script line gives it.
    explicit TapInTopView(FindInTopView find, std::string name = "") : find(find), name(std::move(name)) {}

    // Returns true once the command is done. Until the tap, every frame searches afresh, so the
    // widget may appear late or be replaced in the meantime. The tap itself still returns false,
    // because the touch has to end first.
    bool operator()(ScriptCall& call) {
        // The same object serves every run of the command. Starting over clears `hasTapped` and
        // `lastPlace`, without which a second run would end without tapping.
        if (call.Frame == 0) *this = TapInTopView(find, name);
        // Waiting for the touch to end keeps the next command from starting in the middle of it.
        if (hasTapped) return !IsTouching();

        const std::string& id = name.empty() ? call.Word(0, "what to tap") : name;
        call.WaitsFor = fmt::format("'{}' in the top screen or popup", id);
        if (!Maybe<ModalService>()) return false;
        const GameEntity modal = The<ModalService>().GetTopModalEntity();
        const UiView* top = modal ? ViewOf<UiView>(modal) : nullptr;
        // A top view that takes no input counts as having no such widget, so nothing beneath it is
        // tapped instead.
        const Widget widget = top && top->TakesInput() ? find(*top, id) : Widget();
        if (!widget.IsSeen() || !Settle(widget)) return false;
        if (std::ranges::count(The<Interface>().FindAllToTap(), widget) == 0) return false;  // covered or disabled
        TouchWidget(widget);
        hasTapped = true;
        return false;
    }

private:
    // Scrolls the widget into view and tells whether it has stopped moving. Its centre must equal
    // that of the previous call, so the first call always fails: centres at 900, 640 and 640 give
    // false, false, true.
    bool Settle(Widget widget) {
        bool isSliding = false;
        for (Widget around = widget.Parent(); around; around = around.Parent()) {
            // Every scroller around the widget is moved, since one may lie inside another.
            if (around.Name() == "Scroller") around.SetScroll(around.ScrollFor(widget));
            // A shifted ancestor holds the tap back even if the centre happened to stay the same
            // for two frames.
            isSliding |= around.Shift() != Vec2{};
        }
        // The exchange stores the new centre even when the answer is false, ready for the next
        // frame's comparison.
        return std::exchange(lastPlace, widget.Centre()) == widget.Centre() && !isSliding;
    }

    FindInTopView find;
    std::string name;
    std::optional<Vec2> lastPlace;
    bool hasTapped = false;
};

}  // namespace

void AddScrollAndTapCommand(Registry& registry, const std::string& name, FindInTopView find) {
    // `name` serves twice, as part of the command and as the id given to `find`, so the script
    // line needs no further word.
    registry.AddCommand("tap " + name, TapInTopView(find, name));
}

void AddHomeCommands(Registry& registry) {
    registry.AddCommand("go-home", GoHome);
    // These three have no fixed name, so the word after the command says which tab, section or
    // card to tap.
    registry.AddCommand("tap tab", TapInTopView(FindTab));
    registry.AddCommand("tap section", TapInTopView(FindSection));
    registry.AddCommand("tap card", TapInTopView(FindCard));
    registry.AddPrint("home", PrintHome);
    registry.AddPrint("player", PrintPlayer);
}
