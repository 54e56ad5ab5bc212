#include "ui/test_screen.h"

namespace {

struct Modals : TestScreen {
    Modals()
        : TestScreen(R"(
popup Question "Really?"
  button "Yes" -> Close
popup Notice "So it is"
screen Menu
  button "Out" -> Close
)") {}
};

}  // namespace

TEST_F(Modals, TheNewestCoversTheOthersUntilItGoes) {
    const GameEntity first = CreateGamePopup("Question"), second = CreateGamePopup("Notice");
    Frames();
    EXPECT_EQ(Seen(), "Notice");
    second.Set<Destroyed>(true);
    Frames();
    EXPECT_EQ(Seen(), "Question");
    PressBack();
    Seconds(1);
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(first);
}
