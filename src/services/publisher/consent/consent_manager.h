// Decides whether the consent kit asks the player, and passes the answers on to the services that they concern:
// the ad networks, and TrackingConsent, which holds those for analytics, crash reports and attribution.
#pragma once

#include <functional>
#include <memory>
#include <span>

#include "services/publisher/consent/consent_kit.h"

struct ConsentStart {
    bool IsUcEnabled = false, IsEea = false;
    bool IsUcForced = false;           // asks everywhere, also while it is not enabled
    bool IsAutoDeny = false;           // denies everything without asking
    bool ShouldInitWithDelay = false;  // not before "cmp_delay_hour" hours after the installation

    // Each may be absent. The last two are called only if the player was asked.
    std::function<void(bool isInitialized, bool shouldCollectConsent)> OnInitialize = {};
    std::function<void()> OnAttributionTrackingSet = {}, OnLoadGame = {};
};

class OrrivantConsentManager {
public:
    // The answers of earlier runs hold from the start, also in a run in which the kit is not started.
    explicit OrrivantConsentManager(std::unique_ptr<ConsentKit> kit);

    void InitializeUc(ConsentStart start);
    bool GetIsUcInitialized() const { return kit->IsInitialized(); }
    void ShowSecondLayer();                                             // lets the player change the answers
    std::optional<bool> ConsentFor(std::string_view templateId) const;  // nothing if the player was never asked

private:
    Task<> ShowUc(Scope& scope, ConsentStart start);
    Task<> AskAgain(Scope& scope);
    void ApplyConsentResults(const ConsentUserResponse& response, const ConsentStart& start);
    void UpdateServices(std::span<const ServiceConsent> consents, const std::function<void()>& onAttributionSet = {});

    const std::unique_ptr<ConsentKit> kit;
    Scope life{"consent"};
};
