/*
 * Shows all the publisher's message popups with one class, whose differences between types are in
 * a table. Register adds one template for each row, and Show finds the row, opens the template and
 * fills it through Initialize. Taps are logged under the row's tag, close the popup unless the row
 * keeps it open, and then run the callback from the content. The row and the content must be set
 * before other methods of the popup use them.
 */
#include "services/publisher/popups/message_popup.h"

#include <algorithm>
#include <clocale>
#include <cwctype>

#include "app/startup/registry.h"
#include "base/text/true_or_false.h"
#include "engine/device/journal.h"
#include "engine/text/tags.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/popups/popup_manager.h"
#include "ui/texts/localization.h"

// What sets one type of popup apart. A null log text means that nothing is logged for that event,
// and an empty NativeDialog that no plugin call is written to the journal.
struct MessagePopupRow {
    PopupType Type;
    const char* LogTag;
    std::string_view NativeDialog = {};  // the plugin's method for the same question
    bool HasCapitalLabels = true;
    bool StaysOpen = false;  // its buttons do not close it
    const char* OpenLog = "Initializing...";
    const char* MainTapLog = nullptr;
    const char* ContentLog = "Content set: ";   // followed by the text
    bool LogsExcerpt = false;                   // only the beginning of the text
    const char* LinkTapLog = "Link clicked: ";  // followed by the address
};

namespace {

using enum PopupType;

// Ccpa and Gdpr have no MainTapLog; if they are given OnSubmit, TapMain logs the choice.
constexpr MessagePopupRow MessagePopupRows[] = {
    {.Type = Tos,
     .LogTag = "TOSPopup",
     .NativeDialog = "showConsent",
     .HasCapitalLabels = false,
     .MainTapLog = "Accept clicked"},
    {.Type = Vppa,
     .LogTag = "VPPAPopup",
     .NativeDialog = "showVppaDialog",
     .MainTapLog = "Accept clicked",
     .LogsExcerpt = true},
    {.Type = Ccpa,
     .LogTag = "CcpaPopup",
     .NativeDialog = "showCcpaDialog",
     .OpenLog = "Initializing personalized ads popup",
     .LinkTapLog = "Privacy policy link clicked: "},
    {.Type = Gdpr,
     .LogTag = "GdprPopup",
     .NativeDialog = "showCcpaDialog",
     .OpenLog = "Initializing GDPR ads consent popup",
     .LinkTapLog = nullptr},
    {.Type = Blocked,
     .LogTag = "BlockedPopup",
     .NativeDialog = "showBlockedDialog",
     .MainTapLog = "Action button clicked",
     .LogsExcerpt = true},
    {.Type = ForceUpdate,
     .LogTag = "UpdatePopup",
     .NativeDialog = "showForceUpdate",
     .StaysOpen = true,
     .OpenLog = "Initializing force update popup...",
     .MainTapLog = "Update button clicked - Opening app store..."},
    {.Type = AgeBlocked,
     .LogTag = "AgeBlockedPopup",
     .StaysOpen = true,
     .OpenLog = "Initializing age blocked popup",
     .MainTapLog = "OK button clicked - quitting application"},
    {.Type = Pin,
     .LogTag = "PINPopup",
     .NativeDialog = "showConsent",
     .OpenLog = "Initializing PIN request",
     .MainTapLog = "Back button clicked"},
    {.Type = PopupType::Error,
     .LogTag = "ErrorPopup",
     .NativeDialog = "showConsent",
     .OpenLog = "Initializing with error message",
     .MainTapLog = "OK button clicked",
     .ContentLog = "Error message set: "},
    {.Type = Alert, .LogTag = "AlertPopup", .NativeDialog = "showAlertDialog"},
    {.Type = ReturningUser, .LogTag = "ReturningUserPopup", .NativeDialog = "showReturningUserDialog"},
    {.Type = NetworkOffline,
     .LogTag = "NetworkOfflinePopup",
     .NativeDialog = "showNetworkOfflineDialog",
     .OpenLog = "Initializing",
     .MainTapLog = "Retry button clicked"},
    {.Type = Collectibles,
     .LogTag = "CollectiblesPopup",
     .NativeDialog = "showCollectibleDialog",
     .HasCapitalLabels = false},
    {.Type = PopupType::Loading, .LogTag = "LoadingPopup", .NativeDialog = "showConsent", .OpenLog = "Showing loading"},
};

// Register and Show both build the name here, so a popup is always opened under the name it was
// registered with.
std::string TemplateOf(PopupType type) { return fmt::format("OrrivantUI {}Popup", NameOf(type)); }

// For all alphabets, and the same in every language.
std::string UpperCase(std::string_view text) {
    // Created once and kept. If the system lacks this locale the pointer is null, and the letters
    // go through the process's current locale.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    TaggedText read;
    read.Read(text, false);
    std::string upper;
    for (const char32_t letter : read.Letters) {
        AddLetter(upper, unicode ? towupper_l(letter, unicode) : std::towupper(letter));
    }
    return upper;
}

}  // namespace

std::string Translated(const std::string& text) {
    const LocalizationService* texts = Maybe<LocalizationService>();
    // Just a text that starts with "@" is looked up, without that sign. An unknown key, or a
    // missing localization service, gives the text back unchanged.
    const std::string* found = texts && text.starts_with('@') ? texts->Texts().Find(text.substr(1)) : nullptr;
    return found ? *found : text;
}

void MessagePopup::Register(Registry& registry) {
    for (const MessagePopupRow& row : MessagePopupRows) registry.AddView<MessagePopup>(TemplateOf(row.Type));
}

MessagePopup* MessagePopup::Show(PopupType type, PopupContent content) {
    const auto* row = std::ranges::find(MessagePopupRows, type, &MessagePopupRow::Type);
    // A type without a row is a mistake of the caller and fails before anything is shown.
    if (row == std::end(MessagePopupRows)) Fail<ArgumentError>("{} is no message popup", NameOf(type));

    // The desktop has no native dialogs, so the same popup plays them.
    OrrivantPopupManager& manager = The<OrrivantPopupManager>();
    if (!row->NativeDialog.empty() && !manager.UseNewPopupSystem(type)) {
        The<Journal>().Write("plugin: {}", row->NativeDialog);
    }
    MessagePopup* const popup = manager.ShowPopup<MessagePopup>(TemplateOf(type));
    // ShowPopup can return null. The content is then dropped, and the caller gets the null.
    if (popup) popup->Initialize(*row, std::move(content));
    return popup;
}

void MessagePopup::CloseIfShown(PopupType type) {
    // The cast gives null both when no popup is shown and when the current one is of another
    // class.
    auto* const popup = dynamic_cast<MessagePopup*>(The<OrrivantPopupManager>().CurrentPopup());
    if (popup && popup->row->Type == type) popup->Close();
}

void MessagePopup::Describe(Names& names) {
    BasePopup::Describe(names);
    names("Primary", Primary)("Secondary", Secondary)("Divider", Divider);
    names("Title", Title)("Content", Content)("Note", Note)("IsChecked", IsChecked)("Check", &MessagePopup::Check);
    names("MainLabel", MainLabel)("Main", &MessagePopup::TapMain);
    names("SecondLabel", SecondLabel)("HasSecond", HasSecond)("Second", &MessagePopup::TapSecond);
    names("ThirdLabel", ThirdLabel)("HasThird", HasThird)("Third", &MessagePopup::TapThird);
}

void MessagePopup::Initialize(const MessagePopupRow& popupRow, PopupContent given) {
    // Comes first, because Log, LabelOf and LogContent below read the row and the content.
    row = &popupRow;
    content = std::move(given);
    Log(row->OpenLog);

    // The text is translated before the links are put in, since the masks are in the translated
    // text. Cleaning comes last and covers what the links added.
    std::string text = Translated(content.Text);
    if (!content.Links.empty()) text = HyperlinkUtils::ProcessHyperlinks(std::move(text), content.Links);
    Content = HyperlinkUtils::CleanText(text);
    LogContent();
    Title = HyperlinkUtils::CleanText(content.Title);
    Note = content.Note;
    if (row->Type == Blocked) Log("Warning set: " + content.Note);

    MainLabel = LabelOf(content.Main);
    // The second label of ForceUpdate keeps its case, although its row has capital labels.
    SecondLabel = LabelOf(content.Second, row->Type != ForceUpdate);
    ThirdLabel = LabelOf(content.Third);
    HasSecond = content.Second.IsShown;
    HasThird = content.Third.IsShown;

    // ApplyStyle sets the colours that BasePopup knows and returns the style, from which the
    // second button's colour is taken here.
    ApplyColor(Secondary, ApplyStyle(row->Type).Layout.ButtonSecondary);
    ListenForLinks();
    if (row->Type == Ccpa) Log("Link interaction setup complete");
    // Zero or less means that the popup does not close by itself.
    if (content.TimeoutSeconds > 0) CloseAfter(content.TimeoutSeconds).Forget();
}

void MessagePopup::LogContent() const {
    if (!content.Links.empty()) return Log("Content set with hyperlinks processed");
    // The precision counts letters, so no letter is cut in half.
    Log(row->ContentLog + (row->LogsExcerpt ? fmt::format("{:.50}...", *Content) : *Content));
}

// A button never stays blank, even if the server sent no label.
std::string MessagePopup::LabelOf(const PopupButton& button, bool mayBeCapitals) const {
    const std::string label = Translated(button.Label.empty() ? "@Publisher.Ok" : button.Label);
    return mayBeCapitals && row->HasCapitalLabels ? UpperCase(label) : label;
}

void MessagePopup::ListenForLinks() {
    const Widget text = Find("contentText");
    // Without links nothing listens to the text, so the scroll view gets its touches as usual.
    if (!text || content.Links.empty()) return;
    linkTaps = text.Touched().Connect([this](const TouchEvent& touch) { OnTextTouched(touch); });
}

void MessagePopup::OnTextTouched(const TouchEvent& touch) {
    constexpr float UnitsPerNotch = 100;
    const Widget text = Find("contentText"), scroller = text.Parent();
    if (touch.Type == TouchEvent::Action::Click) {
        const std::string url = text.LinkAt(touch.Position);
        if (url.empty()) return;
        // A row without a LinkTapLog still opens the link, but does not log it.
        if (row->LinkTapLog) Log(row->LinkTapLog + url);
        return HyperlinkUtils::OpenURL(url);
    }

    // A widget that listens to touches keeps them from the scroll view around it.
    const float hiddenHeight = text.Bounds().Size().Y - scroller.Bounds().Size().Y;
    const bool isDrag = touch.Type == TouchEvent::Action::BeginDrag || touch.Type == TouchEvent::Action::Drag;
    // If the whole text fits there is nothing to scroll, and the return also keeps the division
    // below from a zero height.
    if (hiddenHeight <= 0 || (!isDrag && touch.Type != TouchEvent::Action::Wheel)) return;
    const float up = isDrag ? touch.Movement.Y : -touch.Movement.Y * UnitsPerNotch;
    // The scroll position is a share of the hidden height. With a text of 900 in a view of 600,
    // 300 are hidden, so a drag of 60 lowers the position by 0.2, from 1 to 0.8. The clamp stops
    // it at both ends.
    scroller.SetScroll({0, std::clamp(scroller.Scroll().Y - up / hiddenHeight, 0.0f, 1.0f)});
}

Task<> MessagePopup::CloseAfter(float seconds) {
    // Counts real time, not game time. The popup then closes without running a button's callback,
    // whatever StaysOpen says.
    co_await Seconds(seconds, Time::Real);
    Log(fmt::format("Auto-closing after {} seconds", seconds));
    Log("Closing");
    Close();
}

// Logs the change and nothing more; TapMain reads IsChecked when the choice is submitted.
void MessagePopup::Check(const Act& act) { Log(fmt::format("Checkbox changed to: {}", TrueOrFalse(act.IsOn))); }

void MessagePopup::TapMain() {
    if (row->MainTapLog) Log(row->MainTapLog);
    // With OnSubmit the main button submits the state of the checkbox, and Main.OnTap is not
    // called.
    if (!content.OnSubmit) return Tap(content.Main.OnTap);
    Log(*IsChecked ? "User AGREED to personalized ads" : "User DECLINED personalized ads");
    // Tap runs this after Close, so the popup's content and IsChecked must still be there at that
    // point.
    Tap([this] { content.OnSubmit(IsChecked); });
}

// The popup closes before the callback runs, so that it also closes if that fails, and a popup that the callback opens
// stays.
void MessagePopup::Tap(const std::function<void()>& onTap) {
    // ForceUpdate and AgeBlocked stay open, so their buttons can be tapped again.
    if (!row->StaysOpen) {
        Log("Closing");
        Close();
    }
    if (onTap) onTap();
}

void MessagePopup::Log(const std::string& text) const { OrrivantLog::Log(row->LogTag, text); }
