/*
 * Decides how a map is left and on which tab the home screen opens. LeaveMap runs its callback at
 * once or hands it to a popup that asks first. GoBackHome without arguments describes the current
 * map in a HomeTarget, takes the tab from GetTabFromPlayingMode and passes both to the overload,
 * which creates the HomeRequest.
 */
#include "game/level/navigation/going_home.h"

#include "ecs/contexts.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/side_hunt.h"
#include "game/model/events/event_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

void GoBackHome() {
    HomeTarget target;
    if (const MapData* map = CurrentMap()) {
        const GameMode mode = ModeOf(*map).Type;
        target = {.Progression = ProgressionTypeOrDefault(mode), .Mode = mode, .Map = map};
    }
    if (const auto* event = Game().Find<PlayableTimeLimitedEvent>()) target.EventId = event->Value->Id;
    GoBackHome(GetTabFromPlayingMode(), std::move(target));
}

void GoBackHome(UiTab tab, HomeTarget target) {
    GameContext& game = Game();
    game.Set<MainMenuNotificationEnabled>(false);
    game.Create(HomeRequest{tab, std::move(target)});
}

void LeaveMap(std::function<void()> leave) {
    const GameModeData* mode = GetCurrentMode();
    const SideHunt* hunt = RunningSideHunt();
    // A mode that wants confirmation takes precedence over a running hunt, whose popup is used
    // only if the mode does not ask.
    const std::string question = mode && mode->ConfirmQuit ? "HomeConfirmPopup" : hunt ? hunt->HomeConfirmPopup : "";
    if (question.empty()) return leave();
    CreateGamePopup(question, WayHome{std::move(leave)});
}

// The first rule that applies wins, so a mode's own HomeTab overrides everything that is derived
// from its kind. Challenges try Activities, then Daily, then Challenges, and end at Home if none
// of these is there.
UiTab GetTabFromPlayingMode() {
    const MapData* map = CurrentMap();
    if (!map) return UiTab::Home;
    const GameMode mode = ModeOf(*map).Type;
    if (const std::optional<UiTab> own = RulesOfMode(mode).HomeTab) return *own;
    if (IsTimeLimitedEvent(mode)) return UiTab::Events;
    if (!IsChallenge(mode)) {
        const bool isOfEvent = !PlaceOnProgressions(mode).Mode && Game().Has<PlayableTimeLimitedEvent>();
        return isOfEvent && mode != GameMode::Adventure ? UiTab::Events : UiTab::Home;
    }
    if (IsTabAvailable(UiTab::Activities)) return UiTab::Activities;
    if (Game().Has<DailyEventMonthDataRecord>()) return UiTab::Daily;
    return IsTabAvailable(UiTab::Challenges) ? UiTab::Challenges : UiTab::Home;
}
