// A purse: it shows a balance, counts up and down, and draws the currency that flies into it or off it.
#pragma once

#include <list>
#include <optional>
#include <vector>

#include "ecs/subscriptions.h"
#include "engine/canvas/view.h"
#include "engine/draw/quad.h"
#include "engine/tween/tween.h"
#include "game/economy/currencies/currency_flight.h"
#include "game/economy/currencies/currency_label.h"

// The origin for currency that flies out of a widget. Nothing if the widget has gone, as a button may during a video.
std::optional<FlyingCurrencyOrigin> OriginAt(const Widget& widget, double animationDelay = 0);

class CurrencyBalanceLabelViewBase : public View, public CurrencyBalanceLabel {
public:
    bool IsVisibleOnEnable = true;
    bool StayVisibleAfterUse = true;  // otherwise it fades out HideDelay seconds after its last animation
    double HideDelay = 0.5;

    void Describe(Names& names) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { KillActiveAnimations(); }

    void KillActiveAnimations() override;
    void ShowChange(const CurrencyChange& change, std::function<void()> onComplete) override;
    void SetCovered(bool isCovered) override;

    double DisplayedBalance() const { return displayedBalance; }
    void SetDisplayedBalance(double balance);
    // Shows the balance as it was before it changed by `amount`, until the next change is animated.
    void HoldBack(double amount);

private:
    struct RunningFlight {
        CurrencyFlight Particles;
        float Time = 0;
    };

    Tween Animate(const CurrencyChange& change);
    Tween Count();
    Tween Fly(CurrencyFlight particles);
    void DrawFlights();
    void SetVisible(bool visible, bool instantly);
    void Fade(bool instantly);
    void HideWhenIdle();

    Value<std::string> Balance, Icon;
    Widget CurrencyImage, FlyingCurrencyParent;

    double displayedBalance = 0;
    double latestBalance = 0;  // every count ends here, so that a slow animation cannot leave an old balance behind
    double heldBack = 0;
    bool isVisible = true, isCovered = false;
    std::vector<Tween> activeTweens;
    Tween showHideTween, hideCountDown;
    std::list<RunningFlight> flights;
    std::vector<Quad> quads;
    Subscriptions listeners;
};

// A label for any currency.
class GenericCurrencyBalanceLabelView : public CurrencyBalanceLabelViewBase {
public:
    void Setup(const CurrencyData& shown);
    const CurrencyData* GetTargetCurrency() const override { return currency; }

private:
    const CurrencyData* currency = nullptr;
};
