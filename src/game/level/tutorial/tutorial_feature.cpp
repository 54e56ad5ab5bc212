/*
 * Plays tutorials as coroutines that run one step after another. StartTutorial only creates a
 * request; TutorialSystem picks it up, marks the tutorial as done and plays it in a scope bound to
 * the life of the map. Removing the last ActiveTutorial ends that scope, and with it the play.
 * ModeTutorialSystem reaches the same path once a map is populated, or shows a popup in modes that
 * have no played intro.
 */
#include "game/level/tutorial/tutorial_feature.h"

#include "app/config/config.h"
#include "game/level/tutorial/tutorial_service.h"
#include "game/level/tutorial/tutorial_steps.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_service.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

namespace {

// At most one step that ends at once in a frame: what it changes is seen before the next one.
Task<> Play(Scope& playing, const TutorialData& tutorial) {
    Lesson lesson(tutorial);
    for (const TutorialStepData& step : tutorial.Steps) {
        co_await PlayStep(playing, lesson, step);
        co_await NextFrame();
    }
}

Task<> OfferTutorial(Scope&, const GameModeData& mode) {
    const TutorialConfig& config = Config<TutorialConfig>();
    // Counted in real time, so the pace of game time does not change the delay.
    co_await Seconds(config.TutorialPopupDelay, Time::Real);
    if (mode.Type != GameMode::Classic && mode.Type != GameMode::Adventure) {
        CreateGamePopup(mode.TutorialPopupRes);
        co_return;
    }
    while (The<ModalService>().HasAnyModalUi()) co_await Frames(20);
    if (const TutorialData* intro = config.IntroTutorial.Get()) StartTutorial(*intro);
}

}  // namespace

TutorialSystem::TutorialSystem()
    : Reactive(Added<StartTutorialRequest>(), [this](std::span<const GameEntity> requests) {
          // Only the first request of a batch is played; the others are dropped.
          Start(*requests.front().Get<StartTutorialRequest>().Tutorial);
      }) {}

void TutorialSystem::Initialise(GameContext& game) {
    listeners.On<Removed<ActiveTutorial>>(game, [this, &game] {
        // Nothing is ended while another ActiveTutorial is still there.
        if (!game.Has<ActiveTutorial>()) playing.End();
    });
}

void TutorialSystem::Start(const TutorialData& tutorial) {
    // A request refused here is not marked as done, so it can be made again later.
    if (Game().Has<ActiveTutorial>() || tutorial.Steps.empty()) return;
    // Marked as done at the start, so that a player who leaves it does not see it again.
    saved::TutorialDone[tutorial.Id].Set(true);
    Game().Create(TutorialComplete{&tutorial});
    // Must come before Play, which runs its steps in this scope.
    playing.Reopen(MapLife());
    Play(playing, tutorial).Forget();
}

ModeTutorialSystem::ModeTutorialSystem()
    : Reactive(Added<MapPopulated>(), [](GameEntity) {
          const GameModeData* mode = GetCurrentMode();
          if (!mode) return;
          // AlwaysShowTutorial overrides only the completed check; a mode without HasTutorial is
          // still skipped.
          if (!mode->HasTutorial || (IsTutorialComplete(*mode) && !mode->AlwaysShowTutorial)) return;
          OfferTutorial(MapLife(), *mode).Forget();
      }) {}

// Only the address is passed on, so the tutorial must outlive its request and the whole play.
void StartTutorial(const TutorialData& tutorial) { Game().Create(StartTutorialRequest{&tutorial}); }

bool IsTutorialActive(const TutorialData& tutorial) {
    const ActiveTutorial* active = Game().Find<ActiveTutorial>();
    // Compares addresses: a copy with the same Id does not count as active.
    return active && active->Value == &tutorial;
}

bool IsTutorialSpeaking() {
    const TutorialShown* shown = Game().Find<TutorialShown>();
    return shown && !shown->Text.empty();
}
