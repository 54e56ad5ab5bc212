/*
 * Leads the player through the update, blocked, terms and video questions one at a time, and asks
 * about personalised ads once the game may start. The constructor hands CheckPlayer to the core
 * and starts AskNotices on its OnOpen signal. Each gate question runs through Ask, which sets the
 * shared step and isAnswered and waits; popup buttons and native dialogs both end in TakeAnswer,
 * which releases it. Because that state is shared, two gate questions must never be asked at the
 * same time. PassNotices closes the gate by setting Done and raising OnNoticesPassed.
 */
#include "services/publisher/gate/compliance_manager.h"

#include "engine/device/device.h"
#include "services/publisher/adapters/adapters.h"
#include "services/publisher/gate/orrivant_ui.h"
#include "services/publisher/gate/version_check_utils.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/parent_publisher.h"
#include "services/publisher/popups/message_popup.h"
#include "services/publisher/popups/popup_manager.h"
#include "services/publisher/popups/popups.h"
#include "services/publisher/popups/remote_record.h"

namespace {

struct CcpaGdprStatusRequestData : BaseData {
    bool Accepted = false;
};
template <class F>
void Fields(F& f, CcpaGdprStatusRequestData& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("accepted", r.Accepted);
}

// A record that yields no value falls back to the defaults of ForceUpdateConfig, so the update
// popup can still be shown.
ForceUpdateConfig GetForceUpdateConfig() {
    return ReadRemoteRecord<ForceUpdateConfig>(The<RemoteValues>(), "force_update_config", "COMPLIANCE")
        .value_or(ForceUpdateConfig{});
}

void LogFlow(std::string_view text) { OrrivantLog::Log("ORRIVANT-FLOW", text); }

// True for any popup, not just the current question's; Ask relies on this to wait behind a popup
// that took its place.
bool IsPopupOpen() { return The<OrrivantPopupManager>().CurrentPopup() != nullptr; }

}  // namespace

OrrivantComplianceManager::OrrivantComplianceManager(OrrivantCore& core) : core(core) {
    // The check and the connections below run under life. It is the last member declared, so it is
    // destroyed before the others.
    core.CheckPlayer = [this] { return CheckPlayer(life); };
    core.OnOpen.Connect(life, [this] { AskNotices(life).Forget(); });
    The<OrrivantAndroid>().Callback("UserConsentAction").Connect(life, [this](const std::string& action) {
        UserConsentAction(action);
    });
}

// Looks the response up on each call instead of keeping a reference, because CheckPlayer can
// replace it between two questions.
const Compliance& OrrivantComplianceManager::Questions() const { return core.GetOpenResponse().Compliance; }

// Asks until the player has answered. Another popup, such as the offline notice, may take the question's place; it
// returns when that popup closes, or the player would be left with nothing to tap. False if it cannot be shown.
Task<bool> OrrivantComplianceManager::Ask(Scope&, GateStep question, std::function<bool()> show) {
    // Both are set before the popup opens, so that an answer counts from the moment it is visible,
    // and an answer to the previous question does not.
    step = question;
    isAnswered = false;
    while (!isAnswered) {
        if (!show()) co_return false;
        // Wakes on an answer, or when no popup is left at all. In the second case the loop shows
        // the question again.
        co_await Until([this] { return isAnswered || !IsPopupOpen(); });
    }
    co_return true;
}

// An answer counts once, and only while its question is asked. It is queued at once, so that a kill does not lose it.
void OrrivantComplianceManager::TakeAnswer(GateStep question) {
    // The order of the two tests matters: an answer to another question returns before the
    // exchange and leaves isAnswered alone. A late TOS_ACCEPT during the video notice therefore
    // does not accept the notice. A second tap on the right question finds isAnswered already
    // true.
    if (question != step || std::exchange(isAnswered, true)) return;
    if (question == GateStep::Terms) core.AddToQueue(Endpoint::TosAccept, BaseData{});
    if (question == GateStep::Notice) core.AddToQueue(Endpoint::VppaAccept, BaseData{});
}

// --- Who may not play

bool OrrivantComplianceManager::IsForceUpdateNeeded() const {
    const std::string& minimum = core.GetOpenResponse().InternalConfig.MinAppVersion;
    return VersionCheckUtils::CompareVersions(The<Device>().App.Version, minimum) < 0;
}

Task<bool> OrrivantComplianceManager::CheckPlayer(Scope& scope) {
    if (IsForceUpdateNeeded()) {
        Orrivant::Event("force_update_seen", -1, Params().Set("version_seen", The<Device>().App.Version));
        // As no code calls TakeAnswer for Update, this returns only if the popup cannot be shown,
        // and the check fails in that case too.
        co_await Ask(scope, GateStep::Update, [this] {  // nothing answers it
            return ShowForceUpdatePopup(GetForceUpdateConfig(), core.GetOpenResponse().InternalConfig.SupportEnabled);
        });
        co_return false;
    }
    while (Questions().Blocked.IsBlocked) {
        const bool wantsUserAgain = co_await Ask(scope, GateStep::Blocked, [this] {
            return ShowBlockedPopup(Questions().Blocked, [this] { TakeAnswer(GateStep::Blocked); });
        });
        if (!wantsUserAgain) break;
        // An empty answer means that the request failed. The old response then stays in use, still
        // says blocked, and the loop shows the popup again.
        std::optional<OpenResponse> answer = co_await core.CreateUser(scope);
        if (answer) core.UseOpenResponse(std::move(*answer));
    }
    co_return true;
}

// --- The notices. One that cannot be shown stays unanswered, and does not keep the player from the game.

bool OrrivantComplianceManager::ShouldShowVppa() const {
    // The remote value can only switch the notice off; it defaults to true, and the open response
    // must still require it.
    return The<RemoteValues>().Get("show_vppa", true) && Questions().Vppa.Required;
}

Task<> OrrivantComplianceManager::AskNotices(Scope& scope) {
    const bool asksTerms = Questions().Tos.Required;
    if (asksTerms) {
        LogFlow("1. OrrivantComplianceManager - ShowTosAndPp - TOS REQUIRED");
        LogFlow("Orrivant Open Result, we can start the game or show gdpr -> True");
        // The task is kept rather than awaited here, so that the parent publisher hears of the
        // terms once they are open but before they are answered.
        const Task<bool> terms = Ask(scope, GateStep::Terms, [this] {  // opens the popup at once
            return ShowTosPopup(Questions().Tos, [this] { TakeAnswer(GateStep::Terms); });
        });
        if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) parent->LogShowTosEvent();
        // Terms that could not be shown were not accepted, so this passes the gate without
        // EndConsent and its tracking and accept event.
        if (!co_await terms) co_return PassNotices();
    }
    const bool asksVppa = ShouldShowVppa();
    if (asksVppa) {
        const bool isAccepted = co_await Ask(scope, GateStep::Notice, [this] {
            return ShowVppaPopup(Questions().Vppa, [this] { TakeAnswer(GateStep::Notice); });
        });
        if (!isAccepted) co_return PassNotices();
    }
    // Reached only if each question asked was accepted. If none was asked, tracking is not allowed
    // anew here and the ads questions are not raised.
    if (asksTerms || asksVppa) co_return EndConsent();
    LogFlow("1. OrrivantComplianceManager - ShowTosAndPp - TOS NOT REQUIRED");
    LogFlow("Orrivant Open Result, we can start the game or show gdpr -> False");
    LogFlow("2. OrrivantUI - ONOPEN - ANDROID - GDPR IS NOT REQUIRED");
    PassNotices();
}

void OrrivantComplianceManager::EndConsent() {
    LogFlow("3. ORRIVANTUI - PlayGame - ANDROID");
    // Comes first so that the game can go on; the ads questions run as a task that nobody waits
    // for.
    PassNotices();
    The<OrrivantSocialManager>().AllowDataTracking();
    if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) parent->LogAcceptTosEvent();
    AskAboutPersonalisedAds(life).Forget();
}

void OrrivantComplianceManager::PassNotices() {
    // Set before the signal, so that a listener that reads Step() already sees Done.
    step = GateStep::Done;
    OnNoticesPassed.Raise();
}

// --- Personalised ads

// The questions wait until the game loads, because the consent kit's dialog would cover them. Only one popup is open at
// a time, so the GDPR question replaces the CCPA question.
Task<> OrrivantComplianceManager::AskAboutPersonalisedAds(Scope&) {
    co_await The<OrrivantUI>().Passed();
    if (const auto& ccpa = Questions().Ccpa; ccpa.Required) {
        ShowCcpaPopup(ccpa, [this](bool accepted) { SendCcpaStatus(accepted); });
    }
    if (const auto& gdpr = Questions().GdprAdConsent; gdpr.Required) {
        ShowGdprPopup(gdpr, [this](bool accepted) { SendGdprAdConsentStatus(accepted); });
    }
}

// The analytics and attribution managers learn of the choice directly, before it is queued for the
// server. The answer is stored before the event is raised, so a listener can read CcpaAnswer().
void OrrivantComplianceManager::SendCcpaStatus(bool accepted) {
    The<OrrivantAnalyticsManager>().SetConsentForCcpa(accepted);
    The<OrrivantAttributionManager>().SetTrackThirdPartySharingForCcpa(accepted);
    core.AddToQueue(Endpoint::CcpaStatus, CcpaGdprStatusRequestData{{}, accepted});
    ccpaAnswer = accepted;
    OnCCPAStateChangeEvent.Raise(accepted);
}

// Unlike the CCPA answer, this one is passed on only through the queue, the stored answer and the
// event.
void OrrivantComplianceManager::SendGdprAdConsentStatus(bool accepted) {
    core.AddToQueue(Endpoint::GdprStatus, CcpaGdprStatusRequestData{{}, accepted});
    gdprAdAnswer = accepted;
    OnGDPRStateChangeEvent.Raise(accepted);
}

// The answer of a native dialog, which closes as it answers.
void OrrivantComplianceManager::UserConsentAction(const std::string& action) {
    // The popup is closed before the answer is taken. An action that matches none of the names is
    // ignored.
    if (action == "TOS_ACCEPT") {
        MessagePopup::CloseIfShown(PopupType::Tos);
        TakeAnswer(GateStep::Terms);
    } else if (action == "VPPA_ACCEPT") {
        MessagePopup::CloseIfShown(PopupType::Vppa);
        TakeAnswer(GateStep::Notice);
    } else if (action == "PERSONALIZED_ADS_AGREE" || action == "PERSONALIZED_ADS_DECLINE") {
        MessagePopup::CloseIfShown(PopupType::Ccpa);
        // "PERSONALIZED_ADS_DECLINE" does not end in "AGREE", so it gives false.
        SendCcpaStatus(action.ends_with("AGREE"));
    } else if (action == "GDPR_AD_CONSENT_AGREE" || action == "GDPR_AD_CONSENT_DECLINE") {
        MessagePopup::CloseIfShown(PopupType::Gdpr);
        SendGdprAdConsentStatus(action.ends_with("AGREE"));
    } else if (action == "CALL_DATA_REQUEST") {
        Orrivant::ShowComplianceDialog();
    } else if (action == "DELETE_REQUEST_CANCEL") {
        // Taking this answer makes CheckPlayer ask the server for the user again, and the player
        // gets in only if the new response no longer blocks.
        MessagePopup::CloseIfShown(PopupType::Blocked);
        TakeAnswer(GateStep::Blocked);
    }
}
