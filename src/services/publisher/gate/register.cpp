/*
 * Connects the publisher to the game's scripts, debug panel and settings screen. RegisterPublisher
 * hands the registry two script commands, two prints, a debug page and the views that the gate and
 * its popups are built from. The functions behind them look up the running services when they are
 * called, so registering them needs no publisher core yet. AddPublisherSettingsSection is a
 * separate step, because it depends on whether a core exists and is online at that moment.
 */
#include "services/publisher/gate/register.h"

#include <nlohmann/json.hpp>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "engine/device/journal.h"
#include "engine/script/script_player.h"
#include "services/analytics/tracking_consent.h"
#include "services/publisher/consent/consent_on_desk.h"
#include "services/publisher/gate/orrivant_ui.h"
#include "services/publisher/gate/settings_popups.h"
#include "services/publisher/gate/studio_logo.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/popups/message_popup.h"
#include "services/publisher/popups/popups.h"
#include "services/publisher/popups/social_integration.h"
#include "services/publisher/popups/store_review.h"
#include "ui/screens/settings_sections.h"

namespace {

bool WaitForPublisher(ScriptCall& call) {
    const OrrivantCore& core = The<OrrivantCore>();
    // The text is set anew on each call, so a script that is still waiting shows the present
    // number of records. The count means something only once the core is ready, hence the other
    // text before that.
    call.WaitsFor = core.IsReady() ? fmt::format("the publisher to take {} records", core.Queue().Waiting())
                                   : "the publisher's core to be ready";
    return core.IsIdle();
}

bool Bridge(ScriptCall& call) {
    const std::string& name = call.Word(0, "the callback");
    // The second word is optional, and a callback without it receives an empty text. A name that
    // the bridge does not accept stops the script with an error, so a misspelt callback cannot
    // pass for a delivered one.
    if (!The<OrrivantAndroid>().Receive(name, call.Count() > 1 ? call.Word(1, "the text") : "")) {
        Fail<ScriptError>("there is no platform callback '{}'", name);
    }
    return true;
}

// An indent of -1 keeps the output on one line. The replace handler puts a substitute character in
// place of invalid UTF-8, where the default handler would throw; a damaged user ID or remote value
// therefore cannot break a print.
std::string Dump(const nlohmann::ordered_json& json) {
    return json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

std::string PrintPublisher() {
    const OrrivantCore& core = The<OrrivantCore>();
    const TrackingConsent& consent = The<TrackingConsent>();
    // Each inner pair starts with a string, so the JSON library reads the list as an object, and
    // the ordered type keeps the keys in the order written here. Scripts may compare this output,
    // so a renamed or moved key changes what they see.
    return Dump({{"online", core.IsOnline()},
                 {"ready", core.IsReady()},
                 {"gate", LowerCase(NameOf(The<OrrivantUI>().Step()))},
                 {"userId", core.UserId()},
                 {"tag", The<RemoteValues>().Tag()},
                 {"sessionId", core.SessionId()},
                 {"realSessionId", core.RealSessionId()},
                 {"waiting", core.Queue().Waiting()},
                 {"breaker", core.Queue().CircuitBreakerEnabled},
                 {"consent",
                  {{"analytics", consent.IsOptedIn(ConsentPurpose::Analytics)},
                   {"crash", consent.IsOptedIn(ConsentPurpose::Crash)},
                   {"attribution", consent.IsOptedIn(ConsentPurpose::Attribution)}}}});
}

std::string PrintRemote() { return Dump(The<RemoteValues>().All()); }

// Reports the level that the tester types in.
DebugOption LevelOption(const char* name, void (*report)(int, const std::string&, const Params&)) {
    // The getter shows the current level. Typing a number calls the report function with that
    // number, an empty text and no parameters, so typing 7 under "Level failed" reports level 7 as
    // failed, whatever level is being played.
    return {.Name = name,
            .Value = {[] { return The<MonitoringUtils>().GetCurrentLevel().Level; },
                      [report](int level) { report(level, {}, {}); }}};
}

// Used both to register the view and to add the section to the settings screen. The two must
// agree, or the screen asks for a template with no such view.
constexpr const char* SettingsSectionTemplate = "Gdpr Opt Out Button";

class FendralSettingsSection : public View {
public:
    void Describe(Names& names) override { names("ShowPrivacy", Orrivant::ShowSettingsView); }
};

// The game has its own settings screen, so the panel's callbacks only show in the journal.
void ShowInGameSettings() {
    // A restore callback is given, so the panel shows that button as well. Chat and support still
    // depend on the remote value and the server's configuration.
    Orrivant::ShowInGameSettingsPopup({
        .OnVibrationChanged = [](bool isOn) { The<Journal>().Write("in-game settings: vibration {}", isOn); },
        .OnSoundChanged = [](bool isOn) { The<Journal>().Write("in-game settings: sound {}", isOn); },
        .OnChatRequested = [] { The<Journal>().Write("in-game settings: chat"); },
        .OnRestorePurchasesRequested = [] { The<Journal>().Write("in-game settings: restore purchases"); },
    });
}

void ShowAgeBlock() {
    // Both links come from the core's open response, so the tester sees the ones that the server
    // gave for this session.
    const InternalConfig& config = The<OrrivantCore>().GetOpenResponse().InternalConfig;
    ShowAgeBlockedPopup(config.TermsOfServiceUrl, config.PrivacyPolicyUrl);
}

// The player has asked for the deletion of their data, and comes back before it is done.
void WelcomeReturningUser() {
    ComplianceCcpaResponse notice;
    // The texts are fixed samples; only the policy's address comes from the server's response. The
    // members left out keep their defaults.
    notice.Title = "Welcome back!";
    notice.Content = "Do you want to keep your account? See our {{privacy}}.";
    notice.PrivacyPolicyText = "Privacy Policy";
    notice.PrivacyPolicyUrl = The<OrrivantCore>().GetOpenResponse().InternalConfig.PrivacyPolicyUrl;
    notice.BackToGameTextActionButton = "Back to the game";
    ShowReturningUserPopup(notice, "DELETE_REQUEST_CANCEL");
}

// The other services of the publisher add their options with pages of the same name.
DebugPage PublisherPage() {
    // An option with only a getter shows a value, one with a setter can also be typed into, and
    // one with Run acts when it is chosen. The getter of "Send event" returns an empty text, so
    // the field does not keep the last event type; what is typed goes out with level -1.
    return {
        "Publisher",
        {{.Name = "User", .Value = [] { return The<OrrivantCore>().UserId(); }},
         {.Name = "Waiting records", .Value = [] { return static_cast<int>(The<OrrivantCore>().Queue().Waiting()); }},
         {.Name = "Health check period", .Value = [] { return The<OrrivantCore>().Health().RetryPeriod; }},
         {.Name = "Retry count", .Value = [] { return The<OrrivantCore>().Health().RetryCount; }},
         {.Name = "Send event",
          .Value = {[] { return std::string(); }, [](const std::string& type) { Orrivant::Event(type, -1); }}},
         LevelOption("Level started", Orrivant::LevelStarted),
         LevelOption("Level completed", Orrivant::LevelCompleted),
         LevelOption("Level failed", Orrivant::LevelFailed),
         {.Name = "Follow us", .Run = [] { The<OrrivantSocialIntegration>().ShowSocialPopup(); }, .ClosesPanel = true},
         {.Name = "In-game settings", .Run = ShowInGameSettings, .ClosesPanel = true},
         {.Name = "Ask for review", .Run = Orrivant::ShowRateUsPopup},
         {.Name = "Alert", .Run = [] { Orrivant::ShowAlertDialog("Alert", "This is a test."); }, .ClosesPanel = true},
         {.Name = "Age block", .Run = ShowAgeBlock, .ClosesPanel = true},
         {.Name = "Returning user", .Run = WelcomeReturningUser, .ClosesPanel = true}}};
}

}  // namespace

void RegisterPublisher(Registry& registry) {
    registry.AddCommand("wait-for-publisher", WaitForPublisher);
    registry.AddCommand("bridge", Bridge);
    registry.AddPrint("publisher", PrintPublisher);
    registry.AddPrint("remote", PrintRemote);
    registry.AddDebugPage(PublisherPage);
    registry.AddView<OrrivantStudioLogoHelper>(OrrivantStudioLogoHelper::Template);
    registry.AddView<FendralSettingsSection>(SettingsSectionTemplate);
    MessagePopup::Register(registry);
    RegisterSettingsPopups(registry);
    RegisterSocialPopup(registry);
    RegisterConsentPopup(registry);
}

void AddPublisherSettingsSection() {
    // Maybe gives null when there is no core, so this can be called without a publisher. Each
    // successful call adds the template once more; call it once for each list of sections.
    const OrrivantCore* core = Maybe<OrrivantCore>();
    if (core && core->IsOnline()) The<SettingsSections>().Templates.push_back(SettingsSectionTemplate);
}
