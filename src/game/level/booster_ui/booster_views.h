// The overlay of the compass tutorial, and the hourglass's button.
#pragma once

#include <optional>

#include "ui/game_ui/game_ui_view.h"
#include "ui/modals/go_back.h"

// Dims everything but the compass's button, until the player has started the compass.
class CompassTutorialView : public GameUiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

private:
    void OnLinked() override;
    void OnUnlinked() override { backEntry.reset(); }
    void OnTargetButtonClicked();

    Widget veil, circleHighlight, bubble;
    std::optional<GoBackEntry> backEntry;
};

// For popups that open when time has run out. It uses an hourglass, or offers one for a video.
class AddTimeButton : public UiView {
public:
    void Describe(Names& names) override;

    bool IsOnRVMode() const;

    bool AllowRewardView = true;

protected:
    void OnLinked() override;
    void DescribeButton(Names& names);  // all names but SecondsToAdd
    virtual void SetSecondsToAdd();
    virtual void ShowRvAndUseBooster(Widget button);

    Value<int> SecondsToAdd;
    std::string AdFeature = "adventure_mode";  // reported with the video

private:
    void RefreshAmount();
    void AddTime(const Act& act);

    Value<int> Amount;
    Value<bool> OffersVideo;
};
