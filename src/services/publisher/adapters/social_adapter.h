// The publisher's way to the app events of the social-login kit.
#pragma once

#include <string_view>

class OrrivantSocialManager {
public:
    void ActivateSocial(std::string_view appId, std::string_view clientToken);
    void AllowDataTracking();
    void LogAdImpression(float revenue, std::string_view currency);
    void LogPurchase(float amount, std::string_view currency);
};
