/*
 * Plays scripted touches through the real Input and InputSystem, and compares the records of each
 * frame with an expected text. Each case is a list of frames, and a bar in the text separates one
 * frame from the next.
 */
#include "game/map/taps/input_system.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "base/core/clock.h"
#include "engine/input/input.h"
#include "game/map/input_records.h"
#include "game/map/taps/taps_config.h"

namespace {

// Y is the same for each step, so distances are differences in X alone.
struct Step {
    enum What { Down, Move, Up, Cancel } Does;
    int Finger;
    float X = 100;
};

// Writes the frame's records in entity order. Moves and lifts show their delta, the others a
// position.
std::string Told(GameContext& game) {
    std::string told;
    for (const GameEntity touch : game.Entities()) {
        if (const InputDown* down = touch.Find<InputDown>()) told += fmt::format("down {} ", down->Position.X);
        if (const InputMove* move = touch.Find<InputMove>()) told += fmt::format("moved {} ", move->MoveDelta.X);
        if (const InputUp* up = touch.Find<InputUp>()) told += fmt::format("up {} ", up->MoveDelta.X);
        if (const InputClick* click = touch.Find<InputClick>()) told += fmt::format("click {} ", click->Position.X);
        if (const InputSwipe* swipe = touch.Find<InputSwipe>()) told += fmt::format("swipe {} ", swipe->EndPosition.X);
    }
    return told;
}

}  // namespace

TEST(InputSystem, FollowsOneFinger) {
    const TapsConfig config{.InputMaxClickDuration = 0.3f, .InputMaxSwipeDuration = 0.5f, .InputMinSwipeDistance = 100};
    const Provide<const TapsConfig> here{config};
    using enum Step::What;
    struct Case {
        const char* Name;
        std::vector<std::vector<Step>> Frames;  // a tenth of a second each
        std::string Told;
    };
    // In the swipe, the lift adds 201 - 160 = 41, and the whole way of 101 just exceeds the
    // minimum of 100. When the second finger is lifted at 310, the delta is 210, because the first
    // finger's last position is still 100, and the rest of the first finger's movement goes
    // unheard.
    const Case cases[] = {
        {"a tap", {{{Down, 0}}, {{Up, 0}}}, "down 100 | up 0 click 100 "},
        {"a tap between two frames", {{{Down, 0}, {Up, 0}}, {}}, "down 100 | up 0 click 100 "},
        {"held as long as a click may be", {{{Down, 0}}, {}, {}, {{Up, 0}}}, "down 100 | | | up 0 click 100 "},
        {"held longer", {{{Down, 0}}, {}, {}, {}, {{Up, 0}}}, "down 100 | | | | up 0 "},
        {"lifted elsewhere", {{{Down, 0}}, {{Move, 0, 115}}, {{Up, 0, 120}}}, "down 100 | moved 15 | up 5 "},
        {"a swipe", {{{Down, 0}}, {{Move, 0, 160}}, {{Up, 0, 201}}}, "down 100 | moved 60 | up 41 swipe 201 "},
        {"a second finger changes nothing until one is lifted",
         {{{Down, 0}}, {{Down, 1, 300}}, {{Move, 1, 310}}, {{Up, 1, 310}}, {{Move, 0, 130}}, {{Up, 0, 130}}},
         "down 100 | | | up 210 swipe 310 | | "},
        {"a cancelled one frees the place",
         {{{Down, 0}}, {{Cancel, 0}}, {{Down, 1}}, {{Up, 1}}},
         "down 100 | | down 100 | up 0 click 100 "},
    };
    for (const Case& c : cases) {
        // Fresh objects for each case, so that no open gesture or earlier position carries over.
        Contexts contexts;
        Clock clock;
        Input input;
        InputSystem system;
        std::string told;
        for (const std::vector<Step>& frame : c.Frames) {
            for (const Step& step : frame) {
                if (step.Does == Down) input.Press(step.Finger, {step.X, 50});
                if (step.Does == Move) input.Move(step.Finger, {step.X, 50});
                if (step.Does == Up) input.Release(step.Finger, {step.X, 50});
                if (step.Does == Cancel) input.Cancel(step.Finger);
            }
            // Slightly less than a tenth, so that rounding cannot push three frames over the click
            // limit of 0.3.
            clock.Advance(0.1 - 1e-9);
            input.TakeSnapshot();
            system.Execute(contexts.Game, input, clock);
            // The bar is left out while the text is empty, so each case must begin with a frame
            // that produces a record.
            told += (told.empty() ? "" : "| ") + Told(contexts.Game);
            // Without this, the records of one frame would be told again in the next.
            contexts.Game.CleanUp();
        }
        EXPECT_EQ(told, c.Told) << c.Name;
        // Each case ends with its gesture closed, so the finger must have been given up.
        EXPECT_FALSE(contexts.Game.Has<InputCurrentFingerId>()) << c.Name;
    }
}
