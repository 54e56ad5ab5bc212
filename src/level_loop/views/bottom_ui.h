// The strip of buttons under a level.
#pragma once

#include "base/tasks/signal.h"
#include "ui/game_ui/game_ui_view.h"

// A button that takes its colours and its sound from ThemeConfig::BottomUiButton.
class UiBottomUiButton : public UiView {
public:
    void Describe(Names& names) override { names("Frame", frame)("Icon", icon)("Label", label); }
    void OnEnabled() override;
    void OnRenewed() override;

    void SetInteractable(bool value);

    Signal<> Clicked;

private:
    void Listen();
    void OnTouched(const Touching& touch);
    void ShowLook(bool isPressed);

    Widget frame, icon, label;
    bool isInteractable = true;
};

// The base class of what stands in the strip. Its template holds a UiBottomUiButton.
class BottomUiButton : public UiView {
public:
    void SetEnabled(bool value) { Button().SetInteractable(value); }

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
