/*
 * Plugs the journey mode into the game and gives testers a view of it. RegisterJourney adds the
 * config, the magnifying glass, the views and two debugging aids. PrintJourney gathers the saved
 * progress, and the day in play if there is one, into plain line structs that are written as JSON
 * through their Fields functions. The debug page changes the same saved progress or the running
 * day, and its target position is kept in the app context between button presses.
 */
#include "game/modes/journey/register.h"

#include <limits>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/records/json.h"
#include "ecs/value_of.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/items/item_data.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/day_views.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_popups.h"
#include "game/modes/journey/journey_service.h"
#include "game/modes/journey/journey_tab.h"
#include "game/modes/journey/orders.h"

using namespace JourneyModeService;

namespace {

const Logger logger{"Journey"};

// The line structs are copies made for printing. The Fields functions below give their JSON keys,
// so a new member also needs a line there to show up.
struct StarLine {
    int Restaurant = 0, Day = 0, Stars = 0;
};
struct OrderLine {
    std::string Status, Item;
    int Wanted = 0, Served = 0;
    float Patience = 0;
};
struct PlayingLine {
    int Restaurant = 0, Day = 0;
    bool Replay = false;
    int Served = 0, Goal = 0, Score = 0, Lost = 0;
    float Seconds = 0;
    std::vector<OrderLine> Orders;
};
struct JourneyLine {
    bool Unlocked = false;
    int Restaurant = 0, Day = 0;
    bool Bought = false;
    std::vector<StarLine> Stars;
    OrderedMap<std::string, int> Upgrades;
    // Holds finished JSON text, so it prints as null while no day is in play and as a nested
    // object otherwise.
    RawJson Playing{"null"};
};

template <class F>
void Fields(F& f, StarLine& s) {
    f("restaurant", s.Restaurant);
    f("day", s.Day);
    f("stars", s.Stars);
}
template <class F>
void Fields(F& f, OrderLine& o) {
    f("status", o.Status);
    f("item", o.Item);
    f("wanted", o.Wanted);
    f("served", o.Served);
    f("patience", o.Patience);
}
template <class F>
void Fields(F& f, PlayingLine& p) {
    f("restaurant", p.Restaurant);
    f("day", p.Day);
    f("replay", p.Replay);
    f("served", p.Served);
    f("goal", p.Goal);
    f("score", p.Score);
    f("lost", p.Lost);
    f("seconds", p.Seconds);
    f("orders", p.Orders);
}
template <class F>
void Fields(F& f, JourneyLine& j) {
    f("unlocked", j.Unlocked);
    f("restaurant", j.Restaurant);
    f("day", j.Day);
    f("bought", j.Bought);
    f("stars", j.Stars);
    f("upgrades", j.Upgrades);
    f("playing", j.Playing);
}

// Call it with a day in play: it takes JourneyTracking with Get and does not ask first whether the
// record exists.
PlayingLine Describe(const JourneyModeBeingPlayed& played) {
    GameContext& game = Game();
    const JourneyTracking& tracking = game.Get<JourneyTracking>();
    PlayingLine line{.Restaurant = played.Day.MapIndex,
                     .Day = played.Day.StepIndex,
                     .Replay = played.IsBeingPlayedFromNode,
                     .Served = FoundCount(),
                     .Goal = tracking.Goal,
                     .Score = played.ScoreFromPricesPerPortion,
                     .Lost = tracking.DepartedCustomers,
                     .Seconds = ValueOf<LevelTimer>()};
    for (const GameEntity slot : game.Group(JourneyOrdersMatcher)) {
        const JourneyOrder& order = slot.Get<JourneyOrder>();
        // A slot that has had no order yet has no dish, so the pointer is tested before the id is
        // read.
        line.Orders.push_back({std::string(NameOf(order.OrderStatus)),
                               order.OrderItemData ? order.OrderItemData->Id : "", order.RequiredOrderCount,
                               order.CurrentOrderCount, order.CustomerPatiencePercentage});
    }
    return line;
}

std::string PrintJourney() {
    // Without saved data a default record is printed, so the output keeps its shape for a new
    // player.
    const JourneyModeUserData saved = GetUserData().value_or(JourneyModeUserData{});
    JourneyLine line{.Unlocked = IsFeatureUnlocked(),
                     .Restaurant = saved.CurrentMapIndex,
                     .Day = saved.CurrentStepIndex,
                     .Bought = saved.HasPurchasedCurrentMap};
    for (const auto& [map, step, stars] : saved.MapStarData) line.Stars.push_back({map, step, stars});
    for (const auto& [id, level] : saved.ItemUpgradeData) line.Upgrades[id] = level;
    if (const auto* played = Game().Find<JourneyModeBeingPlayed>()) line.Playing.Text = WriteJson(Describe(*played));
    return WriteJson(line);
}

// What the tester has entered on the debug page.
struct JourneyCheatTarget {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "JourneyCheatTarget", .Unique = true};
    JourneyPosition Value;
};

// Creates the record at first use, so the page can show values before anything was entered. The
// reference points into the app context; use it at once rather than keep it.
JourneyPosition& Target() {
    AppContext& app = The<AppContext>();
    if (!app.Has<JourneyCheatTarget>()) app.Replace(JourneyCheatTarget{});
    return app.Get<JourneyCheatTarget>().Value;
}

// Both lambdas hold the member pointer and look the record up again at each call. With StepIndex
// they read and write the day and leave the restaurant alone.
DebugValue TargetValue(int JourneyPosition::* index) {
    return {[index] { return Target().*index; }, [index](int value) { Target().*index = value; }};
}

// The repair comes after the save, so that it works on the new position. The restaurant is marked
// as bought, whether or not the player had paid for it.
void JumpTo(JourneyPosition day) {
    SaveUserData([day](JourneyModeUserData& data) {
        data.HasPurchasedCurrentMap = true;
        data.MoveTo(day);
    });
    RepairUserData();
}

// The check keeps this cheat from completing a map of another mode.
void CompleteCurrentLevel() {
    GameContext& game = Game();
    if (!game.Has<JourneyModeBeingPlayed>()) return logger.Info("There is no journey map being played at the moment");
    game.Set<MapComplete>(true);
}

// The score is raised first, so it is already in place when the completion is acted upon. The
// largest int reaches whatever score the stars ask for. Without a day in play nothing is written,
// and CompleteCurrentLevel logs the message.
void CompleteCurrentLevelWithFullStars() {
    if (auto* played = Game().Find<JourneyModeBeingPlayed>()) {
        played->ScoreFromPricesPerPortion = std::numeric_limits<int>::max();
    }
    CompleteCurrentLevel();
}

void CompleteAllStepsInMapExceptLast() {
    SaveUserData([](JourneyModeUserData& data) {
        const int map = data.CurrentMapIndex, days = GetTotalStepsForMap(map);
        // A restaurant without days would otherwise get the step index -1. With 5 days the index
        // becomes 4, the last day.
        if (days == 0) return;
        data.FeatureUnlocked = data.HasPurchasedCurrentMap = true;
        data.CurrentStepIndex = days - 1;
        if (!IsJourneyUpgradableVersionEnabled()) return;
        // The old entries of this restaurant go first, so that no day ends up with two.
        std::erase_if(data.MapStarData, [map](const JourneyMapStarData& entry) { return entry.MapIndex == map; });
        for (int step = 0; step < days; ++step) data.MapStarData.push_back({map, step, 3});
    });
}

// The page is empty while there is no game context, since several cheats act on the map in play.
DebugPage JourneyModeCheats() {
    if (!Maybe<GameContext>()) return {};
    return {"Journey Mode",
            {
                {.Name = "TargetMapIndex", .Value = TargetValue(&JourneyPosition::MapIndex)},
                {.Name = "TargetMapStepIndex", .Value = TargetValue(&JourneyPosition::StepIndex)},
                {.Name = "ApplyTargetMapSettings", .Run = [] { JumpTo(Target()); }},
                {.Name = "UnlockJourneyMode", .Run = UnlockJourneyMode},
                {.Name = "SetProgressAsSushiKitchen", .Run = [] { JumpTo({2, 0}); }},
                {.Name = "ShowWelcomePopup", .Run = ShowWelcomePopup, .ClosesPanel = true},
                {.Name = "ShowAnnouncementPopup", .Run = ShowAnnouncementPopup, .ClosesPanel = true},
                {.Name = "CompleteCurrentLevel", .Run = CompleteCurrentLevel, .ClosesPanel = true},
                {.Name = "CompleteCurrentLevelWithFullStars",
                 .Run = CompleteCurrentLevelWithFullStars,
                 .ClosesPanel = true},
                {.Name = "CompleteAllStepsInMapExceptLast", .Run = CompleteAllStepsInMapExceptLast},
                {.Name = "ResetAllMapsProgress", .Run = [] { SetMapAndStepIndex(0, 0, false); }},
            }};
}

}  // namespace

void RegisterJourney(Registry& registry) {
    registry.AddConfig<JourneyModeConfig>("JourneyMode");
    registry.AddChoice<JourneyMagnifyingGlassBehavior, IMagnifyingGlassBehavior>();
    RegisterJourneyDayViews(registry);
    RegisterJourneyPopups(registry);
    RegisterJourneyTab(registry);
    registry.AddPrint("journey", PrintJourney);
    registry.AddDebugPage(JourneyModeCheats);
}
