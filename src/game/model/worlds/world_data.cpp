#include "game/model/worlds/world_data.h"

#include "app/config/config.h"
#include "base/text/text.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/texts/localization.h"

std::string TextKey(const WorldData& world) { return fmt::format("Trovara.Worlds.{}.Name", world.Id); }
std::string TextKey(const AreaData& area) { return fmt::format("Trovara.Areas.{}.Name", area.Id); }

bool IsOnGrid(const AreaData& area) {
    const auto isNear = [](int cell) { return cell >= -100 && cell <= 100; };
    return isNear(area.GridPosition.X) && isNear(area.GridPosition.Y);
}

Vec2 PositionOf(const AreaData& area) {
    const Vec2 place{static_cast<float>(area.GridPosition.X), static_cast<float>(-area.GridPosition.Y)};
    return place * Config<TrovaraConfig>().AreaSize;
}

const GameModeData& ModeOf(const MapData& map) {
    static const GameModeData plain;
    if (map.GameModeOverride) return *map.GameModeOverride;
    return map.GameMode ? *map.GameMode : plain;
}

const ItemListData* ItemListOf(const MapData& map) {
    const AssetRef<ItemListData>& custom = ModeOf(map).CustomItemsRef;
    return (custom ? custom : map.ItemsRef).Get();
}

std::string LocalizedNameOverride(const MapData& map) {
    if (map.MapNameOverride.empty()) return {};
    const std::string key = fmt::format("Trovara.Maps.{}.Name", map.Id), text = Localized(key);
    return text == key ? map.MapNameOverride : text;
}
