/*
 * Picks the version of a record that applies to this player. Both public functions read their
 * configs anew on each call and keep nothing, so a changed version counts from the next call on.
 */
#include "game/model/config/config_versions.h"

#include "app/config/config.h"
#include "base/containers/lists.h"
#include "game/model/config/ad_break_config.h"
#include "game/model/config/less_free_boosters_config.h"
#include "game/model/config/progress_chest_config.h"

#include <algorithm>

namespace {

template <class T>
AssetRef<T> Version(const std::vector<AssetRef<T>>& versions, int wanted) {
    // With no entries the upper bound would be -1, below the lower one, which std::clamp does not
    // allow.
    if (versions.empty()) return {};
    return versions[std::clamp(wanted, 0, static_cast<int>(versions.size()) - 1)];
}

}  // namespace

AssetRef<ProgressChestData> CurrentProgressChest() {
    const LessFreeBoostersConfig& config = Config<LessFreeBoostersConfig>();
    const auto* lessRewards =
        At(config.LessRewardsForProgressChestData, config.LessFreeBoostersOnProgressChestsVersion);
    // An index beyond the list falls through to the normal chest here, and is not clamped.
    if (config.LessFreeBoosterExperimentEnabled && lessRewards) return *lessRewards;
    const ProgressChestConfig& chest = Config<ProgressChestConfig>();
    return Version(chest.ProgressChestData, chest.ProgressChestVersion);
}

AssetRef<AdBreakData> CurrentAdBreak() {
    const AdBreakConfig& config = Config<AdBreakConfig>();
    return Version(config.AdBreakData, config.AdBreakConfigVersionAndroid);
}
