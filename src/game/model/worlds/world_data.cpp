/*
 * Works out what the authored worlds, maps and areas mean in play: their text keys, their places,
 * the rules in force and the items that may be hidden. Item lookups depend on the mode, so an
 * override set by a load can also change which list is searched.
 */
#include "game/model/worlds/world_data.h"

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/texts/localization.h"

std::string TextKey(const WorldData& world) { return fmt::format("Trovara.Worlds.{}.Name", world.Id); }
std::string TextKey(const AreaData& area) { return fmt::format("Trovara.Areas.{}.Name", area.Id); }

bool IsOnGrid(const AreaData& area) {
    const auto isNear = [](int cell) { return cell >= -100 && cell <= 100; };
    return isNear(area.GridPosition.X) && isNear(area.GridPosition.Y);
}

// The row is negated because rows grow downwards while the world's Y grows upwards: the cell (2,
// 3) lies at (2, -3) times the area's size.
Vec2 PositionOf(const AreaData& area) {
    const Vec2 place{static_cast<float>(area.GridPosition.X), static_cast<float>(-area.GridPosition.Y)};
    return place * Config<TrovaraConfig>().AreaSize;
}

const GameModeData& ModeOf(const MapData& map) { return ModeOf(map, map.GameModeOverride); }

const GameModeData& ModeOf(const MapData& map, const GameModeData* gameModeOverride) {
    // Static, because the function returns a reference to it.
    static const GameModeData plain;
    if (gameModeOverride) return *gameModeOverride;
    return map.GameMode ? *map.GameMode : plain;
}

const ItemListData* ItemListOf(const MapData& map) {
    const AssetRef<ItemListData>& custom = ModeOf(map).CustomItemsRef;
    return (custom ? custom : map.ItemsRef).Get();
}

static const ItemListData* ListForAnyMap() {
    const auto* lists = Maybe<const AssetTable<ItemListData>>();
    return lists ? lists->Find("anywhere") : nullptr;
}

const ItemData* FindItem(const MapData& map, std::string_view id) {
    // The map's own list comes first, so its item wins if both lists have the id. A missing list
    // is skipped.
    for (const ItemListData* list : {ItemListOf(map), ListForAnyMap()}) {
        if (const ItemData* item = list ? FindItem(*list, id) : nullptr) return item;
    }
    return nullptr;
}

std::vector<const ItemData*> ItemsForAnyMap() {
    const ItemListData* list = ListForAnyMap();
    return list ? AllItems(*list) : std::vector<const ItemData*>();
}

std::string LocalizedNameOverride(const MapData& map) {
    // An empty override means no name at all, even if a translation exists. Below, a text equal to
    // its key counts as untranslated.
    if (map.MapNameOverride.empty()) return {};
    const std::string key = fmt::format("Trovara.Maps.{}.Name", map.Id), text = Localized(key);
    return text == key ? map.MapNameOverride : text;
}
