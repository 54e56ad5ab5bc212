/*
 * Reacts to newly collected items by raising the player's total of finds, recording when a world's
 * additional modes become accessible, and opening the next world ahead of time. The total is kept
 * both in the save and as a record on the game context, and the two are written together.
 * Initialise has to fill the record before finds arrive, because the reaction adds to the record
 * and not to the saved number.
 */
#include "game/map/progress/lifetime_counters.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/core/log.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/unlocks_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

static const Logger logger{"Progress"};

namespace {

bool WasFoundNow(GameEntity item) { return IsNewFind(item) && item.Has<Collectable>(); }

// Reconstructs the total for saves that predate this counter.
int CountAllFinds() {
    int count = 0;
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        // One open progression type is enough. A world that is locked in all of them is skipped
        // with all its maps.
        const bool isOpen =
            std::ranges::any_of(AllProgressionTypes(), [&](ProgressionType type) { return IsUnlocked(*world, type); });
        if (!isOpen) continue;
        for (const AssetRef<MapData>& map : world->Maps) count += TotalItemsCollectedInAllSession(*map);
    }
    return count;
}

void UnlockNextWorldEarly() {
    const MapData* map = CurrentMap();
    if (!Config<UnlocksConfig>().EarlierUnlockNextMapEnabled || !map || IsPremium(*map->WorldData)) return;
    const ProgressionType type = ProgressionTypeOrDefault(ModeOf(*map).Type);
    const WorldData* next = WorldBehind(*map->WorldData, type);
    // The null test comes first because the others read `next`. The saved flag ends the function
    // for a world that was opened early before, so its popup is requested at most once.
    if (!next || IsPremium(*next) || saved::EarlierUnlocked[next->Id].GetAndStore()) return;
    // Once the map before it is completed it is open anyway, and nothing is early.
    if (IsModeCompleted(*map->WorldData, GameMode::Classic, type)) return;
    if (!IsUnlockedByPreviousClassicMapWorld(*next, type)) return;

    logger.Info("Early unlocked world {}", next->Id);
    saved::EarlierUnlocked[next->Id].Set(true);
    // The unlock is already saved here, so a player who has played side modes there gets it
    // without the popup.
    if (!HasPlayerPlayedAnySideModes(*next, type)) {
        CreateGamePopup("Trovara EarlyUnlockNextMapPopup", WorldDataRecord{next}, ProgressionTypeRecord{type});
    }
}

}  // namespace

TotalCollectedItemsInAllMapsUserDataSystem::TotalCollectedItemsInAllMapsUserDataSystem()
    : Reactive(
          Added<Collected>(), [](GameEntity item) { return WasFoundNow(item) && item.Has<ItemId>(); },
          [](std::span<const GameEntity> found) {
              GameContext& game = Game();
              // All finds of a frame arrive in one span: a total of 200 and three finds give 203.
              const int total = game.Get<TotalCollectedItemsInAllMaps>().Value + static_cast<int>(found.size());
              saved::TotalCollectedItemsInAllMaps.Set(total);
              game.Replace(TotalCollectedItemsInAllMaps{total});
          }) {}

void TotalCollectedItemsInAllMapsUserDataSystem::Initialise() {
    The<UserData>().WhenLoaded(life, [] {
        const auto& total = saved::TotalCollectedItemsInAllMaps;
        // The maps are counted only while no total is stored. Later starts keep the saved number,
        // even if a map's progress was reset since.
        if (!total.Exists()) total.Set(CountAllFinds());
        Game().Replace(TotalCollectedItemsInAllMaps{total.Get()});
    });
}

WorldAdditionalModesAccessibleUserDataSystem::WorldAdditionalModesAccessibleUserDataSystem()
    : Reactive(Added<Collected>(), [](std::span<const GameEntity>) {
          const MapData* map = CurrentMap();
          if (!map || !Config<UnlocksConfig>().EarlierUnlockModesEnabled) return;
          const auto accessible = saved::AdditionalModesAccessible[map->WorldData->Id];
          // The flag is only ever set, so the accessibility check is no longer needed once it is
          // stored.
          if (!accessible.GetAndStore() &&
              AreAdditionalModesAccessibleFromUI(*map->WorldData, ProgressionType::Default)) {
              accessible.Set(true);
          }
      }) {}

MapEarlyUnlockNextWorldSystem::MapEarlyUnlockNextWorldSystem()
    : Reactive(Added<Collected>(), WasFoundNow, [](std::span<const GameEntity>) { UnlockNextWorldEarly(); }) {}
