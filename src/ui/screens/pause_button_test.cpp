/*
 * Taps a pause button on a test screen that knows a plain menu and one for the game Park, and
 * checks which of them opens.
 */
#include "ui/screens/pause_button.h"

#include "app/systems/game_records.h"
#include "app/systems/round_records.h"
#include "ui/test_screen.h"

namespace {

constexpr const char* Templates = R"(
screen MainMenu
screen "Park MainMenu"
)";

struct Pausing : TestScreen {
    Pausing() : TestScreen(Templates, [](Interface& interface) { interface.AddClass<PauseButton>(); }) {
        CreateView("PauseButton");
        Frame();
    }
};

TEST_F(Pausing, OpensTheMenuOfTheGameThatIsPlayed) {
    // The game must be active before the tap, since the button reads its name only then.
    contexts.App.Create(GameRecord{.GameName = "Park"}, ActiveGame{});
    Tap("PauseButton");
    EXPECT_TRUE(contexts.GameState.Has<Pause>());
    Wait(1);
    EXPECT_EQ(Seen(), "Park MainMenu PauseButton");
}

TEST_F(Pausing, OpensThePlainMenuWhereNoGameIs) {
    Tap("PauseButton");
    Wait(1);
    EXPECT_EQ(Seen(), "MainMenu PauseButton");
}

}  // namespace
