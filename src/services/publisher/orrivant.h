// The events that the game reports to its publisher. Each is queued and reaches the server later; they do not wait for
// consent, and an offline player sends none. A level of -1 means that the event belongs to no level.
//
//     Orrivant::Event("chest_opened", -1, Params().Set("kind", "gold").Set("coins", 50));
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/tasks/task.h"
#include "services/publisher/params.h"

struct OrrivantLevel;

// The publisher's ad manager, which hears of the levels. It is reached with Maybe<>.
class IOrrivantAdsAdapter {
public:
    virtual ~IOrrivantAdsAdapter() = default;
    virtual void StartAdManager() = 0;
    virtual void TrackEvent(std::string_view eventName, const Params& parameters) = 0;
};

namespace Orrivant {

// An empty level id stands for that of the current level.
void Event(std::string_view type, int level, const Params& parameters = {}, std::string_view originalLevelId = {});
void CustomEvent(std::string_view type, int level, std::string_view originalLevelId, std::int64_t levelTime,
                 const Params& parameters);

// These also keep the counters and the current level.
void LevelStarted(int level, const std::string& originalLevelId = {}, const Params& parameters = {});
void LevelCompleted(int level, const std::string& originalLevelId = {}, const Params& parameters = {});
void LevelFailed(int level, const std::string& originalLevelId = {}, const Params& parameters = {});

void Transaction(std::string type, int level, std::int64_t amount, std::int64_t finalAmount, std::string source);

// --- Ads

struct AdPlacement {
    std::string_view Category, Source, Item;
};
struct AdOutcome {
    std::string_view AdUuid;
    int Result = 0;
    std::string_view MediationInfo;
};

void AdEvent(std::string_view type, int level, std::string_view originalLevelId, std::int64_t levelTime,
             const Params& parameters);
void AdEventV2(std::string_view type, std::string json);  // only if the server asks for ad callbacks
void RewardedEvent(std::string_view eventType, const OrrivantLevel& level, AdPlacement placement, AdOutcome outcome);
void InterstitialEvent(std::string_view eventType, const OrrivantLevel& level, std::string_view source,
                       AdOutcome outcome);
void RewardedImpressionLost(AdPlacement placement, const Params& parameters = {});

// --- The shop

struct ShopItem {
    std::string_view ProductId;
    double Price = 0;
    std::string_view Currency, Source;
};

void IapShopOpened(std::string_view source, const Params& parameters = {});
void IapItemTapped(ShopItem item, const Params& parameters = {});
void IapPurchaseStarted(ShopItem item, const Params& parameters = {});
void IapPurchaseCompleted(ShopItem item, const Params& parameters = {});
void IapPurchaseFailed(ShopItem item, std::string_view reason, const Params& parameters = {});
void IapPurchaseRestored(std::string_view productId, std::string_view source, const Params& parameters = {});

// --- Sound

void SetInGameSoundEnabled(bool isEnabled);
bool IsInGameSoundEnabled();

// Some phones stay silent after an ad, also after the reset by the AdService. If the remote value "sound_fix_enabled"
// is on, this restarts the sound device after 3 seconds.
Task<> ResetSoundWithDelay(Scope& scope);

// Opens an e-mail to the publisher's support, with the player's ids below the body.
void ShowSupportView(std::string_view subject, std::string_view body);

}  // namespace Orrivant
