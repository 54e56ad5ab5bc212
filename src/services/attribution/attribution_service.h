// Turns the install's first attribution into a campaign type, which is kept for the life of the install.
#pragma once

#include <optional>

#include "base/tasks/signal.h"
#include "services/attribution/attribution.h"

class KeyValues;
class Loading;
class Tracking;

enum class CampaignType { Other = 0, Cpe = 1, Roas = 2 };  // the numbers are saved

// Where attributions come from. The publisher keeps them to itself, so in the game this source stays empty.
struct AttributionSource {
    std::optional<AttributionData> Attribution;
    Signal<const AttributionData&> AttributionChanged;
};

class AttributionService {
public:
    AttributionService(KeyValues& deviceStore, Tracking& tracking, AttributionSource& source);

    CampaignType Campaign() const { return campaign; }
    void SetCampaign(CampaignType value);  // for this run only
    bool IsCpeCampaign() const { return campaign == CampaignType::Cpe; }
    bool IsRoasCampaign() const { return campaign == CampaignType::Roas; }

    void UpdateAttribution(const AttributionData& attribution);

private:
    KeyValues& deviceStore;
    Tracking& tracking;
    CampaignType campaign = CampaignType::Other;
    Connection changes;
};

void CreateAttribution(Loading& loading);  // also keeps the kit informed of the active game
