/*
 * Presents a granted product and then sends its rewards flying. OnLinked takes the setup from the
 * entity, fills the banner, icon and reward cells, and starts two timers: one for the coins at the
 * purse and one that allows closing. Close does nothing until the second timer has run, then
 * starts the flights and closes the modal. The rewards are already granted by then, so the
 * animations here change no balance.
 */
#include "game/economy/products/success_popup.h"

#include "base/text/text.h"
#include "engine/tween/tween.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/reward_records.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/model/products/boosters.h"
#include "game/model/products/product_data.h"
#include "ui/views/modal_records.h"

namespace {

constexpr float FullIconSize = 260;

// These follow the template's animation.
constexpr double CoinsFlyAtSeconds = 0.9, EntranceSeconds = 1.5;

// Only the popups that follow a time-out have such a button. They are covered by this popup when it is looked for.
Widget FindAddTimeButton() {
    for (GameEntity modal : Game().Group(All<Modal, ViewRecord>().None<Destroyed>())) {
        const View* popup = ViewOf<View>(modal);
        // A modal may have no view. The button is looked for in the popup itself first and then in
        // its parts.
        if (!popup) continue;
        if (const Widget own = popup->FindFor("AddTime")) return own;
        for (const View* part : popup->Parts()) {
            if (part && part->FindFor("AddTime")) return part->FindFor("AddTime");
        }
    }
    return {};
}

void FlyRewards(const std::vector<ProductReward>& rewards) {
    const Widget addTime = FindAddTimeButton();
    const BoosterData* hourglass = FindBooster(ConsumableType::Hourglass);
    // With such a button a single hourglass flies to it, and the other rewards do not fly.
    if (addTime && hourglass) return SpawnFlyingBooster(*hourglass, addTime, 0);
    SpawnFlyingElementsFromCenter(rewards);
}

}  // namespace

void StorePurchaseSuccessPopupView::Describe(Names& names) {
    names("Name", Name)("NameColor", NameColor)("Icon", Icon)("IconSize", IconSize)("RewardIcon", RewardIcon);
    names("CanContinue", CanContinue)("HasCoins", HasCoins)("Banner", Banner)("ProductIcon", ProductIcon);
}

void StorePurchaseSuccessPopupView::OnLinked() {
    const auto* setup = LinkedEntity().Find<StorePurchaseSuccessPopupSetupData>();
    // The base method is called directly, because the popup's own Close refuses while CanContinue
    // is false.
    if (!setup) return ModalStageView::Close();
    ShowProduct(*setup);
    ShowCoins(setup->CoinsChange);
    CanContinue = false;
    // Until then a tap cannot cut off the entrance. The timer is tied to WhileLinked because it
    // writes to this view.
    The<Tweens>().After(WhileLinked, EntranceSeconds, [this] { CanContinue = true; }).On(Time::Real);
}

void StorePurchaseSuccessPopupView::ShowProduct(const StorePurchaseSuccessPopupSetupData& setup) {
    using enum ProductContentType;
    static const ProductDisplayData Plain{.Type = Quantity,
                                          .TypeLabelColor = {1, 1, 1, 1},
                                          .BannerTopColor = {0.2f, 0.7f, 0.67f, 1},
                                          .BannerBottomColor = {0.09f, 0.52f, 0.5f, 1}};
    const ProductDisplayData& display = setup.ProductDisplayData ? *setup.ProductDisplayData : Plain;
    Name = "@" + setup.Name;
    NameColor = ToText(display.TypeLabelColor);
    // The banner gets a pointer to this gradient, so the gradient is a member and not a local
    // variable.
    bannerColors.Keys = {{0, display.BannerBottomColor}, {1, display.BannerTopColor}};
    Banner.SetGradient(&bannerColors);
    Icon = setup.Icon;
    IconSize = display.Type == None ? FullIconSize / 2 : FullIconSize;

    // The removal of ads is the first reward of these products. It gets a picture instead of a cell.
    std::vector<RewardRow> cells = RowsOf(setup.Rewards, {display.Type});
    const bool isOnlyNoAds = display.Type == NoAds || display.Type == RemoveAdsForXDays;
    std::string rewardIcon;
    // The check for emptiness protects front(). A NoAdsBundle with three rewards shows the first
    // as the picture and two cells, while a product that only removes ads keeps no cells.
    if (!cells.empty() && (isOnlyNoAds || display.Type == NoAdsBundle)) {
        rewardIcon = cells.front().Icon;
        cells.erase(cells.begin(), isOnlyNoAds ? cells.end() : cells.begin() + 1);
    }
    RewardIcon = std::move(rewardIcon);
    Part<RewardViews>()->Show(std::move(cells));
}

void StorePurchaseSuccessPopupView::ShowCoins(int change) {
    HasCoins = change != 0;
    if (change == 0) return;
    auto* purse = Part<TrovaraCurrencyBalanceLabelView>();
    // The balance already contains the change when the popup opens, so the purse holds it back
    // until the flight shows it.
    purse->HoldBack(change);
    const auto fly = [this, purse, change] {
        const auto kind = change > 0 ? CurrencyChange::Kind::Collect : CurrencyChange::Kind::Spend;
        // The kind carries the direction and the amount is positive: a change of -30 becomes a
        // Spend of 30.
        purse->ShowChange({kind, MainCurrencyBalance(), std::abs(static_cast<double>(change)), OriginAt(ProductIcon)},
                          [] {});
    };
    The<Tweens>().After(WhileLinked, change > 0 ? CoinsFlyAtSeconds : 0.3, fly).On(Time::Real);
}

void StorePurchaseSuccessPopupView::Close() {
    if (!*CanContinue || !LinkedEntity()) return;
    // Cleared before the flights start, so a second tap cannot start them again.
    CanContinue = false;
    const auto setup = LinkedEntity().Get<StorePurchaseSuccessPopupSetupData>();
    // A product that is not enabled in the shop's list closes without flights.
    if (TryGetProductData(setup.ProductStoreID)) FlyRewards(setup.Rewards);
    ModalStageView::Close();
}
