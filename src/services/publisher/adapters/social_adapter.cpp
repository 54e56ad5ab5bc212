/*
 * Brings up the social kit and passes ad impressions and purchases to it as app events.
 */
#include "services/publisher/adapters/social_adapter.h"

#include "base/core/the.h"
#include "services/kits/social_kit.h"
#include "services/publisher/orrivant_log.h"

void OrrivantSocialManager::ActivateSocial(std::string_view appId, std::string_view clientToken) {
    OrrivantLog::Log("SOCIAL-ORRIVANT", "ActivateSocial is Called");
    SocialKit& kit = The<SocialKit>();
    // The kit may already be running, and then Init is skipped. The second check is how a failed
    // Init is noticed; activation and tracking are then left out.
    if (!kit.IsInitialized()) kit.Init(appId, clientToken, "en_US");
    if (!kit.IsInitialized()) return OrrivantLog::Log("ORRIVANT INIT", "Failed to Initialize the Social SDK");
    kit.ActivateApp();
    kit.EnableAdvertiserTracking();
}

void OrrivantSocialManager::AllowDataTracking() {
    // Does nothing before the kit is up.
    if (The<SocialKit>().IsInitialized()) The<SocialKit>().EnableAdvertiserTracking();
}

void OrrivantSocialManager::LogAdImpression(float revenue, std::string_view currency) {
    The<SocialKit>().LogAppEvent("AdImpression", revenue, "social_currency", currency);
}

void OrrivantSocialManager::LogPurchase(float amount, std::string_view currency) {
    The<SocialKit>().LogPurchase(amount, currency);
}
