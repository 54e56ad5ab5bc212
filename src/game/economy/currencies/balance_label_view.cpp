/*
 * Turns balance changes into label animations. The service hands each change to ShowChange, which
 * shows it at once or builds one tween in Animate from a count and, if currency flies, from
 * particles. Running tweens may overlap, because they share latestBalance as their goal and one
 * list of flights that DrawFlights draws together. Showing and covering are separate flags that
 * meet in Fade. A label must be enabled with a currency to be registered for changes, and it
 * leaves the service when disabled.
 */
#include "game/economy/currencies/balance_label_view.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/math/random.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "game/economy/currencies/balance_label_animator.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/map/camera/camera_service.h"
#include "game/model/products/currency_data.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

namespace {

using Change = CurrencyChange::Kind;

constexpr double IconSettleSeconds = 0.3;

const CurrencyBalanceLabelAnimator& Animator() { return Config<CurrencyBalanceLabelAnimator>(); }

Vec2 OnScreen(const FlyingCurrencyOrigin& origin) {
    return origin.Space == FlyingCurrencySpace::World ? MapCamera().ToScreen(origin.Position) : origin.Position;
}

}  // namespace

std::optional<FlyingCurrencyOrigin> OriginAt(const Widget& widget, double animationDelay) {
    if (!widget) return {};
    return FlyingCurrencyOrigin{widget.Owner()->OwnCanvas().ToScreen(widget.Centre()), FlyingCurrencySpace::Ui,
                                animationDelay};
}

void CurrencyBalanceLabelViewBase::Describe(Names& names) {
    names("Balance", Balance)("Icon", Icon);
    names("CurrencyImage", CurrencyImage)("FlyingCurrencyParent", FlyingCurrencyParent);
}

void CurrencyBalanceLabelViewBase::OnEnabled() {
    CurrenciesService* service = Maybe<CurrenciesService>();
    const CurrencyData* currency = service ? GetTargetCurrency() : nullptr;
    if (!currency) return;
    service->RegisterCurrencyLabel(*this);
    latestBalance = service->GetBalance(*currency);
    SetDisplayedBalance(latestBalance - heldBack);
    Icon = currency->IconSprite.Key;
    hideCountDown.Kill();
    // The instant form fades even if the flag is unchanged, and so replaces any fade that
    // registering has just begun through SetCovered.
    SetVisible(IsVisibleOnEnable, true);
    // Setup can run OnEnabled again on a label that is on, so the old subscription goes first.
    listeners.End();
    listeners.On<Added<LocalizationRecord>>(The<AppContext>(), [this] { SetDisplayedBalance(displayedBalance); });
}

void CurrencyBalanceLabelViewBase::OnDisabled() {
    listeners.End();
    if (CurrenciesService* service = Maybe<CurrenciesService>()) service->UnregisterCurrencyLabel(*this);
}

void CurrencyBalanceLabelViewBase::KillActiveAnimations() {
    // The list is emptied before the first tween completes, so a change shown by a completion
    // action cannot disturb this loop.
    for (const Tween& tween : std::exchange(activeTweens, {})) tween.Complete();
}

void CurrencyBalanceLabelViewBase::SetDisplayedBalance(double balance) {
    displayedBalance = balance;
    if (const CurrencyData* currency = GetTargetCurrency()) Balance = DisplayedAmount(*currency, balance);
}

// The amount is remembered so that OnEnabled can apply it to a label that is off or has no
// currency yet. With a balance of 125, holding back 25 shows 100.
void CurrencyBalanceLabelViewBase::HoldBack(double amount) {
    heldBack = amount;
    if (const CurrencyData* currency = GetTargetCurrency()) {
        SetDisplayedBalance(The<CurrenciesService>().GetBalance(*currency) - amount);
    }
}

void CurrencyBalanceLabelViewBase::ShowChange(const CurrencyChange& change, std::function<void()> onComplete) {
    heldBack = 0;
    latestBalance = change.NewBalance;
    hideCountDown.Kill();
    SetVisible(true, change.Type == Change::SetInstantly);
    const auto finish = [this, onComplete = std::move(onComplete)] {
        HideWhenIdle();
        onComplete();
    };
    if (change.Type == Change::SetInstantly) SetDisplayedBalance(change.NewBalance);
    // A refused spend only brings the label into view; the number stays.
    if (change.Type == Change::SetInstantly || change.Type == Change::Insufficient) return finish();
    std::erase_if(activeTweens, [](const Tween& tween) { return !tween.IsActive(); });
    activeTweens.push_back(Animate(change).On(Time::Real).OnDone(finish));
}

Tween CurrencyBalanceLabelViewBase::Animate(const CurrencyChange& change) {
    Tweens& tweens = The<Tweens>();
    RandomService& random = The<RandomServices>().Looks;
    if (change.Type == Change::Spend && !change.IsCovered)
        return tweens.Sequence(Life)
            .Append(Fly(CurrencyFlight::Spend(Animator(), change.Amount, random)))
            .Join(Count());
    if (!change.From) return Count();

    CurrencyFlight flight =
        CurrencyFlight::Collect(Animator(), change.Amount, OwnCanvas().FromScreen(OnScreen(*change.From)), random);
    // Read before the flight is moved away below. If the first particle lands after 0.6 seconds
    // and the delay is 0.2, count and sound start at 0.8.
    const double start = std::max(change.From->AnimationDelay, 0.0), firstArrival = start + flight.FirstArrival();
    // A covered label draws no particles but waits just as long, so it counts in step with the one
    // on top.
    if (change.IsCovered) return tweens.Sequence(Life).Insert(firstArrival, Count());
    return tweens.Sequence(Life)
        .Insert(start, Fly(std::move(flight)))
        .Insert(firstArrival, Count())
        .CallAt(firstArrival, [clip = change.Amount > 1 ? "coins" : "coin"] { CreateAppAudio(clip); })
        .Append(tweens.To<WidgetScale>({Life, CurrencyImage}, {1, 1}, IconSettleSeconds).Curve(ease::OutBounce));
}

Tween CurrencyBalanceLabelViewBase::Count() {
    return The<Tweens>().Each(Life, 0.0f, 1.0f, Animator().LabelCountAnimationDuration,
                              [this, from = std::optional<double>()](float way) mutable {
                                  // Taken at the first step, not when the tween is built, because
                                  // the count may start late and other counts may move the number
                                  // meanwhile. From 100 to 125, a way of 0.5 shows 112.5.
                                  if (!from) from = displayedBalance;
                                  SetDisplayedBalance(std::lerp(*from, latestBalance, static_cast<double>(way)));
                              });
}

Tween CurrencyBalanceLabelViewBase::Fly(CurrencyFlight particles) {
    // A list, because both lambdas keep this iterator while other flights come and go.
    const auto flight = flights.insert(flights.end(), {std::move(particles)});
    const float duration = flight->Particles.Duration();
    const auto step = [this, flight](float time) {
        // Only particles that landed since the last step enlarge the icon: 3 before and 5 now add
        // 2 * 0.01.
        const int arrived = flight->Particles.ArrivedCount(time) - flight->Particles.ArrivedCount(flight->Time);
        // Many flights may arrive together, such as those of all rewards of a battle pass.
        const CurrencyBalanceLabelAnimator& rules = Animator();
        const float largest =
            1 + static_cast<float>(rules.FlyingCurrencyMaxAmount) * rules.FlyingCurrencyLabelScaleBump;
        const float growth = static_cast<float>(arrived) * rules.FlyingCurrencyLabelScaleBump;
        const float scale = std::min(CurrencyImage.Scale().X + growth, largest);
        CurrencyImage.SetScale({scale, scale});
        flight->Time = time;
        DrawFlights();
    };
    const auto end = [this, flight] {
        flights.erase(flight);
        DrawFlights();
    };
    // The value runs from 0 to duration in duration seconds without easing, so step receives the
    // elapsed seconds.
    return The<Tweens>().Each(Life, 0.0f, duration, duration, step).Curve(ease::Linear).OnDone(end);
}

void CurrencyBalanceLabelViewBase::DrawFlights() {
    const CurrencyData* currency = GetTargetCurrency();
    Pictures* pictures = Maybe<Pictures>();
    const Picture* picture = currency && pictures ? pictures->Find(currency->GetFlyingCurrencySprite()) : nullptr;
    if (!picture) return;
    quads.clear();
    for (const RunningFlight& flight : flights) {
        flight.Particles.Draw(quads, *picture, Animator().FlyingCurrencySize, flight.Time, CurrencyImage.Centre());
    }
    FlyingCurrencyParent.SetQuads(quads);
}

void CurrencyBalanceLabelViewBase::SetVisible(bool visible, bool instantly) {
    // The exchange must come first: after a true `instantly`, || would skip it and the flag would
    // not be stored.
    if (std::exchange(isVisible, visible) != visible || instantly) Fade(instantly);
}

void CurrencyBalanceLabelViewBase::SetCovered(bool covered) {
    if (std::exchange(isCovered, covered) != covered) Fade(false);
}

void CurrencyBalanceLabelViewBase::Fade(bool instantly) {
    showHideTween.Kill();
    const float alpha = isVisible && !isCovered ? 1 : 0;
    if (instantly) return Root().SetAlpha(alpha);
    showHideTween =
        The<Tweens>().To<WidgetAlpha>({Life, Root()}, alpha, Animator().LabelShowHideAnimationDuration).On(Time::Real);
}

void CurrencyBalanceLabelViewBase::HideWhenIdle() {
    if (StayVisibleAfterUse || IsEnding()) return;
    const auto hide = [this] {
        // If another animation still plays, the label stays, and that animation's own end starts
        // the countdown again.
        if (std::ranges::none_of(activeTweens, &Tween::IsPlaying)) SetVisible(false, false);
    };
    hideCountDown.Kill();
    hideCountDown = The<Tweens>().After(Life, HideDelay, hide).On(Time::Real);
}

void GenericCurrencyBalanceLabelView::Setup(const CurrencyData& shown) {
    // Only the address is kept, so the currency must outlive its use here.
    currency = &shown;
    if (IsOn()) OnEnabled();
}
