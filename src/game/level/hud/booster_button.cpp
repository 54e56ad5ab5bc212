/*
 * Binds a button to the booster that its template names, mirrors the game's records into the
 * values that the template shows, and turns taps into requests. OnLinked() must find the data and
 * the handler before anything else, because the listeners and refreshes read them. State() reduces
 * the active booster, the shown amount and the video offer to one state, which Refresh() spreads
 * over the flags. A loss shows at once, while a gain normally waits until its flight lands.
 */
#include "game/level/hud/booster_button.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "base/core/enums.h"
#include "engine/canvas/interface.h"
#include "engine/input/input.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/activation/booster_unlocks.h"
#include "game/boosters/lantern/lantern_feature.h"
#include "game/boosters/rewarded_video/rv_booster_button_service.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/widgets/stuck_highlight.h"
#include "game/level/hud/hud_config.h"
#include "game/map/map_service.h"
#include "game/map/progress/one_time_actions.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

// What differs between the buttons.
struct BoosterButtonHandler {
    ConsumableType Type;
    bool (*IsShown)(const BoosterData& booster);
    // Tap() calls this unless a video is on offer, even when none are held, so it has to cope with
    // an empty stock.
    void (*Consume)(const BoosterData& booster);
    bool HidesAtZero = false;  // at once, and not only at the next refresh
};

namespace {

// The request holds a pointer, so the booster's data must outlive it.
void RequestUse(const BoosterData& booster) { Game().Create(UseBoosterRequest{&booster}); }

// A player who has not met the compass yet is led into its tutorial, with a compass to try, unless that costs time in a
// contest or another tutorial is under way.
void ConsumeCompass(const BoosterData& compass) {
    const GameModeData* mode = GetCurrentMode();
    const bool isKnown = Game().Has<CompassTutorialComplete>() || Game().Has<CompassTutorialActive>();
    // Without a current mode there is no contest, and the tutorial may open.
    const bool isInContest = mode && (IsChallenge(mode->Type) || HasRivals(*mode));
    if (isKnown || isInContest || Game().Has<ActiveTutorial>()) return RequestUse(compass);
    // The saved mark limits the gift to one. A player who has used it up and taps again gets the
    // request below.
    if (constexpr const char* Gift = "CompassToTry"; !WasPersistentActionPerformed(Gift)) {
        SavePersistentActionPerformed(Gift);
        AddConsumable(compass.Type, 1, "tutorial_refund");
    }
    // The tutorial ends only when a compass is used. Without one, the request offers one.
    if (!HasAnyConsumableAmount(compass.Type)) return RequestUse(compass);
    CreateGamePopup(UnlockPopupOf(compass.Type));
}

// OnLinked() fails for a booster without an entry here. Darts are shown only while some are held,
// so HidesAtZero makes the button vanish with the last one.
constexpr BoosterButtonHandler Handlers[] = {
    {.Type = ConsumableType::Compass,
     .IsShown = [](const BoosterData& compass) { return IsUnlocked(compass.Type); },
     .Consume = ConsumeCompass},
    {.Type = ConsumableType::Darts,
     .IsShown = [](const BoosterData& darts) { return IsUnlocked(darts.Type) && HasAnyConsumableAmount(darts.Type); },
     .Consume = RequestUse,
     .HidesAtZero = true},
    {.Type = ConsumableType::Lantern,
     .IsShown = [](const BoosterData&) { return IsLanternUnlockedAndAvailableOnInventory(); },
     .Consume = RequestUse},
    {.Type = ConsumableType::MagnifyingGlass,
     .IsShown = [](const BoosterData&) { return true; },
     .Consume = RequestUse},
};

// Compares the attribute with the names of the enum values, so the spelling must match exactly. A
// type that has a matching name but no data ends in the same failure as an unknown name.
const BoosterData& BoosterOfTemplate(const View& view) {
    const std::string_view name = The<Interface>().Attribute(view.TemplateName(), "Booster");
    for (const ConsumableType type : GetBoosterTypes()) {
        if (const BoosterData* booster = NameOf(type) == name ? FindBooster(type) : nullptr) return *booster;
    }
    Fail("template '{}': there is no booster '{}'", view.TemplateName(), name);
}

}  // namespace

void BoosterButton::Describe(Names& names) {
    names("Icon", Icon)("IconFront", IconFront)("Amount", Amount)("Duration", Duration)("Shown", Shown)("HasAmount",
                                                                                                        HasAmount);
    names("IsEmpty", IsEmpty)("HasVideo", HasVideo)("IsRunning", IsRunning)("IsBlocked", IsBlocked);
    names("HasTooltip", HasTooltip)("Use", &BoosterButton::Tap);
}

void BoosterButton::OnLinked() {
    data = &BoosterOfTemplate(*this);
    // Points into the static table, which outlives the buttons.
    handler = std::ranges::find(Handlers, data->Type, &BoosterButtonHandler::Type);
    if (handler == std::end(Handlers)) Fail("template '{}': this booster has no button", TemplateName());
    Icon = (data->HasCountdown && data->IconBase ? data->IconBase : data->Icon).Key;
    IconFront = data->IconFront.Key;

    const GameEntity bar = LinkedEntity();
    const auto refresh = [this] { Refresh(); };
    Listeners.On<Added<ActiveBooster>>(bar, refresh);
    Listeners.On<Removed<ActiveBooster>>(bar, refresh);
    Listeners.On<Added<RvBoosterButtonsStateRecord>>(bar, [this](const RvBoosterButtonsStateRecord& state) {
        SetRewardedVideo(state.Value == RvBoosterButtonsState::Showing);
    });
    const auto setDuration = [this](const auto& countdown) { Duration = static_cast<int>(countdown.Value); };
    Listeners.On<Added<CompassCountdown>>(bar, [=](const CompassCountdown& countdown) { setDuration(countdown); });
    Listeners.On<Added<LanternCountdown>>(bar, [=](const LanternCountdown& countdown) { setDuration(countdown); });
    ListenToVisibility();
    ListenToAmount();
    RefreshVisibility();
    RefreshAmount();
}

void BoosterButton::ListenToVisibility() {
    // The flag is passed only so that its type can be deduced. Just the row of this button's own
    // booster subscribes. The magnifying glass has no row, since its handler shows it regardless
    // of any unlock.
    const auto follow = [this]<class Flag>(ConsumableType type, Flag) {
        if (type != data->Type) return;
        Listeners.On<Added<Flag>>(LinkedEntity(), [this] { RefreshVisibility(); });
        Listeners.On<Removed<Flag>>(LinkedEntity(), [this] { RefreshVisibility(); });
    };
    follow(ConsumableType::Compass, CompassUnlocked{});
    follow(ConsumableType::Darts, DartsUnlocked{});
    follow(ConsumableType::Lantern, LanternUnlocked{});
}

void BoosterButton::ListenToAmount() {
    const GameEntity bar = LinkedEntity();
    Listeners.On<Added<Inventory>>(bar, [this] { RefreshAmount(); });
    Listeners.On<Added<InventoryConsumableChange>>(bar, [this](const InventoryConsumableChange& change) {
        if (change.Type != data->Type) return;
        // A gain can reveal a hidden button, as the first darts do.
        if (change.Delta > 0 || handler->HidesAtZero) RefreshVisibility();
        if (change.Delta <= 0) return RefreshAmount();
        receiving.Reopen(WhileLinked);
        ReceiveWhenLanded(receiving).Forget();
    });
    Listeners.On<Added<FlyingAnimationPrepare>>(bar, [this](GameEntity flight) {
        if (IsOwnFlight(flight)) flights.push_back(flight);
    });
    Listeners.On<Added<FlyingAnimationComplete>>(bar, [this](GameEntity flight) {
        // Nothing was erased, so the flight belongs to another button.
        if (std::erase(flights, flight) == 0) return;
        // The first of this button's flights to land ends the wait and shows the whole held
        // amount, even if more are under way.
        receiving.End();
        Receive();
    });
}

bool BoosterButton::IsOwnFlight(GameEntity flight) const {
    const ConsumableDataRecord* carried = flight.Find<ConsumableDataRecord>();
    return carried && carried->Value && carried->Value->Type == data->Type;
}

// A booster is usually granted under a popup, which sends it flying when it closes. This also ends the wait if no
// flight comes, or if it never lands.
Task<> BoosterButton::ReceiveWhenLanded(Scope&) {
    // Waits before the first check, because right after the gain there may be no flight to find
    // yet.
    do {
        co_await Frames(2);  // a new flight is announced in the frame after its creation at the latest
        // Entities that are gone would otherwise keep the loop waiting forever.
        std::erase_if(flights, [](GameEntity flight) { return !flight; });
    } while (!flights.empty() || The<ModalService>().HasAnyModalUi());
    // The amount may be up to date already, for example after a loss during the wait. Then there
    // is nothing to celebrate with a pulse.
    if (HeldAmount(data->Type) != Amount) Receive();
}

void BoosterButton::Receive() {
    RefreshAmount();
    Pulse(1.3f, 1, 0.3);
}

void BoosterButton::Pulse(float scale, int times, double secondsEach) {
    pulse.Kill();
    Root().SetScale(1);
    pulse = The<Tweens>().To<WidgetScale>({WhileLinked, Root()}, {scale, scale}, secondsEach / 2);
    pulse.Curve(ease::InOutSine).Loops(2 * times, true).On(Time::Real);
}

void BoosterButton::RefreshVisibility() {
    Shown = IsAvailable(*data) && handler->IsShown(*data);
    // An open tooltip closes with every refresh, even if the visibility stays the same.
    HasTooltip = false;
}

void BoosterButton::RefreshAmount() {
    Amount = HeldAmount(data->Type);
    // Tap() looks at this flag and not at the state, so a leftover offer would claim a video
    // although a booster is there to use.
    if (Amount > 0) isRewardedVideo = false;
    Refresh();
}

void BoosterButton::SetRewardedVideo(bool isOffered) {
    // Asks the inventory and not Amount, which lags behind while a gain is in flight.
    isRewardedVideo = isOffered && !HasAnyConsumableAmount(data->Type) && CanBeBoughtWithRv(*data);
    Refresh();
    // An accepted offer may still be hidden by a running or blocked state, and then nothing
    // pulses.
    if (HasVideo) Pulse(1.15f, 4, 0.5);
}

// The order sets the priority. Another active booster blocks the button whatever it holds. This
// booster, when active without a countdown, falls through to the amount. A held booster comes
// before a video.
BoosterButtonState BoosterButton::State() const {
    if (IsBoosterActive(data->Type)) {
        if (data->HasCountdown) return BoosterButtonState::Running;
    } else if (Game().Has<ActiveBooster>()) {
        return BoosterButtonState::Blocked;
    }
    if (Amount > 0) return BoosterButtonState::Ready;
    return isRewardedVideo ? BoosterButtonState::Video : BoosterButtonState::Empty;
}

void BoosterButton::Refresh() {
    const BoosterButtonState state = State();
    IsRunning = state == BoosterButtonState::Running;
    IsBlocked = state == BoosterButtonState::Blocked;
    IsEmpty = state == BoosterButtonState::Empty;
    HasVideo = state == BoosterButtonState::Video;
    // Also true while running or blocked, even if the last one has just been used and the amount
    // is 0.
    HasAmount = !IsEmpty && !HasVideo;
    if (auto* highlight = FindPart<HighlightWhenUncollectedItems>()) {
        highlight->SetShown(Config<HudConfig>().WiggleMagIcon && !IsBlocked);
    }
}

// In the compass tutorial, only the tutorial's own button works: another booster would block the compass.
bool BoosterButton::IsInteractable() const {
    const bool isTaught = Game().Has<CompassTutorialActive>() && !Game().Has<CompassTutorialComplete>();
    return !IsRunning && !IsBlocked && !isTaught;
}

void BoosterButton::Tap() {
    if (!IsInteractable()) return;
    const double now = The<Clock>().UnscaledTime();
    if (now - lastTap < Input::DoubleClickSeconds) return;  // a double click uses one
    lastTap = now;
    // With none held, taps open and close the tooltip in turn. With some held, it stays closed.
    HasTooltip = !HasTooltip && !HasAnyConsumableAmount(data->Type);
    if (!isRewardedVideo) return handler->Consume(*data);
    // Withdrawn before the claim starts, so that a further tap does not claim a second time.
    SetRewardedVideo(false);
    The<RvBoosterButtonService>().ClaimRvReward(data).Forget();
}
