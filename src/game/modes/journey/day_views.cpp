/*
 * Plays out what is seen of a day: the curtains slide apart, customers come, wait and leave, and a
 * counter shows the portions served beside the goal. Each customer slot keeps a JourneyOrder on an
 * entity of its own and listens to it. An announced status starts a tween sequence, and the end of
 * that sequence may replace or touch the order, which announces it again and so leads on to the
 * next status. A slot's order lives from MapPopulated to the end of the slot's scope.
 */
#include "game/modes/journey/day_views.h"

#include "app/hub/app_paused_service.h"
#include "app/startup/registry.h"
#include "app/systems/round_records.h"
#include "base/math/curve.h"
#include "base/math/random.h"
#include "engine/canvas/canvas.h"
#include "engine/tween/tween.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"
#include "game/modes/journey/orders.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/sound/sounds.h"

using namespace JourneyModeService;
using enum JourneyOrderStatus;

double JourneyModeMapBoundsDoor::Initialize() {
    constexpr double AnimationDuration = 1.5;
    // Each half moves a little more than half the canvas: on a width of 1000 the left one goes to
    // -550 and the right one to 550.
    const float moveX = OwnCanvas().Size().X * 0.55f;
    for (const auto& [half, way] : {std::pair{LeftDoor, -moveX}, {RightDoor, moveX}}) {
        The<Tweens>()
            .To<WidgetShift>({WhileLinked, half}, {way, 0}, AnimationDuration)
            .Curve(ease::InQuart)
            .On(Time::Real);
    }
    CreateGameAudio("curtains");
    // The caller gets the duration at once, while the halves are still moving, and has to do the
    // waiting itself.
    return AnimationDuration;
}

namespace {

RandomService& Looks() { return The<RandomServices>().Looks; }

// One customer slot. It owns the entity of the slot's order, and runs the order's timings. They are tweens, not
// animations of the template, because they stand still under a popup and the order goes on when they end.
class JourneyCustomerOrderArea : public UiView {
public:
    void Describe(Names& names) override {
        names("Customer", Customer)("Wanted", Wanted)("Price", Price)("IsWaiting", IsWaiting);
        names("CustomerImage", CustomerImage)("CustomerOrderCanvasGroup", CustomerOrderCanvasGroup);
        names("OrderImage", OrderImage)("OrderCountText", OrderCountText)("OrderCheckmark", OrderCheckmark);
        names("PatienceFillBarGroup", PatienceFillBarGroup)("PatienceFillBarImage", PatienceFillBarImage);
        names("Reward", Reward);
    }

private:
    // Customers come from below the counter, and leave that way.
    static constexpr Vec2 ArrivalFrom{-70, -330}, ArrivalTo{70, -310};
    static constexpr int HappyEmojis = 3, SadEmojis = 2;

    void OnLinked() override {
        // Read once here, so the rewards stay on or off for as long as the view is linked.
        canEarnCoins = IsJourneyUpgradableVersionEnabled();
        HideCustomer();
        Listeners.On<Added<MapPopulated>>(Game(), [this] { BeginDay(); });
    }

    void BeginDay() {
        if (!Game().Has<JourneyModeBeingPlayed>()) return;
        // The scope is opened first, because the slot's cleanup and its sequences hang on it.
        day.Reopen(MapLife());
        slot = Game().Create(JourneyOrder{.FlyingTarget = OrderImage});
        // The entity is captured by value, so this cleanup ends the order of its own day, whatever
        // the member holds by then.
        day.Defer([slot = slot] {
            if (slot) slot.Set<Destroyed>(true);
        });
        Listeners.On<SelfAdded<JourneyOrder>>(slot, [this] { OnJourneyOrder(); });
        RestWhilePaused(day).Forget();
    }

    Task<> RestWhilePaused(Scope&) {
        while (true) {
            // Asked anew in each frame, so that a sequence which starts during a pause is stopped
            // as well. Only customerSequence rests; a refresh of the count plays to its end.
            const bool isPaused =
                The<GameStateContext>().Has<Pause>() || IsGameUiBlocked() || The<AppPausedService>().IsAway();
            isPaused ? customerSequence.Stop() : customerSequence.Play();
            co_await NextFrame();
        }
    }

    // Writing through this reference announces nothing. Replace and Touch are what lead to
    // OnJourneyOrder, so a silent change has to be followed by one of them if the slot should
    // react to it.
    JourneyOrder& Order() const { return slot.Get<JourneyOrder>(); }
    void CreateEmptyOrder() const { slot.Replace(JourneyOrder{.FlyingTarget = OrderImage}); }
    void CreateCanceledOrder() const {
        // The customer is still at the counter for a moment.
        slot.Replace(JourneyOrder{
            .OrderStatus = OrderCanceled, .CustomerData = Order().CustomerData, .FlyingTarget = OrderImage});
    }

    void OnJourneyOrder() {
        // Once the day has ended, a late announcement must not start new sequences.
        if (day.HasEnded()) return;
        const JourneyOrder order = Order();
        // Each of several quick portions announces the order, and all may find it finished.
        if (std::exchange(shown, order.OrderStatus) == OrderFinished && shown == OrderFinished) return;
        // The refresh is brought to its end, where the dish is visible again and the reward faded.
        // The customer's old course is dropped instead, so that its last step cannot replace the
        // order that has just been announced.
        refreshSequence.Complete();
        customerSequence.Kill();
        switch (order.OrderStatus) {
            case Idle:
                HideCustomer();
                // Putting in the empty order announces the slot once more. An order that arrives
                // within the second kills this timer above.
                customerSequence = The<Tweens>().After(day, 1, [this] { CreateEmptyOrder(); });
                break;
            case NewOrder:
                Customer = order.CustomerData->CustomerSprite.Key;
                Price = PricePerPortion(*order.OrderItemData);
                ShowOrder(order);
                ArriveCustomer();
                break;
            case WaitingForOrder:
                // Comes first when the customer has arrived, and again with each portion that
                // leaves the order open. Each of these portions therefore fills the patience up
                // again.
                ShowOrder(order);
                Refresh(order);
                StartPatienceBar(order);
                break;
            case OrderCanceled:
                DepartCustomerSad();
                break;
            case OrderFinished:
                DepartCustomerHappy();
                break;
        }
        // The order turns to WaitingForOrder silently during the arrival, so this follows only
        // with the announcement after the bubble has faded in.
        IsWaiting = order.OrderStatus == WaitingForOrder;
    }

    void HideCustomer() {
        CustomerOrderCanvasGroup.SetAlpha(0);
        CustomerImage.Hide();
    }

    void ShowOrder(const JourneyOrder& order) {
        OrderImage.SetPicture(DishPicture(*order.OrderItemData));
        // With 3 portions ordered and 1 served, it shows 2.
        Wanted = order.RequiredOrderCount - order.CurrentOrderCount;
        ResetBubble(true);
    }

    // The parts are faded, not hidden, so that the bubble keeps its layout.
    void ResetBubble(bool isOrderOpen) {
        PatienceFillBarGroup.SetAlpha(isOrderOpen);
        OrderCountText.SetAlpha(isOrderOpen);
        OrderCheckmark.Hide();
        OrderImage.SetAlpha(1);
        OrderImage.SetScale(1);
        Reward.SetAlpha(0);
    }

    void ShowEmoji(std::string_view mood, int count) {
        // The emoji takes the place of the dish in the bubble. ShowOrder puts a dish back for the
        // next customer.
        OrderImage.SetPicture(fmt::format("mood-{}-{}", mood, 1 + Looks().Int(count)));
        OrderCheckmark.Hide();
    }

    Tween FadeBubble(float alpha) { return The<Tweens>().To<WidgetAlpha>(CustomerOrderCanvasGroup, alpha, 0.3); }
    // A shift of zero is the place at the counter: arriving is a walk to {}, leaving a walk to a
    // point below.
    Tween Walk(Vec2 to, int jumps, double seconds) {
        return The<Tweens>().Jump<WidgetShift>(CustomerImage, to, 20, jumps, seconds).Curve(ease::InSine);
    }
    Tween TurnUpright() { return The<Tweens>().To<WidgetTurn>(CustomerImage, 0, 0.05); }
    Tween PunchScale(Widget widget, double seconds) {
        return The<Tweens>().Punch<WidgetScale>(widget, {0.25f, 0.25f}, seconds);
    }

    // Adds to the sequence it is given, so the reward can follow a refresh as well as a departure.
    // The reward stands in for the dish for 0.1 + 0.6 + 0.1 = 0.8 seconds.
    void AppendReward(Tween sequence) {
        sequence
            .Call([this] {
                OrderCheckmark.Hide();
                OrderImage.SetAlpha(0);
            })
            .Append(The<Tweens>().To<WidgetAlpha>(Reward, 1, 0.1))
            .Interval(0.6)
            .Append(The<Tweens>().To<WidgetAlpha>(Reward, 0, 0.1))
            .Call([this] { OrderImage.SetAlpha(1); });
    }

    void ArriveCustomer() {
        CustomerOrderCanvasGroup.SetAlpha(0);
        CustomerImage.Show();
        CustomerImage.SetShift(Looks().Point(ArrivalFrom, ArrivalTo));
        SetPatienceFillBar(1);
        // The random pause keeps the slots from moving in step. The order counts as waiting as
        // soon as the walk ends, but the countdown begins only with the Touch, after the bubble's
        // fade of 0.3 seconds.
        customerSequence = The<Tweens>()
                               .Sequence(day)
                               .Interval(Looks().Float(0.1f, 1))
                               .Append(Walk({}, 5, 2))
                               .Call([this] {
                                   Order().OrderStatus = WaitingForOrder;
                                   CreateGameAudio("customer-comes");
                               })
                               .Append(FadeBubble(1))
                               .OnDone([this] { slot.Touch<JourneyOrder>(); });
    }

    void Refresh(const JourneyOrder& order) {
        refreshSequence = The<Tweens>().Sequence(day).Append(PunchScale(OrderCountText, 0.15));
        // On arrival nothing has been served yet, so the count is punched without a reward.
        if (order.CurrentOrderCount > 0 && canEarnCoins) AppendReward(refreshSequence);
    }

    // A tap stops the countdown. The portion's announcement then starts it anew.
    void StartPatienceBar(const JourneyOrder& order) {
        const JourneyModeLevelConfig* config = GetCurrentStepConfig();
        // Without a config for the day there is no countdown, and the customer waits with a full
        // bar.
        if (!config) return;
        SetPatienceFillBar(1);
        // The tween itself runs on while a portion flies; only the bar and the stored patience
        // stand still.
        const auto step = [this](float left) {
            if (Order().PortionsInTheAir == 0) SetPatienceFillBar(left);
        };
        const auto end = [this] {
            // A customer does not leave while a portion is on its way, even if the time runs out
            // meanwhile. A bar still at 1 has not counted down at all and cancels nothing either.
            if (Order().PortionsInTheAir == 0 && Order().CustomerPatiencePercentage < 1) CreateCanceledOrder();
        };
        // A patience of 30 with a multiplier of 1.5 gives 45 seconds.
        const float seconds = config->CustomerPatience * order.CustomerData->PatienceMultiplier;
        customerSequence = The<Tweens>().Each(day, 1.0f, 0.0f, seconds, step).Curve(ease::Linear).OnDone(end);
    }

    // Keeps the bar and the order's stored patience the same, from 1 for full to 0 for empty. The
    // colour goes from green at 0.7 over yellow at 0.45 to red at 0.2. The order is written
    // silently, as an announcement at each step would restart the countdown.
    void SetPatienceFillBar(float fraction) {
        static const Gradient PatienceMeterColors{
            {{0.2f, {1, 0.44f, 0.35f, 1}}, {0.45f, {1, 0.74f, 0.2f, 1}}, {0.7f, {0.42f, 0.72f, 0.29f, 1}}}};
        PatienceFillBarGroup.SetFill(fraction);
        PatienceFillBarImage.SetTint(PatienceMeterColors(fraction));
        Order().CustomerPatiencePercentage = fraction;
    }

    void DepartCustomerHappy() {
        Tweens& tweens = The<Tweens>();
        ResetBubble(false);
        OrderCheckmark.Show();
        // The last portion may land while the bubble is still fading in, and the killed sequence
        // would leave it half transparent.
        CustomerOrderCanvasGroup.SetAlpha(1);
        CreateGameAudio("customer-served");
        // With coins this takes 0.15 + 0.2 + 0.8 + 0.3 + 0.4 + 0.05 + 0.4 + 0.3 = 2.6 seconds
        // before the exit, and 2.1 without them, where the longer interval partly makes up for the
        // missing reward.
        customerSequence = tweens.Sequence(day).Append(PunchScale(OrderImage, 0.15)).Interval(0.2);
        if (canEarnCoins) AppendReward(customerSequence);
        customerSequence.Call([this] { ShowEmoji("happy", HappyEmojis); })
            .Interval(canEarnCoins ? 0.3 : 0.6)
            .Append(tweens.Jump<WidgetShift>(CustomerImage, Vec2{}, 100, 1, 0.4))
            .Join(tweens.Punch<WidgetTurn>(CustomerImage, 10, 0.4))
            .Append(TurnUpright())
            .Interval(0.4)
            .Append(FadeBubble(0));
        AppendExit();
    }

    void DepartCustomerSad() {
        ResetBubble(false);
        ShowEmoji("sad", SadEmojis);
        CustomerOrderCanvasGroup.SetAlpha(1);
        CreateGameAudio("customer-sad");
        customerSequence = The<Tweens>()
                               .Sequence(day)
                               .Append(PunchScale(OrderImage, 1))
                               .Join(The<Tweens>().Punch<WidgetTurn>(CustomerImage, 15, 1))
                               .Append(FadeBubble(0))
                               .Append(TurnUpright());
        AppendExit();
        // Counts only those who leave unserved.
        if (auto* tracking = Game().Find<JourneyTracking>()) ++tracking->DepartedCustomers;
    }

    // Ends both departures. The slot is emptied only after the walk of 1.2 seconds, so no new
    // customer takes it while the old one is still in view.
    void AppendExit() {
        customerSequence.Append(Walk(Looks().Point(ArrivalFrom, ArrivalTo), 10, 1.2)).OnDone([this] {
            CreateEmptyOrder();
        });
    }

    Value<std::string> Customer;
    Value<int> Wanted, Price;
    Value<bool> IsWaiting;
    Widget CustomerImage, CustomerOrderCanvasGroup, OrderImage, OrderCountText, OrderCheckmark;
    Widget PatienceFillBarGroup, PatienceFillBarImage, Reward;
    GameEntity slot;
    JourneyOrderStatus shown = Idle;
    // The first holds whatever moves the order on: the idle timer, the arrival, the countdown or
    // the exit. The second is separate because it plays alongside the countdown.
    Tween customerSequence, refreshSequence;
    bool canEarnCoins = false;
    Scope day{"customer slot"};  // ends with the map, or with this view
};

class JourneyMapObjective : public UiView {
public:
    void Describe(Names& names) override { names("Served", Served)("Goal", Goal)("GoalText", GoalText); }

private:
    void OnLinked() override {
        Listeners.On<Added<Collected>>(Game(), [this] { Refresh(); });
        Listeners.On<Added<MapPopulated>>(Game(), [this] { Refresh(); });
        // Fills in the values at once, without waiting for the next event.
        Refresh();
    }

    void Refresh() {
        const auto* played = Game().Find<JourneyModeBeingPlayed>();
        Served = FoundCount();
        Goal = played ? GetGoalForSpecificStep(played->Day.MapIndex, played->Day.StepIndex) : 0;
        // The running punch is finished first, so that quick portions start from the resting scale
        // and do not add up.
        refreshSequence.Complete();
        refreshSequence = The<Tweens>().Punch<WidgetScale>({WhileLinked, GoalText}, {0.15f, 0.15f}, 0.4);
    }

    Value<int> Served, Goal;
    Widget GoalText;
    Tween refreshSequence;
};

class JourneyBottomBarView : public BaseBottomBarView {};

}  // namespace

void RegisterJourneyDayViews(Registry& registry) {
    registry.AddView<TrovaraGameUiView>(JourneyModeKeyedAssetsCatalog::TrovaraGameUiJourneyRef);
    registry.AddView<JourneyModeMapBoundsDoor>();
    registry.AddView<JourneyCustomerOrderArea>("JourneyCustomerOrderArea");
    registry.AddView<JourneyMapObjective>("JourneyMapObjective");
    registry.AddView<JourneyBottomBarView>("JourneyBottomBarView");
}
