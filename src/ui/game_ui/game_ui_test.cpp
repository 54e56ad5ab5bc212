/*
 * Checks when the HUD makes way: both views for a popup, just Bar for a DefaultGameUiBlocker.
 */
#include "ui/test_screen.h"

namespace {

class Hud : public GameUiView {};
class Bar : public DefaultGameUiView {};

struct GameUi : TestScreen {
    GameUi()
        : TestScreen("stack Hud\nstack Bar\npopup A\npopup B\n", [](Interface& interface) {
              interface.AddClass<Hud>();
              interface.AddClass<Bar>();
          }) {
        CreateView("Hud");
        CreateView("Bar");
        Frame();
    }
};

TEST_F(GameUi, MakesRoomForPopupsAndBlockers) {
    EXPECT_EQ(Seen(), "Bar Hud");
    const GameEntity first = CreateGamePopup("A");
    Frame();
    EXPECT_EQ(Seen(), "A");
    const GameEntity second = CreateGamePopup("B");
    // B is still open when A goes, so the HUD must stay hidden.
    first.Set<Destroyed>(true);
    Wait(0.5);
    EXPECT_EQ(Seen(), "B");
    // An ignored popup stays open but no longer blocks, so the HUD returns beside it.
    second.Set<GameUiIgnoreModal>(true);
    Frame();
    EXPECT_EQ(Seen(), "B Bar Hud");
    second.Set<Destroyed>(true);

    std::optional<DefaultGameUiBlocker> blocker(std::in_place);
    Frame();
    EXPECT_EQ(Seen(), "Hud");
    blocker.reset();
    Frame();
    EXPECT_EQ(Seen(), "Bar Hud");
}

}  // namespace
