/*
 * Simulates two seconds of audio time for one counter at a time and compares the numbers of the
 * frames in which its record appears. At 120 quarter notes per minute a quarter note is 0.5 s,
 * which is 8 frames.
 */
#include "ui/sound/beats.h"

#include <gtest/gtest.h>

namespace {

// Runs two seconds in frames of 1/16 s, and returns those that have the record.
template <class Beat, class System, class Counter>
std::vector<int> FramesWith(const Counter& counter) {
    Contexts contexts;
    contexts.Audio.Create(counter);
    std::vector<int> frames;
    for (int i = 0; i < 32; ++i) {
        System().Execute(contexts.Audio);
        if (contexts.Audio.Has<Beat>()) frames.push_back(i);
        // Clearing must come after the check and before the next frame, or one beat would be seen
        // in the frames that follow as well.
        contexts.Audio.CleanUp();
        The<Audio>().Update(1 / 16.0f);
    }
    return frames;
}

}  // namespace

TEST(Beats, ComeAtTheirTimes) {
    // One Audio serves all runs and its time goes on. Each counter takes the current time as its
    // first beat when it is created, so the frames still count from 0.
    const Provided<Audio> sound("content", Audio::Output::Frames);
    using Frames = std::vector<int>;
    const auto beats = [](const BeatCounter& counter) { return FramesWith<OnBeat, BeatCounterSystem>(counter); };
    EXPECT_EQ(beats({}), (Frames{0, 8, 16, 24}));
    EXPECT_EQ(beats({.Value = BeatValue::HalfDottedBeat}), (Frames{0, 24}));
    // A half note is 16 frames and an eighth is 4, so beats fall on 4 and 20. Measured back from
    // the next beat, the first is 16 - 4 = 12.
    EXPECT_EQ(beats({.Value = BeatValue::HalfBeat, .Offset = BeatValue::EighthBeat}), (Frames{4, 20}));
    EXPECT_EQ(beats({.Value = BeatValue::HalfBeat, .Offset = BeatValue::EighthBeat, .NegativeOffset = true}),
              (Frames{12, 28}));
    EXPECT_EQ(beats({.Scalar = 2}), (Frames{0, 16}));
    // The first beat is due at creation; after it the next time is infinite.
    EXPECT_EQ(beats({.Value = BeatValue::None}), (Frames{0}));

    const BeatCounter down{.Type = BeatType::DownBeat, .Value = BeatValue::WholeBeat};
    EXPECT_EQ((FramesWith<DownBeat, BeatCounterSystem>(down)), (Frames{0}));
    const PatternCounter rhythm{.Values = {BeatValue::QuarterBeat, BeatValue::EighthBeat, BeatValue::EighthBeat}};
    // The lengths of 8, 4 and 4 frames add up to 16, where the pattern starts over.
    EXPECT_EQ((FramesWith<BeatPattern, PatternCounterSystem>(rhythm)), (Frames{0, 8, 12, 16, 24, 28}));
}
