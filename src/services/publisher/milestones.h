// Tells the attribution service when the player reaches a milestone or meets one of the server's event rules.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/tasks/signal.h"
#include "base/tasks/task.h"

class OrrivantCore;

struct EventRule {
    std::string Token, Condition;
    bool Unique = false;  // sent at most once per installation
};
template <class F>
void Fields(F& f, EventRule& r) {
    f("token", r.Token);
    f("condition", r.Condition);
    f("unique", r.Unique);
}

// The event tokens of the attribution account. Those of the milestones are rows in the source file.
namespace AttributionTokens {
constexpr std::string_view DsPayment = "Ds_payment";
}

class TemblaEventUtils {
public:
    explicit TemblaEventUtils(OrrivantCore& core);

    // Each of these also checks the event rules.
    void SendLevelEvents(int level);
    void SendInterstitialEvents();  // counts one watched interstitial
    void SendRewardedEvents();      // counts one watched video
    void SendRevenueEvents(float revenueOfImpression);
    void SendTimeSpendEvents(std::int64_t totalMinutes);

    Task<> FetchTokenLogicsFromEndpoint(Scope& scope);
    void CheckDynamicEvents();

    Signal<const std::string&> TokenReached;  // for the attribution adapter

private:
    void Send(std::string_view token);
    void SendAndCheck(std::string_view token);

    OrrivantCore& core;
    std::vector<EventRule> rules;
    std::vector<std::string> sentTokens;  // of unique rules
    bool isNewSession = true, hasLoggedDisabled = false;
};
