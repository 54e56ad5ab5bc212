/*
 * Tests the panel by key, touch and tap, and the merging of its pages, with options that read and
 * write a Tester. Two makers share the name Player, one yields a page that may be empty, and one
 * fails, so both tests also pass through those cases of DebugPanel::Pages.
 */
#include "ui/debug/debug_panel.h"

#include "ui/test_screen.h"

namespace {

struct Tester {
    int Coins = 5, Pressed = 0;
    bool Flies = false, IsRich = false;
};

DebugPage Actions() {
    return {"Player",
            {
                {.Name = "Jump", .Run = [] { ++The<Tester>().Pressed; }},
                {.Name = "Look", .Run = [] { ++The<Tester>().Pressed; }, .ClosesPanel = true},
                {.Name = "Fall", .Run = [] { Fail("the ground is too near"); }},
            }};
}
DebugPage Values() {
    return {
        "Player",
        {
            {.Name = "Coins", .Value = {[] { return The<Tester>().Coins; }, [](int c) { The<Tester>().Coins = c; }}},
            {.Name = "Flies", .Value = {[] { return The<Tester>().Flies; }, [](bool f) { The<Tester>().Flies = f; }}},
        }};
}
DebugPage OfTheRich() {
    DebugPage page{"Palace"};
    if (The<Tester>().IsRich) page.Options.push_back({.Name = "Size", .Value = [] { return "large"; }});
    return page;
}
DebugPage Broken() { Fail("no such service"); }

class DebugPanelTest : public TestScreen {
protected:
    DebugPanelTest() : TestScreen("", AddDebugPanelView) {
        systems.Add<DebugPanel>(std::vector<DebugPageMaker>{Broken, Actions, OfTheRich, Values});
    }
    void PressF1() {
        The<Input>().KeyDown("F1");
        The<Input>().KeyUp("F1");
        Frame();
        Frame();
    }

    Tester tester;
    // The options reach the tester through The, as their functions capture nothing. Declared after
    // tester, this is destroyed before it.
    Provide<Tester> testerHere{tester};
};

}  // namespace

TEST_F(DebugPanelTest, IsUsedByHand) {
    PressF1();
    EXPECT_EQ(Seen(), "DebugPanel");
    Tap("Jump");
    Tap("Flies");
    EXPECT_EQ(tester.Pressed, 1);
    EXPECT_TRUE(tester.Flies);

    // The first field holds the coins.
    Tap("Enter");
    // Coins is 5, so one Backspace empties the field; without it the typed 42 would join the 5.
    The<Input>().KeyDown("Backspace");
    The<Input>().Type("42");
    Frame();
    The<Input>().KeyDown("Return");
    Frame();
    Frame();
    EXPECT_EQ(tester.Coins, 42);
    View& panel = *The<Interface>().OpenViews().front();
    // Fall throws, which the view catches, so the panel must still be on.
    Tap("Fall");
    EXPECT_TRUE(panel.IsOn());

    Tap("Look");
    EXPECT_EQ(tester.Pressed, 2);
    EXPECT_EQ(Seen(), "");

    for (const int finger : {0, 1, 2}) The<Input>().Press(finger, {100, 1800});
    // The hold is 0.9 seconds here, short of the 1 second needed, and 1.1 after the next wait.
    Wait(0.9);
    EXPECT_EQ(Seen(), "") << "somebody plays with three fingers";
    Wait(0.2);
    EXPECT_EQ(Seen(), "DebugPanel");
    for (const int finger : {0, 1, 2}) The<Input>().Release(finger, {100, 1800});
    Frame();
    PressBack();
    EXPECT_EQ(Seen(), "");
}

TEST_F(DebugPanelTest, PagesAreThoseOfTheMoment) {
    const auto names = [] {
        std::string all;
        for (const DebugPage& page : The<DebugPanel>().Pages()) {
            all += page.Name + ":";
            for (const DebugOption& option : page.Options) all += " " + option.Name;
            all += "; ";
        }
        return all;
    };
    // Broken is skipped, the empty Palace is dropped, and Coins and Flies join the first Player
    // page.
    EXPECT_EQ(names(), "Player: Jump Look Fall Coins Flies; ");
    tester.IsRich = true;
    EXPECT_EQ(names(), "Player: Jump Look Fall Coins Flies; Palace: Size; ");
}
