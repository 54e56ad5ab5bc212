// The publisher's compliance and service popups. Each function replaces the popup that is open.
#pragma once

#include <functional>
#include <string>

struct ComplianceBlockedResponse;
struct ComplianceCcpaResponse;
struct ComplianceTosResponse;

// The remote value "force_update_config". An empty text stands for the built-in one.
struct ForceUpdateConfig {
    std::string Content, ButtonText, SupportText;
};
template <class F>
void Fields(F& f, ForceUpdateConfig& r) {
    f("content", r.Content);
    f("buttonText", r.ButtonText);
    f("supportText", r.SupportText);
}

// --- Compliance. Those that return a bool answer whether the popup could be shown.

bool ShowTosPopup(const ComplianceTosResponse& tos, std::function<void()> onAccept);
bool ShowVppaPopup(const ComplianceTosResponse& vppa, std::function<void()> onAccept);
bool ShowCcpaPopup(const ComplianceCcpaResponse& question, std::function<void(bool accepted)> onAnswer);
// Its cancel button gives no answer.
bool ShowGdprPopup(const ComplianceCcpaResponse& question, std::function<void(bool accepted)> onAnswer);
bool ShowBlockedPopup(const ComplianceBlockedResponse& blocked, std::function<void()> onAction);
// Its button answers by "UserConsentAction" with the given action.
void ShowReturningUserPopup(const ComplianceCcpaResponse& notice, std::string action);
bool ShowForceUpdatePopup(const ForceUpdateConfig& texts, bool isSupportEnabled);  // it never closes
void ShowAgeBlockedPopup(const std::string& tosUrl, const std::string& ppUrl);     // its button ends the game

// --- Services

void ShowLoadingPopup();  // closes by itself after five seconds
void ShowErrorPopup();
void ShowNetworkOfflinePopup();
void ShowCollectiblesPopup(std::string message, std::string buttonLabel);  // confirms by "ReceiveCollectibleResponse"

namespace Orrivant {

void ShowAlertDialog(std::string title, std::string message);

// Asks the server for the PIN with which the player can request their personal data, and shows it.
void ShowComplianceDialog();

}  // namespace Orrivant
