/*
 * Keeps the editor's last place in the store under three keys, and checks it on loading against
 * the map as it is now.
 */
#include "editor/saved_area.h"

#include "editor/editor_config.h"
#include "editor/level_editor.h"
#include "engine/store/store.h"
#include "game/model/worlds/world_data.h"

constexpr std::string_view MapIdPrefKey = "LevelEditor_MapId", AreaIndexPrefKey = "LevelEditor_AreaIndex",
                           VariantIndexPrefKey = "LevelEditor_VariantIndex";

void SaveArea(const LevelEditor& editor) {
    Store& store = The<Store>();
    store.SetText(MapIdPrefKey, editor.CurrentMap()->Id);
    store.SetInt(AreaIndexPrefKey, editor.CurrentAreaIndex());
    store.SetInt(VariantIndexPrefKey, editor.CurrentVariationIndex());
}

bool LoadLastSavedArea(LevelEditor& editor) {
    Store& store = The<Store>();
    const MapData* map = FindMapById(store.GetText(MapIdPrefKey));
    if (!map || map->LevelVariantsReference) return false;
    const int area = store.GetInt(AreaIndexPrefKey), variant = store.GetInt(VariantIndexPrefKey);
    // The map is opened first, because the variants and areas are counted by the editor for its
    // current map.
    editor.LoadMap(*map, false);
    // Selecting a variant that was deleted meanwhile would add it.
    if (variant > 0 && variant < editor.GetVariantsCount()) editor.SelectVariation(variant);
    // If the map now has 3 areas, a saved index of 3 falls back to 0. It matters only when no area
    // is loaded yet.
    const bool isAreaThere = area < std::ssize(editor.GetPlayableAreas());
    if (editor.LoadedAreas().empty()) editor.SelectArea(isAreaThere ? area : 0);
    return true;
}
