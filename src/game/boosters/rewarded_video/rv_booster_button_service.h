// Boosters for a rewarded video. After a while without a find, the empty booster buttons offer one for a limited time.
#pragma once

#include "base/tasks/task.h"
#include "ecs/feature.h"
#include "ecs/row.h"

struct BoosterData;

enum class RvBoosterButtonsState { Waiting = 0, Showing = 1 };

// The buttons follow this record.
struct RvBoosterButtonsStateRecord {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "RvBoosterButtonsState", .Unique = true, .Events = {{On::Added, 341}}};
    RvBoosterButtonsState Value = RvBoosterButtonsState::Waiting;
};
// In seconds of play.
struct TimeLeftToShowRvBoosterButtons {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLeftToShowRvBoosterButtons", .Unique = true};
    float Value = 0;
};
struct TimeLeftToHideRvBoosterButtons {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLeftToHideRvBoosterButtons", .Unique = true};
    float Value = 0;
};

class RvBoosterButtonService {
public:
    // Shows a video, and grants the booster's video product if it was watched to its end.
    Task<> ClaimRvReward(const BoosterData* booster);

    // Lasts as long as the game, so that a video pays even if the view that asked for it has closed.
    Scope Life{"booster videos"};
};

class RvBoosterButtonFeature : public Feature {
public:
    RvBoosterButtonFeature();

private:
    Provided<RvBoosterButtonService> service;
};
