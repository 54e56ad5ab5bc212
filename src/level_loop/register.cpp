/*
 * Hands the level loop's configs, views, state print and debug page to the registry. The print and
 * the page are passed as functions, so they read the game's state when they are called and not at
 * registration. Both have to cope with a game that has no level yet.
 */
#include "level_loop/register.h"

#include <nlohmann/json.hpp>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "ecs/value_of.h"
#include "level_loop/bottom_ui.h"
#include "level_loop/current_level_view.h"
#include "level_loop/emoji_views.h"
#include "level_loop/level_complete_particles_view.h"
#include "level_loop/level_config.h"
#include "level_loop/level_service.h"
#include "level_loop/level_user_data.h"
#include "level_loop/level_video_buttons.h"
#include "level_loop/restart_button.h"
#include "services/ads/ad_service.h"

static std::string PrintLevel() {
    const GameContext& game = Game();
    // The metadata read further down needs this record, so without it the print is an empty
    // object.
    if (!game.Has<CurrentLevelMetaData>()) return "{}";
    const GameStateContext& state = The<GameStateContext>();
    // The ordered kind of JSON object keeps the keys in the order written here; the default kind
    // would sort them.
    return nlohmann::ordered_json{
        {"game", ActiveGameName()},
        {"level", LevelService::CompletedLevels()},
        {"content", LevelService::CurrentLevel()},
        {"highest", LevelService::HighestLevel()},
        {"reused", game.Has<LevelReused>()},
        {"complete", game.Has<LevelComplete>()},
        {"failed", game.Has<LevelFailed>()},
        {"result", ValueOf<LevelEndResult>()},
        {"fails", LevelService::MetaData().Fails},
        {"retries", LevelService::MetaData().Retries},
        {"hint", game.Has<LevelHint>()},
        {"adsBlocked", The<AdService>().AreAdsBlocked()},
        {"starts", state.Get<TotalLevelStarts>().Value},
        {"completes", state.Get<TotalLevelCompletes>().Value},
    }
        .dump();
}

static DebugPage LevelCheats() {
    // Outside of a running level the page is empty, so no cheat can act on a level that is not
    // there.
    if (!LevelService::IsRunning()) return {"Levels", {}};
    return {"Levels",
            {
                {.Name = "PreviousLevel", .Run = LevelService::StartPreviousLevel},
                {.Name = "NextLevel", .Run = LevelService::StartNextLevel},
                {.Name = "LevelComplete", .Run = [] { Game().Set<LevelComplete>(true); }, .ClosesPanel = true},
                {.Name = "LevelFail", .Run = [] { Game().Set<LevelFailed>(true); }, .ClosesPanel = true},
                {.Name = "Level",
                 .Value = {[] { return LevelService::IsRunning() ? LevelService::CompletedLevels() + 1 : 0; },
                           [](int shown) { LevelService::StartLevel(std::max(shown, 1) - 1); }}},
            }};
}

void RegisterLevelLoop(Registry& registry) {
    registry.AddConfig<LevelConfig>("Level");
    registry.AddConfig<LevelKeyedAssetsCatalog>("Level");
    registry.AddThing<LevelCompleteParticlesView, LevelCompleteParticlesView::Settings>("LevelCompleteParticlesView");
    registry.AddView<BottomUiView>();
    registry.AddView<CurrentLevelView>();
    registry.AddView<FailEmojiView>();
    registry.AddView<LevelHintView>();
    registry.AddView<LevelSkipView>();
    registry.AddView<RestartButton>();
    registry.AddView<SuccessEmojiView>();
    registry.AddView<UiBottomUiButton>();
    registry.AddPrint("level", PrintLevel);
    registry.AddDebugPage(LevelCheats);
}
