/*
 * Runs the three round systems together against a store in a temporary folder. Each test writes
 * records to the game state, calls Execute and then reads what the systems left there or in the
 * store.
 */
#include "app/systems/rounds.h"

#include "app/systems/game_records.h"
#include "app/systems/round_records.h"
#include "base/files/temporary_folder.h"
#include "ecs/feature.h"
#include "engine/store/store.h"

#include <gtest/gtest.h>

namespace {

class RoundsTest : public testing::Test {
protected:
    RoundsTest() {
        contexts.App.Create(GameRecord{.GameName = "Park"}, ActiveGame{});
        systems.Add<StartRoundSystem>();
        systems.Add<HighScoreSystem>();
        systems.Add<HighScoreUserDataSystem>();
    }

    // Members are destroyed in reverse order, so the store goes before its folder.
    TemporaryFolder folder;
    Provided<Store> store{folder.Path};
    Contexts contexts;
    GameStateContext& state = contexts.GameState;
    Feature systems;
};

TEST_F(RoundsTest, ARoundBeginsOnceWithoutAnyScore) {
    state.Replace(HighScore{});
    state.Replace(Score{7});
    state.Set<StartRound>(true);
    systems.Execute();
    EXPECT_TRUE(state.Has<RoundStarted>());
    EXPECT_EQ(state.Get<Score>().Value, 0);

    // Taking the request back first makes the next one count as added again.
    state.Set<StartRound>(false);
    state.Replace(Score{3});
    state.Set<StartRound>(true);
    systems.Execute();
    EXPECT_EQ(state.Get<Score>().Value, 3);
}

TEST_F(RoundsTest, OnlyABetterScoreIsKept) {
    store.SetInt("Park.HighScore", 10);
    systems.Initialise();
    // The stored 10 survives 9 and 10, 11 replaces it, and 4 leaves 11.
    for (const auto [score, best] : {std::pair{9, 10}, {10, 10}, {11, 11}, {4, 11}}) {
        state.Replace(Score{score});
        systems.Execute();
        EXPECT_EQ(state.Get<HighScore>().Value, best);
        EXPECT_EQ(store.GetInt("Park.HighScore"), best);
    }
}

}  // namespace
