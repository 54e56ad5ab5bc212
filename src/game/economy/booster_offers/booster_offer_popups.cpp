/*
 * Fills the popups that sell or give a booster, and pays out what was bought in them. Each popup
 * reads the records on its linked entity when it is linked, and closes at once if they do not lead
 * to a product. The popup for too few coins builds on the normal offer: the base class sets up the
 * booster and its coin button, then calls OnSetUp, which adds other products and free coins.
 * Rewards are granted in the callbacks of the buttons, and popups opened on a map close with it.
 */
#include "game/economy/booster_offers/booster_offer_popups.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/script/script_player.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/inventory_records.h"
#include "game/economy/products/free_coins_button.h"
#include "game/economy/products/free_coins_limit.h"
#include "game/economy/products/products.h"
#include "game/economy/widgets/buy_button.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/map/map_exit.h"
#include "game/model/products/boosters.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "services/ads/ad_service.h"

namespace {

const Logger logger{"BoosterOffer"};

// Names the place of a purchase or video in the popup for too few coins. The product buttons and
// the free coins share it.
const std::string OutOfCurrencyLocation = "booster_outofcurrency";

void CloseWithMap(Subscriptions& listeners, GameEntity popup) {
    // The entity is held by value and checked first, because it may be gone by the time the map
    // ends. Marking it as destroyed takes the popup away.
    OnMapExit(listeners, [popup] {
        if (popup) popup.Set<Destroyed>(true);
    });
}

// A booster that the player has not met yet has no button, so it could not be used.
bool HasOnlyUnlockedRewards(const ProductData& product) {
    // A product without rewards passes, since there is nothing locked in it.
    return std::ranges::all_of(product.Rewards,
                               [](const ProductReward& line) { return IsUnlocked(line.RewardData->Type()); });
}

bool OfferCommand(ScriptCall& call) {
    ConsumableType type{};
    // A word that names no consumable and a consumable that is no booster both give null, and so
    // the same error.
    const BoosterData* booster =
        FromText(TypeOf<ConsumableType>(), &type, call.Word(0, "the booster")) ? FindBooster(type) : nullptr;
    if (!booster) Fail("there is no booster '{}'", call.Word(0, "the booster"));
    // Any second word other than "video" opens the offer for coins.
    if (call.Word(1, "coins or video") == "video") {
        GetFreeBoosterPopupViewService::ShowPopupView(*booster);
    } else {
        OfferBooster(*booster);
    }
    return true;
}

DebugPage OffersPage() {
    const auto show = [] {
        if (const BoosterData* hourglass = FindBooster(ConsumableType::Hourglass)) {
            GetFreeBoosterPopupViewService::ShowPopupView(*hourglass);
        }
    };
    return {"Shop", {{.Name = "ShowGetFreeBoosterPopupView", .Run = show, .ClosesPanel = true}}};
}

}  // namespace

void BoosterCurrencyOfferPopupView::Describe(Names& names) {
    names("BoosterName", BoosterName)("BoosterDescription", BoosterDescription)("Purchased", Purchased);
}

// OnSetUp comes last, so that a derived popup can add to a coin button that is already set up.
void BoosterCurrencyOfferPopupView::OnLinked() {
    const GameEntity popup = LinkedEntity();
    if (!popup.Has<BoosterDataRecord>() || !popup.Has<ProductDataRecord>()) {
        logger.Error("no booster data and/or product data assigned");
        return Close();
    }
    CloseWithMap(Listeners, popup);
    const BoosterData& booster = *popup.Get<BoosterDataRecord>().Value;
    // The callback of the button keeps this reference, so the product has to outlive the popup.
    // The record only points to it.
    const ProductData& product = *popup.Get<ProductDataRecord>().Value;
    BoosterName = "@" + booster.Name;
    BoosterDescription = GetFilledDescription(booster);
    Purchased = false;

    if (product.Rewards.size() > 1) logger.Warn("multiple rewards assigned. only displaying first one");
    // A product without rewards gives an empty row. The amount comes from the first reward, but
    // the icon is always that of the booster.
    RewardRow cell = product.Rewards.empty() ? RewardRow{} : RowOf(product.Rewards.front());
    cell.Icon = booster.Icon.Key;
    Part<BoosterItem>()->Setup(std::move(cell));

    const auto request = CurrencyTransactionRequest::Tracked("booster_shop");
    // The callback runs once the purchase has succeeded, so it grants the product and takes no
    // coins itself. The stock of 1 allows a single sale for each setup.
    SetupTrvCurrency(*Part<CurrencyPurchaseButtonView>(), product.CurrencyCost, request)
        .SetLimitedStock(1)
        .SetOnPurchaseSuccess([this, &product] {
            Purchased = true;
            Grant(product);
            Close();
        });
    OnSetUp();
}

void BoosterOutOfCurrencyPopupView::Describe(Names& names) {
    BoosterCurrencyOfferPopupView::Describe(names);
    names("ProductParent", ProductParent);
}

void BoosterOutOfCurrencyPopupView::OnSetUp() {
    const BoosterOfferConfig& config = Config<BoosterOfferConfig>();
    // The base class has already set the price and the success callback on this button. A player
    // who opens this popup has too few coins, so a tap on it usually ends here, with the tooltip.
    Part<CurrencyPurchaseButtonView>()->SetOnPurchaseFailed([this] { Part<CurrencyPurchaseButtonTooltip>()->Show(); });

    // The list is emptied before the old elements end, so it holds no ended view, and a popup that
    // is linked again does not show its products twice.
    for (View* element : std::exchange(productElementInstances, {})) OwnCanvas().End(*element);
    for (const AssetRef<ProductData>& product : config.ProductElements) {
        if (!product->IsEnabled || !HasOnlyUnlockedRewards(*product)) continue;
        auto& element = OwnCanvas().Make<BoosterOutOfCurrencyProductElementView>(
            "BoosterOutOfCurrencyProductElementView", ProductParent);
        productElementInstances.push_back(&element);
        // Linking has to come before Setup, which connects to the buy button for as long as the
        // element is linked.
        element.Link(LinkedEntity());
        element.Setup(*product);
        element.Bought.Connect(WhileLinked, [this] { Close(); });  // so that the booster is seen to reach its button
    }

    // Coins that need no video would have no end, so they share the limit of the store, which offers the same.
    const ShopConfig& shop = Config<ShopConfig>();
    // The limit is shared only if both hold: videos pay without being shown, and the store has a
    // limit at all. Where a real video is shown, this popup neither checks the count nor adds to
    // it.
    const bool sharesLimit = The<AdService>().PaysVideosAtOnce() && ShopService::IsRvCoinLimitEnabled();
    // Has to come before the count is read, both for the decision here and for the number left
    // below, so that neither uses a count that was due to be reset.
    ShopService::TryResetTotalFreeCoinsRvWatched();
    const bool isOffered = config.FreeRvClaimProduct && (!sharesLimit || ShopService::CanWatchFreeCoinsRv());
    auto& freeCoins = *Part<TrovaraRvCurrencyClaimButtonView>();
    freeCoins.SetShown(isOffered);
    if (!isOffered) return;
    freeCoins.ShowConfirmationPopup = shop.CloseCurrencyBoosterPopupAfterRv;
    if (sharesLimit) {
        // With a limit of 1 and none watched, 1 is left. It cannot be 0 or less as long as
        // CanWatchFreeCoinsRv refuses at the limit. The callback counts the claim for the store
        // too.
        const int left = shop.MaxAmountOfAvailableFreeCoinsRvWatch - ShopService::GetTotalFreeCoinsRvWatched();
        freeCoins.Setup(*config.FreeRvClaimProduct, OutOfCurrencyLocation, left, ShopService::OnFreeCoinsRvWatch);
    } else {
        freeCoins.Setup(*config.FreeRvClaimProduct, OutOfCurrencyLocation);
    }
    // Without the switch the popup stays open after a claim, and the player can go on to claim
    // again or to buy.
    freeCoins.OnClaimed.Connect(WhileLinked, [this] {
        if (Config<ShopConfig>().CloseCurrencyBoosterPopupAfterRv) Close();
    });
}

void BoosterOutOfCurrencyProductElementView::Describe(Names& names) {
    names("ProductName", ProductName)("ProductDescription", ProductDescription)("Icon", Icon)("CostsCoins", CostsCoins);
}

// Shows the product and gives it one of two buttons. A price in coins uses the currency button,
// and this view grants the product. Anything else uses BuyButton, where a purchase with real money
// is granted by the store and a video is paid by the callback. All of them raise Bought, which
// closes the popup.
void BoosterOutOfCurrencyProductElementView::Setup(const ProductData& product) {
    ProductName = "@" + product.ItemName;
    ProductDescription = product.Description.empty() ? "" : "@" + product.Description;
    // A product that holds a single thing is shown by its icon alone.
    const bool isSingle = product.Rewards.size() == 1 && product.Rewards.front().Amount == 1;
    // A product with several rewards, or with one reward of 2 or more, has no icon of its own and
    // relies on its reward views.
    Icon = isSingle ? product.Icon.Key : "";
    Part<RewardViews>()->SpawnRewardViews(product);

    CostsCoins = product.BuyMethod == ProductBuyMethod::Currency;
    if (*CostsCoins) {
        const auto request = CurrencyTransactionRequest::Tracked(OutOfCurrencyLocation);
        SetupTrvCurrency(*Part<CurrencyPurchaseButtonView>(), product.CurrencyCost, request)
            .SetLimitedStock(1)
            .SetOnPurchaseSuccess([this, &product] {
                Grant(product);
                Bought.Raise();
            });
        return;
    }
    BuyButton& buy = *Part<BuyButton>();
    // Every method that is neither coins nor real money is treated as a video.
    const BuyType type = product.BuyMethod == ProductBuyMethod::Fiat ? BuyType::IAP : BuyType::Rv;
    buy.Setup({.BuyType = type, .IapProduct = {product.Id, &product}}, OutOfCurrencyLocation);
    buy.OnVideoRewarded = [&product] { ClaimReward(product, OutOfCurrencyLocation); };
    buy.Bought.Connect(WhileLinked, [this] { Bought.Raise(); });
}

// Needs a booster on the entity and a video product for that booster. Without either it closes
// before anything is shown.
void GetFreeBoosterPopupView::OnLinked() {
    const auto* record = LinkedEntity().Find<BoosterDataRecord>();
    const ProductData* product = record ? ProductOf(*record->Value, BoosterProductType::RV) : nullptr;
    if (!product) return Close();
    CloseWithMap(Listeners, LinkedEntity());
    Title = "@" + product->ItemName;
    Description = GetFilledDescription(*record->Value);
    Part<RewardViews>()->SpawnRewardViews(*product);

    constexpr const char* Location = "get_free_booster_popup";
    BuyButton& buy = *Part<BuyButton>();
    buy.Setup({.BuyType = BuyType::Rv}, Location);
    // Holds the product and not the view, so the reward is paid even if the popup has closed with
    // its map during the video. Only the closing below depends on the link.
    buy.OnVideoRewarded = [product] { ClaimReward(*product, Location); };
    buy.Bought.Connect(WhileLinked, [this] { Close(); });
}

void AddBoosterOfferPopups(Registry& registry) {
    registry.AddConfig<BoosterOfferConfig>("Shop");
    registry.AddView<BoosterCurrencyOfferPopupView>();
    registry.AddView<BoosterOutOfCurrencyPopupView>();
    registry.AddView<BoosterOutOfCurrencyProductElementView>();
    // Has to be the name that ShowPopupView opens, which differs from the name of the class.
    registry.AddView<GetFreeBoosterPopupView>("GetFreeBoosterPopup");
    registry.AddCommand("offer-booster", OfferCommand);
    registry.AddDebugPage(OffersPage);
}
