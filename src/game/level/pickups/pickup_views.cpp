/*
 * Shows pickups and hidden coins from map events. The button in the HUD keeps a pointer to the
 * announced kind, and null there means that nothing is announced: spawning sets it, while finding,
 * dismissing, losing the pickup or clearing the map unsets it. The bubble fills its labels once
 * when a pickup is found. The treasure popup does not close itself on a claim: it starts the
 * payment, waits until the treasure entity is gone, and closes a moment later.
 */
#include "game/level/pickups/pickup_views.h"

#include "app/config/config.h"
#include "game/boosters/hidden_coins/hidden_coins.h"
#include "game/economy/coin_multiplier/coin_multiplier_view.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/inventory_records.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_records.h"
#include "game/map/pickup_records.h"
#include "game/map/progress/one_time_actions.h"
#include "ui/sound/sounds.h"

namespace {

constexpr double ScaleSeconds = 0.25, SecondsAfterClaim = 1.5;
constexpr float AbovePickup = 120;  // it has popped up to a multiple of its size

// The curve that first pulls back, here with an overshoot of 3.
float InBack(float t) { return t * t * (4 * t - 3); }
// The mirrored curve runs past its goal before it settles: OutBack(0) is 0, OutBack(0.5) is 1 -
// 0.25 * (2 - 3) = 1.25, and OutBack(1) is 1.
float OutBack(float t) { return 1 - InBack(1 - t); }

std::string TranslatedName(const ConsumableData& consumable) {
    return fmt::format("@Pickup.Name.{}", NameOf(consumable.Type));
}

}  // namespace

void CollectableConsumableButton::Describe(Names& names) {
    names("Icon", Icon)("Name", Name)("TitleColor", TitleColor)("InfoDetails", InfoDetails);
    names("CanBeDismissed", CanBeDismissed);
    names("IsShown", IsShown)("IsSelected", IsSelected)("PickupButton", button)("AnimatedPanel", animatedPanel);
    names("CloseTooltip", &CollectableConsumableButton::CloseTooltip);
}

void CollectableConsumableButton::OnLinked() {
    const GameEntity hud = LinkedEntity();
    Listeners.On<Added<MapDataRecord>>(hud, [this] { ResetState(); });
    Listeners.On<Added<CollectableConsumable>>(hud, [this](GameEntity pickup) {
        const CollectableConsumable* spawned = pickup.Find<CollectableConsumable>();
        // An ignored pickup returns before Setup, so it leaves the current announcement as it is.
        if (!spawned || !spawned->Data || pickup.Has<CollectableConsumableIgnoredInUi>()) return;
        Setup(*spawned->Data);
        // A ticket leaves the map with its event.
        Listeners.On<Gone>(pickup, [this, kind = data] {
            // The kind was captured at the spawn, so the end of an older pickup does not withdraw
            // a different kind announced since.
            if (data == kind) Withdraw();
        });
    });
    Listeners.On<Added<Collected>>(hud, [this](GameEntity found) {
        const CollectableConsumable* pickup = found.Find<CollectableConsumable>();
        if (pickup && pickup->Data == data) Withdraw();
    });
    // A replay clears the map, also of its pickup.
    Listeners.On<Removed<MapPopulated>>(hud, [this] { ResetState(); });
    ListenToTaps();
    ResetState();
}

void CollectableConsumableButton::OnRebuilt() {
    UiView::OnRebuilt();
    // A rebuild can bring another button widget, so the taps are connected again. Before linking
    // there is nothing to do, as OnLinked does it.
    if (LinkedEntity()) ListenToTaps();
}

void CollectableConsumableButton::ListenToTaps() {
    // The old interval is read before emplace destroys its owner, so a rebuild during an
    // announcement keeps the double tap working as Setup left it.
    taps.emplace(button, taps ? taps->MaxInterval : 0);
    // A tap after Withdraw, while the panel still shrinks, finds data null and cannot open the
    // tooltip again.
    taps->OnSingle.Connect(WhileLinked, [this] { SetSelected(data && !*IsSelected); });
    taps->OnDouble.Connect(WhileLinked, [this] { Dismiss(); });
}

void CollectableConsumableButton::ResetState() {
    // A tween left running would go on changing the scale that is set to 0 below.
    scaling.Kill();
    data = nullptr;
    IsSelected = false;
    IsShown = false;
    animatedPanel.SetScale(0);
}

// Keeps the address of the pickup's data, which must therefore outlive the announcement. Needs the
// taps that ListenToTaps has created, since it sets their interval.
void CollectableConsumableButton::Setup(const ConsumableData& pickup) {
    data = &pickup;
    CanBeDismissed = IsDismissModeSupported(pickup);
    const auto& config = Config<TrovaraConsumablesCollectableConfig>();
    taps->MaxInterval = *CanBeDismissed ? config.ConsumablesCollectableDismissDoubleTapMaxInterval : 0;
    const std::string tooltip = fmt::format("ShowTooltip_{}", NameOf(pickup.Type));
    // The tooltip opens by itself only the first time a kind is announced. The action is saved
    // under the name of the kind, so each kind has its own first time.
    SetSelected(!WasPersistentActionPerformed(tooltip));
    if (*IsSelected) SavePersistentActionPerformed(tooltip);
    Icon = pickup.Icon.Key;
    Name = TranslatedName(pickup);
    TitleColor = pickup.DisplayData ? ToText(pickup.DisplayData->MainColor) : "inkDeep";
    InfoDetails = AreBoostersDrawnTo(pickup) ? "@Pickup.Details.Boosters" : "@Pickup.Details";
    Animate(true);
}

void CollectableConsumableButton::Dismiss() {
    if (!data || !IsDismissModeSupported(*data)) return;
    // The request takes the data pointer, so it has to come before Withdraw, which clears it.
    Game().Create(ConsumableCollectableDismissRequest{data});
    Withdraw();
}

void CollectableConsumableButton::Withdraw() {
    data = nullptr;
    SetSelected(false);
    Animate(false);
}

// IsShown turns true before the panel grows and false only after it has shrunk, so the panel is
// visible during both movements. A movement still under way is killed first, because a pickup can
// be withdrawn while it is popping up.
void CollectableConsumableButton::Animate(bool show) {
    if (show) IsShown = true;
    scaling.Kill();
    scaling = The<Tweens>().To<WidgetScale>({WhileLinked, animatedPanel}, show ? Vec2{1, 1} : Vec2{}, ScaleSeconds);
    scaling.Curve(show ? OutBack : InBack).OnDone([this, show] {
        IsShown = show;
        if (show) CreateAppAudio("notification");  // after the find that has brought it
    });
}

void CollectedConsumableProgressPopup::Describe(Names& names) {
    FindBubble::Describe(names);
    names("Icon", Icon)("NameLabel", NameLabel)("ProgressLabel", ProgressLabel);
    names("MainColor", MainColor)("SecondaryColor", SecondaryColor)("OutlineColor", OutlineColor);
}

void CollectedConsumableProgressPopup::Show(GameEntity found) {
    const CollectableConsumable* pickup = found.Find<CollectableConsumable>();
    const CollectableView* view = ViewOf<CollectableView>(found);
    if (!pickup || !view || found.Has<CollectableConsumableIgnoredInUi>() || !Game().Has<MapPopulated>()) return;
    const ConsumableData& item = *pickup->Data;
    Icon = item.Icon.Key;
    NameLabel = TranslatedName(item);
    const PremiumMapData* map = PremiumMapService::GetPremiumMapFromCurrency(item);
    // Progress is shown only for a pickup that is the currency of a premium map, as held /
    // required: 1 of 15 gives "1/15".
    ProgressLabel = map ? fmt::format("{}/{}", HeldAmount(item.Type), *map->PremiumItemsRequiredToUnlock) : "";
    const ConsumableDisplayData* display = item.DisplayData.Get();
    MainColor = display ? ToText(display->MainColor) : "ink";
    SecondaryColor = display ? ToText(display->SecondaryColor) : "cream";
    OutlineColor = display ? ToText(display->OutlineColor) : "sand";
    ShowAbove(view->Owner().WorldPosition().XY(), AbovePickup, 0);
}

void HiddenCoinsTreasureFoundPopupView::Describe(Names& names) {
    names("Amount", Amount)("IsRare", IsRare)("IsClaimed", IsClaimed)("Coins", coins)("HasMultiplier", HasMultiplier);
}

void HiddenCoinsTreasureFoundPopupView::OnOpened() {
    const ShownTreasure* shown = LinkedEntity().Find<ShownTreasure>();
    treasure = shown ? shown->Value : GameEntity();
    // A treasure that is no longer unpaid has nothing to claim. The base class closes the popup
    // here, because this class's own Close would start a payment.
    if (!treasure.Has<UnpaidTreasure>()) return MapPopup::Close();
    Amount = treasure.Get<UnpaidTreasure>().Amount;
    IsRare = *Amount >= Config<HiddenCoinsConfig>().DropPossibility.Amount;
    Listeners.On<Gone>(treasure, [this] { OnClaimed(); });  // whoever has paid it
    CreateAppAudio("reward");

    HasMultiplier = IsCoinMultiplierAvailable();
    if (!*HasMultiplier) return;
    // The entity is captured by value, so the callback does not reach into the popup. It tells the
    // multiplier whether the treasure still gave anything.
    const auto take = [treasure = treasure] { return HiddenCoinsService::TakeTreasure(treasure) > 0; };
    Part<InteractiveCoinMultiplierView>()->Setup(
        WhileLinked, {.Host = CoinMultiplierHost::HiddenCoins, .BaseReward = *Amount, .OnPaying = take});
}

// Leaves the popup open. Paying or cancelling the multiplier settles the treasure, and OnClaimed
// closes the popup once the entity is gone.
void HiddenCoinsTreasureFoundPopupView::Close() {
    if (*HasMultiplier) return Part<InteractiveCoinMultiplierView>()->Cancel();
    HiddenCoinsService::PayTreasure(treasure, OriginAt(coins));
}

void HiddenCoinsTreasureFoundPopupView::OnClaimed() {
    IsClaimed = true;
    The<Tweens>().After(WhileLinked, SecondsAfterClaim, [this] { MapPopup::Close(); }).On(Time::Real);
}
