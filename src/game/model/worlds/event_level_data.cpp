/*
 * Turns an authored event level into the options for loading its map, drawing one playable area at
 * random if none is selected.
 */
#include "game/model/worlds/event_level_data.h"

#include "base/core/the.h"
#include "base/math/random.h"
#include "game/model/worlds/map_loading_options.h"
#include "game/model/worlds/world_data.h"

MapLoadingOptions EventLevelData::CreateMapLoadingOptions(bool useRandomVariation) const {
    RandomService& random = The<RandomServices>().Game;
    MapLoadingOptions options{
        .UseRandomVariation = useRandomVariation, .ItemsAmount = ItemsAmount, .ItemsScaleFactor = ItemsScaleFactor};
    if (ForceRandomSeed) options.RandomSeed = random.Int();
    for (const AssetRef<AreaData>& area : SelectedAreas) options.Areas.push_back(area.Get());
    // Selected areas win over the random choice. Without a map there is nothing to draw from, and
    // Map must not be followed below.
    if (!options.Areas.empty() || !Map.Get()) return options;

    std::vector<const AreaData*> playable;
    for (const AssetRef<AreaData>& area : Map->Areas) {
        if (area->IsPlayable) playable.push_back(area.Get());
    }
    // Without a playable area, Areas stays empty.
    if (!playable.empty()) options.Areas = {random.Element(playable)};
    return options;
}
