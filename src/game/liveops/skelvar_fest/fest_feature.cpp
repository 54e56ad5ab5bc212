/*
 * Ties the race to the rest of the game. When a race map is populated, one system sets
 * SkelvarFestGameplayInProgress; from then on two others count the player's finds and the ticks of
 * the device clock, and the first side to reach the goal ends the race through
 * FinishSkelvarFestGameplay, which clears the flag again. Leaving the mode clears the race.
 * RegisterSkelvarFest hands over config, views and debug tools, and CheckSkelvarFestConfig tests
 * rules that the drawing and racing code relies on.
 */
#include "game/liveops/skelvar_fest/fest_feature.h"

#include <algorithm>

#include "app/data/user_data.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/level/flow/home_confirm_popup.h"
#include "game/level/navigation/home_records.h"
#include "game/level/navigation/leaving_mode.h"
#include "game/liveops/skelvar_fest/fest_events.h"
#include "game/liveops/skelvar_fest/fest_race.h"
#include "game/liveops/skelvar_fest/fest_service.h"
#include "game/liveops/skelvar_fest/fest_views.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/pvp/pvp_records.h"
#include "ui/views/create_view.h"

using namespace SkelvarFestService;

namespace {

// The event is already set while the lobby is open and the player may still be elsewhere, so the
// mode of the current map is asked as well.
bool IsOnRaceMap() { return EventBeingPlayed() && IsPlayerOnMapOfMode(GameMode::SkelvarFest); }

class SkelvarFestUnlockSystem : public Reactive {
public:
    SkelvarFestUnlockSystem()
        : Reactive(Added<Collected>(), [](std::span<const GameEntity>) {
              // Only marks the announcement as due; the popups added in Initialise show it, so
              // unlocking in the middle of a duel does not interrupt the duel.
              if (TryUnlockMode()) SetAnnouncementDue(true);
          }) {}

    void Initialise() {
        // Asking whether the banner is shown also creates missing events and replaces ended ones.
        AddToSlot({.Slot = UiSlot::HomeBanner, .Template = "SkelvarFestMainMenuInjector", .Order = 10, .IsShown = [] {
                       return !GetAvailableEvents(true).empty();
                   }});
        const AutomaticPopup announcement{
            .Template = "SkelvarFestAnnouncementPopupView", .IsDue = IsAnnouncementDue, .Open = ShowUnlockPopup};
        AddHomePopup(announcement);
        AddMapPopup(announcement);
        Game().Create(MapQuitRule{GameMode::SkelvarFest, CleanupSkelvarFestBeingPlayed});
        // What is still owed lies in the save, so paying it has to wait until that is loaded.
        The<UserData>().WhenLoaded(life, [] {
            Game().Set<SkelvarFestEnabled>(IsEnabled());
            PayAfterKill();
        });
    }

private:
    Scope life{"SkelvarFest"};
};

struct SkelvarFestMapPopulatedSystem : Reactive {
    SkelvarFestMapPopulatedSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              if (IsOnRaceMap()) Game().Set<SkelvarFestGameplayInProgress>(true);
          }) {}
};

// A tick takes one second off, however long it was, so the opponents rest while the game is in the background.
struct SkelvarFestUpdateAICollectedItemSystem : Reactive {
    SkelvarFestUpdateAICollectedItemSystem() : Reactive(Added<DeviceTimeSeconds>(), Tick) {}

    static void Tick(GameEntity) {
        // CountDownOpponents compares a highest count that starts at 0, so a goal of 0 would end
        // the race on the first tick.
        if (!Game().Has<SkelvarFestGameplayInProgress>() || ItemsCount() < 1) return;
        if (CountDownOpponents(ItemsCount())) FinishSkelvarFestGameplay();
    }
};

struct SkelvarFestUpdatePlayerCollectedItemSystem : Reactive {
    SkelvarFestUpdatePlayerCollectedItemSystem() : Reactive(Added<Collected>(), IsItemFind, Count) {}

    static void Count(std::span<const GameEntity> items) {
        // Finds made in one go arrive together, so their number is added in a single step.
        if (IsOnRaceMap() && CountPlayerFinds(static_cast<int>(items.size()), ItemsCount()))
            FinishSkelvarFestGameplay();
    }
};

// The player leaves by another way than the race's own popups, for example after a load that failed.
struct SkelvarFestLeaveSystem : Reactive {
    // ClearRace returns at once when no event is being played, so a request that follows the
    // popups' own cleanup pays nothing twice.
    SkelvarFestLeaveSystem()
        : Reactive(Added<HomeRequest>() | Added<MapLoadStarted>(), IsLeaving, [](GameEntity) { ClearRace(); }) {}

    // In the lobby the flag is not set yet, so ForfeitFee keeps the debt and the next start
    // returns the fee.
    void TearDown() { ForfeitFee(); }  // closing the game is leaving, too; a crash is not

    static bool IsLeaving(GameEntity request) { return LeavesMode(GameMode::SkelvarFest, request); }
};

// --- for scripts and the debug panel

struct EventLine {
    int Tier = 0, Fee = 0;
    std::string Theme, Map, Color;
    DateTime Ends;
};
struct StandingLine {
    std::string Id, Name;
    int Found = 0, Rank = 0;
};
struct FestLine {
    bool Unlocked = false;
    std::vector<EventLine> Events;
    bool Racing = false;
    int Goal = 0;
    std::vector<StandingLine> Standings;
};

// Scripts read these names, as in fest.racing or fest.standings.0.found, so both must change
// together.
template <class F>
void Fields(F& f, EventLine& e) {
    f("tier", e.Tier);
    f("fee", e.Fee);
    f("theme", e.Theme);
    f("map", e.Map);
    f("color", e.Color);
    f("ends", e.Ends);
}
template <class F>
void Fields(F& f, StandingLine& s) {
    f("id", s.Id);
    f("name", s.Name);
    f("found", s.Found);
    f("rank", s.Rank);
}
template <class F>
void Fields(F& f, FestLine& l) {
    f("unlocked", l.Unlocked);
    f("events", l.Events);
    f("racing", l.Racing);
    f("goal", l.Goal);
    f("standings", l.Standings);
}

std::string PrintFest() {
    FestLine line{.Unlocked = UserDataIsSkelvarFestUnlocked(),
                  .Racing = Game().Has<SkelvarFestGameplayInProgress>(),
                  .Goal = IsOnRaceMap() ? ItemsCount() : Settings().MaxItemCountPerMap};
    for (const SkelvarFestEventData& event : GetAvailableEvents(true)) {
        line.Events.push_back({event.CostTier, GetCoinCostForTier(event.CostTier), event.ItemConfig().FriendlyName,
                               event.MapConfig().MapData.Key, ToText(event.EventColor()), event.EventEndDateTime()});
    }
    // A standing without an opponent is the player's, whose profile comes from
    // PlayerProfileService and whose id is the fixed text Player.
    for (const auto& [opponent, found, rank] : Standings()) {
        const PlayerProfile& profile =
            opponent ? opponent.Get<PvpPlayerProfileData>().Value : PlayerProfileService::OwnProfile();
        line.Standings.push_back(
            {opponent ? opponent.Get<PvpPlayerId>().Value : "Player", profile.PlayerName, found, rank});
    }
    return WriteJson(line);
}

DebugPage SkelvarFestCheats() {
    if (!Maybe<GameContext>()) return {};
    return {"Skelvar Fest",
            {
                {.Name = "UnlockSkelvarFest", .Run = [] { SetUserDataIsSkelvarFestUnlocked(true); }},
                {.Name = "DisableSkelvarFest", .Run = [] { SetUserDataIsSkelvarFestUnlocked(false); }},
                {.Name = "ShowRaceConcludedPopup",
                 .Run = [] { CreateGamePopup("SkelvarFestRaceConcludedPopupView"); },
                 .ClosesPanel = true},
            }};
}

}  // namespace

SkelvarFestFeature::SkelvarFestFeature() : Feature("SkelvarFestFeature") {
    Add<SkelvarFestUnlockSystem>();
    Add<SkelvarFestMapPopulatedSystem>();
    Add<SkelvarFestUpdatePlayerCollectedItemSystem>();  // first: the player wins a dead heat
    // When the player's last find ends the race, the flag is already cleared here, so Tick returns
    // before the opponents can count in the same frame.
    Add<SkelvarFestUpdateAICollectedItemSystem>();
    Add<SkelvarFestLeaveSystem>();
}

void RegisterSkelvarFest(Registry& registry) {
    registry.AddConfig<SkelvarFestConfig>("SkelvarFest");
    registry.AddChoice<LevelGeneratorSkelvarFest, LevelGenerator>();
    registry.AddView<SkelvarFestEventItemView>();
    registry.AddView<SkelvarFestMainMenuInjector>();
    registry.AddView<SkelvarFestAnnouncementPopupView>();
    registry.AddView<SkelvarFestSingleOpponentView>();
    registry.AddView<SkelvarFestSingleOpponentBigGroupView>();
    registry.AddView<SkelvarFestBottomBarView>();
    registry.AddView<SkelvarFestRaceConcludedPopupView>();
    registry.AddView<SkelvarFestOneTimeOfferPopupView>();
    registry.AddPrint("fest", PrintFest);
    registry.AddDebugPage(SkelvarFestCheats);
}

void CheckSkelvarFestConfig(const std::string& file, Problems& problems) {
    const SkelvarFestConfig& config = Settings();
    // The text serves only to find line numbers; the checks themselves read Settings(), so they
    // also run when the file cannot be read.
    const std::string text = ReadFile(file).value_or("");
    const auto require = [&](bool holds, std::string_view field, std::string_view demand) {
        if (!holds) problems.Add(file, LineOf(text, {field}), "{}: {}", field, demand);
    };
    const auto holdsGoal = [&](const SkelvarFestMapConfig& map) {
        // A reference that leads to no map fails here instead of being dereferenced. With a goal
        // of 12, a map with 11 places fails and one with 12 passes.
        return map.MapData.Get() && TotalItemsCount(*map.MapData) >= config.MaxItemCountPerMap;
    };
    const auto hasItems = [](const SkelvarFestItemConfig& theme) {
        return theme.ItemListDataRef.Get() && !theme.ItemListDataRef->Items.empty();
    };
    // A renewed event avoids the other tiers' entries and its own last one. With three tiers up to
    // three entries may be taken, so a fourth is needed to have a fresh one.
    constexpr std::string_view TooShort = "needs more entries than there are tiers";
    require(GetTierCount() > 0, "TierEntryCoinCosts", "is empty");
    require(!config.RankRewardsMultipliers.empty(), "RankRewardsMultipliers", "is empty");
    require(std::ssize(config.AvailableMapConfigs) > GetTierCount(), "AvailableMapConfigs", TooShort);
    require(std::ssize(config.AvailableItemConfigs) > GetTierCount(), "AvailableItemConfigs", TooShort);
    require(std::ssize(config.EventColors) > GetTierCount(), "EventColors", TooShort);
    require(std::ranges::all_of(config.AvailableMapConfigs, holdsGoal), "AvailableMapConfigs",
            "each map needs at least MaxItemCountPerMap places");
    require(std::ranges::all_of(config.AvailableItemConfigs, hasItems), "AvailableItemConfigs",
            "each theme needs items");
    // CalculateEndDateForNewEvent turns 0 into one second, and events would then end almost as
    // soon as they are drawn.
    require(config.EventIntervalSeconds > 0, "EventIntervalSeconds", "must be above 0");
    // These are the bounds of a std::clamp, whose behaviour is undefined when they are reversed.
    require(config.FakePlayerBaseCountMin <= config.FakePlayerBaseCountMax, "FakePlayerBaseCountMin",
            "must not exceed FakePlayerBaseCountMax");
    require(config.AICollectionMinSeconds <= config.AICollectionMaxSeconds, "AICollectionMinSeconds",
            "must not exceed AICollectionMaxSeconds");
    // The opponents' seconds are divided by a strength from this range, so 0 is not allowed.
    require(config.AIStrengthMinMultiplier > 0 && config.AIStrengthMinMultiplier <= config.AIStrengthMaxMultiplier,
            "AIStrengthMinMultiplier", "must be above 0 and not exceed AIStrengthMaxMultiplier");
}
