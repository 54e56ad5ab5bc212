// The game's own record of its sessions. A session is one start of the game; a return from the background is none.
// All times are device time.
#pragma once

#include <vector>

#include "base/core/clock.h"
#include "ecs/row.h"

struct FirstGameSession {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FirstGameSession", .Unique = true};
    DateTime Value;
};
// When the current session started.
struct LastGameSession {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LastGameSession", .Unique = true};
    DateTime Value;
};
// Includes the current session.
struct GameSessionCounter {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GameSessionCounter", .Unique = true};
    int Value = 0;
};
// From the start of the previous session to the start of this one. It is zero in the first.
struct TimePassedSinceLastSession {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimePassedSinceLastSession", .Unique = true};
    TimeSpan Value{};
};

struct DayList {
    std::vector<DateTime> Days;  // local midnights, each once
};
template <class F>
void Fields(F& f, DayList& list) {
    f("Days", list.Days);
}
struct DayPlayedHistory {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DayPlayedHistory", .Unique = true};
    DayList Value;
};

// The counterpart of SecondsOnGamePlay. Neither is saved.
struct SecondsOnMainMenu {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SecondsOnMainMenu", .Unique = true};
    int Seconds = 0;
};
