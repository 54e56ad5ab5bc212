// The third-party analytics kit. The game reports through Tracking; only the start-up and the publisher's adapter
// use the kit itself.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/tracking/tracking.h"

class AnalyticsKit : public Analytics {
public:
    static constexpr std::string_view Available = "available";

    virtual std::string CheckAndFixDependencies() = 0;  // Available, or what is wrong

    // While collection is off, nothing leaves the device. It follows the player's consent.
    virtual void SetCollectionEnabled(bool enabled) = 0;
    // Grants or denies all four consent types: ad storage, analytics storage, ad user data and ad personalisation.
    virtual void SetConsent(bool granted) = 0;

    virtual std::optional<std::string> InstanceId() const = 0;
};
