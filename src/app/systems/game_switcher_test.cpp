/*
 * Checks game switches on a small list of systems, without the rest of the app. Each TestGame adds
 * one ParkSystem, which writes what happens to it into a shared log. Frame empties the log, runs
 * the list once and returns the new lines, so a test can compare the exact order of events. Host
 * creates the service and with it the first request, which the next Frame carries out.
 */
#include "app/systems/game_switcher_service.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/hub/fendral_service.h"
#include "app/systems/app_systems.h"
#include "app/systems/game_records.h"
#include "app/systems/game_state_service.h"
#include "ecs/contexts.h"
#include "ecs/steps.h"
#include "ecs/subscriptions.h"

namespace {

struct Bench {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Bench", .Events = {{On::Added, 1}, {On::Removed, 2}}};
};

std::vector<std::string> told;

struct ParkSystem {
    explicit ParkSystem(std::string game) : Game(std::move(game)) {}
    void Initialise(GameContext& game) {
        // Parameters can be read here because the switch clears them only after the new game has
        // begun. The log shows 0 if there are none.
        const auto* start = The<GameSwitcherService>().Parameter<GameSwitcherStartLevelParameter>();
        told.push_back(fmt::format("{} begins at {}", Game, start ? start->Level : 0));
        game.Create(Bench{});
        // Gives the game an entity in a second context, to show that the end of a game reaches
        // beyond its own.
        The<AudioContext>().Create();
        subscriptions.On<Removed<Bench>>(game, [this] { told.push_back(Game + ": bench gone"); });
    }
    void Execute() { told.push_back(Game); }
    void TearDown() { told.push_back(Game + " ends"); }

    std::string Game;
    Subscriptions subscriptions;
};

struct TestGame : IGame {
    explicit TestGame(std::string name) : name(std::move(name)) {}
    std::string_view Name() const override { return name; }
    void AddSystems(ViewBarrier& systems, AfterEventsBarrier&) override { systems.Add<ParkSystem>(name); }
    std::string name;
};

class GameSwitcherTest : public testing::Test {
protected:
    GameSwitcherTest() {
        told.clear();
        systems.Add<ViewBarrier>();
        systems.Add<EventsOf<GameContext>>();
        systems.Add<AfterEventsBarrier>();
        // Stands behind both slots, so the old game gets its full frame before it ends. Cleanup
        // follows after the switch.
        systems.Add<SwitchGameSystem>();
        systems.Add<CleanupOf<GameContext>>();
        systems.Initialise();
    }
    void Host(std::initializer_list<const char*> names) {
        std::vector<std::unique_ptr<IGame>> games;
        for (const char* name : names) games.push_back(std::make_unique<TestGame>(name));
        games_.emplace(std::move(games));
    }
    std::vector<std::string> Frame() {
        told.clear();
        systems.Execute();
        systems.Cleanup();
        return told;
    }

    using Lines = std::vector<std::string>;
    // The contexts are declared first, so they exist before the systems and outlive them.
    Contexts contexts;
    Provided<FendralService> hub;
    Provided<GameStateService> state;
    Provided<AppSystems> systems;
    // Created in Host rather than with the fixture, because its constructor needs the list of
    // games and the state service.
    std::optional<Provided<GameSwitcherService>> games_;
};

TEST_F(GameSwitcherTest, AGameThatBeginsAgainLeavesNothingDouble) {
    Host({"Park"});
    // The list has passed the empty slot when the switch happens, so both lines come from Begin,
    // which initialises and executes the game at once.
    EXPECT_EQ(Frame(), (Lines{"Park begins at 0", "Park"}));
    EXPECT_EQ(Frame(), (Lines{"Park"}));
    const Lines order = systems.Order(Feature::Executing);

    for (int round = 0; round < 3; ++round) {
        games_->SwitchGame("Park", {GameSwitcherStartLevelParameter{round}});
        // The switch runs all systems once more, so that the views of the old game are removed.
        const std::string begins = fmt::format("Park begins at {}", round);
        // In order: the usual run, the end, the extra run during the teardown, then the new game's
        // start and its first run.
        EXPECT_EQ(Frame(), (Lines{"Park", "Park ends", "Park", begins, "Park"}));
        EXPECT_EQ(Frame(), (Lines{"Park"}));
        // The same order as before the rounds means that the old systems left the slot and the new
        // ones took their place.
        EXPECT_EQ(systems.Order(Feature::Executing), order);
        // A count of 2 would mean that the old game's bench had survived the switch.
        EXPECT_EQ(contexts.Game.Group(All<Bench>()).Count(), 1);
        EXPECT_EQ(contexts.Audio.Entities().size(), 1);
        EXPECT_FALSE(games_->Parameter<GameSwitcherStartLevelParameter>());
    }
}

TEST_F(GameSwitcherTest, AnUnknownGameEndsTheActiveOne) {
    Host({"Park"});
    Frame();
    games_->SwitchGame("");
    // This frame carries out the switch and still logs the old game's last lines. Only the next
    // one has to be silent.
    Frame();
    EXPECT_EQ(Frame(), Lines{});
    EXPECT_FALSE(contexts.App.Has<ActiveGame>());
    // The game's record is not tagged with the game, so it stays and the game can be started
    // again.
    EXPECT_TRUE(contexts.App.FindBy<GameRecord>("Park"));
    EXPECT_TRUE(contexts.Game.Entities().empty());
}

TEST_F(GameSwitcherTest, OfSeveralGamesNoneBeginsByItself) {
    Host({"Park", "Harbour"});
    EXPECT_EQ(Frame(), Lines{});
    // Set by the service's constructor, as no game was chosen.
    EXPECT_TRUE(state.IsGameReady());
    games_->SwitchGame("Harbour");
    EXPECT_EQ(Frame(), (Lines{"Harbour begins at 0", "Harbour"}));
    EXPECT_EQ(contexts.App.Holder<ActiveGame>().Get<GameRecord>().GameName, "Harbour");
}

}  // namespace
