/*
 * Checks that the chosen palette survives in the store and that configuration values follow it.
 * The fixture supplies the interface and store that the theme functions reach through The<>.
 */
#include "ui/themes/themes.h"

#include "base/records/fields.h"
#include "base/records/json.h"
#include "engine/canvas/tree/theme.h"
#include "engine/store/store.h"
#include "ui/test_screen.h"
#include "ui/themes/theme_config.h"

struct Themes : TestScreen {
    Themes() : TestScreen("popup Notice \"Hello\"\n") {}
    static std::string Current() { return The<Interface>().CurrentTheme().Palette(); }
};

TEST_F(Themes, TheChosenOneIsKept) {
    UseSavedTheme();
    EXPECT_EQ(Current(), "Default");
    ChooseTheme("Dark");
    UseSavedTheme();
    EXPECT_EQ(Current(), "Dark");
    // Written past ChooseTheme, which would have replaced the unknown id before saving it.
    The<Store>().SetText("Fendral.Theme.Id", "Pink");  // a theme that this version lacks
    UseSavedTheme();
    EXPECT_EQ(Current(), "Default");
    EXPECT_EQ(The<Store>().GetText("Fendral.Theme.Id"), "Default");
}

TEST_F(Themes, ValuesFollowTheTheme) {
    ThemeConfig config;
    Problems problems;
    // The misspelt "papper" must be reported, since FromText refuses a name that the theme lacks.
    ReadJson(R"({"CameraBackgroundColor": "sky", "AsyncLoadingFadeInDuration": "popupIn",
                 "BannerBackgroundColor": "papper"})",
             config, problems, {.File = "Theme.json"});
    EXPECT_NE(problems.Text().find("\"papper\""), std::string::npos);
    // Taken once before the switches, so the loop also relies on this reference showing the new
    // palette after each ChooseTheme.
    const Theme& theme = The<Interface>().CurrentTheme();
    for (const char* id : {"Default", "Dark"}) {
        ChooseTheme(id);
        EXPECT_EQ(Color(config.CameraBackgroundColor), theme.ColorOf("sky")) << id;
    }
    EXPECT_EQ(config.AsyncLoadingFadeInDuration, 0.36f);
}
