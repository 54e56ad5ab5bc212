// How a game hands its levels to the level loop. Every `level` here is a content level.
#pragma once

#include <string>

#include "app/systems/game.h"
#include "base/tasks/scope.h"
#include "ecs/entity.h"

class ILevelProvider {
public:
    virtual ~ILevelProvider() = default;

    virtual void Initialize() = 0;  // must set LevelCount
    virtual void CreateLevel(int level) = 0;
    virtual void CleanUp() = 0;  // called before each start, and when the game ends
    virtual void OnLevelStart(int level) = 0;
    virtual void OnLevelComplete(int level) = 0;
    virtual void OnLevelFailed(int level) = 0;
};

class ILevelBasedGame : public IGame {
public:
    virtual ILevelProvider& LevelProvider() = 0;
};

// Sets the record LevelProvider from the active game and returns the provider, or null if no game is active. It throws
// std::bad_cast if the game has no levels.
ILevelProvider* SetLevelProviderFromActiveGame();

// Ends a level with confetti and "<game> LevelCompletePopup", or with "<game> LevelFailPopup".
class AbstractDefaultLevelProvider : public ILevelProvider {
public:
    void CleanUp() override;
    void OnLevelStart(int level) override;
    void OnLevelComplete(int level) override;
    void OnLevelFailed(int level) override;

protected:
    virtual GameEntity CreateGameEntity();  // the next CleanUp destroys it

    // These act after the delays of LevelConfig. A new call replaces the one that is pending.
    virtual void PlayLevelCompleteParticles();
    virtual void OpenDefaultCompletePopup(std::string popup);
    virtual void OpenDefaultFailPopup(std::string popup);

private:
    void CancelDelayedCalls();

    Scope levelEnd{"level end popup"}, delayedParticles{"level complete particles"};
};
