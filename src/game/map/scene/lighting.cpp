/*
 * Replaces the directional light at the start of a game: the old one is removed first, even if the
 * settings ask for no new one.
 */
#include "game/map/scene/lighting.h"

#include "app/config/config.h"
#include "app/systems/game_records.h"
#include "base/core/log.h"
#include "engine/scene/templates.h"
#include "game/map/scene/scene_config.h"
#include "ui/views/create_view.h"

static const Logger logger{"Lighting"};

void ApplyLightingConfigSystem::Initialise(GameContext& game, const AppContext& app) {
    if (game.Has<DirectionalLight>()) {
        const GameEntity before = game.Holder<DirectionalLight>();
        before.Set<Destroyed>(true);
        // The destroyed entity exists until cleanup, and DirectionalLight is unique, so the mark
        // has to go before a new light takes it.
        before.Set<DirectionalLight>(false);
    }
    if (!Config<LightingConfig>().UseDirectionalLight) return;
    const std::string light = app.Holder<ActiveGame>().Get<GameRecord>().GameName + " Directional Light";
    // The game then runs without a directional light.
    if (!The<Templates>().Has(light)) return logger.Error("UseDirectionalLight needs things/{}.json", light);
    CreateView(light, DirectionalLight{});
}
