/*
 * Looks up areas in a map's loading options and widens the chosen areas by their direct
 * dependencies.
 */
#include "game/model/worlds/map_loading_options.h"

#include "game/model/worlds/world_data.h"

#include <algorithm>

// False for an empty list, even though that stands for all areas.
bool MapLoadingOptions::HasArea(std::string_view id) const {
    return std::ranges::find(Areas, id, &AreaData::Id) != Areas.end();
}

std::vector<const AreaData*> AreasWithDependencies(const MapLoadingOptions& options) {
    std::vector<const AreaData*> areas = options.Areas;
    // Reads the options' own list, since appending to `areas` may reallocate it.
    for (const AreaData* area : options.Areas) {
        for (const AssetRef<AreaData>& needed : area->AreaDependencies) {
            if (std::ranges::find(areas, needed.Get()) == areas.end()) areas.push_back(needed.Get());
        }
    }
    return areas;
}
