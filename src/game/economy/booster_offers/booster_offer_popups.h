// The popups that offer a booster. booster_offer.h opens them.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "ui/modals/modal_stage_view.h"

class Registry;
struct ProductData;

// What else a player with too few coins is offered. A section of content/config/Shop.json.
struct BoosterOfferConfig {
    AssetRef<ProductData> FreeRvClaimProduct;  // coins for a video
    std::vector<AssetRef<ProductData>> ProductElements;
};

// Sells the ProductData of its entity for coins.
class BoosterCurrencyOfferPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;

protected:
    void OnLinked() override;
    virtual void OnSetUp() {}

private:
    Value<std::string> BoosterName, BoosterDescription;
    Value<bool> Purchased;
};

// The same offer, followed by other ways to get coins and boosters.
class BoosterOutOfCurrencyPopupView : public BoosterCurrencyOfferPopupView {
public:
    void Describe(Names& names) override;

private:
    void OnSetUp() override;

    Widget ProductParent;
    std::vector<View*> productElementInstances;
};

// One product with its own button. It grants the product, unless the store does.
class BoosterOutOfCurrencyProductElementView : public UiView {
public:
    void Describe(Names& names) override;
    void Setup(const ProductData& product);

    Signal<> Bought;

private:
    Value<std::string> ProductName, ProductDescription, Icon;
    Value<bool> CostsCoins;
};

// Gives the video product of its entity's BoosterData.
class GetFreeBoosterPopupView : public ModalStageView {
public:
    void Describe(Names& names) override { names("Title", Title)("Description", Description); }

private:
    void OnLinked() override;

    Value<std::string> Title, Description;
};

void AddBoosterOfferPopups(Registry& registry);

template <class F>
void Fields(F& f, BoosterOfferConfig& c) {
    f("FreeRvClaimProduct", c.FreeRvClaimProduct);
    f("ProductElements", c.ProductElements);
}
