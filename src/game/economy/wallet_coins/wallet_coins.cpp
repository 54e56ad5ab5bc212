/*
 * Credits coins to the wallet and shows the gain as particles that fly to a balance label. The
 * credit is immediate; a short-lived entity then carries the amount and its source to a reactive
 * system, which replaces the one StartFlyingParticles record. That record drives both views: one
 * adds a burst and draws it until its tween ends, the other counts its number up from the old
 * balance. The views meet through TargetFlyingParticles, the record by which a label tells where
 * the particles should land. Tracking and the debug page stand apart from this path.
 */
#include "game/economy/wallet_coins/wallet_coins.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/wallet.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "app/tracking/tracking.h"
#include "base/math/random.h"
#include "ecs/reactive.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/store/store.h"
#include "game/map/camera/camera_service.h"
#include "ui/views/create_view.h"

namespace {

constexpr float ParticleSize = 72;
constexpr double FadeSeconds = 0.3;

const TemplateCurrencyConfig& FlyingMoney() { return Config<TemplateCurrencyConfig>(); }
std::string_view PictureOf(FlyingParticleType type) { return type == FlyingParticleType::Currency ? "coin" : "star"; }

// `operation` and `amountLabel` shape the debug line alone. The callers pass __func__, so renaming
// one of them changes that line but not the event.
void Track(std::string_view operation, std::string_view amountLabel, std::string event, const WalletTransaction& t) {
    The<Tracking>().TrackEvent(fmt::format("{} Location: {}, SubLocation: {}, {}: {}", operation, t.Location,
                                           t.SubLocation, amountLabel, t.Amount),
                               std::move(event),
                               {{"location", t.Location},
                                {"sublocation", t.SubLocation},
                                {"amount", t.Amount},
                                {"balance", t.Balance},
                                {"details", t.Details},
                                {"currency_type", t.CurrencyType}});
}

// The oldest saves had one currency, and no id in its keys.
struct CurrencyUserDataMigrationSystem {
    void Initialise(Store& store, Wallet& wallet) {
        // The renaming must come before Load, which would otherwise run while the balance is still
        // under its old key. "Game.Currency" becomes "Game.Currency.GC".
        for (const std::string key : {"Game.Currency", "Game.CurrencySpent"}) {
            if (store.Has(key)) store.Rename(key, fmt::format("{}.{}", key, GoldCurrencyId));
        }
        wallet.Load();
    }
};

struct InitializeFlyingCurrencySystem {
    void Initialise() { CreateView("FlyingCurrencyView", OnCanvas{CanvasType::Game}, Pooled{}); }
};

// Turns a collection into a flight. A screen source wins over a world source, and with neither the
// coins are credited without particles. The entity is marked as destroyed in every case, since it
// has served its purpose.
void StartParticles(GameEntity collection) {
    std::optional<Vec2> from;
    if (const auto* screen = collection.Find<CurrencySourceScreen>()) {
        from = screen->Value;
    } else if (const auto* world = collection.Find<CurrencySourceWorld>()) {
        from = MapCamera().ToScreen(world->Value.XY());
    }
    // The cap limits the particles, not the credit: with a cap of 10, a gain of 100 sends 10 and a
    // gain of 3 sends 3.
    const int count = std::min(collection.Get<CurrencyAmount>().Value, FlyingMoney().FlyingMoneyParticles);
    if (from) Game().Replace(StartFlyingParticles{FlyingParticleType::Currency, *from, count});
    collection.Set<Destroyed>(true);
}

// CollectCurrencyAt adds the source after CurrencyCollected is set, so StartParticles must run
// later than that call to find it.
struct CollectCurrencySystem : Reactive {
    CollectCurrencySystem() : Reactive(Added<CurrencyCollected>(), StartParticles) {}
};

DebugPage CurrencyCheats() {
    if (!Maybe<Wallet>()) return {};
    // Static, so the value that was entered survives a rebuild of the page. It is a difference and
    // not a balance: 50 adds 50, -50 tries to take 50, and 0 does nothing.
    static int change = 0;
    const auto adjust = [](int amount) {
        if (amount > 0) The<Wallet>().AddCurrency(GoldCurrencyId, amount);
        if (amount < 0) (void)The<Wallet>().TryTakeCurrency(GoldCurrencyId, -amount);
    };
    return {"Currency",
            {{.Name = "Currency", .Value = [] { return The<Wallet>().GetBalance(GoldCurrencyId); }},
             {.Name = "CurrencyTarget", .Value = {[] { return change; }, [](int value) { change = value; }}},
             {.Name = "AdjustCurrencyToTarget", .Run = [=] { adjust(change); }},
             {.Name = "Add100Currency", .Run = [=] { adjust(100); }},
             {.Name = "Add1000Currency", .Run = [=] { adjust(1000); }}}};
}

}  // namespace

// The wallet is paid before the entity exists, so the balance never depends on the animation. A
// caller that wants a flight adds a source to the returned entity, as CollectCurrencyAt does.
GameEntity CollectCurrency(std::string_view id, int amount) {
    The<Wallet>().AddCurrency(id, amount);
    const GameEntity collection = Game().Create(CurrencyAmount{amount});
    collection.Set<CurrencyCollected>(true);
    return collection;
}

GameEntity CollectCurrencyAt(std::string_view id, Vec2 screenPosition, int amount) {
    const GameEntity collection = CollectCurrency(id, amount);
    collection.Add(CurrencySourceScreen{screenPosition});
    return collection;
}

GameEntity CollectCurrencyAt(std::string_view id, Vec3 worldPosition, int amount) {
    const GameEntity collection = CollectCurrency(id, amount);
    collection.Add(CurrencySourceWorld{worldPosition});
    return collection;
}

void TrackCurrencyReceived(const WalletTransaction& transaction) {
    Track(__func__, "Amount", "currency_receive", transaction);
}
void TrackCurrencySpend(const WalletTransaction& transaction) {
    Track(__func__, "amount", "currency_spend", transaction);
}

CurrencyFeature::CurrencyFeature() : Feature("CurrencyFeature") {
    Add<CurrencyUserDataMigrationSystem>();
    Add<InitializeFlyingCurrencySystem>();
    Add<CollectCurrencySystem>();
}

void FlyingCurrencyView::OnLinked() {
    // The view is pooled, so bursts of its last use may remain. Drawing the empty list clears
    // their quads as well.
    bursts.clear();
    Draw();
    Listeners.On<Added<StartFlyingParticles>>(LinkedEntity(),
                                              [this](const StartFlyingParticles& start) { Start(start); });
}

void FlyingCurrencyView::Start(const StartFlyingParticles& start) {
    // Makes the layer the last child of its parent, behind which no sibling comes.
    Root().MoveTo(Root().Parent().ChildCount() - 1);
    std::optional<Vec2> to;
    // If several labels offer a target of this type, the last one in the group wins. Without one
    // there is nowhere to fly, and no burst is made.
    for (GameEntity entity : Game().Group(All<TargetFlyingParticles>())) {
        const TargetFlyingParticles& target = entity.Get<TargetFlyingParticles>();
        if (target.Type == start.Type) to = OwnCanvas().FromScreen(target.ScreenPosition());
    }
    if (!to) return;

    const TemplateCurrencyConfig& config = FlyingMoney();
    const Vec2 from = OwnCanvas().FromScreen(start.ScreenPosition);
    // The bend grows with the path: 400 units at a share of 0.25 give 100.
    const float bend = Distance(from, *to) * config.FlyingMoneyCurveDistance;
    // The tween's callbacks hold this iterator while other bursts come and go. That works because
    // a std::list keeps iterators to its other elements valid; a vector would not.
    const auto burst = bursts.insert(
        bursts.end(),
        {CurrencyFlight::Swarm(start.Amount, from, bend, config.FlyingMoneyDelay, The<RandomServices>().Looks),
         start.Type, *to});
    const auto step = [this, burst](float time) {
        burst->Time = time;
        Draw();
    };
    The<Tweens>()
        .Each(WhileLinked, 0.0f, config.FlyingMoneyDelay + 1, config.FlyingMoneyDuration, step)
        .OnDone([this, burst] {
            bursts.erase(burst);
            Draw();
        });
}

void FlyingCurrencyView::Draw() {
    quads.clear();
    for (const Burst& burst : bursts) {
        // A burst whose picture isn't found is skipped in this drawing but stays in the list until
        // its tween ends.
        const Picture* picture = The<Pictures>().Find(PictureOf(burst.Type));
        if (picture) burst.Particles.Draw(quads, *picture, ParticleSize, burst.Time, burst.Target);
    }
    Root().SetQuads(quads);
}

void CurrencyUiView::OnEnabled() {
    Wallet* wallet = Maybe<Wallet>();
    if (!wallet) return;  // the template is only being checked
    Money = wallet->GetBalance(GoldCurrencyId);
    // isVisible outlasts a disabling, so the alpha is set straight to the state that a fade was
    // heading for.
    Root().SetAlpha(isVisible ? 1 : 0);
    wallet->Changed.Connect(WhileOn, [this](std::string_view id, int balance) {
        if (id == GoldCurrencyId) OnBalanceChanged(balance);
    });
    target = Game().Create(
        TargetFlyingParticles{FlyingParticleType::Currency, [this] { return OwnCanvas().ToScreen(Icon.Centre()); }});
    // The wallet changes before the particles start, so the count begins when they do.
    listeners.On<Added<StartFlyingParticles>>(target, [this] { CountUp(); });
}

// `target` is empty if OnEnabled found no wallet. The record is removed at once, not left to
// Destroyed, because its ScreenPosition refers to this view. The exchange makes a second call
// harmless.
void CurrencyUiView::OnDisabled() {
    if (!target) return;
    target.Remove<TargetFlyingParticles>();
    std::exchange(target, {}).Set<Destroyed>(true);
}

void CurrencyUiView::OnBalanceChanged(int balance) {
    // A count still running would overwrite the new balance.
    count.Kill();
    // Keeps the first number of several quick changes: if 10 is shown and the balance goes to 15
    // and then 20, the count still starts at 10. If no flight follows soon, the timer below
    // forgets it.
    countFrom = countFrom.value_or(*Money);
    Money = balance;
    Later(WhileOn, 0.1, [this] { countFrom.reset(); });
}

// Goes back to the number shown before the gain and counts to the wallet's present balance. If no
// change is remembered, it starts from the number shown.
void CurrencyUiView::CountUp() {
    const int from = std::exchange(countFrom, {}).value_or(*Money), to = The<Wallet>().GetBalance(GoldCurrencyId);
    const TemplateCurrencyConfig& config = FlyingMoney();
    // A gain of exactly one coin ends two delays sooner: a duration of 1 and a delay of 0.1 give
    // 0.8 seconds.
    const float seconds = config.FlyingMoneyDuration - (to - from == 1 ? 2 * config.FlyingMoneyDelay : 0);
    Money = from;
    SetVisible(true);
    count.Kill();
    const auto step = [this, from, to](float way) { ShowCount(static_cast<int>(std::lerp(from, to, way))); };
    count = The<Tweens>().Each(WhileOn, 0.0f, 1.0f, seconds, step).OnDone([this] { SetVisible(StayVisibleAfterGain); });
}

// Fractions are cut off, so halfway from 10 to 15 shows 12. The icon pulses just when the whole
// number rises, not at each step of the tween, and the old pulse is stopped first.
void CurrencyUiView::ShowCount(int value) {
    const bool hasRisen = value > *Money;
    Money = value;
    if (!hasRisen) return;
    Tweens& tweens = The<Tweens>();
    pulse.Kill();
    pulse = tweens.Sequence(WhileOn)
                .Append(tweens.To<WidgetScale>({WhileOn, Icon}, {1.1f, 1.1f}, 0.2))
                .Append(tweens.To<WidgetScale>({WhileOn, Icon}, {1, 1}, 0.1));
}

void CurrencyUiView::SetVisible(bool visible) {
    // Asking for the present state again must not restart the fade.
    if (std::exchange(isVisible, visible) == visible) return;
    const TemplateCurrencyConfig& config = FlyingMoney();
    // Fading in is timed to end two delays before the flight's full duration: 1.5 seconds with a
    // delay of 0.1 wait 1.0 and then fade for 0.3. A short duration would make this negative,
    // hence the max below.
    const double delay = visible ? config.FlyingMoneyDuration - 2 * config.FlyingMoneyDelay - FadeSeconds : 0.5;
    fade.Kill();
    fade = The<Tweens>().To<WidgetAlpha>({WhileOn, Root()}, visible ? 1 : 0, FadeSeconds).Delay(std::max(delay, 0.0));
}

void RegisterWalletCoins(Registry& registry) {
    registry.AddConfig<TemplateCurrencyConfig>("TemplateCurrency");
    registry.AddView<FlyingCurrencyView>();
    registry.AddView<CurrencyUiView>();
    registry.AddDebugPage(CurrencyCheats);
}
