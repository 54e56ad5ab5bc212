/*
 * Turns the state of the current level into the analytics events "level_start", "level_end" and
 * "item_collect". The public functions first refresh the shared LevelTrackingInfo record where it
 * may be out of date, then pass it, or a changed copy, to the senders. These build the parameter
 * list, and TrackLevelEvent drops empty progression values before it sends the event with the user
 * properties. Values that belong to one event alone go into a copy, so that later events do not
 * inherit them.
 */
#include "game/level/tracking/level_events.h"

#include "base/core/enums.h"
#include "ecs/value_of.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/area_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/placement_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

namespace {

constexpr const char *FrenzyProgression = "events", *FrenzyLevelType = "hunt_frenzy";

// Returns the shared record itself, so assignments through it last beyond the event. The record
// must exist.
LevelTrackingInfo& Level() { return Game().Get<LevelTrackingInfo>(); }

// Some modes have no place in a progression. What their level record lacks is left out, not sent as an empty text.
void TrackLevelEvent(std::string_view operation, std::string event, FendralParameters parameters) {
    std::erase_if(parameters, [](const FendralParameter& each) {
        const bool isOptional =
            each.Name == "progression_id" || each.Name == "progression" || each.Name == "level_type";
        // Only these three are dropped when empty. Another parameter, such as "map_name", is sent
        // even if it has no text.
        return isOptional && each.ValueText().empty();
    });
    TrackWithUserProperties(operation, std::move(event), std::move(parameters));
}

// Takes the level by value: the frenzy's progression, type and times replace the mode's only in
// the returned copy.
LevelTrackingInfo AsFrenzy(LevelTrackingInfo level, float givenSeconds, float remainingSeconds) {
    level.Progression = FrenzyProgression;
    level.LevelType = FrenzyLevelType;
    level.GivenSeconds = WholeSeconds(givenSeconds);
    level.RemainingSeconds = WholeSeconds(remainingSeconds);
    return level;
}

// An itemsRequired of -1 means that the event is not about a hunt frenzy, and the parameter is
// left out. A real 0 would be sent.
void SendLevelStart(const LevelTrackingInfo& level, int itemsRequired = -1) {
    FendralParameters parameters{{"level", level.LevelNumber},
                                 {"level_id", level.LevelId},
                                 {"progression_id", level.ProgressionId},
                                 {"location", level.LevelStartLocation},
                                 {"unlock_type", level.UnlockType},
                                 {"progression", level.Progression},
                                 {"level_type", level.LevelType},
                                 {"map_name", level.MapName},
                                 {"total_area_unlocked", level.TotalUnlockedAreas},
                                 {"total_unit_collected", level.TotalCollectedItems},
                                 {"total_group_collected", level.TotalCollectedGroups},
                                 {"seconds_given", level.GivenSeconds},
                                 {"seconds_remain", level.RemainingSeconds},
                                 {"total_score", level.TotalScore}};
    if (itemsRequired != -1) parameters.emplace_back("hunt_frenzy_items_required", itemsRequired);
    // The challenge date is part of the operation's text here and not a parameter, unlike in
    // SendLevelEnd.
    TrackLevelEvent(fmt::format("TrackTrovaraLevelStart challenge_date: {},", level.ChallengeDate.value_or("")),
                    "level_start", std::move(parameters));
}

// Builds JSON by hand; the doubled braces are fmt's escape for single ones. A goal of 5 with 3
// collected, 1 departed and 2 stars gives {"Goal":5,"Completed":3,"Lost":1,"Stars":2}. Without a
// value for the stars that key is missing.
std::string Orders(const JourneyTracking& journey) {
    return fmt::format(R"({{"Goal":{},"Completed":{},"Lost":{}{}}})", journey.Goal, Level().CollectedItems,
                       journey.DepartedCustomers, journey.Stars ? fmt::format(R"(,"Stars":{})", *journey.Stars) : "");
}

void SendLevelEnd(const LevelTrackingInfo& level, std::string result, int itemsRequired = -1) {
    using enum ConsumableType;
    FendralParameters parameters{{"level", level.LevelNumber},
                                 {"level_id", level.LevelId},
                                 {"progression_id", level.ProgressionId},
                                 {"progression", level.Progression},
                                 {"level_type", level.LevelType},
                                 {"result", std::move(result)},
                                 {"map_name", level.MapName},
                                 {"area_unlocked", level.UnlockedAreas},
                                 {"unit_collected", level.CollectedItems},
                                 {"group_collected", level.CollectedGroups},
                                 {"slot_unlocked", level.SlotUnlocked},
                                 {"magnifier_used", GetUsedConsumables(level, MagnifyingGlass)},
                                 {"compass_used", GetUsedConsumables(level, Compass)},
                                 {"darts_used", GetUsedConsumables(level, Darts)},
                                 {"hourglass_used", GetUsedConsumables(level, Hourglass)},
                                 {"seconds_given", level.GivenSeconds},
                                 {"seconds_remain", level.RemainingSeconds}};
    // Whether the date is present decides, not whether it has text, so a caller can have the
    // parameter sent without a real date.
    if (level.ChallengeDate) parameters.emplace_back("challenge_date", *level.ChallengeDate);
    parameters.insert(parameters.end(), {{"total_duration_sec", ValueOf<MapTotalDuration>()},
                                         {"session_duration_sec", ValueOf<CurrentSessionDuration>()},
                                         {"total_score", level.TotalScore},
                                         {"level_score", level.LevelScore}});
    if (itemsRequired != -1) parameters.emplace_back("hunt_frenzy_items_required", itemsRequired);
    // Present only in a mode that keeps a journey record. Its completed count comes from the
    // shared level record, even if the caller passed a changed copy.
    if (const auto* journey = Game().Find<JourneyTracking>()) {
        parameters.emplace_back("Orders", Orders(*journey));
    }
    TrackLevelEvent("TrackTrovaraLevelEnd", "level_end", std::move(parameters));
}

// The first name found wins: an override, then the item's own id, then the pickup's type in
// underscore case. An item with none of them gets an empty name.
std::string ItemName(GameEntity item) {
    if (const auto* other = item.Find<ItemTrackingOverrideId>()) return other->Value;
    if (const auto* id = item.Find<ItemId>()) return id->Value;
    const auto* pickup = item.Find<CollectableConsumable>();
    return pickup ? ToUnderscoreCase(NameOf(pickup->Data->Type)) : "";
}

// An item can be the target of several boosters, but only one is reported: the magnifying glass
// goes before the darts, and the darts before the compass.
const char* PowerUpOn(GameEntity item) {
    if (item.Has<HintTarget>()) return "magnifying_glass";
    if (item.Has<DartTarget>()) return "darts";
    return item.Has<CompassTarget>() ? "compass" : "";
}

// The area is followed by the position with two decimals: an item in area "dock" at 1.5, -2, 0
// gives "dock_(1.50, -2.00, 0.00)".
std::string LocationId(GameEntity item) {
    const Vec3 at = item.Get<Position3>().Value;
    return fmt::format("{}_({:.2f}, {:.2f}, {:.2f})", ValueOf<AreaId>(item), at.X, at.Y, at.Z);
}

}  // namespace

void TrackTrovaraLevelStart() {
    LevelTrackingInfo& level = Level();
    // The three updates write into the shared record, so they have to come before the event reads
    // it.
    UpdateRemainingSeconds(level);
    UpdateTotalCollected(level);
    UpdateTotalUnlockedAreas(level);
    SendLevelStart(level);
}

void TrackTrovaraUnlockedArea(std::string_view areaId) {
    // Both values stay in the shared record, so later level starts report this area too until
    // something sets them again.
    Level().LevelStartLocation = fmt::format("area_unlocked_{}", areaId);
    Level().UnlockType = LevelTrackingInfo::UnlockTypeProgression;
    TrackTrovaraLevelStart();
}

void TrackHuntFrenzyEventStart(const HuntFrenzyFacts& frenzy) {
    UpdateTotalCollected(Level());
    UpdateTotalUnlockedAreas(Level());
    // The given time is the frenzy's duration and the remaining time is 0. The totals are updated
    // above, before AsFrenzy copies the record.
    SendLevelStart(AsFrenzy(Level(), frenzy.DurationSeconds, 0), frenzy.ItemsRequired);
}

void TrackTrovaraLevelEnd(std::string result) {
    LevelTrackingInfo& level = Level();
    UpdateRemainingSeconds(level);
    // Gives the shared record a date value if it has none, so that SendLevelEnd includes
    // "challenge_date" also for a level that is no challenge.
    if (!level.ChallengeDate) level.ChallengeDate = "";
    SendLevelEnd(level, std::move(result));
}

void TrackTrovaraTLELevelEnd(bool isCompletedAllMaps) {
    UpdateRemainingSeconds(Level());
    // The copy is taken after the remaining time is updated, and the changed area count stays out
    // of the shared record.
    LevelTrackingInfo level = Level();
    // Reports the event's progress in place of areas: the stored level counts from 0, so 2 is sent
    // as 3, and -1 stands for all maps completed.
    level.UnlockedAreas = isCompletedAllMaps ? -1 : ValueOf<TimeLimitedEventCurrentLevel>() + 1;
    SendLevelEnd(level, isCompletedAllMaps ? "complete" : "");
}

void TrackTrovaraHuntFrenzyEventEnd(const HuntFrenzyFacts& frenzy, std::string result) {
    LevelTrackingInfo level = AsFrenzy(Level(), frenzy.DurationSeconds, frenzy.RemainingSeconds);
    // Like TrackTrovaraLevelEnd, this makes sure that a date is sent, but it fills only the copy.
    level.ChallengeDate = level.ChallengeDate.value_or("");
    SendLevelEnd(level, std::move(result), frenzy.ItemsRequired);
}

void TrackTrovaraItemCollect(GameEntity item) {
    const LevelTrackingInfo& level = Level();
    std::string name = ItemName(item);
    const auto* frenzy = item.Find<HuntFrenzyItemTracking>();
    if (frenzy) {
        // The tracking id is appended without a separator: the name "star" with the id "_7"
        // becomes "star_7_hunt_frenzy".
        name += frenzy->EventItemTrackingId + "_hunt_frenzy";
    } else if (item.Has<DailyCollectionsItemTracking>()) {
        const auto* quest = Game().Find<DailyCollectionsQuestTracking>();
        // A daily item without a quest sends no event at all, not one under its ordinary name.
        if (!quest) return;
        // The quest's amount does not include this item yet, so with 2 collected it is reported as
        // item 3.
        name = fmt::format("item_set_daily_item_{}_{}", quest->Id, quest->CollectedAmount + 1);
    }
    TrackLevelEvent(__func__, "item_collect",
                    {{"level_start_ts", saved::StartTs[CurrentMap()->Id].GetOr(-1)},
                     {"time_since_last_item", ValueOf<TimeSinceLastCollectedItem>()},
                     {"level", level.LevelNumber},
                     {"level_id", level.LevelId},
                     {"progression_id", level.ProgressionId},
                     {"progression", frenzy ? FrenzyProgression : level.Progression},
                     {"level_type", frenzy ? FrenzyLevelType : level.LevelType},
                     {"item_name", std::move(name)},
                     {"powerup_used", PowerUpOn(item)},
                     {"map_name", level.MapName},
                     {"location_id", LocationId(item)},
                     {"total_unit_collected", TotalFinds()}});
}
