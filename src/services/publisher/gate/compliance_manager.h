// The legal questions that the open response asks for, in their order: update, blocked player, terms, video notice, and
// then the questions about personalised ads. Each answer is queued for the server.
#pragma once

#include <cstdint>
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
    Task<bool> CheckPlayer(Scope& scope);
    bool CheckForceUpdate();
    void ShowForceUpdate();
    Task<> WaitWhileBlocked(Scope& scope);

    void ShowTosAndPp();
    void ShowTos();
    void SendTosAccept();
    bool ShouldShowVppa() const;
    void ShowVppa();
    void SendVppaAccept();
    void EndConsent();
    void PassNotices();
    Task<> AskAboutPersonalisedAds(Scope& scope);

    Task<> AskAgainIfReplaced(Scope& scope, void (OrrivantComplianceManager::*ask)());
    void UserConsentAction(const std::string& action);
    const Compliance& Questions() const;

    OrrivantCore& core;
    GateStep step = GateStep::Loading;
    std::optional<bool> ccpaAnswer, gdprAdAnswer;
    bool wantsUserAgain = false;  // the blocked popup's button was tapped
    Scope life{"compliance"};
};
