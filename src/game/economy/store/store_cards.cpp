/*
 * Fills the product cards of the store and the small shops, and takes a tap through to a popup, a
 * grant or the checkout. Setup on a card leads to Show, which keeps a pointer to the product and
 * ends in the virtual Refresh. Refresh runs again when the card is enabled, when the purchase
 * service is initialized and when a countdown ends, so it has to be repeatable. The virtual
 * Purchase takes the tap, except on the booster card, whose own currency button does. The cards
 * hold product data by pointer, so it must outlive them.
 */
#include "game/economy/store/store_cards.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/products/free_coins_limit.h"
#include "game/economy/products/prices.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/store/store_content.h"
#include "game/economy/store/store_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/shop_config.h"
#include "services/ads/paid_video.h"
#include "services/purchases/iap_service.h"
#include "ui/texts/localization.h"

namespace {

const Logger logger{"Store"};

// An empty key stays empty, so a product without a text does not end up with a lone "@" in its
// label.
std::string TextOf(const std::string& key) { return key.empty() ? key : "@" + key; }

// This one goes by the C++ type of the product and the next by its content type, so the two are
// independent of each other.
bool IsTimedNoAds(const ProductData& product) { return dynamic_cast<const RemoveAdsForXDaysProductData*>(&product); }
bool IsNoAdsBundle(const ProductData& product) { return product.ContentType() == ProductContentType::NoAdsBundle; }

// The result points into product.Rewards and is valid only as long as that vector is left
// unchanged. It is null if no reward is of the kind.
template <class Kind>
const ProductReward* FirstReward(const ProductData& product) {
    const auto line = std::ranges::find_if(
        product.Rewards, [](const ProductReward& reward) { return IsRewardType<Kind>(reward.RewardData.Get()); });
    return line == product.Rewards.end() ? nullptr : &*line;
}

// "1,000" for a pack of coins, "×5" for one of boosters, and nothing for a bundle.
std::string AmountText(const ProductData& product) {
    // An empty list also leaves here, which keeps front() below valid.
    if (product.Rewards.size() != 1) return {};
    const ProductReward& line = product.Rewards.front();
    const auto* coins = RewardAs<CurrencyRewardData>(line.RewardData.Get());
    return coins ? DisplayedAmount(*coins->CurrencyData, *line.Amount) : RowOf(line).Amount;
}

// Sells a booster for a game currency. The base Refresh returns early for such a product, so price
// and payment belong to the CurrencyPurchaseButtonView inside the card, and Describe binds no
// Purchase.
class SingleBoostsStoreProductView : public BaseStoreProductView {
public:
    void Setup(const StoreContentSectionData& section, const ProductData& data, std::string entryPoint) override {
        const ProductReward* line = FirstReward<BoosterRewardData>(data);
        // Both checks come before the base Setup. A new card that fails one keeps a null product,
        // and OnEnabled then leaves it alone.
        if (data.BuyMethod != ProductBuyMethod::Currency || !data.CurrencyData) {
            return logger.Error("SingleBoostsStoreProductView: product data should have a Currency BuyMethod");
        }
        if (!line) return;
        BaseStoreProductView::Setup(section, data, std::move(entryPoint));
        // A booster type named Compass gives "booster_compass".
        const std::string details = "booster_" + LowerCase(NameOf(line->RewardData->Type()));
        constexpr float ButtonHeight = 98;  // as on the other tiles
        Part<CurrencyPurchaseButtonView>()->Root().SetSize({-1, ButtonHeight});
        Part<CurrencyPurchaseButtonView>()->Setup(
            {.CurrencyData = data.CurrencyData.Get(),
             .Cost = static_cast<double>(*data.CurrencyCost),
             .TransactionRequest = CurrencyTransactionRequest::Tracked(location, {}, details),
             .OnPurchaseSuccess = [this, line] { OnPurchaseSuccess(*line); }});
    }

    void Describe(Names& names) override {
        names("Name", Name)("NameColor", NameColor)("Icon", Icon)("Amount", Amount);
    }

private:
    // FirstReward chose this line as a booster reward, which is why the cast below is used without
    // a null test. The inventory is filled first; the flight only shows what has already been
    // added.
    void OnPurchaseSuccess(const ProductReward& line) {
        AddToInventory(line, location);
        const ConsumableData& booster = *RewardAs<BoosterRewardData>(line.RewardData.Get())->Consumable();
        const std::string counter = fmt::format("UI_Target_Store_{}", NameOf(booster.Type));
        FlyingElementInfo flight = FlyingConsumable(booster);
        flight.Start = Find("ProductIcon");
        flight.TargetElementId = counter;
        SpawnFlyingConsumable(booster, std::move(flight), counter);
    }
};

// The common part of the two free coin cards. The tap is bound as "Claim", and because Purchase is
// virtual it reaches the version of the derived class.
class FreeCoinsCardView : public BaseStoreProductView {
public:
    void Describe(Names& names) override {
        names("Name", Name)("NameColor", NameColor)("Icon", Icon)("Amount", Amount);
        names("CanBuy", CanBuy)("TimeLeft", TimeLeft)("Claim", &FreeCoinsCardView::Purchase);
    }
};

class DailyFreeCoinsShopView : public FreeCoinsCardView {
public:
    void Refresh() override {
        CanBuy = IsDailyFreeCoinGiftReadyOnStore();
        // A ready gift passes an empty optional, which clears the timer. Otherwise the end of the
        // countdown calls Refresh, and that turns CanBuy on.
        CountDown(*CanBuy ? std::optional<TimeSpan>() : GetTimeUntilNextCoinGiftCollection(),
                  DurationFormat::OfferButton);
    }

private:
    void Purchase() override {
        // CanBuy dates from the last Refresh, so the tap asks again before it grants anything.
        if (!IsDailyFreeCoinGiftReadyOnStore()) return;
        GrantRewards(product->Rewards, "daily_free_coin", 1, OriginAt(Root()));
        // The gift must be marked as collected before the two refreshes below, since the card's
        // Refresh reads that state again and starts the next countdown.
        OnDailyCoinGiftCollected();
        RefreshUiSlots();  // the Store tab marks a waiting gift
        Refresh();
    }
};

class FreeCoinsRvShopView : public FreeCoinsCardView {
public:
    void Describe(Names& names) override {
        FreeCoinsCardView::Describe(names);
        names("Limit", Limit);
    }

    void Refresh() override {
        using namespace ShopService;
        // A reset that is due has to come first, because the permission, the countdown and the
        // count below all depend on the number watched.
        TryResetTotalFreeCoinsRvWatched();
        CanBuy = CanWatchFreeCoinsRv();
        CountDown(*CanBuy ? std::optional<TimeSpan>() : GetFreeCoinsRvResetTimeSpan(), DurationFormat::OfferButton);
        const int most = Config<ShopConfig>().MaxAmountOfAvailableFreeCoinsRvWatch;
        // With 2 videos watched of 5 this reads "2/5"; without a limit it is empty.
        Limit = IsRvCoinLimitEnabled() ? fmt::format("{0}/{1}", GetTotalFreeCoinsRvWatched(), most) : "";
    }

private:
    void Purchase() override {
        if (!ShopService::CanWatchFreeCoinsRv()) return;
        const std::string place = "store_free_coins";
        // The grant captures the product, the place and the origin by value and does not use the
        // card, so it does not depend on the card outlasting the video. The origin is taken now,
        // at the tap.
        const auto pay = [product = product, place, from = OriginAt(Root())] {
            GrantRewards(product->Rewards, place, 1, from);
            ShopService::OnFreeCoinsRvWatch();
        };
        PayForVideo(*this, {"currency_claim", place, ""}, Root(), pay, [](FreeCoinsRvShopView& card, bool isEarned) {
            if (isEarned) card.Refresh();
        });
    }

    Value<std::string> Limit;
};

}  // namespace

// Show also fills Amount, but it is not bound here. BaseStoreProductView adds it, while a
// StoreItemView does not offer it to its template.
void ProductCardView::Describe(Names& names) {
    names("Name", Name)("NameColor", NameColor)("Description", Description)("Icon", Icon);
    names("IconScale", IconScale)("RewardIcon", RewardIcon)("CustomBackground", CustomBackground)("HasFlare", HasFlare);
    names("Price", Price)("OriginalPrice", OriginalPrice)("Discount", Discount)("CanBuy", CanBuy);
    names("Sticker", Sticker)("IsNew", IsNew)("OneTimeOnly", OneTimeOnly)("TimeLeft", TimeLeft);
    names("Rewards", Rewards)("Purchase", &ProductCardView::Purchase);
}

void ProductCardView::OnEnabled() {
    // A card can be enabled before its Setup, and Refresh dereferences the product without a test.
    if (product) Refresh();
}

void ProductCardView::OnFrame() {
    if (!countdownEnd) return;
    const TimeSpan left = *countdownEnd - DeviceTimeUtc();
    // Refresh is expected to call CountDown again, which drops the past end or sets a new one. A
    // Refresh that did not would be called again on every frame.
    if (left <= TimeSpan{}) return Refresh();
    if (auto text = countdown.Changed(left, countdownStyle)) TimeLeft = std::move(*text);
}

// Starts, restarts or stops the timer. It stores an end time instead of the remaining time, so
// OnFrame can work out what is left from the clock, however many frames were skipped.
void ProductCardView::CountDown(std::optional<TimeSpan> left, DurationFormat style) {
    countdownEnd.reset();
    // A fresh CountdownText forgets the last text shown, so the first call to Changed is not
    // compared with the previous countdown.
    countdown = {};
    countdownStyle = style;
    // An empty optional is not greater than any value, so no time, zero and a negative time all
    // leave the timer off and the text empty.
    if (left > TimeSpan{}) countdownEnd = DeviceTimeUtc() + *left;
    TimeLeft = countdownEnd ? countdown.Changed(*left, style).value_or("") : "";
}

void ProductCardView::Show(const ProductData& shown, std::string entryPoint, const ProductDisplayData* display) {
    // The product is null only on the first Show, so a card that is set up again does not connect
    // a second time.
    if (!product) The<IapService>().Initialized.Connect(Life, [this] { Refresh(); });
    product = &shown;
    location = entryPoint.empty() ? StoreScreenLocation : std::move(entryPoint);
    Name = TextOf(shown.ItemName);
    Description = TextOf(shown.AdditionalInfo.empty() ? shown.Description : shown.AdditionalInfo);
    Amount = AmountText(shown);
    Icon = shown.Icon.Key;
    IsNew = shown.EnableNewIcon;
    OneTimeOnly = shown.OneTimeOnly;
    // Display data passed by the caller wins over the product's own. If there is neither, the
    // colours and rewards stay as they were.
    if (!display) display = shown.ProductDisplayData.Get();
    if (display) {
        ShowColors(*display);
        ShowRewards(shown, *display);
    }
    // This comes last because Refresh needs the product and may replace the rewards just shown
    // with those of a discounted bundle.
    Refresh();
}

// Only a banner has these widgets and a large background; a tile keeps the colours of the theme.
void ProductCardView::ShowColors(const ProductDisplayData& display) {
    const Widget background = Find("BannerBackground");
    const AssetRef<Picture>& picture = background ? display.BigBackgroundRef : display.SmallBackgroundRef;
    CustomBackground = display.HasCustomBackground ? picture.Key : "";
    if (display.HasCustomBackgroundColor) {
        backgroundColors.Keys = {{0, display.BackgroundColorBottom}, {1, display.BackgroundColorTop}};
    } else {
        // The same colour at both ends gives a flat fill, as does the footer below.
        backgroundColors.Keys = {{0, display.BannerTopColor}, {1, display.BannerTopColor}};
    }
    footerColors.Keys = {{0, display.BannerBottomColor}, {1, display.BannerBottomColor}};
    // The gradients are passed by address. They are members, so the address stays valid for the
    // life of the card.
    background.SetGradient(&backgroundColors);
    Find("Footer").SetGradient(&footerColors);
    NameColor = background ? ToText(display.TypeLabelColor) : "ink";
}

// The removal of ads gets no cell, because the product's picture or its text says it.
void ProductCardView::ShowRewards(const ProductData& sold, const ProductDisplayData& display) {
    RewardIcon = display.OverrideRewardIcon ? display.RewardIconOverrideRef.Key : "";
    // Works on a copy, since the product's own list is shared data and is also what gets granted.
    std::vector<ProductReward> lines = sold.Rewards;
    std::erase_if(lines, [](const ProductReward& line) { return !line.RewardData->ShowsAmount(); });
    // The lines are cleared instead of returning early, so that Show below also removes the cells
    // of an earlier product.
    if (IsTimedNoAds(sold) || display.OverrideRewardIcon) lines.clear();
    if (Find("Rewards")) Rewards.Show(RowsOf(lines, {sold.ContentType()}));
}

void ProductCardView::Refresh() {
    // For other buy methods the price, the timer and CanBuy are left to the derived class or to
    // the card's own button.
    if (product->BuyMethod != ProductBuyMethod::Fiat) return;
    const IapService& store = The<IapService>();
    // From here on `sold` supplies the price and the discount, while `product` still decides the
    // time left.
    const ProductData* sold = product;
    if (path.BundleOpensNoAdsPopup && IsNoAdsBundle(*product)) {
        // The popup sells the discounted bundle if there is one, and that may hold other rewards.
        if (const ProductData* discounted = NoAdsBundleService::TryGetDiscountedNoAdsBundleProduct()) sold = discounted;
        if (sold->ProductDisplayData) ShowRewards(*sold, *sold->ProductDisplayData);
    }
    const auto priceOf = [&](const ProductData& item) {
        return store.IsInitialized() ? store.GetProductPrice(item) : std::string(UnknownPrice);
    };
    Price = priceOf(*sold);
    // Without a percentage both the old price and the discount text become empty, which also
    // clears them after a discount has ended.
    const std::optional<int> percent =
        sold->HasDiscount() ? DiscountPercent(*sold->DiscountOriginalProduct, *sold) : std::nullopt;
    OriginalPrice = percent ? priceOf(*sold->DiscountOriginalProduct) : "";
    Discount = percent ? FormatText(Localized("Offer.PercentageOff"), {std::int64_t{*percent}}) : "";

    std::optional<TimeSpan> left;
    if (product->OneTimeOnly) left = StarterPackTimeLeft();
    if (IsTimedNoAds(*product)) left = NoAdsService::TimeLeftWithoutAds();
    CountDown(left, DurationFormat::StarterPackPopup);
    // This tests whether a time is present, not how long it is. The starter pack's time never
    // blocks the purchase.
    CanBuy = !(IsTimedNoAds(*product) && left);  // a new period would only replace the running one
}

// The order matters: a bundle goes to its popup first, then comes the upsell, then the popup for
// timed removal of ads. Each of these returns before OnPurchaseStart, so that hook runs only when
// the checkout really begins.
void ProductCardView::Purchase() {
    if (!product) return;
    if (path.BundleOpensNoAdsPopup && IsNoAdsBundle(*product)) return NoAdsPopupService::ShowNoAdsPopupView();
    if (StoreService::ShouldShowUpsellPopupForProduct(*product)) {
        Game().Create(RequestShowUpsellPopup{product});
        return;
    }
    if (path.TimedOpensNoAdsPopup && IsTimedNoAds(*product)) return NoAdsPopupService::ShowNoAdsPopupView();
    OnPurchaseStart();
    const std::string level = path.NamesLevel ? GetTrovaraMapDetails() : "";
    // A level text "a" and the location "store_screen" give "a_store_screen"; with no level text
    // the location stands alone. The task is not awaited, so its outcome is not handled here.
    The<IapService>().PurchaseProduct(*product, {level.empty() ? location : level + "_" + location}).Forget();
}

void BaseStoreProductView::Describe(Names& names) {
    ProductCardView::Describe(names);
    names("Amount", Amount);
}

void BaseStoreProductView::Setup(const StoreContentSectionData& section, const ProductData& data,
                                 std::string entryPoint) {
    // Show must come first, because it sets the name colour and gradients from the display data
    // and the section then overrides them.
    Show(data, std::move(entryPoint));
    NameColor = section.ProductsNameColor;
    IconScale = data.ShopIconSizeMultiplier;
    Sticker = data.MostPopular ? "@Store.BestValue" : "";
    if (!section.ProductsBgColor.Keys.empty()) {
        const Widget banner = Find("BannerBackground");
        (banner ? banner : Root()).SetGradient(&section.ProductsBgColor);
    }
    if (!section.ProductsFooterColor.Keys.empty()) {
        Find("Footer").SetGradient(&section.ProductsFooterColor, section.ProductFooterGradientAngle);
    }
}

void StoreItemView::Setup(const ProductData& data, std::string entryPoint, const ProductDisplayData* display,
                          bool useSmallerScale) {
    constexpr float SmallerScale = 0.85f;
    Show(data, std::move(entryPoint), display);
    HasFlare = true;
    IconScale = useSmallerScale ? SmallerScale : 1;
    Sticker = data.MostPopular ? "@Store.MostPopular" : "";
}

// Call it after Setup, which writes the sticker anew.
void StoreItemView::SetBestValueVisible(bool isVisible) { Sticker = isVisible ? "@Store.BestValue" : ""; }

// Does not call the base version, so a cell offers no name, discount or time left to its template.
void ShopItemBaseView::Describe(Names& names) {
    names("Icon", Icon)("Amount", Amount)("CustomBackground", CustomBackground)("Price", Price);
    names("Rewards", Rewards)("IsRewarded", IsRewarded)("Purchase", &ShopItemBaseView::Purchase);
}

void ShopItemBaseView::Setup(const ProductData& data, PurchaseStart action) {
    onPurchaseStart = std::move(action);
    IsRewarded = data.BuyMethod == ProductBuyMethod::RewardedVideo;
    Show(data, StoreScreenLocation);
    // The cells stand in for the picture only if there are several.
    const ProductDisplayData* display = data.ProductDisplayData.Get();
    // Three ordinary rewards show three cells and no picture, unless the display data asks for the
    // picture. A single reward keeps its picture.
    const bool showsCells = display && data.Rewards.size() > 1 && !IsNoAdsBundle(data) && !IsTimedNoAds(data) &&
                            !display->UseProductImageInsteadOfRewardsOnShopItemView && !display->OverrideRewardIcon;
    Find("Rewards").Show(showsCells);
    if (showsCells) Icon = "";
    // A product with several rewards has no amount text, and the cell binds no name, so the name
    // takes that place.
    if (Amount->empty()) Amount = *Name;
}

void ShopItemBaseView::Refresh() {
    // The base sets Price, so the text for a bundle has to be written after it.
    ProductCardView::Refresh();
    if (IsNoAdsBundle(*product)) Price = "@Store.ShowOffer";
}

void ShopItemBaseView::Purchase() {
    if (!*IsRewarded) return ProductCardView::Purchase();
    const ProductData& bought = *product;
    std::string name = bought.Id;
    if (!bought.Rewards.empty()) {
        const ProductReward& first = bought.Rewards.front();
        // A first reward whose key becomes "compass", with an amount of 3, gives "compass_3". A
        // product without rewards keeps its Id.
        name = fmt::format("{}_{}", ToUnderscoreCase(first.RewardData.Key), *first.Amount);
    }
    // The reference is to the product data and not to the cell's member, so it stays good if the
    // cell is set up with another product meanwhile.
    const auto pay = [&bought] {
        GrantRewards(bought.Rewards, "rewarded");
        if (CanShowSuccessPopup(bought)) {
            ShowSuccessPopup(bought);  // closing it sends the rewards flying
        } else {
            SpawnFlyingElementsFromCenter(bought.Rewards);
        }
    };
    PayForVideo(*this, ShopVideo(std::move(name)), Root(), pay, [](ShopItemBaseView& cell, bool isEarned) {
        if (isEarned) cell.OnPurchaseStart();
    });
}

void ShopItemBaseView::OnPurchaseStart() {
    // Calling an empty std::function would throw, so a cell without an action skips it.
    if (onPurchaseStart) onPurchaseStart(*product);
}

AdCallParameters ShopVideo(std::string name) {
    const GameContext& game = Game();
    // Needs both a tracked level and a map. There "compass_3" in a mode named Classic becomes
    // "compass_3_classic"; elsewhere the name stays as it is.
    if (const auto* level = game.Find<LevelTrackingInfo>(); level && game.Has<MapDataRecord>()) {
        name += "_" + LowerCase(NameOf(level->Mode));
    }
    return GetAdCallParameters("Shop", name, "Buy product with RV");
}

// FreeCoinsCardView is not registered, as it serves only as a base for the two cards that are.
void RegisterStoreCards(Registry& registry) {
    registry.AddView<BaseStoreProductView>();
    registry.AddView<SingleBoostsStoreProductView>();
    registry.AddView<DailyFreeCoinsShopView>();
    registry.AddView<FreeCoinsRvShopView>();
    registry.AddView<StoreItemView>();
    registry.AddView<ShopItemBaseView>();
}
