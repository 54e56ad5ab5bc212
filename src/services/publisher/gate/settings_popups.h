// The publisher's two settings popups: the privacy settings, and a small panel for games that have no settings screen.
#pragma once

#include <functional>

class Registry;

struct InGameSettingsCallbacks {
    std::function<void(bool isOn)> OnVibrationChanged, OnSoundChanged;
    std::function<void()> OnChatRequested;
    std::function<void()> OnRestorePurchasesRequested;  // without it there is no such button
};

namespace Orrivant {

// Asks the server which actions to offer, and shows them.
void ShowSettingsView();

void ShowInGameSettingsPopup(InGameSettingsCallbacks callbacks);

}  // namespace Orrivant

void RegisterSettingsPopups(Registry& registry);
