/*
 * Announces a newly opened area and settles what the player gets for it. On opening, the popup
 * offers either the coin multiplier or a drawn booster for a video, never both. The coins are
 * recorded as a debt first, which is cleared by the multiplier or by PayNewAreaCoins, whichever
 * comes first. Going there and staying both mark the area as discovered, but only the former
 * requests a camera move. The button handlers end in Dismiss, which also opens the popup that may
 * be queued on the entity.
 */
#include "game/level/flow/new_area_popup.h"

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/tasks/task.h"
#include "game/economy/coin_multiplier/coin_multiplier_view.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/coins/owed_coins.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/products/success_popup.h"
#include "game/economy/rewards/reward_records.h"
#include "game/economy/world_cards/progression_look.h"
#include "game/level/flow/flow_config.h"
#include "game/level/flow/stay_button.h"
#include "game/map/camera/camera_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/rating/app_rating.h"
#include "ui/views/create_view.h"

namespace {

// A single debt shared by the popups of all areas, so once it is settled for one of them it has to
// be set again for the next.
const OwedCoins NewAreaCoins{"Game.Trovara.NewArea.CoinsOwed"};

bool HasNewAreaCoins() { return IsCoinMultiplierEnabledFor(SideMode::NewArea) && IsCoinMultiplierAvailable(); }

// A player who has come this far probably likes the game, so this is a good time to ask.
void AskForRating(const std::string& areaId) {
    const FlowConfig& config = Config<FlowConfig>();
    const AreaData* asked = config.RateMeAreaUnlock.Get();
    // Asks only at the one area that the configuration names, and not once the map is complete.
    if (!asked || asked->Id != areaId || Game().Has<MapComplete>()) return;
    Scope& map = MapLife();
    // The id is captured by copy, because the caller's string may be gone when the delay has
    // passed. The area "fair" would be reported as "area_fair_unlocked".
    Later(map, config.RateMeDelaySeconds, [&map, areaId] {
        The<AppRatingService>().RateOrganically(map, fmt::format("area_{}_unlocked", areaId), true).Forget();
    });
}

// Shared by going and staying, so a player who stays has discovered the area too and may be asked
// for a rating.
void Discover(const std::string& areaId) {
    AreaById(areaId).Set<AreaDiscovered>(true);
    AskForRating(areaId);
}

void GoTo(const std::string& areaId) {
    Game().Create(CameraMoveToAreaRequest{areaId});
    Discover(areaId);
}

// Returns true only after the booster has been granted and its success popup has closed. Without a
// booster, a product for it or a finished video it returns false and grants nothing.
Task<bool> TryClaimRewardAndAwaitPopupCompletion(Scope& map, BoosterAmountData reward) {
    constexpr const char* Location = "unlock_next_area_popup";
    const ProductData* product = reward.Booster ? ProductOf(*reward.Booster, BoosterProductType::RV) : nullptr;
    if (!product) co_return false;
    if (!co_await The<AdService>().ShowRewardedVideo(map, {"level", Location})) co_return false;
    // The booster is granted before the popup is shown, so the player has it even if the wait
    // below never ends.
    AddConsumable(reward.Booster->Type, reward.Amount, Location);

    auto setup = StorePurchaseSuccessPopupSetupData::FromProduct(*product);
    // The product's own amounts give way to the drawn one, so that the popup shows what was really
    // added.
    for (ProductReward& line : setup.Rewards) line.Amount = reward.Amount;
    CreateGamePopup("StorePurchaseSuccessPopup", std::move(setup));
    // WatchAndGo moves the camera after this wait, so the move is not hidden behind the success
    // popup.
    co_await The<ModalService>().AwaitUntilPopupShowsAndHides<StorePurchaseSuccessPopupView>(map);
    co_return true;
}

// Goes to the area whether or not the video was watched.
Task<> WatchAndGo(Scope& map, BoosterAmountData reward, std::string areaId) {
    co_await TryClaimRewardAndAwaitPopupCompletion(map, reward);
    GoTo(areaId);
}

}  // namespace

// Called when an area is unlocked and again when its popup opens. It does nothing while the
// multiplier is off, and then no new debt arises.
void OweNewAreaCoins() {
    if (HasNewAreaCoins()) NewAreaCoins.Set(GetCurrencyRewardAmount(SideMode::NewArea));
}

void PayNewAreaCoins() { NewAreaCoins.Pay(CoinTransaction("unlock_next_area_popup")); }

void UnlockNextAreaPopupView::Describe(Names& names) {
    names("Picture", Picture)("CanStay", CanStay)("Reward", Reward)("Amount", Amount)("HasMultiplier", HasMultiplier);
    names("Claim", &UnlockNextAreaPopupView::Claim)("GoThere", &UnlockNextAreaPopupView::GoThere)(
        "Stay", &UnlockNextAreaPopupView::Stay);
}

void UnlockNextAreaPopupView::OnOpened() {
    // The area was unlocked by the map's last find, so there is nothing to go there for.
    if (Game().Has<MapComplete>()) return Dismiss();
    // The id on the popup's entity may match no area of the current map; the popup then closes
    // without announcing anything.
    const GameEntity area = Area();
    if (!area) return Dismiss();
    Picture = area.Get<AreaDataRecord>().Value->AreaPreviewAtlasRef.Key;
    ApplyProgressionLook(Find("AreaPreview"), ProgressionTypeOrDefault(GetCurrentMode()->Type));
    CanStay = IsStayButtonOnAreaUnlockPopupEnabled(Config<FlowConfig>());
    HasMultiplier = HasNewAreaCoins();
    if (*HasMultiplier) SetupCoinMultiplierView();
    // The booster is drawn only when there is no multiplier, so no video is offered beside the
    // coins.
    reward = *HasMultiplier ? BoosterAmountData{} : DrawNextAreaReward();
    // A booster without a product for videos is dropped here, because Claim could not grant it.
    if (reward.Booster && !ProductOf(*reward.Booster, BoosterProductType::RV)) reward = {};
    Reward = reward.Booster ? reward.Booster->Icon.Key : std::string();
    Amount = reward.Amount;
}

void UnlockNextAreaPopupView::SetupCoinMultiplierView() {
    // The multiplier may report back when the popup has already lost its entity, and GoThere reads
    // the area from that entity.
    const auto goThere = [this] {
        if (LinkedEntity()) GoThere();
    };
    OweNewAreaCoins();  // again, because another area's popup may have paid
    // OnPaying lets the payment go ahead only if Take still finds coins owed, so they are not paid
    // a second time after PayNewAreaCoins. Success and cancellation both lead to the area.
    Part<InteractiveCoinMultiplierView>()->Setup(WhileLinked, {.Host = CoinMultiplierHost::AreaUnlocked,
                                                               .BaseReward = NewAreaCoins.Amount(),
                                                               .OnPaying = [] { return NewAreaCoins.Take() > 0; },
                                                               .OnSuccess = goThere,
                                                               .OnCancel = goThere});
}

void UnlockNextAreaPopupView::GoThere() {
    GoTo(LinkedEntity().Get<AreaId>().Value);
    Dismiss();
}

void UnlockNextAreaPopupView::Stay() {
    Discover(LinkedEntity().Get<AreaId>().Value);
    Dismiss();
}

void UnlockNextAreaPopupView::Claim() {
    // The task belongs to the map and not to the popup, which is dismissed on the next line while
    // the video is still to come. The reward and the id are passed by value for the same reason.
    WatchAndGo(MapLife(), reward, LinkedEntity().Get<AreaId>().Value).Forget();
    Dismiss();
}

// With the multiplier, closing cancels it, and its OnCancel goes to the area. Without it the popup
// just closes, and the area is not marked as discovered.
void UnlockNextAreaPopupView::Close() { *HasMultiplier ? Part<InteractiveCoinMultiplierView>()->Cancel() : Dismiss(); }

void UnlockNextAreaPopupView::Dismiss() {
    GameEntity entity = LinkedEntity();
    if (entity.Has<UiNextPopup>()) {
        TapticFeedback(ImpactFeedback::Medium);
        CreateGamePopup(entity.Get<UiNextPopup>().Value);
        // Removed once used, so that a second call does not open the next popup again.
        entity.Remove<UiNextPopup>();
    }
    // The base version is called by name. The popup's own Close would come back here and never
    // end.
    MapPopup::Close();
}

GameEntity UnlockNextAreaPopupView::Area() const { return AreaById(LinkedEntity().Get<AreaId>().Value); }
