/*
 * Connects the active game's levels to the level loop and gives a level its default ending. A
 * completed level brings particles and a popup, a failed one a popup. Popups of both kinds wait in
 * the scope levelEnd, so a later one replaces an earlier one, and the particles wait in
 * delayedParticles. Clean-up and level start end both scopes, so nothing scheduled for one level
 * appears in the next.
 */
#include "level_loop/level_provider.h"

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "app/systems/game_records.h"
#include "app/systems/round_records.h"
#include "engine/tween/tween.h"
#include "level_loop/level_config.h"
#include "level_loop/level_records.h"
#include "level_loop/level_user_data.h"
#include "ui/sound/sound_records.h"
#include "ui/sound/sounds.h"
#include "ui/views/camera_record.h"
#include "ui/views/create_view.h"

ILevelProvider* SetLevelProviderFromActiveGame() {
    const GameRecord* active = The<AppContext>().Holder<ActiveGame>().Find<GameRecord>();
    // Without an active game the LevelProvider record keeps its earlier value, so callers must go
    // by the returned pointer.
    if (!active || !active->Game) return nullptr;
    ILevelProvider& provider = dynamic_cast<ILevelBasedGame&>(*active->Game).LevelProvider();
    Game().Replace(LevelProvider{&provider});
    return &provider;
}

void AbstractDefaultLevelProvider::CancelDelayedCalls() {
    levelEnd.End();
    delayedParticles.End();
}

// The pending calls end first, or a popup could still open after its level's entities were marked
// for destruction.
void AbstractDefaultLevelProvider::CleanUp() {
    CancelDelayedCalls();
    for (const GameEntity entity : Game().Group(All<CleanUpWithLevel>())) entity.Set<Destroyed>(true);
}

GameEntity AbstractDefaultLevelProvider::CreateGameEntity() { return Game().Create(CleanUpWithLevel{}); }

void AbstractDefaultLevelProvider::OnLevelStart(int) {
    CancelDelayedCalls();
    Game().Replace(LevelStartTimestamp{The<Clock>().UtcNow()});
}

void AbstractDefaultLevelProvider::OnLevelComplete(int) {
    PlayLevelCompleteParticles();
    OpenDefaultCompletePopup(ActiveGameName() + " LevelCompletePopup");
}

void AbstractDefaultLevelProvider::OnLevelFailed(int) { OpenDefaultFailPopup(ActiveGameName() + " LevelFailPopup"); }

void AbstractDefaultLevelProvider::PlayLevelCompleteParticles() {
    delayedParticles.Reopen();
    The<Tweens>().After(delayedParticles, Config<LevelConfig>().WinParticlesDelay, [] {
        // Without a camera only the particles are left out; the haptic and the sound still play.
        if (const GameEntity camera = Game().Holder<CameraRecord>()) {
            CreateView(Config<LevelKeyedAssetsCatalog>().LevelCompleteParticlesRef, Pooled{}, Parent{camera});
        }
        TapticFeedback(ImpactFeedback::Medium);
        CreateGameAudio(Config<LevelConfig>().LevelCompleteConfettiSfx).Add(Volume{0.3f});
    });
}

// The main menu of a paused game stays uncovered.
static void RunWhenPlayed(Scope& scope, double delay, std::function<void()> run) {
    // Each new check is scheduled in the same scope, so ending the scope also ends the wait. With
    // a delay of 2, a pause found at 2.0 and over by 2.05 lets run happen at about 2.1.
    The<Tweens>().After(scope, delay, [&scope, run = std::move(run)] {
        if (!The<GameStateContext>().Has<Pause>()) return run();
        RunWhenPlayed(scope, 0.1, run);
    });
}

void AbstractDefaultLevelProvider::OpenDefaultCompletePopup(std::string popup) {
    levelEnd.Reopen();
    // The delay comes from a record, which LevelCompleteSystem fills at initialisation, so a game
    // can change it at run time.
    RunWhenPlayed(levelEnd, Game().Get<LevelCompletePopupDelay>().Value, [popup = std::move(popup)] {
        TapticFeedback(NotificationFeedback::Success);
        CreateGameAudio(Config<LevelConfig>().LevelCompleteSfx);
        CreateGamePopup(popup, Pooled{}, CleanUpWithLevel{});
    });
}

void AbstractDefaultLevelProvider::OpenDefaultFailPopup(std::string popup) {
    levelEnd.Reopen();
    RunWhenPlayed(levelEnd, Config<LevelConfig>().FailAnimationDuration, [popup = std::move(popup)] {
        TapticFeedback(ImpactFeedback::Medium);
        CreateGameAudio(Config<LevelConfig>().LevelFailedSfx);
        CreateGamePopup(popup, Pooled{}, CleanUpWithLevel{});
    });
}
