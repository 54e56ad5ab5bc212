// What is for sale: prices, purchases, and what they open for good.
#include <gtest/gtest.h>

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/map_purchases/map_purchases_config.h"
#include "game/economy/widgets/buy_button.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/products/product_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "services/purchases/billing_on_desk.h"
#include "services/purchases/iap_service.h"
#include "testing/test_game.h"
#include "ui/views/create_view.h"

namespace {

// Runs the whole game up to the main menu and then puts one buy button on the screen. The tests
// tap it through the input and read its label, so they cover the template and the enabled state as
// well as the class. Each test calls Show before it uses Tap or Says, since both need the button
// that Show finds.
class Shop : public testing::Test {
protected:
    Shop() {
        // Set before the first frame runs, so that the game starts with this value.
        The<RemoteValues>().Set("fendral_rewarded_enabled", "true");
        EXPECT_TRUE(game.RunUntil([] { return The<Interface>().FindToTap("Play"); }));
        GoBackHome();
        EXPECT_TRUE(game.RunUntil([] { return The<Interface>().FindToTap("Trovara MainMenu/Play"); }));
        // The config is copied, changed and put back as a whole, because the test of the bought
        // world needs unlocking by purchase to be on.
        MapPurchasesConfig config = Config<MapPurchasesConfig>();
        config.UnlockMapsWithIapEnabled = true;
        The<ConfigCatalog>().Replace(config);
        world = Config<TrovaraConfig>().Worlds[1].Get();
    }

    // Accepts a view that is a BuyButton itself or a popup that contains one. The second of frames
    // beforehand gives the new view time to be built.
    void Show(GameEntity view) {
        Wait(1);
        button = ViewOf<BuyButton>(view);
        if (!button) button = ViewOf<UiView>(view)->FindPart<BuyButton>();
    }

    void Wait(double seconds) {
        // Runs whole frames until at least the given time has passed, so even a very short wait
        // runs one frame.
        for (double t = 0; t < seconds; t += Engine::FrameSeconds) game.Runs.Frame();
    }
    // Presses and releases in separate frames at the button's present place on the screen. The tap
    // goes through the input and not straight to Buy, so a disabled button can refuse it.
    void Tap() {
        const Vec2 at = button->OwnCanvas().ToScreen(button->Root().Centre());
        The<Input>().Press(0, at);
        game.Runs.Frame();
        The<Input>().Release(0, at);
        game.Runs.Frame();
    }
    // Joins the texts of the direct children that are shown and marks a disabled button, as in
    // "100 (off)". Hidden labels are left out.
    std::string Says() const {
        std::string text;
        for (int i = 0; i < button->Root().ChildCount(); ++i) {
            if (button->Root().Child(i).IsShown()) text += button->Root().Child(i).Text();
        }
        return text + (button->IsInteractable() ? "" : " (off)");
    }

    // The folder is declared before the game, which takes its path, so it is created first and
    // removed last. In the same way the tickets come before the price that points at them.
    const TemporaryFolder folder;
    TestGame game{folder.Path};
    const WorldData* world = nullptr;
    BuyButton* button = nullptr;

    const ConsumableCurrencyData tickets{{.Type = ConsumableType::Spring_Ticket, .Icon = {"ticket"}}};
    const BuyCost hundred{.BuyType = BuyType::Currency, .CurrencyData = {"tickets", &tickets}, .CurrencyAmount = 100};
};

TEST_F(Shop, ACurrencyIsSpentOnce) {
    Show(CreateView("BuyButton", OnCanvas{CanvasType::App}));
    int bought = 0, refused = 0;
    button->Bought.Connect(button->Life, [&] { ++bought; });
    button->NotEnoughCurrency.Connect(button->Life, [&] { ++refused; });
    AddConsumable(ConsumableType::Spring_Ticket, 99);
    button->Setup(hundred, "test");
    EXPECT_EQ(Says(), "100 (off)");
    button->OffersMoreCurrency = true;
    // OffersMoreCurrency is a plain field, so setting it redraws nothing. The second Setup makes
    // the button take notice of it.
    button->Setup(hundred, "test");
    EXPECT_EQ(Says(), "Get more");
    Tap();
    EXPECT_EQ(std::pair(bought, refused), std::pair(0, 1));
    EXPECT_EQ(HeldAmount(ConsumableType::Spring_Ticket), 99);

    // 99 and 151 make 250 tickets. The balance change alone must turn the label back to the price,
    // without another Setup.
    AddConsumable(ConsumableType::Spring_Ticket, 151);
    Wait(0.1);
    EXPECT_EQ(Says(), "100");
    Tap();
    // The second tap falls within the 1.5 seconds of the block, so only one price is taken and 150
    // remain. After the wait of 1.6 seconds the next tap buys again and leaves 50.
    Tap();
    EXPECT_EQ(std::pair(bought, HeldAmount(ConsumableType::Spring_Ticket)), std::pair(1, 150));
    Wait(1.6);
    Tap();
    EXPECT_EQ(std::pair(bought, HeldAmount(ConsumableType::Spring_Ticket)), std::pair(2, 50));
}

TEST_F(Shop, APriceMayNameThePopupForPlayersWhoLackTheCurrency) {
    Show(CreateView("BuyButton", OnCanvas{CanvasType::App}));
    BuyCost price = hundred;
    // OffersMoreCurrency stays false here: the popup reference by itself has to keep the button
    // enabled and change its label.
    price.NotEnoughCurrencyPopupAssetRef = {"NoAdsPopup"};
    button->Setup(price, "test");
    EXPECT_EQ(Says(), "Get more");
    Tap();
    Wait(1);
    const std::vector<View*> open = The<Interface>().OpenViews();
    EXPECT_EQ(std::ranges::count(open, "NoAdsPopup", &View::TemplateName), 1);
}

TEST_F(Shop, PricesComeWithTheStore) {
    The<Device>().Network = NetworkKind::None;
    BillingOnDesk desk;
    const Provide<Billing> here{desk};
    // Stands in for the game's store during this test, so that the button meets one that is not
    // yet initialized. The network is off beforehand, because Setup itself tries to initialize the
    // store.
    Provided<IapService> store;
    ProductData product;
    product.Id = "chest";
    product.Price = 4.99;
    store.RegisterProduct(product);
    const GameEntity view = CreateView("BuyButton", OnCanvas{CanvasType::App});
    Show(view);
    button->Setup({.BuyType = BuyType::IAP, .IapProduct = {"chest", &product}}, "test");
    EXPECT_EQ(Says(), "No Internet (off)");
    The<Device>().Network = NetworkKind::Local;
    // The button is not set up again. It learns of the price through the Initialized signal.
    store.Initialize().Forget();
    Wait(0.1);
    EXPECT_EQ(Says(), "$4.99");
    // The button refers to the product and the store, which are locals of this test, so the view
    // is destroyed and given time to go before they are.
    view.Set<Destroyed>(true);
    Wait(1);
}

TEST_F(Shop, AVideoPaysOnlyWhenItWasSeen) {
    Show(CreateView("BuyButton", OnCanvas{CanvasType::App}));
    int bought = 0;
    button->Bought.Connect(button->Life, [&] { ++bought; });
    button->Setup({.BuyType = BuyType::Rv}, "test");
    EXPECT_EQ(Says(), "Free");
    Wait(3);
    // The first video fails to show and must not pay. The answer is then reset, so that the same
    // button can earn its purchase with a second tap.
    The<AdNetworkOnDesk>().SetAnswer("rewarded", "", {SimulatedAnswer::Kind::FailsToShow});
    Tap();
    Wait(2);
    EXPECT_EQ(bought, 0);
    The<AdNetworkOnDesk>().SetAnswer("rewarded", "", {});
    The<Input>().KeyDown("Escape");
    The<Input>().KeyUp("Escape");
    Wait(1);
    Tap();
    Wait(4);
    EXPECT_EQ(bought, 1);
}

TEST_F(Shop, ABoughtWorldStaysOpen) {
    const GameEntity popup = CreateGamePopup("IapUnlockMapPopup", Pooled{}, WorldDataRecord{world});
    Show(popup);
    EXPECT_EQ(Says(), "$2.99");
    EXPECT_FALSE(IsUnlocked(*world));
    // A refused payment must leave the world locked and the popup usable, since the second attempt
    // below taps the same button.
    The<Device>().Replies[Party::Store] = Reply::No;
    Tap();
    Wait(2);
    EXPECT_FALSE(IsUnlocked(*world));
    The<Input>().KeyDown("Escape");
    The<Input>().KeyUp("Escape");
    Wait(1);

    The<Device>().Replies[Party::Store] = Reply::Yes;
    Tap();
    Wait(2);
    EXPECT_TRUE(IsUnlocked(*world));
    EXPECT_EQ(UnlockMethod(*world, ProgressionType::Default), "iap");
    EXPECT_EQ(The<Interface>().OpenViews().front()->TemplateName(), "IapUnlockMapSuccessPopup");
    // The entity of the offer has to be gone, not just covered by the success popup.
    EXPECT_FALSE(popup);
}

}  // namespace
