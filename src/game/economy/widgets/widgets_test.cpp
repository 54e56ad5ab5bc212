/*
 * Checks the hint that makes a button jump and the texts of reward rows. The fixture registers the
 * widgets on the test's interface, so that its small screen can nest the highlight in a button.
 * The hint is driven by replacing the time record by hand, not by waiting half a minute, and the
 * reward texts are read straight from RowOf.
 */
#include "game/economy/widgets/register.h"

#include "app/startup/registry.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "ui/test_screen.h"
#include "ui/texts/localization.h"

class WidgetsTest : public TestScreen {
protected:
    WidgetsTest()
        : TestScreen(
              "screen Hints\n"
              "  button Hint \"Hint\"\n"
              "    HighlightWhenUncollectedItems\n",
              [](Interface& interface) {
                  Registry registry({.Views = &interface});
                  RegisterWidgets(registry);
              }) {}
};

TEST_F(WidgetsTest, AButtonJumpsWhenNothingWasFoundForAWhile) {
    CreateGameScreen("Hints");
    Wait(1);
    const Widget hint = The<Interface>().OpenViews().front()->Root().Find("Hint");
    struct Case {
        const char* name;
        float secondsSinceFind;
        bool isFound, jumps;
    };
    // The cases build on each other and must stay in this order. The jump at 31 sets the mark, so
    // 60 is too early and 62 is not. The find then resets the mark to zero, and 31 is enough
    // again.
    const Case cases[] = {
        {"the player is looking", 29, false, false}, {"for half a minute", 31, false, true},
        {"it has just jumped", 60, false, false},    {"and again", 62, false, true},
        {"something was found", 1, true, false},     {"which counts anew", 31, false, true},
    };
    for (const Case& c : cases) {
        contexts.Game.Replace(TimeSinceLastCollectedItem{c.secondsSinceFind});
        if (c.isFound) contexts.Game.Create(Collected{});
        // Short enough to catch the button in the air. The longer wait below outlasts the 1.5
        // seconds of the jump and the 0.5 of the shine, so the next case starts from rest.
        Wait(0.2);
        EXPECT_EQ(hint.Shift().Y > 1, c.jumps) << c.name;
        Wait(2.5);
        EXPECT_EQ(hint.Shift(), Vec2{}) << c.name;
    }
}

TEST_F(WidgetsTest, ARewardShowsHowManyThingsOrDaysItHolds) {
    // The day texts are localized, so RowOf needs this service even though no screen is opened.
    const Provided<LocalizationService> texts;
    AllMapsAccessRewardData pass;
    pass.AllMapsAccessData.Id = "all_maps";
    RewardDataVariant variant;
    // The variant wraps the pass and must be counted in days like it, while the booster keeps the
    // plain "×3".
    variant.OriginalReward = {"pass", &pass};
    BoosterRewardData booster;
    const std::tuple<const RewardData*, int, const char*> cases[] = {
        {&booster, 3, "×3"}, {&pass, 7, "7 days"}, {&pass, 1, "1 day"}, {&variant, 3, "3 days"}};
    for (const auto& [kind, amount, text] : cases) {
        EXPECT_EQ(RowOf(ProductReward{.RewardData = {"kind", kind}, .Amount = {amount}}).Amount, text);
    }
}
