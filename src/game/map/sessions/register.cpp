/*
 * Offers the session records as one line of JSON under the name "sessions".
 */
#include "game/map/sessions/register.h"

#include "app/startup/registry.h"
#include "ecs/contexts.h"
#include "game/map/map_records.h"
#include "game/map/sessions/session_records.h"

static std::string PrintSessions() {
    const GameContext& game = Game();
    // The counter stands for the whole session record: DayPlayedHistory is read with Get, so it
    // must exist whenever the counter does. Only the two second counters may be absent, and print
    // as 0.
    if (!game.Has<GameSessionCounter>()) return "{}";
    const auto* onGamePlay = game.Find<SecondsOnGamePlay>();
    const auto* onMainMenu = game.Find<SecondsOnMainMenu>();
    return fmt::format(R"({{"counter":{},"daysPlayed":{},"secondsOnGamePlay":{},"secondsOnMainMenu":{}}})",
                       game.Get<GameSessionCounter>().Value, game.Get<DayPlayedHistory>().Value.Days.size(),
                       onGamePlay ? onGamePlay->Seconds : 0, onMainMenu ? onMainMenu->Seconds : 0);
}

void RegisterSessions(Registry& registry) { registry.AddPrint("sessions", PrintSessions); }
