/*
 * Answers what a running sponsorship changes: the quest to offer, the name under which a screen is
 * reported and the maps of a world. All of it hangs on one configured text of active asset
 * replacements, and when that is empty the regular content applies.
 */
#include "game/model/worlds/sponsorship.h"

#include "app/config/config.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/asset_replacement.h"

namespace {

std::string_view ActiveAssetReplacements() {
    const auto* config = Maybe<const AssetReplacementMainConfig>();
    return config ? std::string_view(config->ActiveAssetReplacements) : "";
}

// With two quests, only the indexes 0 and 1 give a result. The pointer leads into the given list
// and is valid only as long as that list.
const std::string* ActiveQuest(const std::vector<std::string>& quests, int index) {
    const bool isListed = index >= 0 && index < std::ssize(quests);
    return isListed && SponsorshipService::IsAnySponsorshipEnabled() ? &quests[static_cast<std::size_t>(index)]
                                                                     : nullptr;
}

}  // namespace

namespace SponsorshipService {

bool IsAnySponsorshipEnabled() { return !ActiveAssetReplacements().empty(); }
// Matches the word anywhere in the text, in lower case only.
bool IsProgressiveEnabled() { return ActiveAssetReplacements().find("progressive") != std::string_view::npos; }

const std::string* GetActiveDailyBonusQuestData() {
    const SponsorshipConfig& config = Config<SponsorshipConfig>();
    return ActiveQuest(config.SponsorshipQuestData, config.ActiveQuestData);
}

const std::string* GetActiveWantedQuestData() {
    const SponsorshipConfig& config = Config<SponsorshipConfig>();
    return ActiveQuest(config.SponsorshipWantedQuestData, config.ActiveWantedQuestData);
}

std::string ScreenNameToReport(std::string screen) {
    if (!IsProgressiveEnabled()) return screen;
    const std::string* replacement = Config<SponsorshipConfig>().ScreenTrackingReplacements.Find(screen);
    return replacement ? *replacement : screen;
}

}  // namespace SponsorshipService

const std::vector<AssetRef<MapData>>& ActiveMapsOf(const WorldData& world) {
    const auto* config = Maybe<const SponsorshipConfig>();
    if (!config || !SponsorshipService::IsAnySponsorshipEnabled()) return world.Maps;
    // Worlds are matched by address and the first match wins. A match with an empty list leaves
    // the world without maps; it does not fall back to the world's own.
    for (const SponsorshipMapReplacement& replacement : config->SponsorshipMapReplacements) {
        if (replacement.WorldData.Get() == &world) return replacement.MapDatas;
    }
    return world.Maps;
}
