/*
 * Checks which popup OfferBooster opens for a given balance and booster. The popups are told apart
 * by the keys that the test puts into the shop config, read back from the Asset of the new entity.
 * The last lines use the offer that the table leaves open.
 */
#include "game/economy/booster_offers/booster_offer.h"

#include "app/config/test_config.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "game/model/progression/test_worlds.h"
#include "ui/views/view_records.h"

class BoosterOfferTest : public TestWorlds {
protected:
    TestConfig<CurrencyConfig> currencyConfig;
    Provide<Store> storeHere{*store};
    CurrencyData currency;
    CurrenciesService currencies;
    Provide<CurrenciesService> currenciesHere{currencies};
    // The keys are short names made up for the test, so "Buy" and "TooFew" show which branch was
    // taken.
    ShopConfig shop{.BoosterCurrencyOfferPopupViewRef = {"Buy"}, .OutOfCurrencyOfferPopupRef = {"TooFew"}};
    Provide<const ShopConfig> shopHere{shop};
    ProductData coins;
};

TEST_F(BoosterOfferTest, SuitsThePlayersCoins) {
    coins.BuyMethod = ProductBuyMethod::Currency;
    coins.CurrencyCost = 50;
    currencyConfig.Currency = {"Coins", &currency};
    // The lantern gets no products, so it cannot be bought for coins and leads to the store.
    BoosterData compass, lantern;
    compass.Type = ConsumableType::Compass;
    compass.Products = {{BoosterProductType::Currency, {{"coins", &coins}}}};
    struct Case {
        const char* Name;
        const BoosterData& Booster;
        bool HasCurrency;
        int Coins;
        const char* Popup;
    };
    // The case that opens "Buy" has to be last. While that popup is open, further offers return a
    // null entity, whereas the store and "TooFew" do not block them.
    const Case cases[] = {
        {"without coins in the game", compass, false, 90, "StorePopup"},
        {"not sold for coins", lantern, true, 90, "StorePopup"},
        {"too few", compass, true, 49, "TooFew"},
        {"exactly enough", compass, true, 50, "Buy"},
    };
    for (const Case& c : cases) {
        currencyConfig.IsCurrencyEnabled = c.HasCurrency;
        currencies.SetBalance(c.Coins, currency);
        const GameEntity offer = OfferBooster(c.Booster);
        ASSERT_TRUE(offer) << c.Name;
        EXPECT_EQ(offer.Get<Asset>().Value, c.Popup) << c.Name;
    }

    EXPECT_FALSE(OfferBooster(compass)) << "one offer at a time";
    // The shop page is chosen before open offers are looked at, so it opens although "Buy" is
    // still there.
    shop.ShouldShowShopPageWhenOutOfBooster = true;
    EXPECT_EQ(OfferBooster(compass).Get<Asset>().Value, "StorePopup");
    EXPECT_EQ(contexts.Game.Get<ShopRequestedFromBoosterButton>().Value, ConsumableType::Compass);
}
