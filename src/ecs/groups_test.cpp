/*
 * Checks what groups, reactive systems and key lookups report as entities change. Records without
 * fields act as marks that are set and cleared, the others carry a value or a key. Each test makes
 * its own Contexts, keeps the handles that Create returns, changes the entities through them and
 * compares what it reads back with a result worked out by hand. The tables of cases hold functions
 * that make a change: in the group table each builds on the one before, in the reactive table each
 * starts afresh.
 */
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "base/core/error.h"
#include "ecs/contexts.h"
#include "ecs/index.h"
#include "ecs/reactive.h"

namespace {

struct Area {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Area"};
};
struct Interactive {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Interactive"};
};
struct Locked {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Locked"};
};
struct Category {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Category"};
    std::string Value;
};
struct UniqueName {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UniqueName"};
    std::string Value;
};
struct Number {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Number"};
    int Value = 0;
};

// The matcher has to require Number, since the value is read from each entity without asking
// whether it is there. The result keeps the order of the group.
template <class M>
std::vector<int> Numbers(GameContext& game, M matcher) {
    std::vector<int> numbers;
    for (GameEntity entity : game.Group(matcher)) numbers.push_back(entity.Get<Number>().Value);
    return numbers;
}
using List = std::vector<int>;

}  // namespace

// One entity goes through the cases in turn, so a row's expectations hold only after the rows
// above it. After "interactive area", for example, "locked" leaves it playable but no longer
// unlocked. The row that destroys the entity has to stay last, because the later changes would
// need a living one.
TEST(Groups, HoldWhatMatchesAtAnyMoment) {
    constexpr auto playable = All<Area, Interactive>().None<Destroyed>();
    constexpr auto unlocked = All<Area, Interactive>().None<Locked, Destroyed>();
    constexpr auto jumble = Any<Category, UniqueName>().None<Destroyed>();
    struct Case {
        const char* Name;
        std::function<void(GameEntity)> Change;
        bool IsPlayable, IsUnlocked, IsJumble;
    };
    const Case cases[] = {
        {"area alone", [](GameEntity e) { e.Set<Area>(true); }, false, false, false},
        {"interactive area", [](GameEntity e) { e.Set<Interactive>(true); }, true, true, false},
        {"locked", [](GameEntity e) { e.Set<Locked>(true); }, true, false, false},
        {"any one is enough", [](GameEntity e) { e.Add(UniqueName{}); }, true, false, true},
        {"both", [](GameEntity e) { e.Add(Category{}); }, true, false, true},
        {"one of two goes", [](GameEntity e) { e.Remove<UniqueName>(); }, true, false, true},
        {"unlocked", [](GameEntity e) { e.Set<Locked>(false); }, true, true, true},
        {"retired", [](GameEntity e) { e.Set<Destroyed>(true); }, false, false, false},
        {"gone", [](GameEntity e) { e.Destroy(); }, false, false, false},
    };
    Contexts contexts;
    GameContext& game = contexts.Game;
    // Asked for while the context has no entities yet, so these groups have to follow each change
    // from the start.
    const auto earlyPlayable = game.Group(playable), earlyUnlocked = game.Group(unlocked),
               earlyJumble = game.Group(jumble);
    const GameEntity entity = game.Create();
    for (const Case& c : cases) {
        c.Change(entity);
        EXPECT_EQ(earlyPlayable.Contains(entity), c.IsPlayable) << c.Name;
        // With a single entity the count is 0 or 1 and can be compared with the bool.
        EXPECT_EQ(earlyUnlocked.Count(), c.IsUnlocked) << c.Name;
        // First gives a null entity for an empty group, which differs from the handle even after
        // the entity is gone.
        EXPECT_EQ(earlyJumble.First() == entity, c.IsJumble) << c.Name;
        // A group that is asked for late, spelled in another order, is as complete.
        EXPECT_EQ(game.Group(All<Interactive, Area>().None<Destroyed, Locked>()).Count(), c.IsUnlocked) << c.Name;
    }
}

TEST(Groups, KeepTheOrderOfEntry) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    constexpr auto open = All<Number>().None<Locked>();
    // The index stays the number an entity was created with, whatever its record or its place in
    // the group becomes.
    std::vector<GameEntity> e;
    for (int i = 0; i < 5; ++i) e.push_back(game.Create(Number{i}));
    EXPECT_EQ(Numbers(game, open), (List{0, 1, 2, 3, 4}));

    e[1].Replace(Number{10});  // keeps its place
    e[0].Set<Locked>(true);
    e[3].Set<Locked>(true);
    e[0].Set<Locked>(false);  // comes back at the end
    // Locking takes 0 and 3 out and leaves 10, 2, 4. Unlocking 0 then puts it behind 4, while 3 is
    // still locked.
    EXPECT_EQ(Numbers(game, open), (List{10, 2, 4, 0}));

    e[2].Destroy();
    e.push_back(game.Create(Number{5}));  // in the slot of the dead
    e[3].Set<Locked>(false);
    // The new entity enters at the end although it takes over the slot of 2, so the order does not
    // follow the slots. Then 3 comes back behind it.
    EXPECT_EQ(Numbers(game, open), (List{10, 4, 0, 5, 3}));
    EXPECT_EQ(game.Group(open).First(), e[1]);
    // The group has five members here, and Single throws when there are several.
    EXPECT_THROW(game.Group(open).Single(), Error);
}

// Each step of the walk changes the group behind, at and ahead of the current entity. At number 4,
// for example, it locks 4, destroys 5, replaces 6, lets 2 back in and creates 1004. The walk has
// to go on with 6, which kept its place, and must not meet 2 or 1004.
TEST(Groups, MayChangeWhileTheyAreWalked) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    std::vector<GameEntity> e;
    for (int i = 0; i < 100; ++i) e.push_back(game.Create(Number{i}));
    List seen;
    for (GameEntity entity : game.Group(All<Number>().None<Locked>())) {
        const int number = entity.Get<Number>().Value;
        seen.push_back(number);
        // The current entity leaves the group here while the walk still stands on it.
        entity.Set<Locked>(true);
        if (number + 1 < 100) e[number + 1].Destroy();  // not reached yet: skipped
        if (number + 2 < 100) e[number + 2].Replace(Number{number + 2});
        if (number >= 2) e[number - 2].Set<Locked>(false);  // comes back: not in this walk
        // If the walk visited entities that enter late, numbers from 1000 up would appear in seen.
        game.Create(Number{1000 + number});
        // A second walk of the same group begins and ends while the outer one is under way. It too
        // must meet only living entities.
        for (GameEntity inner : game.Group(All<Number>().None<Locked>())) EXPECT_TRUE(inner);
    }
    List even, rest;
    for (int i = 0; i < 100; i += 2) even.push_back(i);
    EXPECT_EQ(seen, even);
    // The 50 even entities were locked when visited, and each but 98 was let back in two numbers
    // later, which leaves 49. Each of the 50 steps also created one entity. The odd ones are
    // destroyed.
    EXPECT_EQ(game.Group(All<Number>().None<Locked>()).Count(), 49u + 50u);
}

TEST(Groups, PlainWalksMeetTheSameRecords) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    std::vector<GameEntity> e;
    for (int i = 0; i < 200; ++i) e.push_back(game.Create(Number{i}, Category{std::to_string(i)}));
    // Takes 0, 3, 6 and so on out of the group, so that the remaining records do not lie in one
    // unbroken row: 1 and 2, then 4 and 5.
    for (int i = 0; i < 200; i += 3) e[i].Remove<Category>();
    const auto group = game.Group(All<Number, Category>());
    int met = 0;
    // The parameters come in another order than in the matcher, and const marks the record that is
    // only read. If the two records were paired wrongly, the text would not match the number.
    group.Each([&](const Category& category, Number& number) {
        EXPECT_EQ(category.Value, std::to_string(number.Value));
        number.Value = -1;
        ++met;
    });
    // Of 200 entities, the 67 with a number from 0 to 198 divisible by 3 lost their Category.
    EXPECT_EQ(met, 133);
    // Get sees what Each wrote, so both reach the same records. The parentheses make a list of 133
    // times -1, where braces would make one of two numbers.
    EXPECT_EQ(Numbers(game, All<Number, Category>()), List(133, -1));
    // The matcher does not name Number, so its entities need not have one. CheckNamed refuses
    // before the callback is run.
    EXPECT_THROW(game.Group(All<Category>()).Each([](Number&) {}), Error);
}

namespace {

struct Amount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Amount"};
    int Value = 0;
};
struct Collected {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Collected"};
};

}  // namespace

// Three systems watch the same change: one for entities that come to match, one for those that
// cease to, and one for both. The expected texts hold a letter for each entity handed over, so a
// repeat or a wrong order shows.
TEST(Reactive, HearsOfEachEntityOnce) {
    struct Case {
        const char* Name;
        std::function<void(GameContext&, GameEntity a, GameEntity b)> Change;
        const char *Added, *Removed, *Both;  // which entities each system gets
    };
    // a has an amount, b an amount and is collected.
    const Case cases[] = {
        {"nothing", [](GameContext&, GameEntity, GameEntity) {}, "", "", ""},
        {"comes to match", [](GameContext&, GameEntity a, GameEntity) { a.Set<Collected>(true); }, "a", "", "a"},
        {"replaced",
         [](GameContext&, GameEntity, GameEntity b) {
             // Two replacements before a turn still hand b over once.
             b.Replace(Amount{1});
             b.Replace(Amount{2});
         },
         "b", "", "b"},
        {"replaced without matching", [](GameContext&, GameEntity a, GameEntity) { a.Replace(Amount{1}); }, "", "", ""},
        {"ceases to match", [](GameContext&, GameEntity, GameEntity b) { b.Set<Collected>(false); }, "", "b", "b"},
        {"in order of the first change",
         [](GameContext&, GameEntity a, GameEntity b) {
             // The first touch puts b ahead of a. The second does not move it or add it again.
             b.Touch<Amount>();
             a.Set<Collected>(true);
             b.Touch<Amount>();
         },
         "ba", "", "ba"},
        {"there and back",
         [](GameContext&, GameEntity a, GameEntity) {
             // By the time the systems run, a no longer matches, so whenAdded passes it over. For
             // whenRemoved it has left, and either takes it whatever its state.
             a.Set<Collected>(true);
             a.Set<Collected>(false);
         },
         "", "a", "a"},
        {"destroyed", [](GameContext&, GameEntity, GameEntity b) { b.Destroy(); }, "", "b", "b"},
    };
    for (const Case& c : cases) {
        Contexts contexts;
        GameContext& game = contexts.Game;
        // Both exist before the systems are made, so their creation is not heard. The case
        // "nothing" depends on that.
        const GameEntity a = game.Create(Amount{}), b = game.Create(Amount{}, Collected{});
        std::string added, removed, both;
        const auto tell = [&](std::string& to) { return [&](GameEntity e) { to += e == a ? 'a' : 'b'; }; };
        Reactive whenAdded(Added<Amount, Collected>(), tell(added));
        Reactive whenRemoved(Removed<Amount, Collected>(), tell(removed));
        // Always lets through entities that do not match at the time of the run. An entity that
        // only lost Collected could not be reported otherwise.
        Reactive either(Added<Amount, Collected>() | Removed<Collected>(), Always, tell(both));
        c.Change(game, a, b);
        // The second turn must add nothing, since the first has used up what was collected.
        for (int turn = 0; turn < 2; ++turn) {
            whenAdded.Execute();
            whenRemoved.Execute();
            either.Execute();
        }
        EXPECT_EQ(added, c.Added) << c.Name;
        EXPECT_EQ(removed, c.Removed) << c.Name;
        EXPECT_EQ(both, c.Both) << c.Name;
    }
}

TEST(Reactive, WhatChangesMeanwhileWaitsForTheNextTurn) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    std::vector<std::size_t> batches;
    // Taking a span gives the callback the whole batch at once, so its size can be recorded.
    Reactive system(Added<Amount>(), [&](std::span<const GameEntity> entities) {
        batches.push_back(entities.size());
        // Creates in the first two calls only, so that the later turns have nothing to report.
        if (batches.size() < 3) game.Create(Amount{});
    });
    game.Create(Amount{});
    game.Create(Amount{});
    for (int turn = 0; turn < 5; ++turn) system.Execute();
    // The first turn gets the two entities made outside. The one created in it comes in the second
    // turn, and the next in the third. In turns four and five the callback is not called, or there
    // would be zeros in the list.
    EXPECT_EQ(batches, (std::vector<std::size_t>{2, 1, 1}));
}

namespace {

enum class Layer { Popup, Screen };
// One entity per Key: a second with the same Key is refused, whatever its Views.
struct ModalStack {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ModalStack", .Lookup = ecs::Lookup::One};
    Layer Key = {};
    std::vector<int> Views;
};
struct ItemId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ItemId", .Lookup = ecs::Lookup::Many};
    std::string Value;
};
// The key is an entity, so this finds the entities that refer to a given one.
struct Above {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Above", .Lookup = ecs::Lookup::Many};
    GameEntity Item;
};

}  // namespace

TEST(Lookups, FollowTheKeys) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    // The index narrows the entities by its matcher, while FindAllBy goes by the record alone. The
    // matcher requires ItemId, so the key function can read it when an entity enters.
    ecs::Index items{game, All<Area, ItemId>().None<Locked, Destroyed>(),
                     [](GameEntity item) { return item.Get<ItemId>().Value; }};
    const GameEntity bear = game.Create(Area{}, ItemId{"bear"}), cup = game.Create(Area{}, ItemId{"cup"});
    // Shares the key "bear" but is locked, so FindAllBy finds it and items does not.
    const GameEntity generic = game.Create(Area{}, Locked{}, ItemId{"bear"});

    EXPECT_EQ(game.FindAllBy<ItemId>("bear"), (std::vector{bear, generic}));
    EXPECT_EQ(items.FindAll("bear"), std::vector{bear});
    EXPECT_TRUE(game.FindAllBy<ItemId>("unknown").empty());
    EXPECT_FALSE(items.Find("unknown"));

    // A new key moves the entity: it is found behind those already under "bear", and no longer
    // under "cup".
    cup.Replace(ItemId{"bear"});
    EXPECT_EQ(items.FindAll("bear"), (std::vector{bear, cup}));
    EXPECT_FALSE(items.Find("cup"));

    // Leaves under its old key, though another record made it leave and its own is gone as well.
    bear.Set<Destroyed>(true);
    bear.Remove<ItemId>();
    EXPECT_EQ(items.FindAll("bear"), std::vector{cup});
    // Setting Destroyed does not touch this lookup, but removing ItemId does. What remains is in
    // the order in which the entities got the key.
    EXPECT_EQ(game.FindAllBy<ItemId>("bear"), (std::vector{generic, cup}));
    cup.Destroy();
    // An entry left behind for the cup would now lead to the spoon, so "bear" must find nothing.
    game.Create(Area{}, ItemId{"spoon"});  // in the slot of the cup
    EXPECT_FALSE(items.Find("bear"));

    game.Create(Above{generic});
    EXPECT_EQ(game.FindAllBy<Above>(generic).size(), 1u);
    EXPECT_TRUE(game.FindAllBy<Above>(bear).empty());
}

TEST(Lookups, ASecondEntityWithTheKeyIsRefused) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    const GameEntity popups = game.Create(ModalStack{Layer::Popup, {1}});
    const GameEntity screens = game.Create(ModalStack{Layer::Screen, {2}});
    const GameEntity other = game.Create();
    popups.Replace(ModalStack{Layer::Popup, {3}});  // its own key is free for itself

    // Catches DuplicateKey alone, so an error of another type makes the test fail instead of
    // passing as a refusal.
    const auto error = [](auto call) -> std::string {
        try {
            call();
        } catch (const DuplicateKey& error) {
            return error.what();
        }
        return "no error";
    };
    // The key appears as the number of the enumerator, and Popup, the first, is 0.
    const std::string expected = "Entity for key '0' already exists!";
    EXPECT_EQ(error([&] { game.Create(ModalStack{Layer::Popup, {}}); }), expected);
    EXPECT_EQ(error([&] { other.Add(ModalStack{Layer::Popup, {}}); }), expected);
    EXPECT_EQ(error([&] { screens.Replace(ModalStack{Layer::Popup, {}}); }), expected);

    // A refusal leaves things as they were: Create adds no fourth entity, Add leaves no record
    // behind, and screens keeps its key and its Views.
    EXPECT_EQ(game.Entities().size(), 3u);
    EXPECT_FALSE(other.Has<ModalStack>());
    EXPECT_EQ(game.FindBy<ModalStack>(Layer::Popup), popups);
    EXPECT_EQ(game.FindBy<ModalStack>(Layer::Screen), screens);
    EXPECT_EQ(screens.Get<ModalStack>().Views, std::vector{2});

    popups.Destroy();
    // The key is free once its holder is destroyed. Taking it also gives up Screen, which then
    // finds nothing.
    screens.Replace(ModalStack{Layer::Popup, {}});
    EXPECT_EQ(game.FindBy<ModalStack>(Layer::Popup), screens);
    EXPECT_FALSE(game.FindBy<ModalStack>(Layer::Screen));
}
