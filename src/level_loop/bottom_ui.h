// The strip of buttons under a level.
#pragma once

#include <functional>
#include <map>

#include "ui/game_ui/game_ui_view.h"

class UiBottomUiButton;
struct UiBottomUiButtonStyleContent;

enum class UiBottomUiButtonStyle { BottomUiButton };
using UiButtonClickDelegate = std::function<void(UiBottomUiButton& button)>;

// A button that takes its colours and its sound from the theme. With Themeable=no in the first line of its template, it
// keeps the template's colours and alpha, and only the sound comes from the theme.
class UiBottomUiButton : public UiView {
public:
    void Describe(Names& names) override { names("Frame", frame)("Icon", icon)("HitArea", hitArea)("Label", label); }
    void OnEnabled() override;
    void OnRebuilt() override;
    void OnFrame() override;

    int AddClickListener(UiButtonClickDelegate listener);  // returns the id that removes it
    void RemoveClickListener(int id) { clickListeners.erase(id); }
    void RemoveAllClickListeners() { clickListeners.clear(); }
    bool RespondsToInteraction() const { return IsInteractable && !clickListeners.empty() && Root().IsEnabled(); }

    void SetEnabled(bool value);
    void SetLocalizeTextKey(std::string_view key) { label.SetKey(key); }
    void SetText(std::string_view text) { label.SetText(text); }
    std::string Text() const { return label.Text(); }

    static const UiBottomUiButtonStyleContent& GetStyleContent(UiBottomUiButtonStyle style);

    bool IsInteractable = true;
    UiBottomUiButtonStyle Style = UiBottomUiButtonStyle::BottomUiButton;

private:
    void SetUpWidgets();
    void OnTouched(const TouchEvent& touch);
    void Click();
    void ShowLook(bool isPressed);

    Widget frame, icon, hitArea, label;
    std::map<int, UiButtonClickDelegate> clickListeners;  // by id
    int lastListenerId = 0;
    bool isThemeable = true, isEnabled = true, looksEnabled = true;
};

// The base class of what stands in the strip. Its template holds a UiBottomUiButton.
class BottomUiButton : public UiView {
public:
    void SetEnabled(bool value);

protected:
    UiBottomUiButton& Button() const;
};

// Hidden during the first attempt at a level. It appears after a restart, and while the level has a hint.
class BottomUiView : public DefaultGameUiView {
public:
    bool IsVisible() const override;
    void UpdateVisible() override;

private:
    void OnLinked() override;
    void OnLevelStarted();
    void ShowButtons(bool shown);

    int lastLevel = -1;  // the level number of the previous start
    bool isActive = false;
    Scope fade{"bottom UI fade"};
};
