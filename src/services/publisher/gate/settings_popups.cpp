/*
 * Builds the two settings popups and carries out what the player taps in them. ShowSettingsView
 * asks the server for a list of actions, and SettingsPopup turns each into a button whose row
 * number leads back to the action in RunAction. ShowInGameSettingsPopup needs no request: its
 * panel reads the saved sound and vibration settings and reports changes through the game's
 * callbacks. Both popups are created by template name, so RegisterSettingsPopups must have run
 * before either is shown. In both, Initialize fills the popup after the manager has created it.
 */
#include "services/publisher/gate/settings_popups.h"

#include "app/startup/registry.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "services/publisher/adapters/adapters.h"
#include "services/publisher/consent/consent_manager.h"
#include "services/publisher/gate/compliance_manager.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/popups/base_popup.h"
#include "services/publisher/popups/html_color.h"
#include "services/publisher/popups/popup_manager.h"
#include "services/publisher/popups/popups.h"

namespace {

constexpr std::string_view SettingsTemplate = "OrrivantUI SettingsPopup";
constexpr std::string_view InGameSettingsTemplate = "OrrivantUI InGameSettingsPopup";
// Saved on the player's device. Under another key the saved choice would no longer be found, and
// vibration would be on again.
constexpr std::string_view VibrationPrefKey = "orrivant_in_game_vibration_enabled";

// One button as the server describes it. The payload stays unread text until the button is tapped,
// so a bad payload spoils only its own action and not the whole list.
struct SettingsActionResponse {
    std::string Title, Action;
    std::string Payload;  // JSON, whose form depends on the action
};
template <class F>
void Fields(F& f, SettingsActionResponse& r) {
    f("title", r.Title);
    f("action", r.Action);
    f("payload", r.Payload);
}

struct SettingsResponse {
    std::vector<SettingsActionResponse> Actions;
};
template <class F>
void Fields(F& f, SettingsResponse& r) {
    f("actions", r.Actions);
}

struct URLPayload {
    std::string Url;
};
template <class F>
void Fields(F& f, URLPayload& r) {
    f("url", r.Url);
}

// Adds no members. It exists so that this payload can have its own set of JSON keys while keeping
// the members of the compliance notice. The last key, consent_text_action_button, fills
// BackToGameTextActionButton; the others match their members by name.
struct PersonalizedAdsPayload : ComplianceCcpaResponse {};
template <class F>
void Fields(F& f, PersonalizedAdsPayload& r) {
    f("title", r.Title);
    f("content", r.Content);
    f("privacy_policy_text", r.PrivacyPolicyText);
    f("privacy_policy_url", r.PrivacyPolicyUrl);
    f("decline_text_action_button", r.DeclineTextActionButton);
    f("agree_text_action_button", r.AgreeTextActionButton);
    f("consent_text_action_button", r.BackToGameTextActionButton);
}

// What one button's template can read. The colour is repeated in every row, because it is copied
// into the row when the list is built.
struct ActionRow {
    std::string Title, Primary;
};
template <class F>
void Fields(F& f, ActionRow& r) {
    f("Title", r.Title);
    f("Primary", r.Primary);
}

void Log(const std::string& text) { OrrivantLog::Log("SETTINGSPopup", text); }
void LogError(const std::string& text) { OrrivantLog::LogError("SETTINGSPopup", text); }

void OpenUrl(const std::string& payload) {
    URLPayload link;
    // An empty payload skips the parser and is caught by the check for an empty address below, so
    // it is logged as invalid and not as a parse failure.
    if (Problems problems; !payload.empty() && !ReadJson(payload, link, problems)) {
        return LogError("Failed to parse URL payload: " + problems.Text());
    }
    if (link.Url.empty()) return LogError("URL payload is invalid");
    Log("Opening URL: " + link.Url);
    The<Device>().OpenLink(link.Url);
}

void AskAboutPersonalizedAds(const std::string& payload, bool isCcpa) {
    std::optional<PersonalizedAdsPayload> question;
    // The optional tells a payload that parsed but held no question from a real one. Both that
    // case and a parse failure stop here, before a popup could open without texts.
    if (Problems problems; !ReadJson(payload, question, problems) || !question) {
        return LogError("Failed to parse PersonalizedAds payload");
    }
    // Runs when the player answers, perhaps long after this function has returned. It therefore
    // holds only a copy of isCcpa and looks up the compliance manager at that moment.
    const auto answer = [isCcpa](bool accepted) {
        Log(fmt::format("User {} {}", accepted ? "agreed to" : "declined", isCcpa ? "CCPA" : "GDPR"));
        OrrivantComplianceManager& compliance = The<OrrivantComplianceManager>();
        isCcpa ? compliance.SendCcpaStatus(accepted) : compliance.SendGdprAdConsentStatus(accepted);
    };
    // Exactly one of these two lines opens a popup. A false result means that it did not open;
    // this is logged, and no answer is sent for the player.
    if (isCcpa && !ShowCcpaPopup(*question, answer)) LogError("Failed to show CCPA PersonalizedAds popup");
    if (!isCcpa && !ShowGdprPopup(*question, answer)) LogError("Failed to show GDPR ads consent popup");
}

void RunAction(const SettingsActionResponse& action) {
    Log(fmt::format("Action clicked: {} ({})", action.Title, action.Action));
    // Letter case does not matter: "url" and "URL" both open the link. A type without a branch
    // below is only logged, so the server can send a new one without breaking this popup.
    const auto is = [&](std::string_view type) { return EqualAnyCase(action.Action, type); };
    if (action.Action.empty()) {
        LogError("Action type is null or empty");
    } else if (is("URL")) {
        OpenUrl(action.Payload);
    } else if (is("DATA_REQUEST")) {
        Log("Data request action triggered");
        Orrivant::ShowComplianceDialog();
    } else if (is("CCPA")) {
        Log("CCPA action triggered");
        AskAboutPersonalizedAds(action.Payload, true);
    } else if (is("GDPR_AD_CONSENT")) {
        Log("GDPR Ad Consent action triggered");
        AskAboutPersonalizedAds(action.Payload, false);
    } else if (is("CUSTOM_POPUP")) {
        Log("Custom popup action triggered - not implemented");
    } else {
        Log("Unknown action type: " + action.Action);
    }
}

// Shows the player's ID and one button for each action from the server, with the consent button
// last. Rows and actions share their order, and Tap depends on it: a row put in front or between
// would make the buttons run the wrong actions.
class SettingsPopup : public BasePopup {
public:
    void Describe(Names& names) override {
        BasePopup::Describe(names);
        names("Primary", Primary)("Divider", Divider)("actionButtonsContainer", Buttons)("Act", &SettingsPopup::Tap);
        names("UserId", UserId)("IsCopied", IsCopied)("CopyId", &SettingsPopup::CopyId);
    }

    void Initialize(SettingsResponse settings, const std::string& orrivantId, bool showCmpButton) {
        Log("Initializing settings popup");
        // Must come before the rows are built, as they copy Primary.
        ApplyHtmlColor(Primary, ApplyStyle(PopupType::Settings).ButtonPrimary);
        UserId = orrivantId;
        actions = std::move(settings.Actions);
        // An empty list ends here, before the consent button is considered and before any rows are
        // shown.
        if (actions.empty()) return Log("No actions to display");

        std::vector<ActionRow> rows;
        for (const SettingsActionResponse& action : actions) {
            // The row gets a substitute text when the server sent no title; the action itself
            // keeps its empty one.
            rows.push_back({action.Title.empty() ? "@Publisher.Settings.Unknown" : action.Title, Primary});
            Log("Created action button: " + action.Title);
        }
        if (showCmpButton) {
            rows.push_back({"@Publisher.Settings.Consent", Primary});
            Log("Created CMP button as last item");
        }
        Buttons.Show(std::move(rows));
    }

    void Close() override {
        Log("Close button clicked");
        Log("Closing settings popup");
        BasePopup::Close();
    }

private:
    void Tap(const Act& act) {
        // With three actions, rows 0 to 2 run them and row 3 is the consent button. That button
        // has no entry in the list, so any row past the end means it.
        if (act.Row < std::ssize(actions)) return RunAction(actions[static_cast<std::size_t>(act.Row)]);
        Log("CMP button clicked");
        The<OrrivantConsentManager>().ShowSecondLayer();
    }

    void CopyId() {
        The<Device>().CopyText(UserId);
        Log("Copied Orrivant ID to clipboard: " + *UserId);
        // A second tap during the feedback copies the ID again but starts no second timer. A tap
        // after 1 second does not prolong the 1.5 seconds.
        if (!*IsCopied) ShowCopyFeedback().Forget();
    }

    Task<> ShowCopyFeedback() {
        IsCopied = true;
        co_await Seconds(1.5, Time::Real);
        IsCopied = false;
    }

    // Kept after the buttons are made, because Tap finds the action here by its row.
    std::vector<SettingsActionResponse> actions;
    List<ActionRow> Buttons;
    Value<std::string> UserId;
    Value<bool> IsCopied{false};
};

// A panel with switches for sound and vibration, and buttons that appear only when there is
// something behind them. Sound is read and set through the Orrivant functions, while the popup
// keeps the vibration setting in the store itself. Initialize must set the switches and the two
// colours before RefreshToggles derives what is drawn.
class InGameSettingsPopup : public BasePopup {
public:
    void Describe(Names& names) override {
        using Self = InGameSettingsPopup;
        BasePopup::Describe(names);
        names("Primary", Primary)("Panel", Panel)("ChatColor", ChatColor);
        names("IsSoundOn", IsSoundOn)("SoundColor", SoundColor)("SetSound", &Self::SetSound);
        names("IsVibrationOn", IsVibrationOn)("VibrationColor", VibrationColor)("SetVibration", &Self::SetVibration);
        names("CanVibrate", CanVibrate);
        names("HasChat", HasChat)("Chat", &Self::Chat)("HasRestore", HasRestore)("Restore", &Self::Restore);
        names("HasSupport", HasSupport)("Support", [] { The<OrrivantSupport>().ShowFAQs(); })(
            "LegalTerms", Orrivant::ShowSettingsView);
    }

    void Initialize(bool isChatEnabled, bool isSupportEnabled, InGameSettingsCallbacks given) {
        OrrivantLog::Log("[nGameSettingsPopup", "Initializing in-game settings popup");
        // First of all, because the callbacks are moved: from here on only the member can tell
        // whether a restore callback was given.
        AssignCallbacks(std::move(given));
        IsSoundOn = Orrivant::IsInGameSoundEnabled();
        // A player who has never touched the switch has no saved value; the default of 1 makes
        // vibration on.
        IsVibrationOn = The<Store>().GetInt(VibrationPrefKey, 1) == 1;
        CanVibrate = The<Device>().CanVibrate;
        HasChat = isChatEnabled;
        HasSupport = isSupportEnabled;
        HasRestore = bool(callbacks.OnRestorePurchasesRequested);

        const PopupStyleData style = ApplyStyle(PopupType::InGameSettings);
        const PopupStyleLayout& layout = style.Layout;
        ApplyHtmlColor(Primary, style.ButtonPrimary);
        ApplyColor(Panel, layout.Panel);
        ApplyHtmlColor(ChatColor, layout.ToggleOnBackground);
        // A colour that cannot be parsed leaves the built-in one in place, so a faulty style still
        // gives two distinct switch colours.
        if (const auto color = ParseHtmlColor(layout.ToggleOnBackground)) onColor = ToText(*color);
        if (const auto color = ParseHtmlColor(layout.ToggleOffBackground)) offColor = ToText(*color);
        RefreshToggles();
    }

    // Replaces the whole set. A callback may be empty, and each use tests it first, since calling
    // an empty std::function throws.
    void AssignCallbacks(InGameSettingsCallbacks given) { callbacks = std::move(given); }

private:
    void RefreshToggles() {
        SoundColor = *IsSoundOn ? onColor : offColor;
        VibrationColor = *IsVibrationOn ? onColor : offColor;
    }

    void SetSound(const Act& act) {
        // The setting changes before the game hears of it, so a callback that reads it back finds
        // the new value.
        Orrivant::SetInGameSoundEnabled(act.IsOn);
        if (callbacks.OnSoundChanged) callbacks.OnSoundChanged(act.IsOn);
        RefreshToggles();
    }

    void SetVibration(const Act& act) {
        // True is stored as 1 and false as 0, which is what Initialize compares with. The value is
        // saved before the callback runs.
        The<Store>().SetInt(VibrationPrefKey, act.IsOn);
        The<Store>().Save();
        if (callbacks.OnVibrationChanged) callbacks.OnVibrationChanged(act.IsOn);
        RefreshToggles();
    }

    void Chat() {
        if (callbacks.OnChatRequested) callbacks.OnChatRequested();
    }
    void Restore() {
        if (callbacks.OnRestorePurchasesRequested) callbacks.OnRestorePurchasesRequested();
    }

    InGameSettingsCallbacks callbacks;
    // Used when the style's layout gives no readable colour.
    std::string onColor = "leaf", offColor = "offDeep";
    Value<std::string> Panel{"cream"}, ChatColor, SoundColor, VibrationColor;
    Value<bool> IsSoundOn, IsVibrationOn, CanVibrate, HasChat, HasRestore, HasSupport;
};

Task<> RequestSettings(Scope& scope) {
    ShowLoadingPopup();
    OrrivantCore& core = The<OrrivantCore>();
    auto response = co_await core.Post<SettingsResponse>(scope, Endpoint::Settings, BaseData{});
    // No data covers every failed request: the player gets the error popup, and no settings popup
    // is made.
    if (!response.Data) co_return ShowErrorPopup();

    OrrivantPopupManager& popups = The<OrrivantPopupManager>();
    // This check decides only whether the journal gets its line; the popup is shown in either
    // case.
    if (!popups.UseNewPopupSystem(PopupType::Settings)) The<Journal>().Write("plugin: showSettingsView");
    // The manager may return null, and then the response is simply dropped.
    if (auto* const popup = popups.ShowPopup<SettingsPopup>(SettingsTemplate)) {
        popup->Initialize(std::move(*response.Data), core.UserId(), The<OrrivantConsentManager>().GetIsUcInitialized());
    }
}

}  // namespace

// Returns at once, and the popup follows when the server has answered. The request is tied to the
// core's scope, because no popup of its own exists yet.
void Orrivant::ShowSettingsView() { RequestSettings(The<OrrivantCore>().Life).Forget(); }

void Orrivant::ShowInGameSettingsPopup(InGameSettingsCallbacks callbacks) {
    auto* const popup = The<OrrivantPopupManager>().ShowPopup<InGameSettingsPopup>(InGameSettingsTemplate);
    // Without a popup the callbacks are dropped, and the game hears nothing from them.
    if (!popup) return OrrivantLog::LogError("ORRIVANT", "Failed to show in-game settings popup");
    popup->Initialize(The<RemoteValues>().Get("orrivant_chat_enabled", false),
                      The<OrrivantCore>().GetOpenResponse().InternalConfig.SupportEnabled, std::move(callbacks));
}

void RegisterSettingsPopups(Registry& registry) {
    // The same names as in the ShowPopup calls, each with the class that those calls expect back.
    registry.AddView<SettingsPopup>(SettingsTemplate);
    registry.AddView<InGameSettingsPopup>(InGameSettingsTemplate);
}
