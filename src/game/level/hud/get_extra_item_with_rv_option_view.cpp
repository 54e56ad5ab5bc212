/*
 * Runs one offer at a time: an item received or a caller fills the offer, the widget slides in,
 * and a countdown then takes it away unless the player watches a video for more. The waiting scope
 * holds the slide, the wiggles and the countdown, so ending it stops them together. Watching ends
 * that scope and goes on in the longer WhileLinked; without a reward the scope is reopened, and
 * the countdown goes on from the seconds left.
 */
#include "game/level/hud/get_extra_item_with_rv_option_view.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "engine/tween/tween.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/level/hud/flying_elements.h"
#include "game/map/map_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/products/consumable_data.h"
#include "ui/game_ui/game_ui_view.h"

namespace {

const Logger logger{"PremiumMaps"};

constexpr double UntilSeen = 3, SlideSeconds = 0.4;
constexpr float Outside = 400, HurryAt[] = {6, 2};

}  // namespace

void GetExtraItemWithRVOptionView::Describe(Names& names) {
    names("Picture", Picture)("Multiplier", Multiplier)("Share", Share)("IsOffered", IsOffered);
    names("Watch", &GetExtraItemWithRVOptionView::Watch);
}

void GetExtraItemWithRVOptionView::OnLinked() {
    Listeners.On<Added<PremiumItemReceived>>(
        LinkedEntity(), [this](const PremiumItemReceived& received) { OfferPremiumItem(received); });
    Listeners.On<Added<MapPurchased>>(LinkedEntity(), [this] {
        // The item is null until the first offer, so IsOffered has to be tested first.
        if (IsOffered && IsPremiumItemType(offer.Item->Type)) Withdraw();
    });
    // The next map may be one with a clock.
    Listeners.On<Removed<MapPopulated>>(LinkedEntity(), [this] { Withdraw(); });
}

void GetExtraItemWithRVOptionView::OfferPremiumItem(const PremiumItemReceived& received) {
    const auto& config = Config<TrovaraPremiumMapsConfig>();
    // OnGranted below creates the same record with the reason RewardedVideo; without this test
    // each reward could bring up the next offer.
    if (received.Reason == PremiumItemReceivedReason::RewardedVideo ||
        !config.PremiumMapsEnableMultiplyPremiumItemWithRv)
        return;
    const ConsumableCurrencyData* item = received.PremiumItemData;
    const PremiumMapData* map = PremiumMapService::GetPremiumMapFromCurrency(*item);
    if (!map) return logger.Error("Can't find premium map for Premium Item: {}", item->Name);
    if (IsUnlocked(*map) || AreAllPremiumItemsCollected(*map)) return;
    Offer({.Item = item,
           .Multiplier = config.PremiumMapsMultiplyPremiumItemWithRvMultiplier,
           .Seconds = static_cast<float>(config.PremiumMapsMultiplyPremiumItemWithRvTimerSeconds),
           .Video = GetAdCallParameters("premium_maps", TrackingName(*map) + "_item_extra"),
           .GrantLocation = "premium_extra_item",
           .TargetId = "Ui_PremiumItem_Target",
           .OnGranted = [item] {
               Game().Create(PremiumItemReceived{item, PremiumItemReceivedReason::RewardedVideo});
               // The inventory's event comes only after the next save, and the unlock belongs into that save.
               PremiumMapService::UnlockMapsWithCollectedItems();
           }});
}

void GetExtraItemWithRVOptionView::Withdraw() {
    waiting.End();
    IsOffered = false;
}

void GetExtraItemWithRVOptionView::Offer(ExtraItemOffer offered) {
    // Only Multiplier - 1 items are added, so a multiplier of 1 would offer nothing.
    if (offered.Multiplier < 2) return;
    offer = std::move(offered);
    left = offer.Seconds;
    Picture = offer.Item->Icon.Key;
    Multiplier = offer.Multiplier;
    Share = 1;
    IsOffered = true;
    waiting.Reopen(WhileLinked);
    Root().SetShift({Outside, 0});
    The<Tweens>()
        .To<WidgetShift>({waiting, Root()}, {}, SlideSeconds)
        .Delay(UntilSeen)
        .Curve(ease::InQuad)
        .On(Time::Real);
    // Counting starts when the slide is over, after 3 + 0.4 seconds, so the player gets the full
    // time.
    CountDown(waiting, UntilSeen + SlideSeconds).Forget();
}

Task<> GetExtraItemWithRVOptionView::CountDown(Scope&, double delay) {
    co_await Seconds(delay, Time::Real);
    Wiggle();
    while (left > 0) {
        co_await NextFrame();
        // Only frames in which nothing covers the offer use up time.
        if (!IsUncovered(Root())) continue;
        const float before = std::exchange(left, left - The<Clock>().Delta());
        // The last step can take the seconds below zero, which the share must not follow.
        Share = std::max(left / offer.Seconds, 0.0f);
        for (const float hurry : HurryAt) {
            // True only in the frame that crosses the mark: a step from 6.01 to 5.99 passes 6 and
            // wiggles once.
            if (before >= hurry && left < hurry) Wiggle();
        }
    }
    IsOffered = false;
}

void GetExtraItemWithRVOptionView::Wiggle() {
    The<Tweens>().Punch<WidgetScale>({waiting, Root()}, {0.15f, 0.15f}, 0.75, 6).On(Time::Real);
}

// The countdown pauses during the video and resumes if no reward was earned.
void GetExtraItemWithRVOptionView::Watch() {
    if (waiting.HasEnded()) return;  // it is being watched
    waiting.End();
    Root().SetShift({});
    Root().SetScale(1);  // it may have been on its way in
    WatchForMore(WhileLinked).Forget();
}

Task<> GetExtraItemWithRVOptionView::WatchForMore(Scope& scope) {
    // No reward: the delay is 0 because the widget is already in place, and left still holds the
    // rest of the time.
    if (!co_await The<AdService>().ShowRewardedVideo(scope, offer.Video)) {
        waiting.Reopen(WhileLinked);
        CountDown(waiting, 0).Forget();
        co_return;
    }
    // The player already has the first one: a multiplier of 3 adds 2.
    AddConsumable(offer.Item->Type, offer.Multiplier - 1, offer.GrantLocation);
    // For a premium item this unlocks maps by what is collected, so the items have to be added
    // first. The function is optional, and calling an empty one would throw.
    if (offer.OnGranted) offer.OnGranted();
    FlyingElementInfo flight = FlyingConsumable(*offer.Item);
    // Watch has taken back the shift, so this is the resting place even if the tap came during the
    // slide.
    flight.StartPosition = Root().Centre();
    flight.Delay = 1;  // the player comes back from the video
    IsOffered = false;
    flight.TargetElementId = offer.TargetId;
    flight.CustomBezierMultiplier = Vec2{-0.25f, 0};
    SpawnFlyingConsumable(*offer.Item, std::move(flight));
}
