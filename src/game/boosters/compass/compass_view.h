// The compass on the screen. It is switched off while it does not run, and hidden under popups.
#pragma once

#include "engine/tween/tween.h"
#include "ui/game_ui/game_ui_view.h"

// Turns a widget after another one, with some lag.
struct FollowRotation {
    float SmoothTime = 0.2f;
    float Speed = 0;  // degrees per second

    void Update(const Widget& follower, const Widget& target, float seconds);
};

class CompassView : public GameUiView {
public:
    void Describe(Names& names) override;
    bool IsVisible() const override { return isOpen && GameUiView::IsVisible(); }
    void OnFrame() override;

private:
    void OnLinked() override;
    void Open();
    void Dismiss();
    void SetTarget(GameEntity item);
    void Place();
    float AngleToTarget() const;

    Value<bool> IsPulsing;
    Widget offsetParent, visuals, instrument, needle, rose;
    GameEntity target;
    Tween appearing;
    FollowRotation roseRotation;
    float needleSpeed = 0;  // degrees per second
    float refreshCountdown = 0;
    bool isOpen = false;  // also while it shrinks away
};
