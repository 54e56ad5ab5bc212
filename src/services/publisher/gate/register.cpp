#include "services/publisher/gate/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "engine/device/journal.h"
#include "services/publisher/consent/consent_on_desk.h"
#include "services/publisher/gate/studio_logo.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/popups/message_popup.h"
#include "services/publisher/popups/popups.h"
#include "services/publisher/popups/settings_popups.h"
#include "services/publisher/popups/social_integration.h"
#include "services/publisher/popups/store_review.h"
#include "ui/screens/settings_sections.h"

namespace {

constexpr const char* SettingsSectionTemplate = "Gdpr Opt Out Button";

class FendralSettingsSection : public View {
public:
    void Describe(Names& names) override { names("ShowPrivacy", Orrivant::ShowSettingsView); }
};

// The game has its own settings screen, so the panel's callbacks only show in the journal.
void ShowInGameSettings() {
    Orrivant::ShowInGameSettingsPopup({
        .OnVibrationChanged = [](bool isOn) { The<Journal>().Write("in-game settings: vibration {}", isOn); },
        .OnSoundChanged = [](bool isOn) { The<Journal>().Write("in-game settings: sound {}", isOn); },
        .OnChatRequested = [] { The<Journal>().Write("in-game settings: chat"); },
        .OnRestorePurchasesRequested = [] { The<Journal>().Write("in-game settings: restore purchases"); },
    });
}

void ShowAgeBlock() {
    const InternalConfig& config = The<OrrivantCore>().GetOpenResponse().InternalConfig;
    ShowAgeBlockedPopup(config.TermsOfServiceUrl, config.PrivacyPolicyUrl);
}

DebugPage PublisherUiPage() {
    return {
        "Publisher",
        {{.Name = "Follow us", .Run = [] { The<OrrivantSocialIntegration>().ShowSocialPopup(); }, .ClosesPanel = true},
         {.Name = "In-game settings", .Run = ShowInGameSettings, .ClosesPanel = true},
         {.Name = "Ask for review", .Run = Orrivant::ShowRateUsPopup},
         {.Name = "Alert", .Run = [] { Orrivant::ShowAlertDialog("Alert", "This is a test."); }, .ClosesPanel = true},
         {.Name = "Age block", .Run = ShowAgeBlock, .ClosesPanel = true}}};
}

}  // namespace

void RegisterPublisherUi(Registry& registry) {
    registry.AddView<OrrivantStudioLogoHelper>(OrrivantStudioLogoHelper::Template);
    registry.AddView<FendralSettingsSection>(SettingsSectionTemplate);
    MessagePopup::Register(registry);
    RegisterSettingsPopups(registry);
    RegisterSocialPopup(registry);
    RegisterConsentPopup(registry);
    registry.AddDebugPage(PublisherUiPage);
}

void AddPublisherSettingsSection() {
    const OrrivantCore* core = Maybe<OrrivantCore>();
    if (core && core->IsOnline()) The<SettingsSections>().Templates.push_back(SettingsSectionTemplate);
}
