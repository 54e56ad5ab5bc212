// The publisher's popups that consist of a text and up to three buttons. One class and a table serve them all; the
// functions of popups.h fill them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/publisher/popups/base_popup.h"
#include "services/publisher/popups/hyperlink_utils.h"

class Registry;
struct MessagePopupRow;

// All texts may be keys of the text table, as "@Publisher.Ok".
struct PopupButton {
    std::string Label = {};
    std::function<void()> OnTap = {};
    bool IsShown = true;
};

struct PopupContent {
    std::string Title = {};
    std::string Text = {};
    std::vector<HyperlinkData> Links = {};
    std::string Note = {};  // a line below the text: a warning, or the user's id
    PopupButton Main = {}, Second = {}, Third = {};
    std::function<void(bool isChecked)> OnSubmit = {};  // the main button of a popup with a checkbox
    float TimeoutSeconds = 0;                           // if positive, the popup closes by itself
};

class MessagePopup : public BasePopup {
public:
    // Replaces the current popup. Returns null if it cannot be shown.
    static MessagePopup* Show(PopupType type, PopupContent content);
    static void CloseIfShown(PopupType type);
    static void Register(Registry& registry);

    void Describe(Names& names) override;
    void OnRebuilt() override { ListenForLinks(); }

private:
    void Initialize(const MessagePopupRow& row, PopupContent content);
    std::string LabelOf(const PopupButton& button, bool mayBeCapitals = true) const;
    void LogContent() const;
    void ListenForLinks();
    void OnTextTouched(const TouchEvent& touch);
    Task<> CloseAfter(float seconds);

    void TapMain();
    void TapSecond() { Tap(content.Second.OnTap); }
    void TapThird() { Tap(content.Third.OnTap); }
    void Check(const Act& act);
    void Tap(const std::function<void()>& onTap);
    void Log(const std::string& text) const;

    const MessagePopupRow* row = nullptr;
    PopupContent content;
    Connection linkTaps;
    Value<std::string> Title, Content, Note, MainLabel, SecondLabel, ThirdLabel, Secondary;
    Value<bool> HasSecond, HasThird, IsChecked{true};
};

// The text of "@Key" in the player's language; any other text as it is.
std::string Translated(const std::string& text);
