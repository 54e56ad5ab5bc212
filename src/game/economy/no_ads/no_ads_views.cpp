/*
 * Fills the card of a no-ads product and the icon of the HUD button. Setup sets the texts, the buy
 * button, the rewards and the discount, while ShowPeriod keeps the remaining time up to date frame
 * by frame.
 */
#include "game/economy/no_ads/no_ads_views.h"

#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/products/prices.h"
#include "game/economy/widgets/buy_button.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/model/products/product_data.h"
#include "services/purchases/iap_service.h"
#include "ui/texts/durations.h"
#include "ui/texts/localization.h"

void NoAdsProductCardView::Describe(Names& names) {
    names("Icon", Icon)("Name", Name)("Description", Description)("Discount", Discount);
    names("OriginalPrice", OriginalPrice)("RemainingTime", RemainingTime)("HasRewards", HasRewards);
}

void NoAdsProductCardView::Setup(const ProductData& product, std::string location) {
    const ProductDisplayData* display = product.ProductDisplayData.Get();
    Icon = display && display->OverrideRewardIcon ? display->RewardIconOverrideRef.Key : product.Icon.Key;
    Name = "@" + product.ItemName;
    Description = "@" + product.Description;
    Part<BuyButton>()->Setup({.BuyType = BuyType::IAP, .IapProduct = {product.Id, &product}}, std::move(location));

    // The first line of a bundle is the removal of the ads, which its icon shows.
    const ProductContentType type = product.ContentType();
    HasRewards = type == ProductContentType::NoAdsBundle && product.Rewards.size() > 1;
    // The product has more than one line here, so subspan(1) leaves at least one reward to show.
    if (*HasRewards) Part<RewardViews>()->Show(RowsOf(std::span(product.Rewards).subspan(1), {.ContentType = type}));

    if (product.HasDiscount()) {
        ShowDiscount(product);
        // The original price comes from the store, which may not be ready yet, so the discount is
        // filled in at once and again when it is. The lambda keeps a reference, so the product
        // must outlive the connection.
        The<IapService>().Initialized.Connect(Life, [this, &product] { ShowDiscount(product); });
    }
    if (type == ProductContentType::RemoveAdsForXDays) ShowPeriod(Life).Forget();
}

void NoAdsProductCardView::ShowDiscount(const ProductData& product) {
    const ProductData& original = *product.DiscountOriginalProduct;
    const std::optional<int> percent = DiscountPercent(original, product);
    // Without a percentage, the discount and the original price keep their present values.
    if (!percent) return;
    Discount = FormatText(Localized("Offer.PercentageOff"), {std::int64_t{*percent}});
    OriginalPrice = The<IapService>().GetProductPrice(original);
}

Task<> NoAdsProductCardView::ShowPeriod(Scope&) {
    CountdownText countdown;
    while (true) {
        // A period can start or end while the card is open, so it is asked for anew in each frame.
        // The text is set only when the countdown gives a new one.
        if (const std::optional<TimeSpan> left = NoAdsService::TimeLeftWithoutAds()) {
            if (auto text = countdown.Changed(*left, DurationFormat::OfferPopup)) RemainingTime = std::move(*text);
        } else {
            RemainingTime = "";
        }
        co_await NextFrame();
    }
}

void NoAdsForXDaysWidgetView::Describe(Names& names) {
    names("Icon", Icon)("OpenNoAds", NoAdsPopupService::ShowNoAdsPopupView);
}

void NoAdsForXDaysWidgetView::OnLinked() {
    const ProductData* product = NoAdsService::TryGetActiveRemoveAdsForXDays();
    // Without a product or a reward the icon is left as it is.
    if (product && !product->Rewards.empty()) Icon = product->Rewards.front().RewardData->GetIcon();
}
