/*
 * Takes one entity through its whole life in a single test: creation, delivery to listeners, a
 * feature step, group queries, a keyed lookup and cleanup. The variables heard and reacted carry
 * over from step to step, so the expectations rest on the steps before them and the order matters.
 * The amounts 3, 100 and 1000 show in the sum which listeners were called.
 */
#include <gtest/gtest.h>

#include "ecs/contexts.h"
#include "ecs/feature.h"
#include "ecs/reactive.h"
#include "ecs/subscriptions.h"

namespace {
struct Item {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Item", .Events = {{On::Added, 1}}};
    int Value = 0;
};
struct Open {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Open", .Events = {{On::Added, 2}, {On::SelfAdded, 3}, {On::SelfRemoved, 4}}};
};
struct Zoom {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Zoom", .Unique = true, .Events = {{On::Added, 5}}};
    float To = 0, Duration = 0;
};
struct Id {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Id", .Lookup = ecs::Lookup::One};
    std::string Value;
    int other = 0;
};
struct Request {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Request", .Events = {{On::Added, 6}}, .Cleanup = {Ends::Entity, 1}};
};
class Opens : public Reactive {
public:
    Opens(int& c) : Reactive(Added<Item>() | Removed<Open>(), [&c](GameEntity) { ++c; }) {}
};
struct Counts {
    void Execute(GameContext& game) { game.Replace(Zoom{3}); }
};
}  // namespace

TEST(Ecs, Smoke) {
    Contexts contexts;
    GameContext& game = The<GameContext>();
    Feature feature;
    int reacted = 0;
    feature.Add<Opens>(reacted);
    feature.Add<Counts>();
    GameEntity a = game.Create(Item{3}, Open{});
    EXPECT_EQ(a.Get<Item>().Value, 3);
    int heard = 0;
    float zoom = 0;
    Subscriptions s;
    s.On<Added<Item>>(game, [&](GameEntity, const Item& i) { heard += i.Value; });
    s.On<Added<Zoom>>(a, [&](const Zoom& z) { zoom = z.To; });
    s.On<SelfRemoved<Open>>(a, [&] { heard += 100; });
    s.On<Gone>(a, [&] { heard += 1000; });
    game.DeliverEvents();
    EXPECT_EQ(heard, 3);
    a.Set<Open>(false);
    feature.Execute();
    game.DeliverEvents();
    // The creation is not told again; only the loss of Open adds its 100 to the earlier 3.
    EXPECT_EQ(heard, 103);
    EXPECT_EQ(zoom, 3);
    // The entity meets both triggers, Item added and Open removed, but the single Execute hands it
    // over once.
    EXPECT_EQ(reacted, 1);
    int sum = 0;
    for (GameEntity e : game.Group(All<Item>().None<Open>())) sum += e.Get<Item>().Value;
    game.Group(All<Item>()).Each([&](Item& i) { sum += i.Value; });
    EXPECT_EQ(sum, 6);
    game.Create(Id{"x"});
    EXPECT_EQ(game.FindBy<Id>("x").Get<Id>().Value, "x");
    EXPECT_ANY_THROW(game.Create(Id{"x"}));
    game.Create(Request{});
    a.Set<Destroyed>(true);
    game.CleanUp();
    EXPECT_FALSE(a);
    // Gone adds its 1000 during CleanUp, with no further DeliverEvents.
    EXPECT_EQ(heard, 1103);
    std::puts(game.Describe().c_str());
    std::puts(feature.Describe().c_str());
}
