// A tooltip with a title and two messages. Unlike a tip of the interface, it stays until its owner hides it.
#pragma once

#include <string>

#include "engine/canvas/view.h"
#include "engine/tween/ease.h"
#include "engine/tween/tween.h"

// isVisible holds the state last asked for. It turns false as soon as closing starts, while the
// Container stays shown until it has shrunk, so a toggle during closing opens the tooltip again.
class UITooltipView : public View {
public:
    void Describe(Names& names) override {
        names("TitleText", TitleText)("MessageText", MessageText)("SecondaryMessageText", SecondaryMessageText);
        names("Container", Container);
    }

    void Setup(std::string title, std::string message, std::string secondaryMessage) {
        TitleText = std::move(title);
        MessageText = std::move(message);
        SecondaryMessageText = std::move(secondaryMessage);
    }

    void ToggleTooltip() { ShowOrHideTooltip(!isVisible); }

    void ShowOrHideTooltip(bool visible) {
        // Asking for the present state again does not restart the animation.
        if (visible == isVisible) return;
        // Ends a running animation first, so that the end of an earlier closing cannot hide a
        // tooltip that was just reopened. It also keeps the Container shown while it shrinks. As
        // it sets isVisible to true, the wanted state is stored after it.
        SetUIActive(true);
        isVisible = visible;
        Container.SetScale(visible ? 0 : 1);
        animation = The<Tweens>()
                        .To<WidgetScale>(Container, visible ? Vec2{1, 1} : Vec2{}, 0.3)
                        .Curve(visible ? ease::OutBack : ease::InBack)
                        .OnDone([this, visible] { Container.Show(visible); });
    }

    // Shows or hides it at once.
    void SetUIActive(bool active) {
        animation.Kill();
        isVisible = active;
        Container.Show(active);
    }

private:
    Value<std::string> TitleText, MessageText, SecondaryMessageText;
    Widget Container;
    Tween animation;
    bool isVisible = false;
};
