/*
 * A new MapWon record first updates the badge and then starts a coroutine for the visible part.
 * Celebrate waits for the animation, pauses for the configured delay, and then creates the
 * completion popup and, if the mode has one, the reward popup. It is given the scope of the map's
 * life, and its task is forgotten, so OnMapWon does not wait for it.
 */
#include "game/level/flow/celebration.h"

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "game/economy/rewards/rewards.h"
#include "game/level/flow/level_end_animation.h"
#include "game/level/hud/hud_config.h"
#include "game/level/navigation/home_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/side_hunt.h"
#include "game/model/config/daily_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

// The count must be equal, not just high enough: with a requirement of 3 this holds at 3 completed
// worlds and no longer at 4.
bool HasJustUnlockedDailies() {
    return !Game().Has<DailyEventSeen>() &&
           CompletedWorldsCount(ProgressionType::Default) == Config<DailyConfig>().DailyUnlockMapsCountRequirement;
}

Task<> PlayLevelEnd(Scope&, std::string animation) {
    // The answer is shared with the view, and the coroutine stays suspended until it has been
    // given.
    const auto end = std::make_shared<Answer<bool>>();
    CreateView(std::move(animation), OnCanvas{CanvasType::Game}, TaskCompletionSource{end});
    co_await end->Asked();
}

// The reward comes first: it lies over the popup that leads on.
Task<> Celebrate(Scope& map, const GameModeData& mode, bool unlockedNewContent) {
    if (!mode.LevelEndAnimationRes.empty()) co_await PlayLevelEnd(map, mode.LevelEndAnimationRes);
    // By now the animation has played, so a mode can have one without popups. The reward popup is
    // skipped here as well.
    if (!mode.ShowMapCompletePopup) co_return;
    co_await Seconds(Config<HudConfig>().PopupAreaCompleteOpenDelay, Time::Real);
    TapticFeedback(ImpactFeedback::Medium);
    CreateGamePopup(MapCompletePopup(mode, unlockedNewContent, RunningSideHunt() != nullptr));
    if (HasReward(mode)) CreateGamePopup("GameModeRewardPopup");
}

void OnMapWon(GameEntity report) {
    const MapWon won = report.Get<MapWon>();
    // This comes before the check of the mode, so the badge is set even without a current mode.
    if (won.UnlockedNewContent || HasJustUnlockedDailies()) Game().Set<MainMenuNotificationEnabled>(true);
    const GameModeData* mode = GetCurrentMode();
    if (!mode) return;
    Celebrate(MapLife(), *mode, won.UnlockedNewContent).Forget();
}

}  // namespace

CelebrateMapSystem::CelebrateMapSystem() : Reactive(Added<MapWon>(), OnMapWon) {}
