#include "game/level/tracking/level_tracking.h"

#include <algorithm>
#include <set>

#include "app/config/config.h"
#include "app/data/wallet.h"
#include "app/tracking/tracking.h"
#include "base/core/enums.h"
#include "base/text/text.h"
#include "game/map/area_records.h"
#include "game/map/item_records.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/placement_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

namespace {

template <class Counter>
auto ValueOf() {
    const Counter* counter = The<GameContext>().Find<Counter>();
    return counter ? counter->Value : decltype(counter->Value){};
}

int PlaceIn(const auto& worlds, const WorldData* world) {
    for (int i = 0; i < std::ssize(worlds); ++i) {
        if (&*worlds[i] == world) return i + 1;
    }
    return 0;
}

// With the events that tell how the player gets on.
void Track(std::string event, TrackingParameters parameters) {
    Tracking& tracking = The<Tracking>();
    tracking.SetAnalyticsUserProperty("nb_completed_maps", ToText(CompletedWorldsCount(ProgressionType::Default)));
    if (const WorldData* highest = HighestUnlockedWorld()) {
        tracking.SetAnalyticsUserProperty("highest_unlocked_map", ToText(highest->TrackingId));
        tracking.SetAnalyticsUserProperty("highest_unlocked_map_unlock_method",
                                          UnlockMethod(*highest, ProgressionType::Default));
    }
    tracking.SetAnalyticsUserProperty("coins_balance", ToText(The<Wallet>().GetBalance("GC")));
    tracking.LogAnalyticsEvent(std::move(event), std::move(parameters), 3);
}

void TrackLevelStart(const LevelTrackingInfo& level) {
    Track("level_start",
          {{"level", level.LevelNumber},
           {"level_id", level.LevelId},
           {"progression_id", level.ProgressionId},
           {"location", level.LevelStartLocation},
           {"unlock_type", level.UnlockType},
           {"progression", level.Progression},
           {"level_type", level.LevelType},
           {"map_name", level.MapName},
           {"total_area_unlocked", static_cast<int>(The<GameContext>().Group(UnlockedAreaMatcher).Count())},
           {"total_unit_collected", FoundCount()},
           {"total_group_collected", CompleteGroupsCount()},
           {"seconds_given", level.GivenSeconds},
           {"seconds_remain", static_cast<int>(ValueOf<LevelTimer>())},
           {"total_score", -1}});
}

void TrackLevelEnd(const LevelTrackingInfo& level, const char* result) {
    Track("level_end", {{"level", level.LevelNumber},
                        {"level_id", level.LevelId},
                        {"progression_id", level.ProgressionId},
                        {"progression", level.Progression},
                        {"level_type", level.LevelType},
                        {"result", result},
                        {"map_name", level.MapName},
                        {"area_unlocked", level.UnlockedAreas},
                        {"unit_collected", level.CollectedItems},
                        {"group_collected", level.CollectedGroups},
                        {"seconds_given", level.GivenSeconds},
                        {"seconds_remain", static_cast<int>(ValueOf<LevelTimer>())},
                        {"total_duration_sec", ValueOf<MapTotalDuration>()},
                        {"session_duration_sec", ValueOf<CurrentSessionDuration>()}});
}

void TrackItemCollect(const LevelTrackingInfo& level, GameEntity item) {
    const MapData& map = *CurrentMap();
    const ItemTrackingOverrideId* other = item.Find<ItemTrackingOverrideId>();
    const ItemId* id = item.Find<ItemId>();
    const Vec3 at = item.Get<Position3>().Value;
    const AreaId* area = item.Find<AreaId>();  // a pickup may have none
    const std::string place = fmt::format("{}_({:.2f}, {:.2f}, {:.2f})", area ? area->Value : "", at.X, at.Y, at.Z);
    Track("item_collect", {{"level_start_ts", saved::StartTs[map.Id].GetOrDefault(-1)},
                           {"time_since_last_item", ValueOf<TimeSinceLastCollectedItem>()},
                           {"level", level.LevelNumber},
                           {"level_id", level.LevelId},
                           {"progression_id", level.ProgressionId},
                           {"progression", level.Progression},
                           {"level_type", level.LevelType},
                           {"item_name", other ? other->Value
                                         : id  ? id->Value
                                               : ""},
                           {"map_name", level.MapName},
                           {"location_id", place},
                           {"total_unit_collected", ValueOf<TotalCollectedItemsInAllMaps>()}});
}

void TrackFinds(std::span<const GameEntity> items) {
    if (!IsPlayingMap()) return;
    GameContext& game = The<GameContext>();
    LevelTrackingInfo& level = game.Get<LevelTrackingInfo>();
    const GameModeData& mode = *GetCurrentMode();
    const bool countsGroups = !(mode.HasCustomCollectLogic && mode.HasCustomCollectLogicOverrideGroupCollection);
    std::set<std::string> completed;  // both halves of a pair are found at once
    for (const GameEntity item : items) {
        ++level.CollectedItems;
        const ItemId* group = countsGroups ? item.Find<ItemId>() : nullptr;
        if (group && IsGroupComplete(group->Value) && completed.insert(group->Value).second) ++level.CollectedGroups;
        TrackItemCollect(level, item);
        game.Replace(TimeSinceLastCollectedItem{});
    }
}

void TrackEnd(GameEntity trigger) {
    LevelTrackingInfo* level = The<GameContext>().Find<LevelTrackingInfo>();
    if (!level || !std::exchange(level->HasStarted, false)) return;
    const bool isComplete = trigger && trigger.Has<MapComplete>();  // the entity of an unload may be gone already
    TrackLevelEnd(*level, isComplete ? "complete" : "exit");
    const MapData* map = CurrentMap();
    if (!isComplete || !map || ModeOf(*map).Type != GameMode::Classic) return;
    const WorldData& world = *map->WorldData;
    if (IsPremium(world) || IsPurchased(world) || NextUnlockableWorld(world, ProgressionType::Default)) return;
    The<Tracking>().LogAnalyticsEvent("progression_funnel", {{"key", "end_of_content"}});
}

}  // namespace

std::string LevelLocation(const LevelTrackingInfo& level) {
    const std::string progression = level.Progression == "Normal" ? "" : fmt::format("_{{{}}}", level.Progression);
    return fmt::format("{{{}}}_{{{}}}_{{{}}}{}", UnderscoreCase(level.MapName), level.LevelType, level.ProgressionId,
                       progression);
}

void SetupLevelTrackingInfo(const MapData& map, const LoadMapTrackingInfo& opened) {
    const WorldData& world = *map.WorldData;
    const GameModeData& mode = ModeOf(map);
    const ProgressionType progression = ProgressionTypeOrDefault(mode.Type);
    const bool isDefault = progression == ProgressionType::Default;

    std::string name = world.Name;
    std::erase(name, ' ');
    LevelTrackingInfo level{
        .LevelNumber = isDefault ? PlaceIn(Config<TrovaraConfig>().Worlds, &world)
                                 : PlaceIn(WorldsOnProgression(progression), &world),
        .LevelId = world.TrackingId,
        .Progression = isDefault                                       ? "Normal"
                       : progression == ProgressionType::BlackAndWhite ? "BlackWhite"
                                                                       : std::string(NameOf(progression)),
        .LevelType =
            UnderscoreCase(NameOf(isDefault ? mode.Type : EquivalentOnDefaultProgression(mode.Type, progression))),
        .MapName = UnderscoreCase(name),
        .LevelStartLocation = opened.ContextLocation,
        .UnlockType = opened.UnlockType,
        .GivenSeconds = static_cast<int>(InitialTimerValue(mode, CurrentMapOptions())),
    };
    level.ProgressionId = fmt::format("{}_{}", level.LevelNumber, CompletedCount(map) + 1);
    The<GameContext>().Replace(std::move(level));
}

SetupLevelTrackingSystem::SetupLevelTrackingSystem()
    : Reactive(Added<MapOpenedFrom>(), [](GameEntity opened) {
          if (const MapData* map = CurrentMap()) SetupLevelTrackingInfo(*map, opened.Get<MapOpenedFrom>().Value);
      }) {}

TrackLevelStartSystem::TrackLevelStartSystem()
    : Reactive(Added<MapPopulated>(), [](std::span<const GameEntity>) {
          LevelTrackingInfo* level = The<GameContext>().Find<LevelTrackingInfo>();
          if (!level || !IsPlayingMap()) return;
          level->HasStarted = true;
          TrackLevelStart(*level);
      }) {}

TrackUnlockedAreaSystem::TrackUnlockedAreaSystem()
    : Reactive(
          Removed<AreaLocked>(),
          [](GameEntity area) { return area && IsPlayingMap() && area.Has<Area>() && !area.Has<Destroyed>(); },
          [](GameEntity area) {
              LevelTrackingInfo& level = The<GameContext>().Get<LevelTrackingInfo>();
              ++level.UnlockedAreas;
              level.LevelStartLocation = "area_unlocked_" + area.Get<AreaId>().Value;
              level.UnlockType = "progression";
              TrackLevelStart(level);
          }) {}

TrackCollectSystem::TrackCollectSystem()
    : Reactive(
          Added<Collected>(), [](GameEntity item) { return item.Has<Collected>() && !item.Has<Initializing>(); },
          TrackFinds) {}

TrackLevelEndSystem::TrackLevelEndSystem()
    : Reactive(
          Added<MapComplete>() | Added<MapUnloadStarted>(),
          [](GameEntity) { return !The<GameContext>().Has<PlayableTimeLimitedEvent>(); }, TrackEnd) {}
