#include "engine/sound/audio.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "base/core/the.h"
#include "engine/sound/test_sounds.h"

namespace {

constexpr float Frame = 0.05f;

struct AudioTest : testing::Test {
    std::filesystem::path Folder = testing::TempDir() + fmt::format("audio-test-{}", getpid());
    std::unique_ptr<Audio> Player;
    std::unique_ptr<Provide<Audio>> Here;

    void SetUp() override {
        std::filesystem::create_directories(Folder);
        test_sounds::Write(Folder / "low.wav", 1000);
        test_sounds::Write(Folder / "high.wav", 4000);
        std::ofstream(Folder / "broken.wav") << "no sound";
        std::ofstream(Folder / "unplayable.ogg") << "no sound";
        std::filesystem::copy("src/engine/sound/loop_test.ogg", Folder / "tone.ogg");

        Player = std::make_unique<Audio>(Folder, Audio::Output::Frames);
        Here = std::make_unique<Provide<Audio>>(*Player);
        Player->Record(Folder / "heard.wav");
    }

    void TearDown() override { std::filesystem::remove_all(Folder); }

    void Pass(float seconds) {
        for (float t = 0; t < seconds - Frame / 2; t += Frame) Player->Update(Frame);
    }

    std::filesystem::path Heard() {
        Here.reset();
        Player.reset();
        return Folder / "heard.wav";
    }
    std::vector<int> HeardLevels() { return test_sounds::ReadLevels(Heard()); }
};

}  // namespace

TEST_F(AudioTest, OneShotsSoundTogetherAndFollowTheirSource) {
    AudioSource source;
    source.PlayOnce(Player->Find("low"));
    Pass(0.1f);
    source.PlayOnce(Player->Find("high"), 0.5f);
    Pass(0.1f);
    source.Muted = true;
    Pass(0.1f);
    source.Muted = false;
    source.Volume = 2.0f / 3;
    Pass(0.1f);
    source.Pitch = 8;  // the rest, 0.1 and 0.2 s, is over in a moment
    EXPECT_TRUE(source.IsPlaying());
    Pass(0.2f);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(HeardLevels(), (std::vector{1, 3, 0, 2, 0, 0}));
}

TEST_F(AudioTest, ASourcePlaysOneClipOfItsOwn) {
    AudioSource source;
    source.Clip = Player->Find("high");
    source.Loops = true;
    source.Play();
    Pass(0.8f);  // longer than the clip
    source.PlayOnce(Player->Find("low"));
    source.Play();  // anew, not twice; the one-shot plays on
    Pass(0.2f);
    source.Stop();
    Pass(0.1f);
    EXPECT_EQ(HeardLevels(), (std::vector{4, 4, 4, 4, 4, 4, 4, 4, 5, 5, 0}));
}

TEST_F(AudioTest, StreamedLoopHasNoSeam) {
    constexpr std::size_t Length = 30870;
    AudioSource source;
    source.Clip = Player->Find("tone");
    source.Loops = true;
    source.Play();
    Pass(5);
    source.Loops = false;  // plays to its end
    Pass(4);
    EXPECT_FALSE(source.IsPlaying());

    const auto heard = test_sounds::ReadSamples(Heard());
    EXPECT_GT(*std::ranges::max_element(heard), 7000);
    int largestDifference = 0;  // between one round and the next; the very first is faded in by the mixer
    for (std::size_t at = 2 * Length; at < 5 * test_sounds::Rate; ++at) {
        largestDifference = std::max(largestDifference, std::abs(heard[at] - heard[at - Length]));
    }
    EXPECT_LE(largestDifference, 2);
}

TEST_F(AudioTest, MissingAndBrokenSoundsAreSilence) {
    AudioSource source;
    for (const char* name : {"missing", "broken", "unplayable"}) {
        EXPECT_EQ(Player->Find(name), nullptr) << name;
        source.Clip = Player->Find(name);
        source.Play();
        source.PlayOnce(source.Clip);
        EXPECT_FALSE(source.IsPlaying()) << name;
    }
    // One that is gone by now leaves the mixer's places to the others.
    const AudioClip* const gone = Player->Find("tone");
    std::filesystem::remove(Folder / "tone.ogg");
    for (int i = 0; i < 300; ++i) source.PlayOnce(gone);
    source.PlayOnce(Player->Find("low"));
    Pass(0.1f);
    EXPECT_EQ(HeardLevels(), std::vector{1});
}
