/*
 * Shows token awards, countdowns, the booster's multiplier and the booster balance, and registers
 * the views for their templates. The views follow the records of a pass through listeners: a Setup
 * ends the old listeners, adds new ones and refreshes once by hand, since a listener reports only
 * later changes. The token overlay instead queues the steps of each award and lets a single
 * coroutine play them. The balance view is driven from outside by the flight of a booster, first
 * when it takes off and then when it lands.
 */
#include "game/liveops/battle_pass/battle_pass_widgets.h"

#include <algorithm>
#include <deque>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/math/random.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/draw/picture.h"
#include "game/economy/currencies/currency_flight.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/inventory_records.h"
#include "game/economy/wallet_coins/wallet_coins.h"
#include "game/level/hud/bottom_panel.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/map/map_service.h"
#include "game/model/products/consumable_data.h"
#include "ui/sound/sounds.h"

using namespace BattlePassService;

namespace {

// Plays the awards of tokens above the game: the tokens fly into a counter, level by level.
class BattlePassTokenScreenView : public UiView {
public:
    void Describe(Names& names) override {
        names("IconImage", IconImage)("LevelLabel", LevelLabel)("MoneyText", MoneyText)("IsPlaying", IsPlaying);
        names("Counter", Counter)("Icon", Icon)("Particles", Particles);
    }

private:
    using Step = BattlePassTokenAwardLevelStep;

    // These are seconds. TimeActive is how long the counter stays up after the last step, in case
    // another award follows.
    static constexpr double FadeDuration = 0.25, TimeActive = 0.9, PopDuration = 0.3;
    static constexpr float PopStartScale = 0.85f, ParticleSize = 72;

    void OnLinked() override {
        Listeners.On<Added<BattlePassTokensAwarded>>(The<BattlePassContext>(),
                                                     [this](BattlePassEntity award) { OnAwarded(award); });
    }

    void OnAwarded(BattlePassEntity award) {
        const BattlePassTokensAwarded& awarded = award.Get<BattlePassTokensAwarded>();
        const BattlePassEntity pass = GetBattlePassById(IdOf(award));
        // An award without steps, or one whose pass can't be found, shows nothing.
        if (awarded.AwardLevelSteps.empty() || !pass) return;
        if (!routine.IsRunning()) pending.clear();  // a routine that failed may have left steps behind
        // A running routine reads the same queue, so the steps of a second award are played after
        // those of the first without a second overlay.
        pending.insert(pending.end(), awarded.AwardLevelSteps.begin(), awarded.AwardLevelSteps.end());
        IconImage = ThemeOf(pass).TokensSprite.Key;
        // This cuts short the wait at the end of Play, so that new steps start at once and not
        // after the rest of TimeActive.
        hold.End();
        if (!routine.IsRunning()) routine = Play(WhileLinked, awarded.TotalTokenCount);
    }

    // The three loops catch awards that arrive at different times. The innermost plays the queued
    // steps, the middle one goes on when an award comes during the hold, and the outermost fades
    // the counter in again when one comes while it fades out.
    Task<> Play(Scope& scope, int particleBudget) {
        while (!pending.empty()) {
            // This is a copy, because the step is popped from the queue while the values are still
            // in use.
            const Step first = pending.front();
            // As the last child of its parent the overlay is drawn above its siblings.
            Root().MoveTo(Root().Parent().ChildCount() - 1);
            ShowLevel(first.BeforeAwardLevel, first.MaxLevel);
            MoneyText = first.StartTokenAmount;
            IsPlaying = true;
            // On the map the side panel covers part of the screen, so the counter moves by half
            // its width to the middle of what is left.
            Counter.SetShift({IsPlayingMap() ? SidePanelRoom() / 2 : 0, 0});
            Counter.SetAlpha(0);
            co_await The<Tweens>().To<WidgetAlpha>({scope, Counter}, 1, FadeDuration);
            while (!pending.empty()) {
                while (!pending.empty()) {
                    const Step step = pending.front();
                    // The step is taken out before the first wait, since OnAwarded may add to the
                    // queue while Count is suspended.
                    pending.pop_front();
                    const int tokens = step.EndTokenAmount - step.StartTokenAmount;
                    if (tokens > 0) SendParticles(std::min(tokens, particleBudget));
                    if (tokens < particleBudget) particleBudget -= tokens;
                    ShowLevel(first.BeforeAwardLevel, first.MaxLevel);
                    co_await Count(scope, step);
                }
                // The scope was ended by the last award, and a wait in an ended scope would not
                // hold, so it is opened anew each time.
                hold.Reopen(scope);
                co_await Seconds(TimeActive, hold);
            }
            co_await The<Tweens>().To<WidgetAlpha>({scope, Counter}, 0, FadeDuration);
            IsPlaying = false;
        }
    }

    // Plays one step: the counter pops, the number runs from the start to the end amount, and then
    // the level changes. The step ends when both the number and the pop are done.
    Task<> Count(Scope& scope, Step step) {
        Tweens& tweens = The<Tweens>();
        const TemplateCurrencyConfig& money = Config<TemplateCurrencyConfig>();
        const bool isOneToken = step.EndTokenAmount - step.StartTokenAmount == 1;
        // A single token has no range to count through, so its time is based on the delay of the
        // flight and not on the whole duration.
        const double seconds = isOneToken ? money.FlyingMoneyDelay * 1.5 : money.FlyingMoneyDuration;

        Counter.SetScale(PopStartScale);
        const Tween pop = tweens.To<WidgetScale>({scope, Counter}, {1, 1}, PopDuration).Curve(ease::OutBack);
        MoneyText = step.StartTokenAmount;
        co_await tweens.Each(scope, static_cast<float>(step.StartTokenAmount), static_cast<float>(step.EndTokenAmount),
                             seconds, [this](float tokens) { ShowCount(static_cast<int>(tokens)); });
        ShowLevel(step.AfterAwardLevel, step.MaxLevel);
        // The sound belongs to a level that was gained; a step that only adds tokens is silent.
        if (step.AfterAwardLevel > step.BeforeAwardLevel) CreateAppAudio("pass-level");
        co_await pop;
    }

    void ShowCount(int tokens) {
        // The tween calls this each frame, mostly with the same whole number. Without this check
        // the pulse of the icon would start over each time and never get past its beginning.
        if (tokens == *MoneyText) return;
        MoneyText = tokens;
        Tweens& tweens = The<Tweens>();
        pulse.Kill();
        pulse = tweens.Sequence(WhileLinked)
                    .Append(tweens.To<WidgetScale>({WhileLinked, Icon}, {1.1f, 1.1f}, 0.2))
                    .Append(tweens.To<WidgetScale>({WhileLinked, Icon}, {1, 1}, 0.1));
    }

    // With 30 as the highest level, 29 shows as "29" and 30 as the text for the maximum.
    void ShowLevel(int level, int maxLevel) { LevelLabel = level < maxLevel ? ToText(level) : "@BattlePass.MaxLevel"; }

    // From the centre of the screen, or of the visible map, into the icon. A new swarm replaces the one before, which
    // has arrived by then.
    void SendParticles(int count) {
        const TemplateCurrencyConfig& money = Config<TemplateCurrencyConfig>();
        const Vec2 from = OwnCanvas().Size() * 0.5f + Counter.Shift();
        // The curve grows with the distance, so the path keeps its shape on different screen
        // sizes.
        const float bend = Distance(from, Icon.Centre()) * money.FlyingMoneyCurveDistance;
        const auto draw = [this, swarm = CurrencyFlight::Swarm(count, from, bend, money.FlyingMoneyDelay,
                                                               The<RandomServices>().Looks)](float time) {
            quads.clear();
            if (const Picture* token = The<Pictures>().Find(*IconImage))
                swarm.Draw(quads, *token, ParticleSize, time, Icon.Centre());
            Particles.SetQuads(quads);
        };
        flight.Kill();
        flight = The<Tweens>()
                     .Each(WhileLinked, 0.0f, money.FlyingMoneyDelay + 1, money.FlyingMoneyDuration, draw)
                     .OnDone([this] { Particles.SetQuads({}); });
    }

    Value<std::string> IconImage, LevelLabel;
    Value<int> MoneyText{0};
    Value<bool> IsPlaying{false};
    Widget Counter, Icon, Particles;

    // The steps still to be played, the oldest first. OnAwarded adds at the back and Play takes
    // from the front.
    std::deque<Step> pending;
    Task<> routine;
    Scope hold{"hold of the token overlay"};  // a new award ends it early
    Tween pulse, flight;
    // Filled anew for each frame; it is a member so that its memory is reused.
    std::vector<Quad> quads;
};

}  // namespace

void BattlePassCountdownView::Setup(BattlePassEntity pass) {
    const auto show = [this, pass] {
        const auto* left = pass.Find<BattlePassCountdown>();
        // The theme gives the limit in minutes and the countdown is in seconds: a limit of 10
        // makes the text urgent below 600.
        if (left)
            Show(left->Value, left->Value < 60.0 * ThemeOf(pass).CountdownMinutesTillUrgency, DurationFormat::Short);
    };
    listeners.End();
    listeners.On<Added<BattlePassCountdown>>(pass, show);
    show();
}

void BattlePassCountdownView::SetupForBooster(BattlePassEntity pass) {
    const auto show = [this, pass] {
        if (const auto* countdown = pass.Find<BattlePassTokensBoosterCountdown>())
            ShowBoosterTime(pass, countdown->Value);
    };
    // The same view can be set up again for another pass or for the other countdown, and old
    // listeners would keep writing into the text.
    listeners.End();
    listeners.On<Added<BattlePassTokensBoosterCountdown>>(pass, show);
    show();
}

void BattlePassCountdownView::ShowBoosterTime(BattlePassEntity pass, double seconds) {
    // A booster can't outlast its season. With 3600 seconds of booster and 1200 of season left, it
    // shows 1200 and is urgent, as that is within 30 minutes.
    seconds = std::min(seconds, SecondsUntilEndDate(pass));
    Show(seconds, seconds <= 30 * 60, DurationFormat::TokenBooster);
}

void BattlePassCountdownView::Show(double seconds, bool isUrgent, DurationFormat format) {
    IsUrgent = isUrgent;
    const auto left = std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(seconds));
    auto text = countdown.Changed(left, format);
    // An empty result means that the text would be the same, so neither the text nor the
    // visibility is touched.
    if (!text) return;
    TimeRemaining = std::move(*text);
    Root().Show(seconds >= 1);  // a pass at 0 only waits for its last rewards to be given
}

void BattlePassTokensBoosterTag::Setup(BattlePassEntity pass, bool forceActive) {
    const auto refresh = [this, pass, forceActive] {
        const bool isRunning = pass.Has<BattlePassTokensBooster>();
        Root().Show(isRunning || forceActive);
        MultiplierText =
            fmt::format("x{}", isRunning ? BoosterMultiplierOf(pass) : ConfigOf(pass).TokensBoosterMultiplier);
    };
    listeners.End();
    listeners.On<Added<BattlePassTokensBooster>>(pass, refresh);
    listeners.On<Removed<BattlePassTokensBooster>>(pass, refresh);
    refresh();
}

void BattlePassBoosterBalanceView::OnLinked() {
    // The view is transparent, not hidden, while it waits. The flight needs it as a target before
    // it is seen.
    Root().SetAlpha(0);
    Listeners.On<Added<FlyingAnimationComplete>>(LinkedEntity(), [this](GameEntity flight) {
        const auto* id = flight.Find<FlyingElementId>();
        // Other flights end here too, so the target id is checked. OnLanded reads `booster`, which
        // is null until the first flight.
        if (booster && id && id->Value == BoosterRewardTargetId) OnLanded();
    });
}

void BattlePassBoosterBalanceView::OnBoosterRewardFlying(const BoosterData& flying) {
    // Only the pointer is kept and OnLanded uses it later, so the data must live until the flight
    // is over.
    booster = &flying;
    Image = flying.Icon.Key;
    CountText = HeldAmount(flying.Type);
    fade.Kill();
    fade = The<Tweens>().To<WidgetAlpha>({WhileLinked, Root()}, 1, 0.5);
}

void BattlePassBoosterBalanceView::OnLanded() {
    // The amount is read again on landing, so the number changes as the booster arrives.
    CountText = HeldAmount(booster->Type);
    // The running punch is finished first, because the next one would otherwise start from an
    // enlarged scale.
    punch.Complete();
    punch = The<Tweens>().Punch<WidgetScale>({WhileLinked, Root()}, {0.15f, 0.15f}, 0.75, 6, 1);
    fade.Kill();
    // The two seconds of delay leave time to read the number. Another booster that takes off
    // meanwhile kills this fade and brings the view back.
    fade = The<Tweens>().To<WidgetAlpha>({WhileLinked, Root()}, 0, 0.5).Delay(2);
}

BattlePassBoosterBalanceView* FindBoosterBalanceView() {
    const Widget target = The<Interface>().FindById(BoosterRewardTargetId);
    // The id may belong to a widget of another kind, for which the cast gives null.
    return target ? dynamic_cast<BattlePassBoosterBalanceView*>(target.Owner()) : nullptr;
}

void RegisterBattlePassWidgets(Registry& registry) {
    // One class serves three templates. The main screen tells them apart by the name
    // "BattlePassTokensBoosterCountdown", so that name must match in both places.
    for (const char* form :
         {"BattlePassButtonCountdown", "BattlePassCountdownChip", "BattlePassTokensBoosterCountdown"}) {
        registry.AddView<BattlePassCountdownView>(form);
    }
    registry.AddView<BattlePassTokensBoosterTag>();
    registry.AddView<BattlePassBoosterBalanceView>();
    registry.AddView<BattlePassTokenScreenView>("BattlePassTokenPopup");
}
