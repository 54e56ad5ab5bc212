/*
 * Runs the consent flow and spreads its answers. InitializeUc decides from the flags and the age
 * of the installation whether to start the kit, and ShowUc then asks, denies or does neither.
 * Answers go through UpdateServices, which matches them by id to ConsentServiceRows. Both dialogs
 * run as coroutines on life and are started with Forget, so callers do not wait for the player.
 */
#include "services/publisher/consent/consent_manager.h"

#include <algorithm>

#include "services/publisher/consent/consent_services.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"

static constexpr const char* RulesetId = "trovara-rules1";

OrrivantConsentManager::OrrivantConsentManager(std::unique_ptr<ConsentKit> consentKit) : kit(std::move(consentKit)) {
    // If there are stored answers, this already uses OrrivantAndroid or TrackingConsent, which
    // must be reachable through The by then.
    UpdateServices(kit->StoredConsents());
}

void OrrivantConsentManager::InitializeUc(ConsentStart start) {
    kit->Configure({.RulesetId = RulesetId, .DisablesSystemBackButton = true});
    // Calling an empty std::function throws, so an absent callback becomes one that does nothing.
    if (!start.OnInitialize) start.OnInitialize = [](bool, bool) {};

    // 24 hours give 24 * 3,600,000 = 86,400,000 ms. The 64-bit factor matters because the product
    // exceeds a 32-bit int from 597 hours on.
    const std::int64_t delay = The<RemoteValues>().Get("cmp_delay_hour", 24) * std::int64_t{3'600'000};
    const bool isTooEarly = start.ShouldInitWithDelay && The<OrrivantCore>().InstallTime() + delay >= Timestamp();
    const bool isWanted = (start.IsUcEnabled && start.IsEea) || start.IsUcForced;
    // The delay holds back a forced start too.
    if (isTooEarly || !isWanted) return start.OnInitialize(false, false);
    ShowUc(life, std::move(start)).Forget();
}

Task<> OrrivantConsentManager::ShowUc(Scope& scope, ConsentStart start) {
    const std::optional<ConsentKit::ReadyStatus> status = co_await kit->Initialize(scope);
    if (!status) co_return start.OnInitialize(false, false);

    if (status->ShouldCollectConsent && start.IsAutoDeny) {
        // The kit has to deny first, so that StoredConsents returns the denials on the next line.
        kit->DenyAll();
        UpdateServices(kit->StoredConsents());
    }
    const bool asksPlayer = status->ShouldCollectConsent && !start.IsAutoDeny;
    start.OnInitialize(true, asksPlayer);
    if (asksPlayer) {
        const ConsentUserResponse response = co_await kit->ShowFirstLayer(scope, {});
        ApplyConsentResults(response, start);
        Orrivant::Event("cmp_popup_dismissed", -1,
                        Params().Set("user_interaction", static_cast<int>(response.Interaction)));
    }
    // Read last, so that the string reflects an answer given or denied just before.
    The<OrrivantCore>().SetTcString(kit->TcString());
}

void OrrivantConsentManager::ApplyConsentResults(const ConsentUserResponse& response, const ConsentStart& start) {
    UpdateServices(response.Consents, start.OnAttributionTrackingSet);
    if (start.OnLoadGame) start.OnLoadGame();
}

void OrrivantConsentManager::ShowSecondLayer() { AskAgain(life).Forget(); }

Task<> OrrivantConsentManager::AskAgain(Scope& scope) {
    const ConsentUserResponse response = co_await kit->ShowSecondLayer(scope, GetBannerSettings());
    UpdateServices(response.Consents);
}

void OrrivantConsentManager::UpdateServices(std::span<const ServiceConsent> consents,
                                            const std::function<void()>& onAttributionSet) {
    for (const ServiceConsent& consent : consents) {
        const auto* service = std::ranges::find(ConsentServiceRows, consent.TemplateId, &ConsentServiceRow::TemplateId);
        if (service == std::end(ConsentServiceRows)) continue;
        if (!service->Purpose) {
            The<OrrivantAndroid>().SetGdprConsent(service->AdNetwork, consent.Status);
        } else {
            The<TrackingConsent>().Record(*service->Purpose, consent.Status);
        }
        // The purpose of an ad network is empty and compares unequal. The callback thus runs after
        // Record has taken the attribution answer, whether granted or denied.
        if (service->Purpose == ConsentPurpose::Attribution && onAttributionSet) onAttributionSet();
    }
}

std::optional<bool> OrrivantConsentManager::ConsentFor(std::string_view templateId) const {
    for (const ServiceConsent& consent : kit->StoredConsents()) {
        if (consent.TemplateId == templateId) return consent.Status;
    }
    return {};
}
