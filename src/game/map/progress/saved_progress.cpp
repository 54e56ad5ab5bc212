/*
 * Writes finds and the chosen map variation to the save as they appear on entities. New finds only
 * tell which areas changed; each of those areas is then saved as a complete list, built from the
 * collected items that still exist.
 */
#include "game/map/progress/saved_progress.h"

#include "game/map/collect_rule.h"
#include "game/map/item_records.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

#include <set>

namespace {

void SaveFinds(std::span<const GameEntity> collected) {
    const GameContext& game = Game();
    const MapDataRecord* map = game.Find<MapDataRecord>();
    // While a map is cleared, its items are destroyed before its record.
    if (!map || !game.Has<MapPopulated>()) return;
    // A completed map must not get its finds back after they were cleared, and some collect rules
    // save none at all.
    if (game.Has<MapComplete>() || !CurrentCollectRule().SavesFinds()) return;
    std::set<std::string> areas;
    for (const GameEntity item : collected) {
        if (item.Has<ItemId>()) areas.insert(item.Get<CollectableOriginalAreaId>().Value);
    }
    for (const std::string& area : areas) {
        std::vector<CollectedItemData> finds;
        // Earlier finds are gathered again with the new ones: after "key", finding "bell" in the
        // same area saves both. Destroyed items are left out, which is why a map being cleared
        // must not get this far.
        for (const GameEntity item :
             game.Group(All<Collectable, Collected, ItemId, CollectableOriginalAreaId>().None<Destroyed>())) {
            if (item.Get<CollectableOriginalAreaId>().Value != area) continue;
            finds.push_back({item.Get<ItemId>().Value, item.Get<CollectableIndex>().Value});
        }
        SetCollectedItems(map->Value->Id, area, std::move(finds));
    }
}

}  // namespace

AreaCollectedItemsUserDataSystem::AreaCollectedItemsUserDataSystem()
    : Reactive(
          Added<Collected>(), [](GameEntity item) { return item.Has<Collectable>() && !item.Has<Initializing>(); },
          SaveFinds) {}

SaveMapVariationUserDataSystem::SaveMapVariationUserDataSystem()
    : Reactive(Added<MapVariationIndex>(), [](GameEntity variation) {
          const MapData& map = *Game().Get<MapDataRecord>().Value;
          saved::Variation[map.Id].Set(variation.Get<MapVariationIndex>().Value);
      }) {}
