/*
 * Runs popups through AssetReplacementSystem and checks, by the template name of the view, which
 * asset each one ends up with. Each case sets the active replacements, initialises a fresh system
 * and puts it ahead of the other systems in the engine's step, so that an entity's Asset can be
 * replaced before its view is made.
 */
#include "ui/views/asset_replacement.h"

#include "base/core/log.h"
#include "ui/test_screen.h"

namespace {

struct AssetReplacementTest : TestScreen {
    AssetReplacementTest() : TestScreen("popup Plain @a\npopup Snowy @a\npopup Sponsored @a\npopup Other @a\n") {}

    // The template from which the view of an entity with this asset is made.
    std::string Shown(const std::string& asset) {
        const GameEntity popup = CreateGamePopup(asset);
        Frame();
        std::string name(ViewOf<UiView>(popup)->TemplateName());
        popup.Set<Destroyed>(true);
        Frame();
        return name;
    }
};

}  // namespace

TEST_F(AssetReplacementTest, ActiveSetsDressTheGameAnew) {
    AssetReplacementMainConfig config;
    Provide<const AssetReplacementMainConfig> here{config};
    config.AssetReplacementConfigs["xmas"].ReplacementResources["Plain"] = {"Snowy"};
    config.AssetReplacementConfigs["sponsora"].ReplacementResources["Plain"] = {"Sponsored"};
    config.AssetReplacementConfigs["sponsora"].ReplacementResources["Other"] = {"Sponsored"};
    struct Case {
        const char* active;
        std::string plain, other;
        int errors;
    };
    // Names match regardless of case and spaces: " Sponsor A" finds "sponsora". In the third row
    // both sets replace Plain, which gives Snowy and one error; in the last, easter has no entry
    // in the config.
    const Case cases[] = {
        {"", "Plain", "Other", 0},
        {"XMAS", "Snowy", "Other", 0},
        {" Xmas, Sponsor A", "Snowy", "Sponsored", 1},  // the first one wins
        {"easter,sponsora", "Sponsored", "Sponsored", 1},
    };
    for (const Case& c : cases) {
        config.ActiveAssetReplacements = c.active;
        int errors = 0;
        const LogWatch watch([&](const LogLine& line) { errors += line.Level == LogLevel::Error; });
        AssetReplacementSystem replacing;
        replacing.Initialise();
        engine.AppStep = [&] {
            replacing.Execute();
            systems.Execute();
            systems.Cleanup();
        };
        EXPECT_EQ(Shown("Plain"), c.plain) << c.active;
        EXPECT_EQ(Shown("Other"), c.other) << c.active;
        EXPECT_EQ(errors, c.errors) << c.active;
    }
    // The step refers to replacing, which ended with the loop.
    engine.AppStep = {};
}
