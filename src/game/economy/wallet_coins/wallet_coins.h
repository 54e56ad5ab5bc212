// The gold coins "GC" of the app's integer wallet, and their flight to a balance label. Trovara's own coins are in
// ../coins and take over what an older save has here. Only a battle pass can still pay into this wallet.
#pragma once

#include <functional>
#include <list>
#include <optional>
#include <string>
#include <vector>

#include "ecs/feature.h"
#include "ecs/row.h"
#include "engine/draw/quad.h"
#include "engine/tween/tween.h"
#include "game/economy/currencies/currency_flight.h"
#include "ui/views/ui_view.h"

class Registry;

inline constexpr std::string_view GoldCurrencyId = "GC";

struct TemplateCurrencyConfig {
    float FlyingMoneyCurveDistance = 0;  // the bend of a path, as a share of its length
    float FlyingMoneyDuration = 0, FlyingMoneyDelay = 0;
    int FlyingMoneyParticles = 0;  // the most for one collection
};

// The records of a collection.
struct CurrencyCollected {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencyCollected", .Events = {{On::SelfAdded, 44}}};
};
struct CurrencyAmount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencyAmount"};
    int Value = 0;
};
struct CurrencySourceScreen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencySourceScreen"};
    Vec2 Value;
};
struct CurrencySourceWorld {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencySourceWorld"};
    Vec3 Value;
};

enum class FlyingParticleType { Currency, Experience };

struct StartFlyingParticles {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "StartFlyingParticles",
                                  .Unique = true,
                                  .Events = {{On::Added, 238}},
                                  .Cleanup = {Ends::Entity, 27}};
    FlyingParticleType Type = {};
    Vec2 ScreenPosition;
    int Amount = 0;
};
struct TargetFlyingParticles {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TargetFlyingParticles", .Events = {{On::Added, 243}}};
    FlyingParticleType Type = {};
    std::function<Vec2()> ScreenPosition;
};

// These credit the wallet and return the collection's entity.
GameEntity CollectCurrency(std::string_view id, int amount);
GameEntity CollectCurrencyAt(std::string_view id, Vec2 screenPosition, int amount);
GameEntity CollectCurrencyAt(std::string_view id, Vec3 worldPosition, int amount);

struct WalletTransaction {
    std::string Location, SubLocation;
    int Amount = 0, Balance = 0;
    std::string Details, CurrencyType;
};
void TrackCurrencyReceived(const WalletTransaction& transaction);
void TrackCurrencySpend(const WalletTransaction& transaction);

class CurrencyFeature : public Feature {
public:
    CurrencyFeature();
};

// The layer that draws the flying particles.
class FlyingCurrencyView : public UiView {
private:
    struct Burst {
        CurrencyFlight Particles;
        FlyingParticleType Type;
        Vec2 Target;
        float Time = 0;
    };
    void OnLinked() override;
    void Start(const StartFlyingParticles& start);
    void Draw();

    std::list<Burst> bursts;
    std::vector<Quad> quads;
};

// Shows the "GC" balance, and counts up while coins fly into its icon.
class CurrencyUiView : public View {
public:
    bool StayVisibleAfterGain = true;

    void Describe(Names& names) override { names("Money", Money)("Icon", Icon); }
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnBalanceChanged(int balance);
    void CountUp();
    void ShowCount(int value);
    void SetVisible(bool visible);

    Value<int> Money;
    Widget Icon;
    GameEntity target;
    Subscriptions listeners;
    std::optional<int> countFrom;  // what was shown before a change that has just happened
    Tween count, pulse, fade;
    bool isVisible = false;
};

void RegisterWalletCoins(Registry& registry);

template <class F>
void Fields(F& f, TemplateCurrencyConfig& c) {
    f("FlyingMoneyCurveDistance", c.FlyingMoneyCurveDistance);
    f("FlyingMoneyDuration", c.FlyingMoneyDuration);
    f("FlyingMoneyDelay", c.FlyingMoneyDelay);
    f("FlyingMoneyParticles", c.FlyingMoneyParticles);
}
