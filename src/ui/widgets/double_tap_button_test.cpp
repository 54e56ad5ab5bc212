/*
 * Taps the same button twice at various intervals and checks which signals UIDoubleTapButton
 * raises, noting 1 for a single tap and 2 for a double.
 */
#include "ui/widgets/double_tap_button.h"

#include "ui/test_screen.h"

struct DoubleTaps : TestScreen {
    DoubleTaps() : TestScreen("popup Offer \"Offer\"\n  button Go \"Go\"\n") {
        CreateGamePopup("Offer");
        Wait(1);
    }
};

TEST_F(DoubleTaps, AreToldFromSingleOnes) {
    const Widget go = (*The<Interface>().OpenViews().front())["Go"];
    UIDoubleTapButton taps(go);
    std::string heard;
    Scope life{"test"};
    taps.OnSingle.Connect(life, [&] { heard += "1"; });
    taps.OnDouble.Connect(life, [&] { heard += "2"; });
    struct Case {
        double MaxInterval, Between;
        const char* Heard;
    };
    // With 0.3 allowed, a second tap after 0.1 makes one double and one after 0.5 a second single;
    // with 0 both are single.
    const Case cases[] = {{0.3, 0.1, "2"}, {0.3, 0.5, "11"}, {0, 0.1, "11"}};
    for (const Case& c : cases) {
        taps.MaxInterval = c.MaxInterval;
        heard.clear();
        for (int tap = 0; tap < 2; ++tap) {
            Tap("Go");
            Wait(c.Between);
        }
        Wait(1);
        EXPECT_EQ(heard, c.Heard) << c.MaxInterval << ", " << c.Between;
    }
}
