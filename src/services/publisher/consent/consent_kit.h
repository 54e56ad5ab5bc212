// The outside kit that asks the player for consent, service by service, and keeps the answers.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/tasks/task.h"
#include "services/publisher/consent/banner_settings.h"

struct ServiceConsent {
    std::string TemplateId;  // see consent_services.h
    bool Status = false;
};
template <class F>
void Fields(F& f, ServiceConsent& r) {
    f("templateId", r.TemplateId);
    f("status", r.Status);
}

// These values are sent to the publisher; do not renumber them.
enum class UserInteraction : std::uint8_t { AcceptAll, DenyAll, Granular, NoInteraction };

struct ConsentUserResponse {
    UserInteraction Interaction = UserInteraction::NoInteraction;
    std::vector<ServiceConsent> Consents;
};

class ConsentKit {
public:
    struct Options {
        std::string RulesetId;
        bool DisablesSystemBackButton = false;
    };
    struct ReadyStatus {
        bool ShouldCollectConsent = false;
    };

    virtual ~ConsentKit() = default;

    virtual void Configure(Options options) = 0;
    virtual Task<std::optional<ReadyStatus>> Initialize(Scope& scope) = 0;  // nothing after an error
    virtual bool IsInitialized() const = 0;

    // Both complete when the player dismisses the layer.
    virtual Task<ConsentUserResponse> ShowFirstLayer(Scope& scope, BannerSettings settings) = 0;
    virtual Task<ConsentUserResponse> ShowSecondLayer(Scope& scope, BannerSettings settings) = 0;
    virtual void DenyAll() = 0;

    virtual std::vector<ServiceConsent> StoredConsents() const = 0;  // also before Initialize; empty if never asked
    virtual std::string TcString() const = 0;                        // the answers, encoded for ad networks
};
