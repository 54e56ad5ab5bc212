// A booster's button above the tray. Its template names the booster: "Booster=Compass". The button only requests a use;
// the boosters' systems decide what happens.
#pragma once

#include <vector>

#include "base/tasks/task.h"
#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"

struct BoosterData;
struct BoosterButtonHandler;

enum class BoosterButtonState { Ready, Empty, Video, Running, Blocked };

class BoosterButton : public UiView {
public:
    void Describe(Names& names) override;

    const BoosterData& Data() const { return *data; }
    bool IsShown() const { return Shown; }
    int ShownAmount() const { return Amount; }  // it includes a new booster only after its flight has landed
    BoosterButtonState State() const;

    void RefreshVisibility();
    void SetRewardedVideo(bool isOffered);  // only an empty button offers a video, and only if one can buy its booster

private:
    void OnLinked() override;
    void ListenToVisibility();
    void ListenToAmount();
    void Tap();
    void Refresh();
    void RefreshAmount();
    void Receive();
    void Pulse(float scale, int times, double secondsEach);
    Task<> ReceiveWhenLanded(Scope& waiting);
    bool IsOwnFlight(GameEntity flight) const;
    bool IsInteractable() const;

    Value<std::string> Icon, IconFront;
    Value<int> Amount, Duration;
    Value<bool> Shown, HasAmount, IsEmpty, HasVideo, IsRunning, IsBlocked, HasTooltip;

    const BoosterData* data = nullptr;
    const BoosterButtonHandler* handler = nullptr;
    std::vector<GameEntity> flights;  // those that are still on their way to this button
    Tween pulse;
    Scope receiving{"booster on its way"};
    bool isRewardedVideo = false;
    double lastTap = -1;
};
