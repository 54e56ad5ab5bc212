/*
 * Feeds events to Input and compares what each frame reports. Frame takes a snapshot and returns
 * its touches, so the order of events and calls to Frame is what a test describes. The tables
 * cover phases and the slip distance; the other tests follow the pointer, the keys and the
 * emulated second finger through several frames.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

#include "engine/input/mouse_fingers.h"

namespace {

using enum TouchPhase;

// The part of a Touch that the tests compare; IsTap is left out. A Delta that a table omits is
// zero.
struct Shown {
    int Id;
    TouchPhase Phase;
    Vec2 Position, Delta;
    friend bool operator==(const Shown&, const Shown&) = default;
    friend std::ostream& operator<<(std::ostream& out, const Shown& s) {
        // The phase is cast because a scoped enum has no output operator of its own.
        return out << s.Id << ": phase " << int(s.Phase) << " at " << s.Position.X << "," << s.Position.Y << " by "
                   << s.Delta.X << "," << s.Delta.Y;
    }
};

// Each call moves on by one frame. The touches are copied because the next snapshot refills the
// list that Touches() refers to.
std::vector<Shown> Frame(Input& input) {
    input.TakeSnapshot();
    std::vector<Shown> shown;
    for (const Touch& touch : input.Touches()) shown.push_back({touch.Id, touch.Phase, touch.Position, touch.Delta});
    return shown;
}

TEST(InputTest, EachTouchShowsOnePhasePerFrame) {
    struct Case {
        const char* name;
        std::function<void(Input&)> happens;
        std::vector<std::vector<Shown>> frames;
    };
    const Case cases[] = {
        {"a tap between two frames",
         [](Input& in) {
             in.Press(0, {5, 5});
             // One pixel from the start is below the slip distance of 10, so the touch ends where
             // it began.
             in.Release(0, {6, 5});
         },
         {{{0, Began, {5, 5}}}, {{0, Ended, {5, 5}}}, {}}},
        {"moves before the first frame count after it",
         [](Input& in) {
             // A first frame shows the start even if the finger has moved on. The whole way of 40,
             // 40 follows in the second.
             in.Press(0, {5, 5});
             in.Move(0, {45, 5});
             in.Move(0, {45, 45});
         },
         {{{0, Began, {5, 5}}}, {{0, Moved, {45, 45}, {40, 40}}}, {{0, Stationary, {45, 45}}}}},
        {"a flick between two frames",
         [](Input& in) {
             in.Press(0, {5, 5});
             // Three frames are needed to show this, because the drag has to move before it ends.
             in.Release(0, {45, 5});
         },
         {{{0, Began, {5, 5}}}, {{0, Moved, {45, 5}, {40, 0}}}, {{0, Ended, {45, 5}}}, {}}},
        {"two taps of one finger follow each other",
         [](Input& in) {
             in.Press(0, {1, 1});
             in.Release(0, {1, 1});
             // The second contact has the same finger, so it waits until the first has been
             // reported as ended.
             in.Press(0, {2, 2});
             in.Release(0, {2, 2});
         },
         {{{0, Began, {1, 1}}}, {{0, Ended, {1, 1}}}, {{0, Began, {2, 2}}}, {{0, Ended, {2, 2}}}, {}}},
        {"two fingers",
         [](Input& in) {
             in.Press(0, {1, 1});
             in.Press(1, {2, 2});
             in.Cancel(0);
         },
         {{{0, Began, {1, 1}}, {1, Began, {2, 2}}},
          {{0, Cancelled, {1, 1}}, {1, Stationary, {2, 2}}},
          {{1, Stationary, {2, 2}}}}},
        {"a lost release",
         [](Input& in) {
             in.Press(0, {1, 1});
             // The second press cancels the first contact, which is still shown as begun before
             // its end.
             in.Press(0, {2, 2});
         },
         {{{0, Began, {1, 1}}}, {{0, Cancelled, {1, 1}}}, {{0, Began, {2, 2}}}}},
    };
    for (const Case& c : cases) {
        Input input;
        c.happens(input);
        for (const std::vector<Shown>& frame : c.frames) EXPECT_EQ(Frame(input), frame) << c.name;
    }
}

// A finger goes to the right, a pixel in each frame.
TEST(InputTest, ATouchRestsUntilTheFingerHasLeftItsPlace) {
    struct Case {
        const char* name;
        float pixelsPerInch, begins;  // in pixels
        bool isOnSlider = false;
    };
    // `begins` follows from SlipDistance: 10 * 508 / 127 = 40 on the phone. The slider moves with
    // the first pixel.
    const Case cases[] = {
        {"a desktop's screen", 96, 10},
        {"a dense one", 254, 20},
        {"a phone's", 508, 40},
        {"a slider", 508, 1, true},
    };
    for (const Case& c : cases) {
        Input input;
        input.PixelsPerInch = c.pixelsPerInch;
        input.Press(0, {100, 100});
        // A drag can't begin before the touch has been shown once.
        Frame(input);
        if (c.isOnSlider) input.FollowClosely(0);
        for (float x = 1; x < 60; ++x) {
            input.Move(0, {100 + x, 100});
            const Shown seen = Frame(input).at(0);
            // On the desktop's screen, 9 pixels give 0 and 10 give 1, so the touch sets off
            // without a jump.
            const float moved = std::max(x - c.begins + 1, 0.0f);
            EXPECT_EQ(seen.Phase, moved > 0 ? Moved : Stationary) << c.name << ", " << x;
            // The lag is scaled by a quotient, so the position may be off by a rounding error.
            EXPECT_NEAR(seen.Position.X, 100 + moved, 0.01f) << c.name << ", " << x;
        }
    }
}

TEST(InputTest, TheFirstFingerDrivesThePointer) {
    Input input;
    input.Hover({3, 3});
    input.Press(4, {10, 10});
    Frame(input);
    EXPECT_TRUE(input.PointerWentDown() && input.PointerIsDown());
    input.Press(5, {20, 20});
    Frame(input);
    EXPECT_FALSE(input.PointerWentDown());
    // The pointer is at the first touch and no longer at the place of the hover.
    EXPECT_EQ(input.Pointer(), (Vec2{10, 10}));
    input.Release(4, {10, 10});
    Frame(input);
    EXPECT_TRUE(input.PointerWentUp() && !input.PointerIsDown());
    // Finger 5 now comes first in the list and moves the pointer, yet it does not press it:
    // PointerIsDown stays false.
    Frame(input);  // the other one is still there, and leads a drag on
    EXPECT_FALSE(input.PointerWentUp());
    EXPECT_EQ(input.Pointer(), (Vec2{20, 20}));
}

TEST(InputTest, Keys) {
    Input input;
    input.KeyDown("Escape");
    // A second KeyDown without a KeyUp counts as a repeat.
    input.KeyDown("Escape");
    input.Scroll({0, 1});
    input.Scroll({0, 1});
    Frame(input);
    EXPECT_TRUE(input.WentDown("Escape") && input.IsDown("Escape"));
    EXPECT_EQ(input.Wheel(), (Vec2{0, 2}));
    input.Consume("Escape");
    EXPECT_FALSE(input.WentDown("Escape"));
    // The key is still held, so this adds a key stroke but does not make it go down again.
    input.KeyDown("Escape");
    Frame(input);
    EXPECT_TRUE(!input.WentDown("Escape") && input.IsDown("Escape"));
    EXPECT_EQ(input.KeyStrokes().size(), 1u) << "a text field hears a held key again";
    EXPECT_EQ(input.Wheel(), Vec2{});
    input.KeyUp("Escape");
    input.KeyDown("A");
    // Released before the frame, the key still counts as having gone down.
    input.KeyUp("A");
    Frame(input);
    EXPECT_TRUE(!input.IsDown("Escape") && input.WentDown("A"));
}

TEST(InputTest, TheMouseIsAFingerAndControlASecondOne) {
    Input input;
    MouseFingers mouse(input);
    mouse.Move({100, 100});
    // The centre is fixed at 100, 100, so a mouse at 110 puts the second finger at 2 * 100 - 110 =
    // 90.
    mouse.Control(true);
    mouse.Move({110, 100});
    mouse.Button(true);
    EXPECT_EQ(Frame(input), (std::vector<Shown>{{0, Began, {110, 100}}, {1, Began, {90, 100}}}));
    mouse.Move({130, 110});
    EXPECT_EQ(Frame(input), (std::vector<Shown>{{0, Moved, {130, 110}, {20, 10}}, {1, Moved, {70, 90}, {-20, -10}}}));
    // Letting go of Control ends the second finger alone, while the button holds the first.
    mouse.Control(false);
    EXPECT_EQ(Frame(input), (std::vector<Shown>{{0, Stationary, {130, 110}}, {1, Ended, {70, 90}}}));
    mouse.Button(false);
    EXPECT_EQ(Frame(input), (std::vector<Shown>{{0, Ended, {130, 110}}}));
    EXPECT_EQ(Frame(input), std::vector<Shown>{});
}

}  // namespace
