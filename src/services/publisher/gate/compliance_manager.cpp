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

ForceUpdateConfig GetForceUpdateConfig() {
    return ReadRemoteRecord<ForceUpdateConfig>(The<RemoteValues>(), "force_update_config", "COMPLIANCE")
        .value_or(ForceUpdateConfig{});
}

void LogFlow(std::string_view text) { OrrivantLog::Log("ORRIVANT-FLOW", text); }

bool IsPopupOpen() { return The<OrrivantPopupManager>().CurrentPopup() != nullptr; }

}  // namespace

OrrivantComplianceManager::OrrivantComplianceManager(OrrivantCore& core) : core(core) {
    core.CheckPlayer = [this] { return CheckPlayer(life); };
    core.OnOpen.Connect(life, [this] { ShowTosAndPp(); });
    The<OrrivantAndroid>().Callback("UserConsentAction").Connect(life, [this](const std::string& action) {
        UserConsentAction(action);
    });
}

const Compliance& OrrivantComplianceManager::Questions() const { return core.GetOpenResponse().Compliance; }

// Another popup, such as the offline notice, takes the place of a question that the start waits for. The question
// returns when that popup closes, or the player would be left with nothing to tap.
Task<> OrrivantComplianceManager::AskAgainIfReplaced(Scope&, void (OrrivantComplianceManager::*ask)()) {
    const GateStep asked = step;
    co_await Until([&] { return step != asked || !IsPopupOpen(); });
    if (step == asked) (this->*ask)();
}

// --- Who may not play

Task<bool> OrrivantComplianceManager::CheckPlayer(Scope& scope) {
    if (CheckForceUpdate()) co_return false;
    co_await WaitWhileBlocked(scope);
    co_return true;
}

bool OrrivantComplianceManager::IsForceUpdateNeeded() const {
    const std::string& minimum = core.GetOpenResponse().InternalConfig.MinAppVersion;
    return VersionCheckUtils::CompareVersions(The<Device>().App.Version, minimum) < 0;
}

bool OrrivantComplianceManager::CheckForceUpdate() {
    if (!IsForceUpdateNeeded()) return false;
    step = GateStep::Update;
    Orrivant::Event("force_update_seen", -1, Params().Set("version_seen", The<Device>().App.Version));
    ShowForceUpdate();
    return true;
}

void OrrivantComplianceManager::ShowForceUpdate() {
    if (!ShowForceUpdatePopup(GetForceUpdateConfig(), core.GetOpenResponse().InternalConfig.SupportEnabled)) return;
    AskAgainIfReplaced(life, &OrrivantComplianceManager::ShowForceUpdate).Forget();
}

Task<> OrrivantComplianceManager::WaitWhileBlocked(Scope& scope) {
    while (Questions().Blocked.IsBlocked) {
        step = GateStep::Blocked;
        wantsUserAgain = false;
        if (!ShowBlockedPopup(Questions().Blocked, [this] { wantsUserAgain = true; })) co_return;
        co_await Until([this] { return wantsUserAgain || !IsPopupOpen(); });
        if (!wantsUserAgain) continue;  // another popup replaced this one, and has closed
        std::optional<OpenResponse> answer = co_await core.CreateUser(scope);
        if (answer) core.UseOpenResponse(std::move(*answer));
    }
}

// --- The notices. One that cannot be shown stays unanswered, and does not keep the player from the game.

void OrrivantComplianceManager::ShowTosAndPp() {
    if (Questions().Tos.Required) {
        LogFlow("1. OrrivantComplianceManager - ShowTosAndPp - TOS REQUIRED");
        LogFlow("Orrivant Open Result, we can start the game or show gdpr -> True");
        ShowTos();
        if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) parent->LogShowTosEvent();
    } else if (ShouldShowVppa()) {
        ShowVppa();
    } else {
        LogFlow("1. OrrivantComplianceManager - ShowTosAndPp - TOS NOT REQUIRED");
        LogFlow("Orrivant Open Result, we can start the game or show gdpr -> False");
        LogFlow("2. OrrivantUI - ONOPEN - ANDROID - GDPR IS NOT REQUIRED");
        PassNotices();
    }
}

void OrrivantComplianceManager::ShowTos() {
    step = GateStep::Terms;
    if (!ShowTosPopup(Questions().Tos, [this] { SendTosAccept(); })) return PassNotices();
    AskAgainIfReplaced(life, &OrrivantComplianceManager::ShowTos).Forget();
}

void OrrivantComplianceManager::SendTosAccept() {
    core.AddToQueue(Endpoint::TosAccept, BaseData{});
    ShouldShowVppa() ? ShowVppa() : EndConsent();
}

bool OrrivantComplianceManager::ShouldShowVppa() const {
    return The<RemoteValues>().Get("show_vppa", true) && Questions().Vppa.Required;
}

void OrrivantComplianceManager::ShowVppa() {
    step = GateStep::Notice;
    if (!ShowVppaPopup(Questions().Vppa, [this] { SendVppaAccept(); })) return PassNotices();
    AskAgainIfReplaced(life, &OrrivantComplianceManager::ShowVppa).Forget();
}

void OrrivantComplianceManager::SendVppaAccept() {
    core.AddToQueue(Endpoint::VppaAccept, BaseData{});
    EndConsent();
}

void OrrivantComplianceManager::EndConsent() {
    LogFlow("3. ORRIVANTUI - PlayGame - ANDROID");
    PassNotices();
    The<OrrivantSocialManager>().AllowDataTracking();
    if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) parent->LogAcceptTosEvent();
    AskAboutPersonalisedAds(life).Forget();
}

void OrrivantComplianceManager::PassNotices() {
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

void OrrivantComplianceManager::SendCcpaStatus(bool accepted) {
    The<OrrivantAnalyticsManager>().SetConsentForCcpa(accepted);
    The<OrrivantAttributionManager>().SetTrackThirdPartySharingForCcpa(accepted);
    core.AddToQueue(Endpoint::CcpaStatus, CcpaGdprStatusRequestData{{}, accepted});
    ccpaAnswer = accepted;
    OnCCPAStateChangeEvent.Raise(accepted);
}

void OrrivantComplianceManager::SendGdprAdConsentStatus(bool accepted) {
    core.AddToQueue(Endpoint::GdprStatus, CcpaGdprStatusRequestData{{}, accepted});
    gdprAdAnswer = accepted;
    OnGDPRStateChangeEvent.Raise(accepted);
}

// The answer of a native dialog, which closes as it answers. A notice counts as accepted only while it is asked.
void OrrivantComplianceManager::UserConsentAction(const std::string& action) {
    if (action == "TOS_ACCEPT" && step == GateStep::Terms) {
        MessagePopup::CloseIfShown(PopupType::Tos);
        SendTosAccept();
    } else if (action == "VPPA_ACCEPT" && step == GateStep::Notice) {
        MessagePopup::CloseIfShown(PopupType::Vppa);
        SendVppaAccept();
    } else if (action == "PERSONALIZED_ADS_AGREE" || action == "PERSONALIZED_ADS_DECLINE") {
        MessagePopup::CloseIfShown(PopupType::Ccpa);
        SendCcpaStatus(action.ends_with("AGREE"));
    } else if (action == "GDPR_AD_CONSENT_AGREE" || action == "GDPR_AD_CONSENT_DECLINE") {
        MessagePopup::CloseIfShown(PopupType::Gdpr);
        SendGdprAdConsentStatus(action.ends_with("AGREE"));
    } else if (action == "CALL_DATA_REQUEST") {
        Orrivant::ShowComplianceDialog();
    } else if (action == "DELETE_REQUEST_CANCEL") {
        MessagePopup::CloseIfShown(PopupType::Blocked);
        wantsUserAgain = true;
    }
}
