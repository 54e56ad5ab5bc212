/*
 * Carries a round's score through records on the game state: a start request resets Score, an
 * added Score may raise HighScore, and an added HighScore is written to the store. Initialise
 * loads the stored best, which later scores are measured against.
 */
#include "app/systems/rounds.h"

#include "app/systems/game_records.h"
#include "app/systems/round_records.h"
#include "engine/store/store.h"

#include <fmt/format.h>

static std::string HighScoreKey() {
    return fmt::format("{}.HighScore", The<AppContext>().Holder<ActiveGame>().Get<GameRecord>().GameName);
}

StartRoundSystem::StartRoundSystem()
    : Reactive(Added<StartRound>(), [](GameStateEntity) {
          GameStateContext& state = The<GameStateContext>();
          if (state.Has<RoundStarted>()) return;
          // Replace also covers a Score left from an earlier round.
          state.Replace(Score{0});
          state.Set<RoundStarted>(true);
      }) {}

HighScoreSystem::HighScoreSystem()
    : Reactive(Added<Score>(), [](GameStateEntity round) {
          GameStateContext& state = The<GameStateContext>();
          const int score = round.Get<Score>().Value;
          // An equal score replaces nothing, so it causes no save.
          if (score > state.Get<HighScore>().Value) state.Replace(HighScore{score});
      }) {}

HighScoreUserDataSystem::HighScoreUserDataSystem()
    : Reactive(Added<HighScore>(),
               [](GameStateEntity best) { The<Store>().SetInt(HighScoreKey(), best.Get<HighScore>().Value); }) {}

void HighScoreUserDataSystem::Initialise(GameStateContext& state) {
    state.Replace(HighScore{The<Store>().GetInt(HighScoreKey())});
}
