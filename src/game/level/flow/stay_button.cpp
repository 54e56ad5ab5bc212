/*
 * Decides from the player's progress whether the popup offers to stay. Completed maps in the
 * configured worlds are tested first, unlocked areas only if that rule fails, and either one is
 * enough. For both limits, 0 passes at once and a negative number switches the rule off.
 */
#include "game/level/flow/stay_button.h"

#include <algorithm>

#include "app/config/config.h"
#include "game/level/flow/flow_config.h"
#include "game/map/map_queries.h"
#include "game/model/config/trovara_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"

static int CompletedMapsCount() {
    int count = 0;
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        count += static_cast<int>(
            std::ranges::count_if(world->Maps, [](const AssetRef<MapData>& map) { return IsCompleted(*map); }));
    }
    return count;
}

bool IsStayButtonOnAreaUnlockPopupEnabled(const FlowConfig& config) {
    const int maps = config.AreaUnlockStayButtonMinCompletedMaps, areas = config.AreaUnlockStayButtonMinAreaUnlocks;
    if (maps == 0 || (maps > 0 && CompletedMapsCount() >= maps)) return true;
    const auto unlocked = static_cast<int>(Game().Group(UnlockedAreaMatcher).Count());
    return areas == 0 || (areas > 0 && unlocked - 1 > areas);
}
