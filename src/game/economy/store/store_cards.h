// The cards on which products are sold. ProductCardView shows a product and starts its purchase; the classes below it
// say what differs in the store's sections, in its flat list and in the small shops.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/math/curve.h"
#include "engine/canvas/view.h"
#include "game/economy/widgets/reward_rows.h"
#include "ui/texts/durations.h"

class Registry;
struct AdCallParameters;
struct ProductData;
struct ProductDisplayData;
struct StoreContentSectionData;

inline const std::string StoreScreenLocation = "store_screen";

class ProductCardView : public View {
public:
    void Describe(Names& names) override;
    void OnEnabled() override;
    void OnFrame() override;

    virtual void Refresh();  // shows the price, the discount and the time left
    void HideSticker() { Sticker = ""; }

protected:
    // What a tap does before it reaches the checkout. The upsell is part of every path.
    struct PurchasePath {
        bool BundleOpensNoAdsPopup = false;
        bool TimedOpensNoAdsPopup = false;
        bool NamesLevel = false;  // on a map, the entry point begins with the level's location
    };
    explicit ProductCardView(PurchasePath path) : path(path) {}

    // `display` replaces the product's own display data.
    void Show(const ProductData& shown, std::string entryPoint, const ProductDisplayData* display = nullptr);
    void CountDown(std::optional<TimeSpan> left, DurationFormat style);  // calls Refresh when the time is up
    virtual void Purchase();
    virtual void OnPurchaseStart() {}

    const ProductData* product = nullptr;
    std::string location;
    Value<std::string> Name, NameColor{"white"}, Description, Icon, RewardIcon, CustomBackground, Amount;
    Value<std::string> Price, OriginalPrice, Discount, Sticker, TimeLeft;
    Value<bool> IsNew, OneTimeOnly, HasFlare{false}, CanBuy{true};
    Value<float> IconScale{1};
    List<RewardRow> Rewards;

private:
    void ShowColors(const ProductDisplayData& display);
    void ShowRewards(const ProductData& sold, const ProductDisplayData& display);

    PurchasePath path;
    Gradient backgroundColors, footerColors;
    std::optional<DateTime> countdownEnd;
    CountdownText countdown;
    DurationFormat countdownStyle = {};
};

// A card in a section of the store.
class BaseStoreProductView : public ProductCardView {
public:
    BaseStoreProductView() : ProductCardView({.BundleOpensNoAdsPopup = true, .TimedOpensNoAdsPopup = true}) {}
    void Describe(Names& names) override;
    virtual void Setup(const StoreContentSectionData& section, const ProductData& data, std::string entryPoint);
};

// A card of the flat list, of the upsell popup or of a small shop's offer.
class StoreItemView : public ProductCardView {
public:
    StoreItemView() : ProductCardView({.NamesLevel = true}) {}
    void Setup(const ProductData& data, std::string entryPoint, const ProductDisplayData* display = nullptr,
               bool useSmallerScale = false);
    void SetBestValueVisible(bool isVisible);  // false also hides the most-popular mark
};

// A cell of a small shop. It sells for money or for a video.
class ShopItemBaseView : public ProductCardView {
public:
    using PurchaseStart = std::function<void(const ProductData&)>;  // for a video, it runs once that has been watched

    ShopItemBaseView()
        : ProductCardView({.BundleOpensNoAdsPopup = true, .TimedOpensNoAdsPopup = true, .NamesLevel = true}) {}
    void Describe(Names& names) override;
    void Setup(const ProductData& data, PurchaseStart action);
    void Refresh() override;

private:
    void Purchase() override;
    void OnPurchaseStart() override;

    PurchaseStart onPurchaseStart;
    Value<bool> IsRewarded;
};

AdCallParameters ShopVideo(std::string name);  // such as "compass_3"

void RegisterStoreCards(Registry& registry);
