/*
 * Holds the popups that sell: the whole store, the upsell, the small shops for boosters and
 * tickets, and the offer of a free booster for a video. Those for purchases share a base that
 * closes them after a successful purchase or when the map goes, and then calls OnOpened. Each
 * popup learns its subject from a record on its entity, so the record must be given when the popup
 * is created. What needs the store waits for CanSell first, and a failure shows the no-internet
 * popup. The two Show functions create popups, and RegisterShopPopups ties the views to their
 * names.
 */
#include "game/economy/store/shop_popups.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/device/reachability_service.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "ecs/value_of.h"
#include "engine/canvas/canvas.h"
#include "engine/tween/tween.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/booster_offers/shop_experiments_config.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/store/store_cards.h"
#include "game/economy/store/store_view.h"
#include "game/map/map_exit.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/products/boosters.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "services/ads/paid_video.h"
#include "services/purchases/iap_service.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Store"};

void ShowNoInternet() { CreateAppPopup("NoInternetPopup"); }

// It closes after a purchase with money, and when the map below it goes.
class PurchasePopupView : public ModalStageView {
protected:
    // Runs at the end of OnLinked, when the closing rules are connected already, so an
    // implementation may call Close at once.
    virtual void OnOpened() = 0;

    // Being online is not enough: the store must also be initialised, or there would be nothing to
    // sell. Callers treat both failures alike.
    Task<bool> CanSell() {
        const bool isOnline = co_await ReachabilityService::IsOnline(WhileLinked);
        co_return (isOnline && The<IapService>().IsInitialized());
    }

private:
    void OnLinked() final {
        // The qualified call skips overrides of Close. A plain Close() would reach
        // BoosterShopPopupView::Close, which may offer a video after a purchase.
        const auto close = [this] { ModalStageView::Close(); };
        The<IapService>().PurchaseCompleted.Connect(WhileLinked, [close](const TransactionResult& result) {
            // A purchase that failed leaves the popup open, so the player can try again.
            if (result.Success) close();
        });
        OnMapExit(Listeners, close);
        OnOpened();
    }
};

class StorePopupView : public PurchasePopupView {
public:
    void Describe(Names& names) override { names("ScrollRect", ScrollRect); }

private:
    void OnOpened() override { Open(WhileLinked).Forget(); }

    Task<> Open(Scope& scope) {
        // Taken before the first wait, so a request is used up even if the store then proves to be
        // out of reach, and does not scroll a later visit.
        const std::optional<int> section = TakeRequestedSection();
        if (!co_await CanSell()) {
            ShowNoInternet();
            co_return Close();
        }
        // The store's content must be set up before the scroll, which looks for a section in it.
        Part<StoreView>()->Setup();
        if (section) co_await Part<StoreView>()->ScrollToSection(scope, ScrollRect, *section);
    }

    // The section of the boosters, if the store was opened because one ran out. Its Uuid depends on the layout.
    static std::optional<int> TakeRequestedSection() {
        GameContext& game = Game();
        const ShopConfig& shop = Config<ShopConfig>();
        const auto* request = game.Find<ShopRequestedFromBoosterButton>();
        if (!request || !IsCurrencyEnabled() || shop.StoreContentVersion == 1) return {};
        if (request->Value == ConsumableType::Compass) return {};
        game.Remove<ShopRequestedFromBoosterButton>();
        // Layout version 3 has the boosters in section 7. Other versions that get here use 6 if
        // the daily gift is enabled and 2 if not, so a change to the layouts' Uuids must be
        // repeated here.
        if (shop.StoreContentVersion == 3) return 7;
        return shop.IsDailyFreeCoinGiftRewardEnabled ? 6 : 2;
    }

    Widget ScrollRect;
};

// Shows the product of its entity above the bigger one that it names.
class UpsellProductShopPopupView : public PurchasePopupView {
public:
    void Describe(Names& names) override { names("Original", Original)("Upsell", Upsell); }

private:
    void OnOpened() override {
        const auto* record = LinkedEntity().Find<ProductDataRecord>();
        // Without a product that names a bigger one there is nothing to compare, so the popup
        // closes before any card is made.
        if (!record || !record->Value || !record->Value->UpsellProductData) return Close();
        const ProductData& original = *record->Value;
        const UpsellPopupConfig& config = Config<UpsellPopupConfig>();
        // Display data is compared by address. A product whose display is on the config's list
        // gets the fallback display; for others null is passed to the card.
        const bool isUnsupported =
            std::ranges::count(config.OriginalUnsupportedProductDisplayData, original.ProductDisplayData.Get(),
                               &AssetRef<ProductDisplayData>::Get) > 0;
        AddCard(Original, original, "upsell_popup_original_product",
                isUnsupported ? config.FallbackProductDisplayData.Get() : nullptr);
        AddCard(Upsell, *original.UpsellProductData, "upsell_popup_upselled_product",
                config.UpsellProductDisplayData.Get());
    }

    void AddCard(Widget place, const ProductData& product, std::string location, const ProductDisplayData* display) {
        auto& card = OwnCanvas().Make<StoreItemView>("StoreItemView", place);
        card.Setup(product, std::move(location), display, true);
        // Only the card of the bigger product carries the best-value mark.
        card.SetBestValueVisible(place == Upsell);
    }

    Widget Original, Upsell;
};

// The property that the unfolding tween moves: it reads the height from the panel's bounds and
// writes it back with the width unchanged.
struct PanelHeight {
    using Value = float;
    static float Get(const Widget& panel) { return panel.Bounds().Height(); }
    static void Set(Widget panel, float height) { panel.SetSize({panel.Bounds().Width(), height}); }
};

// A few products, and a button that unfolds the whole store below them.
class BaseShopPopupView : public PurchasePopupView {
public:
    void Describe(Names& names) override {
        names("Title", Title)("Description", Description)("Icon", Icon)("IsFolded", IsFolded);
        names("IAPContainer", IAPContainer)("SeeMore", &BaseShopPopupView::SeeMore);
    }

protected:
    virtual const ConsumableData* Subject() const = 0;  // null if the entity does not name one
    virtual void ShowTexts() = 0;
    virtual void Setup() = 0;  // runs once the store is known to be reachable

    void CreateProductCell(const ProductData& product) {
        OwnCanvas()
            .Make<ShopItemBaseView>("ShopItemBaseView", IAPContainer)
            .Setup(product, [this](const ProductData& bought) {
                // Closes after a video only. A purchase with money closes the popup through
                // PurchaseCompleted, and after one with currency this callback leaves it open. The
                // qualified call again avoids the video offer of the booster shop.
                if (bought.BuyMethod == ProductBuyMethod::RewardedVideo) ModalStageView::Close();
            });
    }

    Value<std::string> Title, Description;
    Value<bool> IsFolded{true};

private:
    void OnOpened() override {
        const ConsumableData* subject = Subject();
        if (!subject) return ModalStageView::Close();
        Icon = subject->Icon.Key;
        ShowTexts();
        // The store below the products stays hidden until Unfold shows it and sets it up.
        Part<StoreView>()->SetShown(false);
        Open(WhileLinked).Forget();
    }

    Task<> Open(Scope&) {
        // Unlike StorePopupView, this popup stays open when the store is out of reach, with its
        // texts but without products.
        if (!co_await CanSell()) co_return ShowNoInternet();
        Setup();
    }

    void SeeMore() { Unfold(WhileLinked).Forget(); }

    Task<> Unfold(Scope& scope) {
        constexpr float UnfoldedHeight = 1560;
        // Asked again, because the connection may have been lost since the popup opened. On
        // failure it stays folded and the button can be tapped again.
        if (!co_await ReachabilityService::IsOnline(scope)) co_return ShowNoInternet();
        PanelHeight::Set(Root(), PanelHeight::Get(Root()));  // or it would jump to the height of its new content
        // Takes half a second from the height fixed above to the unfolded one, while the lines
        // below run on without waiting for it.
        The<Tweens>().To<PanelHeight>({scope, Root()}, UnfoldedHeight, 0.5);
        IsFolded = false;
        Find("RvButton").Hide();
        Part<StoreView>()->SetShown(true);
        Part<StoreView>()->Setup();
    }

    Value<std::string> Icon;
    Widget IAPContainer;
};

class SeasonalEventTicketsShopPopupView : public BaseShopPopupView {
    const ConsumableCurrencyData* Subject() const override { return ValueOf<CurrencyDataRecord>(LinkedEntity()); }

    void ShowTexts() override {
        Title = "@Store.Tickets";
        Description = "@Store.Tickets.Text";
    }

    void Setup() override {
        for (const AssetRef<ProductData>& product : Subject()->Products) CreateProductCell(*product);
        Listeners.On<Added<UiSlotsChanged>>(Game(), [this] {  // also when an event has ended
            // Closes once the last product has gone off sale; one that is still on sale keeps the
            // popup open. The entity is tested first, because Subject reads its record.
            if (LinkedEntity() && std::ranges::none_of(Subject()->Products, IsOnSale)) ModalStageView::Close();
        });
    }

    static bool IsOnSale(const AssetRef<ProductData>& product) {
        // A product without a condition is on sale at all times.
        return !product->DisplayConditionData || product->DisplayConditionData->IsDisplayed();
    }
};

const BoosterShopContentVariant& CurrentBoosterShopVariant() {
    // Static, because the function returns a reference that must stay valid after the call.
    static const BoosterShopContentVariant none;
    const BoosterShopContentData* content = Config<ShopConfig>().BoosterShopContent.Get();
    if (!content || content->Variants.empty()) return none;
    const int version = Config<ShopExperimentsConfig>().BoosterShopVersion;
    // A version outside the list falls back to the first variant: with 3 variants, 2 picks the
    // last one, while 3 and -1 both pick number 0.
    return content->Variants[version >= 0 && version < std::ssize(content->Variants) ? version : 0];
}

// The no-ads product is the one on offer now, and does not depend on the booster.
const ProductData* GetProductByType(const BoosterData& booster, BoosterProductType type) {
    return type == BoosterProductType::No_Ads ? NoAdsService::GetOfferedProduct() : ProductOf(booster, type);
}

bool IsRvInShopEnabled() {
    const ShopConfig& shop = Config<ShopConfig>();
    // With RVInShopNoAdsOnly set, the video is offered only to players whose ads are disabled.
    return shop.RVInShopEnabled && (!shop.RVInShopNoAdsOnly || AreAdsDisabled());
}

class BoosterShopPopupView : public BaseShopPopupView {
public:
    void Describe(Names& names) override {
        BaseShopPopupView::Describe(names);
        names("StoreOffer", StoreOffer)("HasRvButton", HasRvButton)("WatchVideo", &BoosterShopPopupView::WatchVideo);
    }

    // Only the player closes it this way. A purchase does not, so it is never followed by the offer of a video.
    void Close() override {
        // Read before the popup closes, while its entity still carries the record. An entity that
        // is being destroyed gives null, so no offer follows.
        const BoosterData* booster = LinkedEntity() && !LinkedEntity().Has<Destroyed>() ? Subject() : nullptr;
        BaseShopPopupView::Close();
        if (!booster || !CanBeBoughtWithRv(*booster) || !CurrentBoosterShopVariant().ShowRvPopup) return;
        // Where this setting holds, the shop itself can show a video button, so closing it does
        // not bring up a second offer.
        if (IsRvInShopEnabled()) return;
        if (Config<ShopConfig>().UseImprovedGetFreeBoosterPopup) {
            GetFreeBoosterPopupViewService::ShowPopupView(*booster);
        } else {
            ShowShopRewardedPopup(*booster);
        }
    }

private:
    const BoosterData* Subject() const override { return ValueOf<BoosterDataRecord>(LinkedEntity()); }

    void ShowTexts() override {
        Title = "@" + Subject()->Name;
        Description = GetFilledDescription(*Subject());
    }

    void Setup() override {
        const BoosterData& booster = *Subject();
        const BoosterShopContentVariant& variant = CurrentBoosterShopVariant();
        for (const BoosterShopProduct& entry : variant.Products) {
            // A product named by the entry comes before the one found by type.
            const ProductData* product =
                entry.Product ? entry.Product.Get() : GetProductByType(booster, entry.ProductType);
            // A one-time product that the player owns already gives way to the fallback type, even
            // if the entry named it directly. If there is no fallback product either, the entry is
            // logged and the loop goes on.
            if (product && IsAlreadyAcquiredNonConsumable(*product))
                product = GetProductByType(booster, entry.Fallback);
            if (product) {
                CreateProductCell(*product);
            } else {
                logger.Error("Can't find product: {} or missing custom product for booster: {}",
                             NameOf(entry.ProductType), booster.Name);
            }
        }
        HasRvButton = IsRvInShopEnabled() && ProductOf(booster, BoosterProductType::RV);
        if (Config<ShopExperimentsConfig>().ShopOffer) ShowOffer(booster, variant);
    }

    // Three sources, each overruling the one before: the booster's own offer, the variant's
    // override, and a running starter pack. An override with an empty list clears the booster's
    // offer, so without a starter pack no card is made and an error is logged.
    void ShowOffer(const BoosterData& booster, const BoosterShopContentVariant& variant) {
        const bool isStarterPack = StarterPackTimeLeft().has_value();
        const ProductData* product = ProductOf(booster, BoosterProductType::Offer);
        if (variant.OverrideOfferProduct) {
            product = variant.OfferProductVariants.empty() ? nullptr : variant.OfferProductVariants.front().Get();
        }
        if (isStarterPack) product = StarterPackProduct();
        if (!product) return logger.Error("Offer Product is null");
        auto& card = OwnCanvas().Make<StoreItemView>("StoreItemView", StoreOffer);
        card.Setup(*product, StoreScreenLocation);
        card.SetBestValueVisible(!isStarterPack && variant.ShowBestValueLogo);
    }

    void WatchVideo(const Act& act) {
        const BoosterData& booster = *Subject();
        const ProductData* product = ProductOf(booster, BoosterProductType::RV);
        if (!product) return logger.Error("Booster Product Type not found - {}", NameOf(booster.Type));
        // Captures the product and not the popup, so paying the reward does not depend on the
        // popup still being there.
        const auto pay = [product] {
            GrantRewards(product->Rewards, "rewarded");
            SpawnFlyingElementsFromCenter(product->Rewards);
        };
        PayForVideo(*this, ShopVideo(ToUnderscoreCase(NameOf(booster.Type)) + "_1"), act.Widget, pay,
                    [](BoosterShopPopupView& popup, bool isEarned) {
                        // The button goes only after an earned reward; a video that was broken off
                        // leaves it for another try.
                        if (isEarned) popup.HasRvButton = false;
                    });
    }

    Widget StoreOffer;
    Value<bool> HasRvButton{false};
};

// Derives from ModalStageView directly, so it neither waits for the store nor listens for
// purchases: a video is all it sells.
class ShopRewardedPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("Title", Title)("Description", Description)("IAPContainer", IAPContainer);
    }

private:
    void OnLinked() override {
        const auto* record = LinkedEntity().Find<ConsumableDataRecord>();
        if (!record) return Close();
        // The entity carries only a consumable, so the booster is looked up by type. If there is
        // none, the consumable's own description is shown and no product cell is made.
        const BoosterData* booster = FindBooster(record->Value->Type);
        Title = "@" + record->Value->Name;
        Description = booster ? GetFilledDescription(*booster) : "@" + record->Value->Description;
        const ProductData* product = booster ? ProductOf(*booster, BoosterProductType::RV) : nullptr;
        if (!product) return;
        OwnCanvas()
            .Make<ShopItemBaseView>("ShopItemBaseView", IAPContainer)
            .Setup(*product, [this](const ProductData&) { Close(); });
    }

    Value<std::string> Title, Description;
    Widget IAPContainer;
};

}  // namespace

GameEntity ShowTicketsShopPopup(const ConsumableCurrencyData& tickets) {
    return CreateGamePopup("SeasonalEventTicketsShopPopupView", CurrencyDataRecord{&tickets});
}

GameEntity ShowShopRewardedPopup(const BoosterData& booster) {
    // The record holds a pointer, so the booster data must outlive the popup.
    return CreateGamePopup("ShopRewardedPopup", ConsumableDataRecord{&booster});
}

void RegisterShopPopups(Registry& registry) {
    registry.AddConfig<UpsellPopupConfig>("Shop");
    // OfferBooster opens the store by this name, so both must change together. Views added below
    // without a name are created by their class name, as ShowTicketsShopPopup does.
    registry.AddView<StorePopupView>("StorePopup");
    registry.AddView<UpsellProductShopPopupView>("UpsellShopPopup");
    registry.AddView<BoosterShopPopupView>();
    registry.AddView<SeasonalEventTicketsShopPopupView>();
    registry.AddView<ShopRewardedPopupView>("ShopRewardedPopup");
}
