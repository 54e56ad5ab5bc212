/*
 * Keeps the player's session history and tells whether the player is on a map or on the main menu.
 * At the start the first and last session, the counter and the days played are saved and copied
 * into records on the game context; a new device day later extends the list of days. The queries
 * share IsSessionInterrupted, and the system that counts seconds uses them to choose which counter
 * a tick raises.
 */
#include "game/map/sessions/game_sessions.h"

#include <algorithm>

#include "app/data/persistent.h"
#include "app/hub/app_paused_service.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "base/text/true_or_false.h"
#include "ecs/reactive.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/map/sessions/interruption_records.h"
#include "game/map/sessions/session_records.h"
#include "ui/modals/modal_service.h"

namespace {

const Logger logger{"GameSession"};

const Persistent<DateTime> SavedFirstSession{"Game.Trovara.GameSessions.FirstSession"};
const Persistent<DateTime> SavedLastSession{"Game.Trovara.GameSessions.LastSession"};
const Persistent<int> SavedCounter{"Game.Trovara.GameSessions.SessionCounter"};
const Persistent<DayList> SavedDays{"Game.Trovara.GameSessions.DayPlayedHistory"};

// Returns whether a flag has the value that stops play, and may log that as the reason.
bool Stops(bool flag, bool stopping, const char* reason, bool verboseLog) {
    // `stopping` is true for a disturbance such as an ad, and false for something play needs, such
    // as a map. Only a flag that stops play is logged.
    if (flag == stopping && verboseLog) logger.Debug("[Game Session] {} {}", reason, TrueOrFalse(flag));
    return flag == stopping;
}

bool HasToday(const DayList& list) { return std::ranges::find(list.Days, DeviceDay()) != list.Days.end(); }

void AddTodayAsPlayed(GameContext& game) {
    DayList list = SavedDays.Get();
    // A second start on the same day leaves the list as it is, while the session counter still
    // rises.
    if (!HasToday(list)) list.Days.push_back(DeviceDay());
    logger.Debug("[Game Session]: adding {} as day played", ToText(DeviceDay()));
    SavedDays.Set(list);
    // The list is read back from the save to log whether it matches the one kept in memory.
    const std::vector<DateTime> stored = SavedDays.Get().Days;
    logger.Debug("[Game Session]: Played Days count {}", stored.size());
    for (std::size_t i = 0; i < stored.size(); ++i) {
        // The size is tested first because the stored list could be longer than the one in memory.
        const bool isPresent = i < list.Days.size() && list.Days[i] == stored[i];
        logger.Debug("[Game Session]: Played Day {} is {}, present on component {}", i, ToText(stored[i]),
                     TrueOrFalse(isPresent));
    }
    // The list is moved only now, since the loop above still reads it.
    game.Replace(DayPlayedHistory{std::move(list)});
}

struct InitializeGameSessionsUserdataSystem {
    void Initialise(GameContext& game) {
        const DateTime now = DeviceTime();
        // Only a save without a first session gets one, so later starts keep the original time.
        if (!SavedFirstSession.Exists()) SavedFirstSession.Set(now);
        game.Replace(FirstGameSession{SavedFirstSession.Get()});
        logger.Debug("[Game Session]: First game session {}", ToText(game.Get<FirstGameSession>().Value));

        // This has to be read before the last session is overwritten below, or the difference
        // would always be zero. A last session at 10:00 and a start at 12:30 give two and a half
        // hours; without an earlier session it is zero.
        const TimeSpan passed = SavedLastSession.Exists() ? now - SavedLastSession.Get() : TimeSpan{};
        game.Replace(TimePassedSinceLastSession{passed});
        logger.Debug("[Game Session]: Time passed since last Session {}", ToText(passed));

        SavedLastSession.Set(now);
        game.Replace(LastGameSession{now});
        logger.Debug("[Game Session]: New Last session {}", ToText(now));

        const int counter = SavedCounter.Get() + 1;
        SavedCounter.Set(counter);
        game.Replace(GameSessionCounter{counter});
        logger.Debug("[Game Session]: New Game sessions counter {}", counter);

        AddTodayAsPlayed(game);
    }
};

struct UpdateDayPlayedHistoryOnNewDaySystem : Reactive {
    UpdateDayPlayedHistoryOnNewDaySystem()
        : Reactive(Added<DeviceTimeDay>(), [](GameEntity) {
              GameContext& game = Game();
              const DayPlayedHistory* history = game.Find<DayPlayedHistory>();
              // Without a history the start has not run yet and will add the day itself. A day
              // already listed is not added twice.
              if (history && !HasToday(history->Value)) AddTodayAsPlayed(game);
          }) {}
};

template <class Counter>
void AddSecond() {
    GameContext& game = Game();
    const Counter* before = game.Find<Counter>();
    // The first tick creates the counter at 1, so it is counted too.
    game.Replace(Counter{before ? before->Seconds + 1 : 1});
}

// A tick counts as one second, however much device time has passed.
struct UpdateSessionSecondPassedSystem : Reactive {
    UpdateSessionSecondPassedSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) {
              // At most one counter grows, as the first needs a map and the second needs none.
              // Play with an active booster counts, but time in an ad or away from the app counts
              // for neither.
              if (IsUserOnGameplay({.AllowBoosterUsage = true})) {
                  AddSecond<SecondsOnGamePlay>();
              } else if (IsUserOnMainMenu(true)) {
                  AddSecond<SecondsOnMainMenu>();
              }
          }) {}
};

}  // namespace

bool IsSessionInterrupted(bool allowModalUi, bool verboseLog) {
    const AppPausedService& app = The<AppPausedService>();
    // The first reason found ends the check, so at most one is logged. Modals are not asked about
    // when they are allowed.
    return Stops(app.IsAway(), true, "is session interrupted, app is paused", verboseLog) ||
           Stops(app.IsShowingAd(), true, "is session interrupted, is showing ad", verboseLog) ||
           (!allowModalUi &&
            Stops(The<ModalService>().HasAnyModalUi(), true, "is session interrupted, has modal", verboseLog));
}

bool IsUserOnGameplay(GameplayQuery query) {
    const GameContext& game = Game();
    const bool log = query.VerboseLog;
    if (Stops(game.Has<MapDataRecord>(), false, "is user on gameplay, has MapData", log)) return false;
    // On a map any modal interrupts play, whatever the query allows.
    if (IsSessionInterrupted(false, log)) return false;
    if (Stops(game.Has<MapPopulated>(), false, "is user on gameplay, is map populated", log)) return false;
    if (!query.AllowTutorialUsage &&
        (Stops(game.Has<ActiveTutorial>(), true, "is user on gameplay, tutorial is active", log) ||
         Stops(game.Has<CompassTutorialActive>(), true, "is user on gameplay, is on compass tutorial", log))) {
        return false;
    }
    // The booster is checked last, and not at all if the query allows one, so it is then never
    // logged as a reason.
    return query.AllowBoosterUsage ||
           !Stops(game.Has<ActiveBooster>(), true, "is user on gameplay, has active booster", log);
}

bool IsUserOnMainMenu(bool verboseLog) {
    // Modals are allowed here: a popup over the main menu does not end the player's time on it.
    return !Game().Has<MapDataRecord>() && !IsSessionInterrupted(true, verboseLog);
}

bool IsUserOnGamePlayOrMainMenu(GameplayQuery query) { return IsUserOnMainMenu() || IsUserOnGameplay(query); }

GameSessionFeature::GameSessionFeature() : Feature("GameSessionFeature") {
    // The day system does nothing until this one has set DayPlayedHistory.
    Add<InitializeGameSessionsUserdataSystem>();
    Add<UpdateDayPlayedHistoryOnNewDaySystem>();
    Add<UpdateSessionSecondPassedSystem>();
}
