/*
 * Starts the same game twice with the light switched on and once with it off, and counts the
 * entities left after each cleanup.
 */
#include "game/map/scene/lighting.h"

#include "app/systems/game_records.h"
#include "base/records/problems.h"
#include "engine/scene/templates.h"
#include "game/map/scene/scene_config.h"
#include "ui/views/view_records.h"

#include <gtest/gtest.h>

TEST(Lighting, AGameThatBeginsAgainHasOneSunOrNone) {
    Contexts contexts;
    contexts.App.Create(GameRecord{.GameName = "Park"}, ActiveGame{});
    LightingConfig config{.UseDirectionalLight = true};
    const Provide<const LightingConfig> here{config};
    Provided<Templates> templates;
    Problems problems;
    templates.Add("Park Directional Light", "{}", "", problems);
    GameContext& game = contexts.Game;
    for (int round = 0; round < 2; ++round) {
        ApplyLightingConfigSystem().Initialise(game, contexts.App);
        game.CleanUp();
        // In the second round this shows that the old light is gone and not joined by another.
        EXPECT_EQ(game.Entities().size(), 1);
        EXPECT_EQ(game.Holder<DirectionalLight>().Get<Asset>().Value, "Park Directional Light");
    }
    // The light of the second round still exists here, so this start has to remove it without
    // making a new one.
    config.UseDirectionalLight = false;
    ApplyLightingConfigSystem().Initialise(game, contexts.App);
    game.CleanUp();
    EXPECT_TRUE(game.Entities().empty());
}
