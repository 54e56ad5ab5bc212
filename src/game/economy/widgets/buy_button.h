// A purchase button for any kind of price: free, a video, a currency or real money. Put BuyButton in the template,
// then:
//
//   BuyButton& buy = *Part<BuyButton>();
//   buy.Setup({.BuyType = BuyType::Rv}, "booster_offer");  // the location for analytics
//   buy.Bought.Connect(WhileLinked, [this] { ... });       // grant the goods here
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

    // Whether a free offer is labelled as free instead of "Buy".
    bool SaysFree = true;
    // Keeps the button enabled when the player cannot afford it. A tap then raises NotEnoughCurrency. A price with a
    // NotEnoughCurrencyPopupAssetRef does so too, and a tap opens that popup.
    bool OffersMoreCurrency = false;

    // Runs when a video was watched to its end, before Bought, and also if the button is gone by then.
    std::function<void()> OnVideoRewarded;

    Signal<> Bought, InteractableChanged, NotEnoughCurrency;

private:
    void OnLinked() override;
    bool HasWayToMoreCurrency() const { return OffersMoreCurrency || cost.NotEnoughCurrencyPopupAssetRef; }
    void ShowPrice();
    void Refresh();
    void SetInteractable(bool isInteractable);
    void Buy();
    Task<> BuyInStore(Scope& scope);
    void Succeed();

    BuyCost cost;
    std::string place;
    bool isSetUp = false, isBlocked = false;
    Value<std::string> Look, Icon, Price;
    Value<bool> IsVideo;
};
