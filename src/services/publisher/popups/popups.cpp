/*
 * Turns the publisher's responses, remote texts and service messages into a PopupContent and hands
 * it to MessagePopup::Show. The player's answer comes back either through a callback that the
 * caller passed in or as a message to OrrivantAndroid's Receive. Several button texts fall back to
 * keys of the text table when the response leaves them empty. The PIN dialog is the one flow with
 * several steps: the loading popup, a server request, then the PIN or the error popup.
 */
#include "services/publisher/popups/popups.h"

#include "base/text/text.h"
#include "engine/device/device.h"
#include "services/publisher/adapters/adapters.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/popups/message_popup.h"
#include "services/publisher/popups/popup_manager.h"

namespace {

constexpr const char* StorePageUrl = "https://store.example/details?id=";
constexpr float LoadingTimeoutSeconds = 5;

struct Pin : ComplianceBaseResponse {
    std::string DataRequestText, DataRequestUrl;
};
template <class F>
void Fields(F& f, Pin& r) {
    // Reads the base's fields from the same JSON object as Pin's own, so the content and the
    // policy links lie beside "data_request_text", not in a nested object.
    Fields(f, static_cast<ComplianceBaseResponse&>(r));
    f("data_request_text", r.DataRequestText);
    f("data_request_url", r.DataRequestUrl);
}

// The mask is the placeholder in the popup's text that the link takes the place of. With an empty
// address the mask stays in the text as it is.
HyperlinkData PrivacyLink(const ComplianceBaseResponse& from) {
    return {HyperlinkUtils::PrivacyMask, from.PrivacyPolicyText, from.PrivacyPolicyUrl};
}
HyperlinkData TermsLink(const ComplianceBaseResponse& from) {
    return {HyperlinkUtils::TermsMask, from.TermsOfServiceText, from.TermsOfServiceUrl};
}

std::string Or(const std::string& text, const char* builtIn) { return text.empty() ? builtIn : text; }

bool IsNative(PopupType type) { return !The<OrrivantPopupManager>().UseNewPopupSystem(type); }

void SendUpdateEvent(std::string_view type) {
    Orrivant::Event(type, -1, Params().Set("version_seen", The<Device>().App.Version));
}

void OpenStorePage() {
    SendUpdateEvent("force_update_button_click");
    Device& device = The<Device>();
    const std::string app(device.App.Identifier), link = "market://details?id=" + app;
    // The result decides whether the web page is needed: a device without an app for market links
    // can still reach the store in its browser.
    if (device.OpenLink(link)) {
        OrrivantLog::Log("UpdatePopup", "Opened the store with market URL: " + link);
    } else {
        OrrivantLog::Log("UpdatePopup", "Market URL failed: " + link);
        device.OpenLink(StorePageUrl + app);
        OrrivantLog::Log("UpdatePopup", fmt::format("Opened the store in browser: {}{}", StorePageUrl, app));
    }
}

void OpenSupport() {
    OrrivantLog::Log("UpdatePopup", "Support button clicked");
    SendUpdateEvent("force_update_support_click");
    The<OrrivantSupport>().ShowFAQs();
}

PopupButton LinkButton(const char* name, const std::string& url) {
    // The address is copied into the lambda, because the tap comes after this function has
    // returned and the caller's string may be gone. The name is kept as a bare pointer, so it must
    // be a literal or live as long as the button.
    const auto open = [name, url] {
        OrrivantLog::Log("AgeBlockedPopup", fmt::format("Opening {}", name));
        HyperlinkUtils::OpenURL(url);
    };
    // An empty address hides the button, so that the player is not offered a link that leads
    // nowhere.
    return {.OnTap = open, .IsShown = !url.empty()};
}

// Shows the loading popup at once and later replaces it with the PIN or, if the data is missing or
// its text empty, with the error popup. The loading popup may reach its timeout while the request
// still runs; the result is then shown all the same.
Task<> PinRequest(Scope& scope) {
    ShowLoadingPopup();
    const auto response = co_await The<OrrivantCore>().Post<Pin>(scope, Endpoint::Pin, BaseData{});
    if (!response.Data || response.Data->Content.empty()) co_return ShowErrorPopup();

    OrrivantLog::Log("ORRIVANT", "ShowPin - Using New Popup System");
    const Pin& pin = *response.Data;
    const HyperlinkData dataRequest{HyperlinkUtils::DataRequestMask, pin.DataRequestText, pin.DataRequestUrl};
    MessagePopup::Show(PopupType::Pin, {.Text = pin.Content,
                                        .Links = {PrivacyLink(pin), TermsLink(pin), dataRequest},
                                        .Main = {"@Publisher.Pin.Back"}});
}

}  // namespace

bool ShowTosPopup(const ComplianceTosResponse& tos, std::function<void()> onAccept) {
    return MessagePopup::Show(PopupType::Tos,
                              {.Text = tos.Content,
                               .Links = {PrivacyLink(tos), TermsLink(tos)},
                               .Main = {Or(tos.ConsentTextActionButton, "@Publisher.Accept"), std::move(onAccept)}});
}

bool ShowVppaPopup(const ComplianceTosResponse& vppa, std::function<void()> onAccept) {
    std::string text = vppa.Content;
    if (const std::string_view name = The<Device>().App.Name; !name.empty()) {
        // The double-braced "{{game_name}}" must be replaced before "{game_name}", which it
        // contains. In the other order, an app named Chess would turn "{{game_name}}" into
        // "{Chess}". Without an app name the masks stay in the text.
        for (const char* mask : {"{{name}}", "{{game_name}}", "{game_name}"}) text = ReplaceAll(text, mask, name);
    }
    return MessagePopup::Show(
        PopupType::Vppa,
        {.Text = text, .Main = {Or(vppa.ConsentTextActionButton, "@Publisher.Accept"), std::move(onAccept)}});
}

bool ShowCcpaPopup(const ComplianceCcpaResponse& question, std::function<void(bool)> onAnswer) {
    // Main has a label but no OnTap: the answer goes through OnSubmit, which receives the state of
    // the checkbox.
    return MessagePopup::Show(PopupType::Ccpa, {.Text = question.Content,
                                                .Links = {PrivacyLink(question)},
                                                .Main = {"@Publisher.Ccpa.Save"},
                                                .OnSubmit = std::move(onAnswer)});
}

bool ShowGdprPopup(const ComplianceCcpaResponse& question, std::function<void(bool)> onAnswer) {
    // Both answers need onAnswer, so each lambda captures a copy; moving it into the first would
    // leave the second with nothing reliable to call.
    return MessagePopup::Show(
        PopupType::Gdpr,
        {.Text = question.Content,
         .Links = {PrivacyLink(question)},
         .Main = {Or(question.AgreeTextActionButton, "@Publisher.Gdpr.Agree"), [=] { onAnswer(true); }},
         .Second = {Or(question.DeclineTextActionButton, "@Publisher.Gdpr.Decline"), [=] { onAnswer(false); }},
         .Third = {Or(question.BackToGameTextActionButton, "@Publisher.Gdpr.Cancel")}});
}

bool ShowBlockedPopup(const ComplianceBlockedResponse& blocked, std::function<void()> onAction) {
    return MessagePopup::Show(
        PopupType::Blocked,
        {.Text = blocked.Content, .Note = blocked.WarningText, .Main = {blocked.ButtonText, std::move(onAction)}});
}

void ShowReturningUserPopup(const ComplianceCcpaResponse& notice, std::string action) {
    // The lambda owns the action's text, because the tap comes after this function has returned.
    const auto answer = [action = std::move(action)] { The<OrrivantAndroid>().Receive("UserConsentAction", action); };
    MessagePopup::Show(PopupType::ReturningUser, {.Title = notice.Title,
                                                  .Text = notice.Content,
                                                  .Links = {PrivacyLink(notice)},
                                                  .Main = {notice.BackToGameTextActionButton, answer}});
}

bool ShowForceUpdatePopup(const ForceUpdateConfig& texts, bool isSupportEnabled) {
    // The native dialog gets a built-in text even if a remote one is set, and no support button,
    // whatever isSupportEnabled says.
    const bool isNative = IsNative(PopupType::ForceUpdate);
    MessagePopup* const popup = MessagePopup::Show(
        PopupType::ForceUpdate,
        {.Text = isNative ? "@Publisher.Update.NativeText" : Or(texts.Content, "@Publisher.Update.Text"),
         .Note = "UserID: " + The<OrrivantCore>().UserId(),
         .Main = {Or(texts.ButtonText, "@Publisher.Update.Button"), OpenStorePage},
         .Second = {Or(texts.SupportText, "@Publisher.Update.Support"), OpenSupport, isSupportEnabled && !isNative}});
    // This check must precede the connection, which needs the popup's Life. Bound to that, the
    // handler lasts no longer than the popup does.
    if (!popup) return false;
    // An update restarts the game, so a player who comes back to this run still has the old version.
    The<OrrivantCore>().OnApplicationFocusTrue.Connect(
        popup->Life, [] { OrrivantLog::Log("UpdatePopup", "Update not completed. Keeping popup open"); });
    return true;
}

// The two links keep their places: with an empty tosUrl and a ppUrl that is set, Second is hidden
// and the privacy policy stays in Third.
void ShowAgeBlockedPopup(const std::string& tosUrl, const std::string& ppUrl) {
    MessagePopup::Show(PopupType::AgeBlocked, {.Main = {.OnTap = [] { The<Device>().Quit(); }},
                                               .Second = LinkButton("Terms of Service", tosUrl),
                                               .Third = LinkButton("Privacy Policy", ppUrl)});
}

void ShowLoadingPopup() {
    OrrivantLog::Log("ORRIVANT", "ShowLoading - Using New Popup System");
    MessagePopup::Show(PopupType::Loading, {.Text = "@Publisher.Loading", .TimeoutSeconds = LoadingTimeoutSeconds});
}

void ShowErrorPopup() {
    OrrivantLog::Log("ORRIVANT", "ShowError - Using New Popup System");
    MessagePopup::Show(PopupType::Error, {.Text = "@Publisher.Error.Text"});
}

// While the device stays offline, the core answers the retry with a new popup.
void ShowNetworkOfflinePopup() {
    // The retry uses the same "UserConsentAction" message as the returning user's answer; only the
    // payload "RETRY_CONNECTION" tells the two apart.
    const auto retry = [] { The<OrrivantAndroid>().Receive("UserConsentAction", "RETRY_CONNECTION"); };
    const char* const text =
        IsNative(PopupType::NetworkOffline) ? "@Publisher.Offline.NativeText" : "@Publisher.Offline.Text";
    MessagePopup::Show(PopupType::NetworkOffline, {.Text = text, .Main = {"@Publisher.Offline.Retry", retry}});
}

void ShowCollectiblesPopup(std::string message, std::string buttonLabel) {
    const auto confirm = [] { The<OrrivantAndroid>().Receive("ReceiveCollectibleResponse", "OK"); };
    MessagePopup::Show(PopupType::Collectibles,
                       {.Text = std::move(message), .Main = {std::move(buttonLabel), confirm}});
}

void Orrivant::ShowAlertDialog(std::string title, std::string message) {
    MessagePopup::Show(PopupType::Alert, {.Title = std::move(title), .Text = std::move(message)});
}

// The request runs in the core's scope and not in a popup's, since the loading popup may be gone
// before the response arrives. Forget lets the caller go on without waiting for it.
void Orrivant::ShowComplianceDialog() { PinRequest(The<OrrivantCore>().Life).Forget(); }
