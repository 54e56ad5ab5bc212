// A world that is bought or earned instead of unlocked by progress.
#pragma once

#include "app/config/rc_value_reference.h"
#include "base/records/asset_ref.h"

#include <vector>

class Object;
struct ConsumableCurrencyData;
struct WorldData;

struct PremiumMapData {
    AssetRef<::WorldData> WorldData;

    // The items that unlock it, which appear as pickups on other maps. The durations are in seconds.
    AssetRef<ConsumableCurrencyData> PremiumItemCurrencyData;
    AssetRef<Object> PremiumItemCollectableTemplate;
    IntRcValueReference PremiumItemsRequiredToUnlock = 0;
    IntRcValueReference PremiumItemsSpawnTimerDuration = 0, PremiumItemsSpawnTimerDurationIfUniqueOnQueue = 0;
    IntRcValueReference PremiumItemsSpawnRetryCountdown = 0;
};

struct TrovaraPremiumMapsConfig {
    std::vector<AssetRef<PremiumMapData>> PremiumMapDatas;
    bool IsBoostersPrioritiseCollectables = false;  // hints prefer the unlock items
};

template <class F>
void Fields(F& f, PremiumMapData& m) {
    f("WorldData", m.WorldData);
    f("PremiumItemCurrencyData", m.PremiumItemCurrencyData);
    f("PremiumItemCollectableTemplate", m.PremiumItemCollectableTemplate);
    f("PremiumItemsRequiredToUnlock", m.PremiumItemsRequiredToUnlock);
    f("PremiumItemsSpawnTimerDuration", m.PremiumItemsSpawnTimerDuration);
    f("PremiumItemsSpawnTimerDurationIfUniqueOnQueue", m.PremiumItemsSpawnTimerDurationIfUniqueOnQueue);
    f("PremiumItemsSpawnRetryCountdown", m.PremiumItemsSpawnRetryCountdown);
}
template <class F>
void Fields(F& f, TrovaraPremiumMapsConfig& c) {
    f("PremiumMapDatas", c.PremiumMapDatas);
    f("IsBoostersPrioritiseCollectables", c.IsBoostersPrioritiseCollectables).Remote();
}
