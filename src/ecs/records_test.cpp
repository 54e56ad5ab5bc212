/*
 * Checks what record operations do to stored values, to entity lifetimes and to the events that
 * listeners hear. The entity operations run from one table: a case prepares an entity, applies its
 * call through Try, which logs events and errors as text, and then compares the log and the state
 * left behind. Further tests cover unique records held through the context, their error text,
 * release of held resources, game tags and the debug description. The tests build their own
 * Contexts, so entities and queues do not carry over.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/core/error.h"
#include "ecs/contexts.h"
#include "ecs/subscriptions.h"

namespace {

// The places order the deliveries: with the removal of Countdown at 2 and that of Locked at 4,
// destroying an entity that has both is told as "removedunlocked".
struct Countdown {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Countdown", .Events = {{On::Added, 1}, {On::Removed, 2}}};
    int Seconds = 0;
};
struct Locked {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Locked", .Events = {{On::Added, 3}, {On::Removed, 4}}};
};
struct Muted {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Muted"};
};

// What does not belong together does not compile.
static_assert(ecs::BelongsTo<Muted, In::Audio> && !ecs::BelongsTo<Muted, In::Game>);
static_assert(ecs::BelongsTo<Destroyed, In::App> && !ecs::BelongsTo<Destroyed, In::BattlePass>);
static_assert(ecs::Declares<Countdown, On::Removed> && !ecs::Declares<Countdown, On::SelfRemoved>);
static_assert(!ecs::Matches<decltype(All<Countdown>().None<Locked>()), In::Audio>);

// "added 3", "removed", "fails" and so on, as a listener tells it in the next event step.
std::string Try(const std::function<void()>& call, GameContext& game) {
    std::string told;
    Subscriptions listeners;
    // Preparing the entity has already queued events. Delivering them before anyone subscribes
    // keeps them out of the text.
    game.DeliverEvents();
    listeners.On<Added<Countdown>>(game, [&](const Countdown& now) { told += "added " + std::to_string(now.Seconds); });
    listeners.On<Removed<Countdown>>(game, [&] { told += "removed"; });
    listeners.On<Added<Locked>>(game, [&] { told += "locked"; });
    listeners.On<Removed<Locked>>(game, [&] { told += "unlocked"; });
    try {
        call();
    } catch (const Error&) {
        told += "fails ";
    }
    // Added and Removed are heard here and not during the call. Listeners get the value of this
    // moment, so a field set to 9 before Touch is told as 9.
    game.DeliverEvents();
    return told;
}

}  // namespace

TEST(Records, OperationsOnEntities) {
    // Without has no records, With has Countdown{3} and Locked, and Dead is a handle whose entity
    // was destroyed and whose slot another entity has taken.
    enum Before { Without, With, Dead };
    struct Case {
        const char* Name;
        Before State;
        std::function<void(GameEntity)> Call;
        const char* Told;
        // Empty when the entity has no Countdown after the call; after a refused second Add it is
        // still 3.
        std::optional<int> Seconds;  // afterwards
        bool IsLocked;
    };
    // Replace does not compare values: putting 3 over 3 is announced like a real change, while Set
    // is silent when the flag already has the wanted state. Switching a flag off on a dead entity
    // is accepted, because it has no flag to lose, but switching it on throws.
    const Case cases[] = {
        {"add", Without, [](GameEntity e) { e.Add(Countdown{5}); }, "added 5", 5, false},
        {"add twice", With, [](GameEntity e) { e.Add(Countdown{5}); }, "fails ", 3, true},
        {"add to the dead", Dead, [](GameEntity e) { e.Add(Countdown{5}); }, "fails ", {}, false},
        {"replace adds", Without, [](GameEntity e) { e.Replace(Countdown{5}); }, "added 5", 5, false},
        {"replace with an equal value", With, [](GameEntity e) { e.Replace(Countdown{3}); }, "added 3", 3, true},
        {"replace on the dead", Dead, [](GameEntity e) { e.Replace(Countdown{5}); }, "fails ", {}, false},
        {"remove", With, [](GameEntity e) { e.Remove<Countdown>(); }, "removed", {}, true},
        {"remove if present", With, [](GameEntity e) { e.RemoveIfPresent<Countdown>(); }, "removed", {}, true},
        {"it is absent", Without, [](GameEntity e) { e.RemoveIfPresent<Countdown>(); }, "", {}, false},
        {"remove what is absent", Without, [](GameEntity e) { e.Remove<Countdown>(); }, "fails ", {}, false},
        {"read what is absent", Without, [](GameEntity e) { e.Get<Countdown>(); }, "fails ", {}, false},
        {"read the dead", Dead, [](GameEntity e) { e.Get<Countdown>(); }, "fails ", {}, false},
        {"writing a field is silent", With, [](GameEntity e) { e.Get<Countdown>().Seconds = 9; }, "", 9, true},
        {"touch announces it", With,
         [](GameEntity e) {
             e.Get<Countdown>().Seconds = 9;
             e.Touch<Countdown>();
         },
         "added 9", 9, true},
        {"flag on", Without, [](GameEntity e) { e.Set<Locked>(true); }, "locked", {}, true},
        {"flag on twice", With, [](GameEntity e) { e.Set<Locked>(true); }, "", 3, true},
        {"flag off", With, [](GameEntity e) { e.Set<Locked>(false); }, "unlocked", 3, false},
        {"flag off twice", Without, [](GameEntity e) { e.Set<Locked>(false); }, "", {}, false},
        {"flag off on the dead", Dead, [](GameEntity e) { e.Set<Locked>(false); }, "", {}, false},
        {"flag on on the dead", Dead, [](GameEntity e) { e.Set<Locked>(true); }, "fails ", {}, false},
        {"destroy", With, [](GameEntity e) { e.Destroy(); }, "removedunlocked", {}, false},
        {"destroy twice", Dead, [](GameEntity e) { e.Destroy(); }, "fails ", {}, false},
    };
    for (const Case& c : cases) {
        Contexts contexts;
        GameEntity entity = c.State == With ? contexts.Game.Create(Countdown{3}, Locked{}) : contexts.Game.Create();
        if (c.State == Dead) {
            entity.Destroy();
            // The freed slot is the lowest free one, so this entity gets it with a newer index. If
            // handles compared slots alone, the dead one would now read Countdown 1 and find
            // Locked.
            contexts.Game.Create(Countdown{1}, Locked{});  // a new tenant of the same place
        }
        EXPECT_EQ(Try([&] { c.Call(entity); }, contexts.Game), c.Told) << c.Name;
        const Countdown* left = entity.Find<Countdown>();
        EXPECT_EQ(left ? std::optional(left->Seconds) : std::nullopt, c.Seconds) << c.Name;
        EXPECT_EQ(entity.Has<Locked>(), c.IsLocked) << c.Name;
        EXPECT_EQ(entity, entity) << c.Name;
    }
    EXPECT_FALSE(GameEntity());
    EXPECT_FALSE(GameEntity().Has<Locked>());
    EXPECT_THROW(GameEntity().Get<Countdown>(), Error);
}

namespace {

// Its row leaves Record empty, so errors call it SafeAreaComponent.
struct SafeArea {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "SafeArea", .Unique = true};
    std::string Name;
};
struct MapDataRecord {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "TrovaraMapData", .Unique = true, .Record = "Trovara.MapDataComponent"};
    int Value = 0;
};
struct UserDataSystems {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "UserDataSystems", .Unique = true, .Record = "UserDataSystems"};
    int Value = 0;
};
struct AsyncLoading {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "AsyncLoading", .Unique = true};
};
// Not unique; it gives a holder something besides its unique record.
struct Theme {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Theme"};
};

// Returns the text of the error that the second Add throws and checks that the first holder kept
// the record. Without an error, the returned text matches none of the expected messages.
template <class T>
std::string SecondHolder(AppContext& app) {
    const AppEntity holder = app.Add(T{});
    try {
        app.Add(T{});
    } catch (const Error& error) {
        EXPECT_EQ(app.Holder<T>(), holder);
        return error.what();
    }
    return "no error";
}

}  // namespace

TEST(Records, UniqueOnesOnTheContext) {
    Contexts contexts;
    AppContext& app = contexts.App;
    EXPECT_FALSE(app.Has<SafeArea>() || app.Has<AsyncLoading>() || app.Holder<SafeArea>());
    EXPECT_THROW(app.Get<SafeArea>(), Error);
    EXPECT_THROW(app.Remove<SafeArea>(), Error);

    app.Replace(SafeArea{"first"});
    const AppEntity holder = app.Holder<SafeArea>();
    app.Replace(SafeArea{"second"});
    EXPECT_EQ(app.Holder<SafeArea>(), holder);
    EXPECT_EQ(app.Get<SafeArea>().Name, "second");

    // Any entity may hold it; removing it destroys the holder with all that it has.
    holder.Destroy();
    const AppEntity other = app.Create(Theme{}, SafeArea{"third"});
    EXPECT_EQ(app.Get<SafeArea>().Name, "third");
    // Create does not check uniqueness, so this succeeds. The mistake surfaces on the next access
    // through the context, which finds two holders and throws until one of them is gone.
    const AppEntity tooMany = app.Create(SafeArea{});
    EXPECT_THROW(app.Has<SafeArea>(), Error);
    tooMany.Destroy();
    app.Remove<SafeArea>();
    EXPECT_FALSE(other);

    // Repeating Set changes nothing: the first true makes one holder entity, and the first false
    // destroys it. The earlier holders are gone by now, so the expected counts are exactly 1 and
    // 0.
    app.Set<AsyncLoading>(true);
    app.Set<AsyncLoading>(true);
    EXPECT_EQ(app.Entities().size(), 1u);
    app.Set<AsyncLoading>(false);
    app.Set<AsyncLoading>(false);
    EXPECT_TRUE(app.Entities().empty());
}

TEST(Records, ASecondHolderIsRefusedWithThreeLines) {
    Contexts contexts;
    EXPECT_EQ(SecondHolder<SafeArea>(contexts.App),
              "Could not set SafeArea!\n"
              "App already has an entity with SafeAreaComponent!\n"
              "You should check if the context already has a safeAreaEntity before setting it or use "
              "context.ReplaceSafeArea().");
    EXPECT_EQ(SecondHolder<MapDataRecord>(contexts.App),
              "Could not set TrovaraMapData!\n"
              "App already has an entity with Trovara.MapDataComponent!\n"
              "You should check if the context already has a trovaraMapDataEntity before setting it or use "
              "context.ReplaceTrovaraMapData().");
    EXPECT_EQ(SecondHolder<UserDataSystems>(contexts.App),
              "Could not set UserDataSystems!\n"
              "App already has an entity with UserDataSystems!\n"
              "You should check if the context already has a userDataSystemsEntity before setting it or use "
              "context.ReplaceUserDataSystems().");
}

namespace {

struct Sound {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Sound"};
    std::shared_ptr<int> Clip;
    std::string Name;
    GameEntity Source;
};

}  // namespace

TEST(Records, LetGoOfWhatTheyHold) {
    const auto clip = std::make_shared<int>(7);
    {
        Contexts contexts;
        const GameEntity replaced = contexts.Game.Create(Sound{clip, "a"});
        const GameEntity removed = contexts.Game.Create(Sound{clip, "b"});
        const GameEntity destroyed = contexts.Game.Create(Sound{clip, "c"});
        contexts.Game.Create(Sound{clip, "stays until the world ends"});
        // One reference is held by the test and four by the records. The temporaries passed to
        // Create hold none, because the record is moved out of them.
        EXPECT_EQ(clip.use_count(), 5);
        // The old value is swapped into the temporary, which releases the clip when it is
        // destroyed.
        replaced.Replace(Sound{});
        removed.Remove<Sound>();
        destroyed.Destroy();
        // Three of the five references are released, which leaves the test's own and that of the
        // record that stays.
        EXPECT_EQ(clip.use_count(), 2);
    }
    EXPECT_EQ(clip.use_count(), 1);
}

TEST(Records, EntitiesKnowTheGameTheyWereMadeFor) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    const GameEntity before = game.Create();
    // A tag is fixed when the entity is created; later calls of TagNew do not change it.
    game.TagNew("Trovara");
    const GameEntity inGame = game.Create(Locked{});
    game.TagNew("");
    const GameEntity after = game.Create();
    EXPECT_EQ(game.Tagged("Trovara"), std::vector{inGame});
    // The extra parentheses keep the macro from taking the comma inside the braces as a separator
    // between its arguments.
    EXPECT_EQ(game.Tagged(""), (std::vector{before, after}));
    EXPECT_EQ(inGame.GameTag(), "Trovara");
}

TEST(Records, DescribedAsText) {
    Contexts contexts;
    const GameEntity source = contexts.Game.Create(Locked{}, Countdown{3});
    contexts.Game.Create(Sound{nullptr, "splash", source});
    // Makes the group exist, so that it is listed. It counts 0 because the entity with Countdown
    // also has Locked.
    contexts.Game.Group(All<Countdown>().None<Locked>());
    EXPECT_EQ(contexts.Game.Describe(),
              "Game: 2 entities\n"
              "  All(Countdown) None(Locked): 0\n"
              "  Game#0 Countdown(Seconds = 3) Locked\n"
              "  Game#1 Sound(Clip = null, Name = splash, Source = Game#0)\n");
}
