#include "editor/editor_config.h"

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "game/model/items/mask_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"

std::vector<const MapData*> MapSelectionCategory::GetAllMaps() const {
    std::vector<const MapData*> maps;
    for (const auto& [key, map] : Assets<MapData>()) {
        if (map.GameMode.Get() == Mode) maps.push_back(&map);
    }
    return maps;
}

std::vector<MapSelectionCategory> MapSelectionCategories() {
    std::vector<MapSelectionCategory> categories;
    for (const auto& [key, mode] : Assets<GameModeData>()) {
        MapSelectionCategory category{
            .Name = mode.Id, .Icon = (mode.EditorIcon ? mode.EditorIcon : mode.Icon).Key, .Mode = &mode};
        const std::size_t count = category.GetAllMaps().size();
        if (mode.HasCustomLevelGenerator || count == 0) continue;
        category.Info = Localized("Editor.MapsCount", {{"count", std::to_string(count)}});
        categories.push_back(std::move(category));
    }
    std::ranges::stable_sort(categories, {}, [](const MapSelectionCategory& each) { return each.Mode->Type; });
    return categories;
}

const MapData* FindMapById(std::string_view id) {
    for (const auto& [key, map] : Assets<MapData>()) {
        // A sponsor's version has the id of the map whose designs it plays.
        if (map.Id == id) return HolderOf(map).Id == id ? &HolderOf(map) : &map;
    }
    return nullptr;
}

const MaskData* FindMaskDataById(std::string_view id) {
    for (const AssetRef<MaskData>& mask : Config<LevelEditorConfig>().MaskList->Masks) {
        if (mask->Id == id) return mask.Get();
    }
    return nullptr;
}
