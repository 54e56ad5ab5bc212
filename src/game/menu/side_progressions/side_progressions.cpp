/*
 * Runs the night and the black-and-white progressions with the same code, driven by one constant
 * row for each. A feature adds a system for its row, which puts a section on the Home page,
 * registers the popup that invites the player there and, once the user data is loaded, starts the
 * wait of an existing player. Section and popup share the tests for being switched on and for
 * being locked. The popup learns its row from a record on its entity and leads to the matching
 * section.
 */
#include "game/menu/side_progressions/side_progressions.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/flow/map_popup.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/progress/find_counters.h"
#include "game/model/config/black_and_white_config.h"
#include "game/model/config/night_mode_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_records.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

// What both configs have in common. A row leaves at 0 what its config does not have: Night opens
// by worlds alone, BlackAndWhite by finds alone.
struct Settings {
    bool IsEnabled = false;
    int WorldsToOpen = 0, FindsToOpen = 0;
    int FindsForExistingPlayer = 0;  // the wait of a player who is past FindsToOpen when the feature arrives
    int FindsBetweenPopups = 0, MaxPopups = 0;
};

// The system and the functions of the home section keep references to a row, so rows have to live
// as long as the program.
struct SideProgression {
    ProgressionType Type;
    int Order;
    std::string Name;  // in saved keys and text keys
    std::string Icon, FlowName;
    // A function rather than the values, since the rows are built before the program starts and
    // the config is to be read at the time of use.
    Settings (*Configured)();
};

Settings NightSettings() {
    const NightModeConfig& config = Config<NightModeConfig>();
    return {.IsEnabled = config.IsNightModeEnabled,
            .WorldsToOpen = config.NightModeUnlockMapsCount,
            .FindsBetweenPopups = config.NightModeSurfacingPopupCollectInterval,
            .MaxPopups = config.NightModeSurfacingPopupMaxOccurs};
}

Settings BlackAndWhiteSettings() {
    const BlackAndWhiteConfig& config = Config<BlackAndWhiteConfig>();
    return {.IsEnabled = config.IsBlackAndWhiteMainModeActive,
            .FindsToOpen = config.BlackAndWhiteUnlockItemCollectCount,
            .FindsForExistingPlayer = config.BlackAndWhiteItemCollectCountForExistingUser,
            .FindsBetweenPopups = config.BlackAndWhiteSurfacingPopupItemCollectRequirement,
            .MaxPopups = config.BlackAndWhiteSurfacingPopupTotalShowCount};
}

const SideProgression Night{.Type = ProgressionType::Night,
                            .Order = 10,
                            .Name = "NightMode",
                            .Icon = "mode-night",
                            .FlowName = "night_mode_surfacing",
                            .Configured = NightSettings};
const SideProgression BlackAndWhite{.Type = ProgressionType::BlackAndWhite,
                                    .Order = 20,
                                    .Name = "BlackAndWhite",
                                    .Icon = "mode-grey",
                                    .FlowName = "black_and_white_surfacing",
                                    .Configured = BlackAndWhiteSettings};

// {0} is the row's Name.
const Persistent<bool> SectionSeen{"Game.Trovara.{0}.SectionSeen"};

// Name is part of the saved key, as in "Game.Trovara.NightMode.DelayedUntilFinds". Changing it
// would lose what players have stored.
FindsCountdown UnlockOf(const SideProgression& side) {
    return FindsCountdown("Game.Trovara." + side.Name + ".DelayedUntilFinds");
}
FindsReminder ReminderOf(const SideProgression& side) { return FindsReminder("Game.Trovara." + side.Name); }

// Being enabled is not enough: without a world on the progression the section would be empty.
bool IsOn(const SideProgression& side) {
    return side.Configured().IsEnabled && !WorldsOnProgression(side.Type).empty();
}

// Asks the saved countdown and not just the config, because an existing player may have been given
// a different wait.
int FindsToOpen(const SideProgression& side) { return UnlockOf(side).UnlockTotal(side.Configured().FindsToOpen); }

// The lock by worlds comes first; the one by finds is looked at only when the worlds no longer
// hold the player back.
std::optional<PageLock> LockOf(const SideProgression& side) {
    const std::optional<PageLock> lock = LockedUntilWorlds(side.Configured().WorldsToOpen);
    return lock ? lock : LockedUntilFinds(FindsToOpen(side));
}

// One map that is started, completed or marked as played is enough. Worlds without a classic map
// on this progression are passed over.
bool HasStartedAMap(const SideProgression& side) {
    return std::ranges::any_of(WorldsOnProgression(side.Type), [&](const WorldData* world) {
        const MapData* map = ClassicMap(*world, side.Type);
        return map && (IsStarted(*map) || IsCompleted(*map) || saved::Played[map->Id].GetAndStore());
    });
}

bool IsPopupDue(const SideProgression& side) {
    const Settings settings = side.Configured();
    // The finds must exceed the limit, not just reach it: if it is 100, the popup can come from
    // the 101st find on. The player must also be on a classic map.
    if (!IsPlayerOnMapOfMode(GameMode::Classic) || TotalFinds() <= FindsToOpen(side)) return false;
    if (!ReminderOf(side).IsDue(settings.FindsBetweenPopups, settings.MaxPopups)) return false;
    // Once the player has started a map of the progression, the invitations end, even if MaxPopups
    // has not been reached.
    return IsOn(side) && !LockOf(side) && !HasStartedAMap(side);
}

// Data and rules are functions, so worlds, lock and news are worked out anew whenever they are
// asked for.
HomeSection SectionOf(const SideProgression& side) {
    const auto data = [&side] {
        HomeLevelTabSectionData section{.TabTitle = side.Name + ".Title", .TabSprite{side.Icon}};
        const GameModeData* classic = FindMode(EquivalentOnProgression(GameMode::Classic, side.Type));
        section.AddLevels(WorldsOnProgression(side.Type), classic, side.Type);
        return section;
    };
    // The cheat lifts the lock of the section only; IsPopupDue calls LockOf directly and is not
    // affected.
    const auto lock = [&side] { return The<AppContext>().Has<AllMapsUnlockedCheat>() ? std::nullopt : LockOf(side); };
    return {.Id = std::string(NameOf(side.Type)),
            .Order = side.Order,
            .Data = data,
            .Rules = {.IsShown = [&side] { return IsOn(side); },
                      .Lock = lock,
                      .HasNews = [&side] { return !SectionSeen[side.Name].GetAndStore(); }},
            .OnOpened = [&side] { SectionSeen[side.Name].Set(true); }};
}

class SideProgressionSystem {
public:
    explicit SideProgressionSystem(const SideProgression* row) : side(*row) {}

    void Initialise() {
        AddHomeSection(SectionOf(side));
        AddMapPopup({.Template = "SurfacingPopup",
                     .IsDue = [this] { return IsPopupDue(side); },
                     .Open = [this] { OpenPopup(); }});
        // The wait depends on the player's earlier finds, so it can't be decided before the saved
        // data is there.
        The<UserData>().WhenLoaded(life, [this] { DelayForExistingPlayer(); });
    }

private:
    // Decided once, at the first start with the feature switched on.
    void DelayForExistingPlayer() const {
        const Settings settings = side.Configured();
        // A row that does not open by finds, such as Night, has no wait to start.
        if (!settings.IsEnabled || settings.FindsToOpen == 0) return;
        UnlockOf(side).StartUnlock(settings.FindsToOpen, settings.FindsForExistingPlayer);
    }

    void OpenPopup() const {
        // Marked before the popup is made, so that this showing counts towards both the interval
        // and MaxPopups.
        ReminderOf(side).MarkShown();
        // The template is the same for both progressions; the record tells the popup which one it
        // stands for.
        CreateGamePopup("SurfacingPopup", ProgressionTypeRecord{side.Type});
    }

    const SideProgression& side;
    Scope life{"SideProgression"};
};

class SurfacingPopup : public MapPopup {
public:
    void Describe(Names& names) override { names("Title", Title)("Text", Text)("GoThere", &SurfacingPopup::GoThere); }
    // Any way of closing other than GoThere is tracked as "not_now".
    void Close() override { Finish("not_now"); }

private:
    void OnOpened() override {
        const auto* given = LinkedEntity().Find<ProgressionTypeRecord>();
        // Falls back to Night when the record is missing or names another progression.
        side = given && given->Value == BlackAndWhite.Type ? &BlackAndWhite : &Night;
        Title = fmt::format("@{}.Surfacing.Title", side->Name);
        Text = fmt::format("@{}.Surfacing.Text", side->Name);
        const std::vector<const WorldData*> worlds = WorldsOnProgression(side->Type);
        // The card previews the first world of the progression and is left untouched if there is
        // none.
        if (!worlds.empty()) Part<HomeLevelGridElement>()->SetupPreview(*worlds.front(), false, nullptr, side->Type);
    }

    void GoThere() {
        GoBackHome(UiTab::Home, {.Progression = side->Type});
        Finish("play");
    }

    void Finish(const char* result) {
        TrackTrovaraPopupFlow(side->FlowName, result);
        // Calls the base class by name: the popup's own Close would come back to Finish and track
        // again without end.
        MapPopup::Close();
    }

    // Set from the start, so that Finish has a row to track even before OnOpened has chosen one.
    const SideProgression* side = &Night;
    Value<std::string> Title, Text;
};

}  // namespace

NightModeFeature::NightModeFeature() : Feature("NightModeFeature") { Add<SideProgressionSystem>(&Night); }

BlackAndWhiteFeature::BlackAndWhiteFeature() : Feature("BlackAndWhiteFeature") {
    Add<SideProgressionSystem>(&BlackAndWhite);
}

void RegisterSideProgressions(Registry& registry) { registry.AddView<SurfacingPopup>(); }
