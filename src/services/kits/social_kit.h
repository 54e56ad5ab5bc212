// The third-party social-login kit, of which only the app events are used.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

class SocialKit {
public:
    virtual ~SocialKit() = default;

    virtual bool IsInitialized() const = 0;
    virtual void Init(std::string_view appId, std::string_view clientToken, std::string_view locale) = 0;
    virtual void ActivateApp() = 0;
    virtual void EnableAdvertiserTracking() = 0;  // and the collection of the advertiser id

    virtual void LogAppEvent(std::string_view name, double value, std::string_view parameter,
                             std::string_view parameterValue) = 0;
    virtual void LogAppEvent(std::string_view name,
                             const std::vector<std::pair<std::string, std::string>>& parameters) = 0;
    virtual void LogPurchase(double amount, std::string_view currency) = 0;
};
