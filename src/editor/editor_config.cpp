/*
 * Answers the editor's questions about maps and masks by searching the loaded records anew at each
 * call. Nothing is cached, so the results follow the content and the current language.
 */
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
        if (map.GameMode.Key == Mode) maps.push_back(&map);
    }
    return maps;
}

std::vector<MapSelectionCategory> MapSelectionCategories() {
    // A copy, so that the configuration keeps the text keys that Localized needs next time.
    std::vector<MapSelectionCategory> categories = Config<LevelEditorConfig>().MapSelectionCategories;
    for (MapSelectionCategory& category : categories) category.Name = Localized(category.Name);
    for (const auto& [key, mode] : Assets<GameModeData>()) {
        const bool isListed = std::ranges::find(categories, key, &MapSelectionCategory::Mode) != categories.end();
        // A mode with its own level generator is left out here, but one that is configured stays
        // in the list.
        if (isListed || mode.HasCustomLevelGenerator) continue;
        categories.push_back({.Name = mode.Name, .Icon = mode.EditorIcon ? mode.EditorIcon : mode.Icon, .Mode = key});
    }
    // Drops configured categories too if their mode has no maps.
    std::erase_if(categories, [](const MapSelectionCategory& category) { return category.GetAllMaps().empty(); });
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
