// A sponsorship is a brand's campaign: its maps stand in for those of a world, its quests come before the regular ones,
// and screens may be reported under other names. It runs while any set of asset replacements is active.
#pragma once

#include <string>
#include <vector>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"

struct MapData;
struct WorldData;

// Give each map the id of the one that it replaces, or the player's progress does not carry over.
struct SponsorshipMapReplacement {
    AssetRef<::WorldData> WorldData;
    std::vector<AssetRef<MapData>> MapDatas;
};
template <class F>
void Fields(F& f, SponsorshipMapReplacement& r) {
    f("WorldData", r.WorldData);
    f("MapDatas", r.MapDatas);
}

// The quests are named by their keys, which their own features look up.
struct SponsorshipConfig {
    std::vector<std::string> SponsorshipQuestData, SponsorshipWantedQuestData;
    int ActiveQuestData = 0, ActiveWantedQuestData = 0;
    std::vector<SponsorshipMapReplacement> SponsorshipMapReplacements;
    OrderedMap<std::string, std::string> ScreenTrackingReplacements;
};
template <class F>
void Fields(F& f, SponsorshipConfig& c) {
    f("SponsorshipQuestData", c.SponsorshipQuestData).Under("Daily Bonus");
    f("ActiveQuestData", c.ActiveQuestData);
    f("SponsorshipWantedQuestData", c.SponsorshipWantedQuestData);
    f("ActiveWantedQuestData", c.ActiveWantedQuestData);
    f("SponsorshipMapReplacements", c.SponsorshipMapReplacements).Under("Maps");
    f("ScreenTrackingReplacements", c.ScreenTrackingReplacements);
}

namespace SponsorshipService {

bool IsAnySponsorshipEnabled();
bool IsProgressiveEnabled();  // screens are renamed only in such a campaign

// Null without a sponsorship, and for an index outside the list.
const std::string* GetActiveDailyBonusQuestData();
const std::string* GetActiveWantedQuestData();

// The templates of the runaway's popups. A campaign gives them its own look through its asset replacements.
inline std::string GetCurrentWantedQuestPopupRef() { return "WantedQuestPopup"; }
inline std::string GetCurrentWantedQuestCompletedPopupRef() { return "WantedCompletedPopup"; }

std::string ScreenNameToReport(std::string screen);

}  // namespace SponsorshipService

// The maps that the player gets: the sponsor's, or else the world's own.
const std::vector<AssetRef<MapData>>& ActiveMapsOf(const WorldData& world);
