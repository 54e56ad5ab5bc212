/*
 * Pins down which changes listeners hear, in what order, and when subscriptions end. Where calls
 * matter, listeners append words to a string that is compared after a step, so missing and surplus
 * calls both show. Where release matters, listeners capture a shared pointer whose use count tells
 * how many captures are left. The places in the records decide the order of delivery, and several
 * expected strings depend on them.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/core/log.h"
#include "ecs/contexts.h"
#include "ecs/subscriptions.h"

namespace {

// Together with Lit it fills places 1 to 8, which fixes the order of the joined texts below: a
// destroyed entity gives "-" from place 2 before "off" from place 8.
struct Radius {
    static constexpr ecs::Row Row{
        .Context = In::Game,
        .Name = "Radius",
        .Events = {{On::Added, 1}, {On::Removed, 2}, {On::SelfAdded, 3}, {On::SelfRemoved, 4}}};
    int Value = 0;
};
struct Lit {
    static constexpr ecs::Row Row{
        .Context = In::Game,
        .Name = "Lit",
        .Events = {{On::SelfAdded, 5}, {On::SelfRemoved, 6}, {On::Added, 7}, {On::Removed, 8}}};
};
struct Early {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Early", .Events = {{On::Added, 10}}};
};
struct Middle {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Middle", .Events = {{On::Added, 20}}};
    std::string Text;
};
struct Late {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Late", .Events = {{On::Added, 130}}};
};
// These name no place.
struct Zoomed {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Zoomed", .Events = {{On::Added}, {On::Removed}}, .Cleanup = {Ends::Record}};
};
struct Panned {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Panned", .Events = {{On::Added}}, .Cleanup = {Ends::Entity}};
};

// What listeners wrote since the last look.
struct Told {
    std::string Text;
    std::string Take() { return std::exchange(Text, {}); }
};

}  // namespace

// Each case makes its change between two deliveries. Any is what listeners on the context are
// told, Self what those on the entity are told. Delivery asks only whether the record exists at
// that moment, so Added and Removed of one record never both speak.
TEST(Events, WhatIsHeardBetweenTwoSteps) {
    struct Case {
        const char* Name;
        bool Has;  // the record and the flag, before
        std::function<void(GameEntity)> Change;
        const char *Any, *Self;
    };
    const Case cases[] = {
        {"added", false, [](GameEntity e) { e.Add(Radius{1}); }, "+1", "+1"},
        {"added and replaced", false,
         [](GameEntity e) {
             // Three writes give one call, which reads the final 3, because the record is read at
             // delivery.
             e.Add(Radius{1});
             e.Replace(Radius{2});
             e.Replace(Radius{3});
         },
         "+3", "+3"},
        {"replaced with the same", true, [](GameEntity e) { e.Replace(Radius{0}); }, "+0", "+0"},
        {"added and removed", false,
         [](GameEntity e) {
             // At delivery the record is missing, so Added is skipped and Removed is told,
             // although nobody ever heard that the record was there.
             e.Add(Radius{1});
             e.Remove<Radius>();
         },
         "-", "-"},
        {"removed", true, [](GameEntity e) { e.Remove<Radius>(); }, "-", "-"},
        {"removed and added", true,
         [](GameEntity e) {
             e.Remove<Radius>();
             e.Add(Radius{5});
         },
         "+5", "+5"},
        {"flag set", false, [](GameEntity e) { e.Set<Lit>(true); }, "on", "on"},
        {"flag set to what it is", true, [](GameEntity e) { e.Set<Lit>(true); }, "", ""},
        {"flag cleared", true, [](GameEntity e) { e.Set<Lit>(false); }, "off", "off"},
        {"destroyed", true, [](GameEntity e) { e.Destroy(); }, "-off", ""},
        {"changed and destroyed", true,
         [](GameEntity e) {
             // The Added change from Replace is dropped, since the entity no longer has the record
             // when events are delivered.
             e.Replace(Radius{1});
             e.Destroy();
         },
         "-off", ""},
    };
    for (const Case& c : cases) {
        Contexts contexts;
        GameContext& game = contexts.Game;
        const GameEntity entity = c.Has ? game.Create(Radius{}, Lit{}) : game.Create();
        game.DeliverEvents();  // nobody listens: these are never heard of

        Told any, self;
        Subscriptions listeners;
        const auto isSame = [&](GameEntity changed) { EXPECT_EQ(changed, entity) << c.Name; };
        c.Change(entity);  // who subscribes before the step still hears it
        listeners.On<Added<Radius>>(game, [&](GameEntity e, const Radius& now) {
            isSame(e);
            any.Text += "+" + std::to_string(now.Value);
        });
        listeners.On<Removed<Radius>>(game, [&](GameEntity e) {
            isSame(e);
            any.Text += "-";
        });
        listeners.On<Added<Lit>>(game, [&](GameEntity e) {
            isSame(e);
            any.Text += "on";
        });
        listeners.On<Removed<Lit>>(game, [&] { any.Text += "off"; });
        // A destroyed entity cannot be subscribed to, which leaves Self empty in those cases.
        if (entity) {
            listeners.On<SelfAdded<Radius>>(entity,
                                            [&](const Radius& now) { self.Text += "+" + std::to_string(now.Value); });
            listeners.On<SelfRemoved<Radius>>(entity, [&] { self.Text += "-"; });
            listeners.On<SelfAdded<Lit>>(entity, [&] { self.Text += "on"; });
            listeners.On<SelfRemoved<Lit>>(entity, [&] { self.Text += "off"; });
        }
        game.DeliverEvents();
        EXPECT_EQ(any.Take(), c.Any) << c.Name;
        EXPECT_EQ(self.Take(), c.Self) << c.Name;
        game.DeliverEvents();
        EXPECT_EQ(any.Text + self.Text, "") << c.Name;
    }
}

// While Middle at place 20 is served, Late at 130 is still ahead and is told at once. Early at 10
// is already behind and waits, as does Middle itself, whose batch has been taken.
TEST(Events, AChangeMadeByAListenerIsHeardThisFrameOrNext) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    Told told;
    Subscriptions listeners;
    listeners.On<Added<Early>>(game, [&] { told.Text += "early "; });
    listeners.On<Added<Late>>(game, [&] { told.Text += "late "; });
    listeners.On<Added<Middle>>(game, [&](GameEntity e) {
        told.Text += "middle ";
        // Stops the second round from writing again; otherwise the third delivery would not be
        // silent.
        if (e.Has<Early>()) return;
        e.Set<Early>(true);
        e.Set<Late>(true);
        e.Touch<Middle>();
    });
    game.Create(Middle{});
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "middle late ");
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "early middle ");
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "");
}

TEST(Events, WithoutAPlaceAreToldAfterTheOthers) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    Told told;
    Subscriptions listeners;
    listeners.On<Added<Panned>>(game, [&] { told.Text += "panned "; });
    listeners.On<Added<Zoomed>>(game, [&] { told.Text += "zoomed "; });
    listeners.On<Removed<Zoomed>>(game, [&] { told.Text += "no longer "; });
    listeners.On<Added<Late>>(game, [&] { told.Text += "late "; });
    // Late shares an entity with Panned, yet its place 130 is told before the events that name no
    // place.
    const GameEntity view = game.Create(Zoomed{}), pan = game.Create(Panned{}, Late{});
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "late zoomed panned ");
    // Takes the Zoomed record but the whole Panned entity. The removal is told only by the next
    // DeliverEvents.
    game.CleanUp();
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "no longer ");
    EXPECT_TRUE(view && !pan);
}

TEST(Events, ListenersAreCalledInOrderAndMayEndOneAnother) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    const GameEntity holder = game.Create();
    Told told;
    Subscriptions a, own;
    auto b = std::make_unique<Subscriptions>();
    std::optional<Subscriptions> late;
    const auto say = [&](const char* what) { return [&told, what] { told.Text += what; }; };
    const auto change = [&] {
        game.Create(Middle{});
        game.DeliverEvents();
        return told.Take();
    };

    a.On<Added<Middle>>(holder, say("1"));
    b->On<Added<Middle>>(holder, say("2"));
    // Needs a second block for a: growing the first, which b's block already follows, would in the
    // end give the order 1342.
    a.On<Added<Middle>>(holder, say("3"));
    a.On<Added<Middle>>(holder, say("4"));
    own.On<Added<Middle>>(game, say("5"));
    EXPECT_EQ(change(), "12345");

    a.End<Added<Middle>>(holder);  // takes off one of three, the first
    EXPECT_EQ(change(), "2345");

    // Who ended meanwhile is not called, though it stood next; who is new waits for the next change.
    Subscriptions closing;
    // This listener stands last, so the first change still gives 2345 before b and a end. The
    // second change finds only 5 and the new listener left.
    closing.On<Added<Middle>>(game, [&] {
        b.reset();
        a.End();
        if (!late) late.emplace().On<Added<Middle>>(game, say("new"));
    });
    EXPECT_EQ(change(), "2345");
    EXPECT_EQ(change(), "5new");

    own.End();
    holder.Destroy();
    late.reset();
    // The listener in closing is still there and fills late again during this change, but what it
    // adds would be called only for a later one, so nothing is told.
    EXPECT_EQ(change(), "");
}

TEST(Events, AListenerThatClosesTheNextHolderEndsNothingElse) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    const GameEntity first = game.Create(), second = game.Create(), third = game.Create();
    Told told;
    Subscriptions listeners;
    listeners.On<Added<Middle>>(first, [&] {
        // Gone is told inside Destroy, before "first " is written. The dead holder keeps its
        // position in the list and is passed over, so third is still reached.
        second.Destroy();
        told.Text += "first ";
    });
    listeners.On<Added<Middle>>(second, [&] { told.Text += "second "; });
    listeners.On<Added<Middle>>(third, [&] { told.Text += "third "; });
    listeners.On<Gone>(second, [&] { told.Text += "gone "; });
    game.Create(Middle{});
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "gone first third ");
}

TEST(Events, AFailingListenerIsNamedAndTheRestGoOn) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    Told told;
    std::string logged;
    LogWatch watch([&](const LogLine& line) { logged += line.Text; });
    Subscriptions listeners;
    // Get fails because the entity has no Radius. The failure ends this one call and is logged
    // under the event's name.
    listeners.On<Added<Middle>>(game, [](GameEntity e) { e.Get<Radius>(); });
    listeners.On<Added<Middle>>(game, [&] { told.Text += "next "; });
    listeners.On<Added<Late>>(game, [&] { told.Text += "later event"; });
    game.Create(Middle{}, Late{});
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "next later event");
    EXPECT_EQ(logged, "Added<Middle>: cannot read 'Radius' of Game#1: it has none");
}

TEST(Events, EveryListenerReadsTheRecordAsItWas) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    Told told;
    Subscriptions listeners;
    const std::string text = "long enough to live on the heap, where its place is used again";
    for (int i = 0; i < 3; ++i) {
        listeners.On<Added<Middle>>(game, [&](GameEntity e, const Middle& middle) {
            // The record is overwritten before the argument is read, so the expected text survives
            // only because the argument refers to a copy.
            if (e) e.Replace(Middle{"another text of more or less the same length, hopefully there"});
            // True only for the third listener, when two texts have been told. The entity is then
            // gone, and the copy must still be readable.
            if (e && told.Text.size() > text.size()) e.Destroy();
            told.Text += middle.Text;
        });
    }
    game.Create(Middle{text});
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), text + text + text);
}

// ---- The end of the frame

namespace {

struct TapRequest {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TapRequest", .Events = {{On::Added, 90}}, .Cleanup = {Ends::Entity, 12}};
    int X = 0;
};
struct FlyingAnimationPrepare {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "FlyingAnimationPrepare",
                                  .Events = {{On::Added, 69}},
                                  .Cleanup = {Ends::Record, 52}};
};
struct FlyingElementInfo {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FlyingElementInfo", .Events = {{On::Added, 72}}};
    int Value = 0;
};
struct InventoryChange {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InventoryChange", .Events = {{On::Added, 209}}, .Cleanup = {Ends::Entity, 4}};
};

}  // namespace

TEST(OneFrame, EndsWithItsFrame) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    const GameEntity request = game.Create(TapRequest{}), item = game.Create(Radius{}, FlyingAnimationPrepare{});
    // This entity is due for two cleanups: at place 12 it is destroyed, and at place 52 its record
    // is found missing and skipped.
    const GameEntity both = game.Create(TapRequest{}, FlyingAnimationPrepare{}),
                     retired = game.Create(Radius{}, Destroyed{});
    Told told;
    Subscriptions listeners;
    listeners.On<SelfAdded<Destroyed>>(retired, [&] { told.Text += "retired"; });
    game.DeliverEvents();
    game.CleanUp();
    EXPECT_EQ(told.Take(), "retired");
    // The only subscription is held by the retired entity, so listeners creates no holder entity
    // that would show up here.
    EXPECT_EQ(game.Entities(), std::vector{item});
    EXPECT_FALSE(item.Has<FlyingAnimationPrepare>() || request || both);

    item.Set<FlyingAnimationPrepare>(true);  // again, on the same entity
    game.CleanUp();
    EXPECT_FALSE(item.Has<FlyingAnimationPrepare>());
}

// The hold on a booster's count must come before the count changes, or it jumps before the icon has landed.
TEST(OneFrame, AFlyingElementHoldsTheInventoryBack) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    Told told;
    Subscriptions listeners;
    listeners.On<Added<InventoryChange>>(game, [&] { told.Text += "inventory "; });
    listeners.On<Added<FlyingAnimationPrepare>>(game, [&] { told.Text += "hold "; });
    // Created and subscribed first, yet told last: place 69 goes before 209.
    game.Create(InventoryChange{});
    game.Create(FlyingElementInfo{1}, FlyingAnimationPrepare{});
    game.DeliverEvents();
    EXPECT_EQ(told.Take(), "hold inventory ");
}

TEST(OneFrame, ARequestOfAListenerWaitsForTheNextFrame) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    std::string logged;
    LogWatch watch([&](const LogLine& line) { logged += line.Text; });
    Subscriptions listeners;
    listeners.On<Added<Late>>(game, [&] {
        // Place 90 has already passed when Late at 130 is served, so this request ends in CleanUp
        // unheard.
        game.Create(TapRequest{1});
        // Runs at the end of CleanUp, after the one-frame records have ended, so request 2 is the
        // one left.
        game.NextFrame([&] { game.Create(TapRequest{2}); });
    });
    game.Create(Late{});
    game.DeliverEvents();
#ifndef NDEBUG
    EXPECT_EQ(logged,
              "'TapRequest' was set by a listener of Added<Late>: it ends with this frame, before anybody sees it. "
              "Use NextFrame.");
#endif
    game.CleanUp();
    const auto requests = game.Group(All<TapRequest>());
    ASSERT_EQ(requests.Count(), 1u);
    EXPECT_EQ(requests.First().Get<TapRequest>().X, 2);
    game.CleanUp();
    EXPECT_EQ(requests.Count(), 0u);
}

TEST(Subscriptions, TakeOnlyTheirOwnHolderWithThem) {
    Contexts contexts;
    const AppEntity first = contexts.App.Create();
    Subscriptions view;
    view.On<Added<Radius>>(contexts.Game, [] {});  // held by the first entity of its context, too
    view.On<Gone>(first, [] {});
    // Whether a holder is the view's own is judged by world and entry together. The own holder in
    // Game and the entity in App can have equal entries, and comparing these alone would destroy
    // the wrong one.
    view.End();
    EXPECT_TRUE(first);
}

TEST(Subscriptions, OfOthersEndWithTheirHolderIfOneEndsItself) {
    Contexts contexts;
    const auto alive = std::make_shared<int>();
    const GameEntity item = contexts.Game.Create();
    Subscriptions first, second, third;
    first.On<Gone>(item, [&first, alive] { first.End(); });
    second.On<Added<Radius>>(item, [alive] {});
    third.On<Gone>(item, [&third, alive] { third.End(); });
    item.Destroy();
    // Only the test's own pointer is left: all three captures are released, even that of second,
    // whose event never came.
    EXPECT_EQ(alive.use_count(), 1);
}

TEST(Subscriptions, EndWithTheirOwnerTheirHolderOrTheirScope) {
    Contexts contexts;
    GameContext& game = contexts.Game;
    const auto alive = std::make_shared<int>();  // counts the listeners there are
    const GameEntity item = game.Create();
    Scope map{"Map"};
    Subscriptions view(map);
    view.On<Added<Radius>>(item, [alive] {});
    view.On<Added<Radius>>(game, [alive] {});
    view.On<Added<Radius>>(game, [alive] {});
    EXPECT_EQ(alive.use_count(), 4);
    item.Destroy();
    EXPECT_EQ(alive.use_count(), 3);
    map.End();
    EXPECT_EQ(alive.use_count(), 1);
    EXPECT_TRUE(game.Entities().empty());  // its own holder is gone as well
    // The scope has ended, so this listener is not kept and the count stays at 1.
    view.On<Added<Radius>>(game, [alive] {});
    EXPECT_EQ(alive.use_count(), 1);

    Subscriptions outlives;
    {
        Contexts inner;
        // The world dies before outlives does, so it must release the captures itself.
        outlives.On<Added<Radius>>(inner.Game, [alive] {});
        // Each new entity needs a block of its own. With the subscription above that makes 51
        // blocks, more than one allocation of 32 holds, and a count of 1 + 1 + 50 = 52.
        for (int i = 0; i < 50; ++i) outlives.On<SelfAdded<Radius>>(inner.Game.Create(), [alive] {});
        EXPECT_EQ(alive.use_count(), 52);
    }
    EXPECT_EQ(alive.use_count(), 1);
}
