// Bubbles next to what the player has just found. They go after a moment, or with the next touch.
#pragma once

#include "ui/game_ui/game_ui_view.h"

// Its template has the widgets Place, Bubble and Tip.
class FindBubble : public GameUiView {
public:
    void Describe(Names& names) override;

protected:
    // Called for a thing that was tapped, not for one that was collected directly.
    virtual void Show(GameEntity found) = 0;
    void ShowAbove(Vec2 inWorld, float height, double delay);  // the height is in canvas units

    double SecondsAfterCameraMove = 0;  // how long it stays once the camera is sent elsewhere
    Scope WhileShown{"bubble"};

private:
    void OnLinked() override;
    void OnDisabled() override;
    void Hide();
    void Slide(float alpha, Vec2 from, Vec2 to, double delay);

    Widget place, bubble, tip;
};

// Shows the progress of an item's group.
class CollectableGroupProgressPopup : public FindBubble {
public:
    void Describe(Names& names) override;

private:
    void Show(GameEntity found) override;

    Value<std::string> Picture;
    Value<int> Found, Total;
    Value<bool> Complete;
};
