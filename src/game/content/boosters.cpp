/*
 * Finds the configured booster of a type and fills the numbers of the configuration into its
 * description.
 */
#include "game/content/boosters.h"

#include "app/config/config.h"
#include "base/text.h"
#include "game/content/consumable_data.h"
#include "game/content/trovara_config.h"

const BoosterData* FindBooster(ConsumableType type) {
    const AssetRef<ConsumableListData>& all = Config<TrovaraConfig>().AllBoosters;
    // Without a configured list no booster is found, and callers get null as for an unknown type.
    if (!all) return nullptr;
    for (const AssetRef<BoosterData>& booster : all->Consumables) {
        // The first booster of the type wins if there are several.
        if (booster->Type == type) return booster.Get();
    }
    return nullptr;
}

std::string FilledDescription(const BoosterData& booster) {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    // Darts show their number of targets and the compass its duration; other descriptions are
    // returned unchanged.
    if (booster.Type == ConsumableType::Darts) return FormatText(booster.Description, {config.DartsTargetsCount});
    if (booster.Type == ConsumableType::Compass) return FormatText(booster.Description, {config.CompassDuration});
    return booster.Description;
}
