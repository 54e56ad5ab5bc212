// The button that sells, whatever the price is: nothing, a video, a currency or money.
//
//     BuyButton                                              in the template
//
//     BuyButton& buy = *Part<BuyButton>();
//     buy.Setup({.BuyType = BuyType::Rv}, "booster_offer");  the place, for tracking
//     buy.Bought.Connect(WhileLinked, [this] { ... });       gives what was bought
#pragma once

#include <string>

#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "game/model/products/consumable_data.h"
#include "ui/views/ui_view.h"

class BuyButton : public UiView {
public:
    void Describe(Names& names) override;
    void OnEnabled() override;

    void Setup(BuyCost price, std::string location);
    const BuyCost& Cost() const { return cost; }
    bool CanBuy() const;
    bool IsInteractable() const { return Root().IsEnabled(); }

    // What costs nothing says so; otherwise its button says "Buy".
    bool SaysFree = true;
    // Who has too little of the currency may tap all the same, and is offered more of it by the owner.
    bool OffersMoreCurrency = false;

    Signal<> Bought, InteractableChanged, NotEnoughCurrency;

private:
    void OnLinked() override;
    void ShowPrice();
    void Refresh();
    void SetInteractable(bool isInteractable);
    void Buy();
    Task<> WatchVideo(Scope& scope);
    Task<> BuyInStore(Scope& scope);
    void Succeed();

    BuyCost cost;
    std::string place;
    bool isSetUp = false, isBlocked = false;
    Value<std::string> Look, Icon, Price;
    Value<bool> IsVideo;
};
