/*
 * Turns changes of the running map into analytics events, with one LevelTrackingInfo as the state
 * they share. Opening a map sets the record up, populating it marks the level as started, finds
 * and unlocked areas raise its counters, and completion or unload takes the mark back and reports
 * the end. An end without a start before it is dropped, so the record must exist and be marked
 * before play is reported. The Initialise methods stand apart from this flow: they connect ad
 * revenue, offer the highest level to another service and save two versions.
 */
#include "game/level/tracking/level_tracking.h"

#include <set>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "engine/frame/folders.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/tracking/level_events.h"
#include "game/map/finds.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/manager/mediation_kit.h"
#include "services/lifetime_value/lifetime_value.h"

namespace {

const Persistent<std::string> SavedAppVersion{"Game.Trovara.AppVersion"};
const Persistent<std::string> SavedFendralVersion{"Game.Trovara.FendralVersion"};

// Trimmed, so that a line break at the end of the file is not saved. An empty path or a file that
// gives no text yields "0".
std::string FendralVersion() {
    const std::string& file = Config<TrovaraConfig>().VersionTextAsset;
    const auto text = file.empty() ? std::nullopt : ReadFile(The<const Folders>().Content / file);
    return text ? std::string(Trimmed(*text)) : "0";
}

// A duel reports its levels itself, and a journey decides whether leaving counts.
bool IsEndTracked(GameMode mode, bool isComplete) {
    // Settles all but an unfinished journey: a Classic exit gives true, a completed Journey true,
    // and Pvp false however it ends.
    if (mode != GameMode::Journey || isComplete) return mode != GameMode::Pvp;
    const JourneyTracking* journey = Game().Find<JourneyTracking>();
    return journey && journey->TracksExit;
}

// Takes the finds as a batch, since the duplicate check below works only among items handed over
// together.
void TrackFinds(std::span<const GameEntity> items) {
    if (!IsPlayingMap()) return;
    GameContext& game = Game();
    LevelTrackingInfo& level = game.Get<LevelTrackingInfo>();
    const GameModeData& mode = *GetCurrentMode();
    // Groups are left to the mode only when both flags are set; either flag alone still counts
    // them here.
    const bool countsGroups = !(mode.HasCustomCollectLogic && mode.HasCustomCollectLogicOverrideGroupCollection);
    std::set<std::string> completed;  // both halves of a pair are found at once
    for (const GameEntity item : items) {
        ++level.CollectedItems;
        const ItemId* group = countsGroups ? item.Find<ItemId>() : nullptr;
        // When both halves of a pair come in one batch, the group is already complete for each of
        // them. The set lets only the first one count: CollectedItems rises by 2, CollectedGroups
        // by 1.
        if (group && IsGroupComplete(group->Value) && completed.insert(group->Value).second) ++level.CollectedGroups;
        TrackTrovaraItemCollect(item);
        // Replaced after the event, so that while the event is sent the record still covers the
        // time since the find before.
        game.Replace(TimeSinceLastCollectedItem{});
    }
}

void TrackEnd(GameEntity trigger) {
    GameContext& game = Game();
    const bool isComplete = trigger && trigger.Has<MapComplete>();  // the entity of an unload may be gone already
    // A time-limited event reports its own completion, and leaving its completed map is no exit.
    if (!isComplete && game.Has<MapComplete>()) return;
    LevelTrackingInfo* level = game.Find<LevelTrackingInfo>();
    // Taking the mark makes the end a one-time report: an unload after a reported completion finds
    // false and stops. A map left before it was populated was never marked and stops here too.
    if (!level || !std::exchange(level->HasStarted, false)) return;
    if (!IsEndTracked(level->Mode, isComplete)) return;
    TrackTrovaraLevelEnd(isComplete ? "complete" : "exit");
    const MapData* map = CurrentMap();
    if (!isComplete || !map || ModeOf(*map).Type != GameMode::Classic) return;
    const WorldData& world = *map->WorldData;
    // Content has ended only when no world is left to complete, and finishing a premium or
    // purchased world does not count towards it.
    if (IsPremium(world) || IsPurchased(world) || FirstWorldToComplete(ProgressionType::Default)) return;
    TrackTrovaraEndOfContent();
}

}  // namespace

void InitializeTrackingCustomAdImpressionSystem::Initialise() {
    if (!Maybe<MediationKit>()) return;
    for (const AdFormat format : {AdFormat::Interstitial, AdFormat::Rewarded, AdFormat::Banner}) {
        // The connection is tied to the scope of this system.
        The<MediationKit>().On(format).RevenuePaid.Connect(life, [](const AdInfo& ad) {
            const AdImpressionData impression{ad.NetworkName, ad.AdUnitIdentifier, ad.Format, ad.Revenue};
            // The impression is a local, so the pointer is good only during this call.
            OnAdRevenuePaidEvent(&impression);
        });
    }
}

void ShareMaxLevelSystem::Initialise() {
    if (LtvService* ltv = Maybe<LtvService>()) {
        // Registers a function, not a number, so worlds completed later are counted when the value
        // is asked for.
        ltv->RegisterRetrievingFunction(life, LtvParam::MaxLevel,
                                        [] { return CompletedWorldsCount(ProgressionType::Default); });
    }
}

void InitializeTrackingUserDataSystem::Initialise() {
    if (!Maybe<UserData>()) {
        return Tracking::Logger.Error("[InitializeTrackingUserDataSystem] : userdata not loaded yet on intialize");
    }
    SavedAppVersion.Set(std::string(The<Device>().App.Version));
    SavedFendralVersion.Set(FendralVersion());
}

SetupLevelTrackingSystem::SetupLevelTrackingSystem()
    : Reactive(Added<MapOpenedFrom>(), [](GameEntity opened) {
          if (const MapData* map = CurrentMap()) SetupLevelTrackingInfo(*map, opened.Get<MapOpenedFrom>().Value);
      }) {}

TrackLevelStartSystem::TrackLevelStartSystem()
    : Reactive(Added<MapPopulated>(), [](std::span<const GameEntity>) {
          LevelTrackingInfo* level = Game().Find<LevelTrackingInfo>();
          if (!level || !IsPlayingMap()) return;
          // Set for duels as well, although their start is not sent; IsEndTracked holds back their
          // end in turn.
          level->HasStarted = true;
          if (level->Mode != GameMode::Pvp) TrackTrovaraLevelStart();
      }) {}

// The filter wants an area that still exists, so a lock that disappears with its destroyed area is
// not taken for an unlock.
TrackUnlockedAreaSystem::TrackUnlockedAreaSystem()
    : Reactive(
          Removed<AreaLocked>(),
          [](GameEntity area) { return area && IsPlayingMap() && area.Has<Area>() && !area.Has<Destroyed>(); },
          [](GameEntity area) {
              // Raised first, so the record already includes this area when the new start is sent.
              ++Game().Get<LevelTrackingInfo>().UnlockedAreas;
              TrackTrovaraUnlockedArea(area.Get<AreaId>().Value);
          }) {}

TrackCollectSystem::TrackCollectSystem() : Reactive(Added<Collected>(), IsNewFind, TrackFinds) {}

TrackLevelEndSystem::TrackLevelEndSystem()
    : Reactive(
          Added<MapComplete>() | Added<MapUnloadStarted>(),
          [](GameEntity) { return !Game().Has<PlayableTimeLimitedEvent>(); }, TrackEnd) {}
