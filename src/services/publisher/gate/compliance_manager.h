// The legal questions that the open response asks for, in their order: update, blocked player, terms, video notice, and
// then the questions about personalised ads. Each answer is queued for the server.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "base/tasks/signal.h"
#include "base/tasks/task.h"

class OrrivantCore;
struct Compliance;

// What the start is waiting for.
enum class GateStep : std::uint8_t { Loading, Update, Blocked, Terms, Notice, Consent, Done };

class OrrivantComplianceManager {
public:
    explicit OrrivantComplianceManager(OrrivantCore& core);

    GateStep Step() const { return step; }  // Done once no notice keeps the player from the game
    Signal<> OnNoticesPassed;

    bool IsForceUpdateNeeded() const;

    void SendCcpaStatus(bool accepted);
    void SendGdprAdConsentStatus(bool accepted);
    Signal<bool> OnCCPAStateChangeEvent, OnGDPRStateChangeEvent;
    std::optional<bool> CcpaAnswer() const { return ccpaAnswer; }  // these two are of this run only
    std::optional<bool> GdprAdAnswer() const { return gdprAdAnswer; }

private:
    Task<bool> Ask(Scope& scope, GateStep question, std::function<bool()> show);
    void TakeAnswer(GateStep question);

    Task<bool> CheckPlayer(Scope& scope);
    Task<> AskNotices(Scope& scope);
    bool ShouldShowVppa() const;
    void EndConsent();
    void PassNotices();
    Task<> AskAboutPersonalisedAds(Scope& scope);

    void UserConsentAction(const std::string& action);
    const Compliance& Questions() const;

    OrrivantCore& core;
    GateStep step = GateStep::Loading;
    std::optional<bool> ccpaAnswer, gdprAdAnswer;
    bool isAnswered = false;  // the question of this step
    Scope life{"compliance"};
};
