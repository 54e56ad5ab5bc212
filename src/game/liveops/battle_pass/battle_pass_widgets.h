// The small views that the button, the track and the popups share.
#pragma once

#include "ecs/entity.h"
#include "ecs/subscriptions.h"
#include "engine/tween/tween.h"
#include "ui/texts/durations.h"
#include "ui/views/ui_view.h"

class Registry;
struct BoosterData;

// The time left of a pass or of its booster.
class BattlePassCountdownView : public View {
public:
    void Describe(Names& names) override { names("TimeRemaining", TimeRemaining)("IsUrgent", IsUrgent); }

    void Setup(BattlePassEntity pass);
    void SetupForBooster(BattlePassEntity pass);
    void ShowBoosterTime(BattlePassEntity pass, double seconds);  // at most until the end of the season

private:
    void Show(double seconds, bool isUrgent, DurationFormat format);

    Value<std::string> TimeRemaining;
    Value<bool> IsUrgent{false};
    CountdownText countdown;
    Subscriptions listeners;
};

// The multiplier of the running booster, such as "x2". It is hidden without one.
class BattlePassTokensBoosterTag : public View {
public:
    void Describe(Names& names) override { names("MultiplierText", MultiplierText); }

    // With `forceActive` it shows the booster that is on sale.
    void Setup(BattlePassEntity pass, bool forceActive = false);

private:
    Value<std::string> MultiplierText;
    Subscriptions listeners;
};

// Appears while a booster flies from the track into it, and shows how many the player holds.
class BattlePassBoosterBalanceView : public UiView {
public:
    void Describe(Names& names) override { names("Image", Image)("CountText", CountText); }

    void OnBoosterRewardFlying(const BoosterData& flying);

private:
    void OnLinked() override;
    void OnLanded();

    Value<std::string> Image;
    Value<int> CountText{0};
    const BoosterData* booster = nullptr;
    Tween fade, punch;
};

BattlePassBoosterBalanceView* FindBoosterBalanceView();  // null unless the track is open

// These views, and the overlay that counts the tokens of an award.
void RegisterBattlePassWidgets(Registry& registry);
