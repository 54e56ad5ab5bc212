#include "game/economy/widgets/register.h"

#include "app/startup/registry.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "ui/test_screen.h"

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
    const Case cases[] = {
        {"the player is looking", 29, false, false}, {"for half a minute", 31, false, true},
        {"it has just jumped", 60, false, false},    {"and again", 62, false, true},
        {"something was found", 1, true, false},     {"which counts anew", 31, false, true},
    };
    for (const Case& c : cases) {
        contexts.Game.Replace(TimeSinceLastCollectedItem{c.secondsSinceFind});
        if (c.isFound) contexts.Game.Create(Collected{});
        Wait(0.2);
        EXPECT_EQ(hint.Shift().Y > 1, c.jumps) << c.name;
        Wait(2.5);
        EXPECT_EQ(hint.Shift(), Vec2{}) << c.name;
    }
}
