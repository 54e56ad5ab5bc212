// The systems that start and end levels. A game may derive from those with virtual operations; see LevelFeatureHooks.
#pragma once

#include <map>
#include <vector>

#include "ecs/reactive.h"

class AdService;
class Clock;
struct LevelMetaData;

class SwitchLevelProviderSystem : public Reactive {
public:
    SwitchLevelProviderSystem();
    void Initialise();
};

class InitializeLevelProviderSystem : public Reactive {
public:
    InitializeLevelProviderSystem();
    void Initialise();
    void TearDown(GameContext& game);
};

// Gives what BuyNoAds sells. Other purchases wait for the game that has sold them.
struct GrantNoAdsSystem {
    void Execute();
};

// Adds the time played to the level's metadata.
struct LevelTimerSystem {
    static constexpr int SaveInterval = 3;  // seconds
    void Execute(GameContext& game, const Clock& clock);
};

// Reports the start of a level once nothing covers it.
class TrackLevelStartedSystem : public Reactive {
public:
    TrackLevelStartedSystem();
};

class StartLevelSystem : public Reactive {
public:
    StartLevelSystem();
    virtual ~StartLevelSystem() = default;

    void Initialise();  // starts the level that the game switch asks for, or else the current one

protected:
    virtual int RepeatingLevelCount() const;
    virtual int RemovedLowerLevels() const;
    virtual void TrackLevelStart();
    virtual void CreateLevel(int level);

    // The content level at a position of a pass through the repeating levels. Passes are counted from 1.
    virtual int GetConvertedLevelIndex(int timesCompleted, int currentRepeatedLevel);

private:
    void Start(std::span<const GameEntity> requests);
    int ConvertLevelIndex(int level);
    std::vector<int> GenerateShuffledLevelOrder(int timesCompleted) const;

    std::map<int, std::vector<int>> shuffledLevelOrder;  // by pass
};

class HighestLevelSystem : public Reactive {
public:
    HighestLevelSystem();
};

// Blocks interstitials until the player has completed MinLevelForAds levels.
class LevelBlockAdsSystem : public Reactive {
public:
    LevelBlockAdsSystem();
    void TearDown(AdService& ads);
};

class LevelFailedSystem : public Reactive {
public:
    LevelFailedSystem();
    virtual ~LevelFailedSystem() = default;

protected:
    virtual void TrackLevelFailed();

private:
    void OnFailed();
};

class LevelCompleteSystem : public Reactive {
public:
    LevelCompleteSystem();
    virtual ~LevelCompleteSystem() = default;

    void Initialise(GameContext& game);

protected:
    virtual void TrackLevelComplete(const LevelMetaData& data);
    virtual void TrackAllLevelsComplete();  // after the last content level, and after each pass through the repeats

private:
    void OnComplete();
};
