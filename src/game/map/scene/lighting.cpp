#include "game/map/scene/lighting.h"

#include "app/config/config.h"
#include "app/systems/game_records.h"
#include "game/map/scene/scene_config.h"
#include "ui/views/create_view.h"

void ApplyLightingConfigSystem::Initialise(GameContext& game, const AppContext& app) {
    if (game.Has<DirectionalLight>()) {
        const GameEntity before = game.Holder<DirectionalLight>();
        before.Set<Destroyed>(true);
        before.Set<DirectionalLight>(false);
    }
    if (!Config<LightingConfig>().UseDirectionalLight) return;
    const std::string& name = app.Holder<ActiveGame>().Get<GameRecord>().GameName;
    CreateView(name + " Directional Light", DirectionalLight{});
}
