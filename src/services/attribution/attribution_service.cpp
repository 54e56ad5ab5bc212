/*
 * Sorts an install into a campaign type by the name of its campaign, saves the type and reports it
 * as a user property. On construction a saved type comes first, then an attribution already at
 * hand; without either, the service waits for the signal. UpdateAttribution tracks whatever it
 * receives but sorts only while no type is saved. Apart from this, PlayedGame tells the
 * attribution kit which game is active.
 */
#include "services/attribution/attribution_service.h"

#include "app/loading/loader.h"
#include "app/systems/game_records.h"
#include "app/tracking/tracking.h"
#include "base/text/text.h"
#include "ecs/contexts.h"
#include "ecs/subscriptions.h"
#include "engine/store/store.h"

namespace {

constexpr std::string_view CampaignTypeKey = "Fendral.Campaign.Type";

CampaignType Classify(std::string_view campaignName) {
    // Lower case makes the parts match however the name is written. The order of the tests decides
    // names that hold several parts: "Puzzle_ROAS_Top" has both "_top" and "roas" and becomes Cpe,
    // while "Puzzle_ROAS" becomes Roas.
    const std::string name = LowerCase(campaignName);
    const auto contains = [&](std::string_view part) { return name.find(part) != std::string::npos; };
    if (contains("-cpe") || contains("_top")) return CampaignType::Cpe;
    return contains("roas") ? CampaignType::Roas : CampaignType::Other;
}

void TrackAttributionCampaign(Tracking& tracking, const AttributionData& attribution) {
    tracking.TrackEvent(
        "TrackAttributionCampaign", "campaign_details",
        {{"campaign", attribution.Campaign}, {"medium", attribution.AdGroup}, {"source", attribution.Network}});
}

class PlayedGame {
public:
    PlayedGame() {
        listeners.On<Added<ActiveGame>>(The<AppContext>(), [](AppEntity) { Tell(); });
        listeners.On<Removed<ActiveGame>>(The<AppContext>(), [](AppEntity) { Tell(); });
        if (The<AppContext>().Has<ActiveGame>()) Tell();
    }

private:
    static void Tell() {
        const AppEntity game = The<AppContext>().Holder<ActiveGame>();
        The<Attribution>().SetGlobalParameter("game", game ? game.Get<GameRecord>().GameName : "");
    }
    Subscriptions listeners;
};

}  // namespace

AttributionService::AttributionService(KeyValues& deviceStore, Tracking& tracking, AttributionSource& source)
    : deviceStore(deviceStore), tracking(tracking) {
    if (deviceStore.Has(CampaignTypeKey)) {
        SetCampaign(static_cast<CampaignType>(deviceStore.GetInt(CampaignTypeKey)));
    } else if (source.Attribution) {
        UpdateAttribution(*source.Attribution);
    } else {
        changes = source.AttributionChanged.Connect([this](const AttributionData& data) { UpdateAttribution(data); });
    }
}

void AttributionService::SetCampaign(CampaignType value) {
    campaign = value;
    // The property has just two values, so a Roas campaign is sent as "other" although its own
    // number is saved.
    tracking.SetAnalyticsUserProperty("campaign_type", IsCpeCampaign() ? "cpe" : "other");
}

void AttributionService::UpdateAttribution(const AttributionData& attribution) {
    TrackAttributionCampaign(tracking, attribution);
    if (deviceStore.Has(CampaignTypeKey)) return;
    SetCampaign(Classify(attribution.Campaign));
    // SetCampaign does not save, so the type is stored here. The next start finds it and no longer
    // looks at the source.
    deviceStore.SetInt(CampaignTypeKey, static_cast<int>(campaign));
}

void CreateAttribution(Loading& loading) {
    // The source is made without an attribution, so an install with no saved type ends up waiting
    // for the signal.
    loading.Make<AttributionService>(The<Store>(), The<Tracking>(), loading.Make<AttributionSource>());
    loading.Make<PlayedGame>();
}
