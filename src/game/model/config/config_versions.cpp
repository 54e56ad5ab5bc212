#include "game/model/config/config_versions.h"

#include "app/config/config.h"
#include "base/containers/lists.h"
#include "game/model/config/trovara_config.h"

#include <algorithm>

namespace {

template <class T>
AssetRef<T> Version(const std::vector<AssetRef<T>>& versions, int wanted) {
    if (versions.empty()) return {};
    return versions[std::clamp(wanted, 0, static_cast<int>(versions.size()) - 1)];
}

}  // namespace

AssetRef<ProgressChestData> CurrentProgressChest() {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    const auto* lessRewards =
        At(config.LessRewardsForProgressChestData, config.LessFreeBoostersOnProgressChestsVersion);
    if (config.LessFreeBoosterExperimentEnabled && lessRewards) return *lessRewards;
    return Version(config.ProgressChestData, config.ProgressChestVersion);
}

AssetRef<AdBreakData> CurrentAdBreak() {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    return Version(config.AdBreakData, config.AdBreakConfigVersionAndroid);
}
