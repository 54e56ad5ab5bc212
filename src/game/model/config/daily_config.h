// The daily levels. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

// Declarations suffice here, because DailyConfig holds only references to both records.
struct DailyEventData;
struct WorldData;

struct DailyConfig {
    int DailyUnlockMapsCountRequirement = 0;
    AssetRef<DailyEventData> DailyLevels;
    AssetRef<WorldData> DailyWorld;
};

// Only the unlock requirement is marked Remote; the levels and their world are not.
template <class F>
void Fields(F& f, DailyConfig& c) {
    f("DailyUnlockMapsCountRequirement", c.DailyUnlockMapsCountRequirement).Under("Daily").Remote();
    f("DailyLevels", c.DailyLevels);
    f("DailyWorld", c.DailyWorld);
}
