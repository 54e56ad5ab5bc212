/*
 * Runs the start and the end of a round through three reactive systems. When a map has been
 * populated, the first one highlights finds for a new player and starts the timer. Each batch of
 * collected items then leads to CompleteMap, which returns early until the last find. It sets
 * MapComplete, which blocks a second completion and also triggers the system that clears the
 * Started flag. Outside a time-limited event it goes on to save the win, reset the finds and
 * create MapWon, in that order.
 */
#include "game/map/progress/completion.h"

#include "app/config/config.h"
#include "app/downloads/cdn_service.h"
#include "base/core/log.h"
#include "game/map/collect_rule.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/nearest_items.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"MapCompletion"};

namespace {

void StartTimer(const MapData& map, const GameModeData& mode) {
    const float total = InitialTimerValue(mode, CurrentMapOptions());
    float current = saved::TimeModeCountdown[map.Id].GetAndStore();
    // With a total of 300, a countdown saved at 120 resumes there, and one saved at 0 starts again
    // from 300. Other timer types keep a saved 0, unless the mode always resets.
    if (mode.AlwaysResetProgress || (mode.TimerType == TimerType::Countdown && current <= 0)) current = total;
    Game().Create(StartLevelTimerRequest{mode.TimerType, current, total});
    // Tracking receives the full time, even when the countdown resumes partway.
    if (auto* level = Game().Find<LevelTrackingInfo>()) level->GivenSeconds = WholeSeconds(total);
}

// A new player is shown where to look: the nearest things, or the nearest pair.
void HighlightFirstFinds(const MapData& map, const GameModeData& mode) {
    const GameEntity start = AreaById(map.Areas.front()->Id);
    // One earlier find is enough to count as no longer new. The map must have at least one area,
    // since the first is read without a check.
    if (!start || FoundCount() > 0) return;
    const Vec3 middle = start.Get<Position3>().Value;
    std::vector<GameEntity> shining;
    if (mode.HasPairGameplay) {
        // The default search asks for one item, so one pair shines, or nothing if the item has no
        // partner.
        shining = GetNearestPairs(middle);
    } else {
        shining = GetNearestCollectables(
            middle, {.Most = Config<TutorialConfig>().TutorialNbHintedItems, .Area = start.Get<AreaId>().Value});
    }
    for (const GameEntity item : shining) item.Set<CollectableShine>(true);
}

// Downloads the next world in advance, so that the player need not wait for it.
void DownloadNextWorld(const MapData& map) {
    const WorldData* next = WorldBehind(*map.WorldData, ProgressionTypeOrDefault(ModeOf(map).Type));
    if (!next) return logger.Info("Can't find next world for: {}", map.Id);  // it was the last one
    const PreWarmDownloadGroup* package = next->DownloadConfig.Get();
    CdnService& cdn = The<CdnService>();
    // The download is started and not waited for; a world without a package, or with one already
    // downloaded, needs nothing.
    if (package && !cdn.IsDownloaded(*package)) cdn.DownloadInBackground(*package, "map_complete_" + map.Id).Forget();
}

void CompleteMap() {
    GameContext& game = Game();
    // Any further find after completion stops at the first condition, so a win is counted once.
    if (game.Has<MapComplete>() || ItemsLeftToFind() > 0 || !CurrentCollectRule().LastFindCompletesMap()) return;
    const MapData& map = *CurrentMap();
    const GameModeData& mode = ModeOf(map);
    // Set before the event check, so systems that wait for MapComplete react to events too.
    game.Set<MapComplete>(true);
    // For an event, neither the completed count nor the finds are touched.
    if (game.Has<PlayableTimeLimitedEvent>()) return;  // the event goes on from here
    if (mode.HasTimer) game.Set<LevelTimerStopped>(true);

    // Saved together with the reset of the finds below, so a game killed here keeps either the finds or the completion.
    const int before = game.Get<MapCompletedCount>().Value;
    game.Replace(MapCompletedCount{before + 1});
    saved::CompletedCount[map.Id].Set(before + 1);
    // Uses the count from before the increment: the first win sees 0 and is new, the second sees 1
    // and is not.
    const bool isFirstTime = IsClassicMap(map) && before == 0;
    const bool isNewOpen = isFirstTime || UnlocksContentOnEveryWin(mode);
    // The flag is written for all maps of the world, this one included, and a win that opens
    // nothing new sets it to false.
    for (const AssetRef<MapData>& other : map.WorldData->Maps) saved::HasPendingNotifications[other->Id].Set(isNewOpen);
    ResetProgress(map);

    // Created last, so whoever reacts to it finds the new count stored and the finds already
    // reset.
    game.Create(MapWon{.UnlockedNewContent = isNewOpen});
    if (isFirstTime) DownloadNextWorld(map);
}

}  // namespace

// The work is done once per batch and concerns the current map, so the entities themselves are
// ignored. The filter must hold before CurrentMap is dereferenced.
MapPopulatedSystem::MapPopulatedSystem()
    : Reactive(
          Added<MapPopulated>(), [](GameEntity) { return IsPlayingMap(); },
          [](std::span<const GameEntity>) {
              GameContext& game = Game();
              const MapData& map = *CurrentMap();
              const GameModeData& mode = ModeOf(map);
              if (mode.HasTutorial && mode.HighlightTutorialCollectables && !IsTutorialComplete(mode)) {
                  HighlightFirstFinds(map, mode);
              }
              // A time-limited event gets no level timer from here.
              if (mode.HasTimer && !game.Has<PlayableTimeLimitedEvent>()) StartTimer(map, mode);
              if (mode.HasPairGameplay) game.RemoveIfPresent<PairModeSelectedGroup>();
          }) {}

// Pickups without an ItemId do not lead to a completion check, nor do items marked as collected
// while they still carry Initializing, which CreateItem gives them. Several finds in one batch
// cause a single check.
MapCompleteSystem::MapCompleteSystem()
    : Reactive(
          Added<Collected>(),
          [](GameEntity item) {
              return item.Has<Collected>() && item.Has<Collectable>() && item.Has<ItemId>() &&
                     !item.Has<Initializing>();
          },
          [](std::span<const GameEntity>) { CompleteMap(); }) {}

MapStartedUserDataSystem::MapStartedUserDataSystem()
    : Reactive(Added<MapComplete>(), [](GameEntity) {
          // The current map may be gone by the time this runs, so null is passed over.
          if (const MapData* map = CurrentMap()) SetStarted(*map, false);
      }) {}
