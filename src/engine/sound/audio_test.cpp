/*
 * Tests sounds by what can be heard of them. The first group mixes in Frames mode into a WAV file:
 * a test starts sources, lets frames pass, then asks whether they still play or closes the player
 * and compares the recorded samples. The second group is about drivers, so each case runs in a
 * child process that sets OpenAL's environment before it creates the Audio, and the parent judges
 * its exit code or its log.
 */
#include "engine/sound/audio.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <set>
#include <string>
#include <thread>

#include "base/core/the.h"
#include "engine/sound/test_sounds.h"

namespace {

constexpr float Frame = 0.05f;

struct AudioTest : testing::Test {
    std::filesystem::path Folder = testing::TempDir() + fmt::format("audio-test-{}", getpid());
    std::unique_ptr<Audio> Player;
    // Declared after Player, so it is destroyed before the object it refers to.
    std::unique_ptr<Provide<Audio>> Provider;

    // The clips low and high record as levels 1 and 4, so a sum such as 5 tells which of them
    // sound. The tone is copied from a relative path, so the tests must run in the folder that
    // contains src.
    void SetUp() override {
        std::filesystem::create_directories(Folder);
        test_sounds::Write(Folder / "low.wav", 1000);
        test_sounds::Write(Folder / "high.wav", 4000);
        std::ofstream(Folder / "broken.wav") << "no sound";
        std::ofstream(Folder / "unplayable.ogg") << "no sound";
        std::filesystem::copy("src/engine/sound/loop_test.ogg", Folder / "tone.ogg");

        Player = std::make_unique<Audio>(Folder, Audio::Output::Frames);
        Provider = std::make_unique<Provide<Audio>>(*Player);
        Player->Record(Folder / "heard.wav");
    }

    void TearDown() override { std::filesystem::remove_all(Folder); }

    // Half a frame of tolerance absorbs the rounding of the summed floats: for 0.1 s the limit is
    // 0.075, so t = 0 and 0.05 run and 0.1 does not.
    void Pass(float seconds) {
        for (float t = 0; t < seconds - Frame / 2; t += Frame) Player->Update(Frame);
    }

    // Ends the recording and returns its file. The provider goes before the player it refers to.
    // Player is null afterwards, so a test calls this last.
    std::filesystem::path Heard() {
        Provider.reset();
        Player.reset();
        return Folder / "heard.wav";
    }
    std::vector<int> HeardLevels() { return test_sounds::ReadLevels(Heard()); }
};

}  // namespace

// With low at 1 and high at 4, low alone gives 1, high at half volume adds 2, muting gives 0, and
// two thirds of 3 is 2. Time runs on while the source is muted.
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

// The loop gives 4 and the one-shot adds 1. If Play started a second copy of the loop, the level
// would be 9, and if it cut off the one-shot, 4.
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
    // A SoundStream can have 16 pieces of 0.125 s queued, which is 2 s, and then finishes its
    // round of 0.7 s at most. 4 s are enough for both.
    Pass(4);
    EXPECT_FALSE(source.IsPlaying());

    const auto heard = test_sounds::ReadSamples(Heard());
    // Guards the comparison below, which silence would pass too.
    EXPECT_GT(*std::ranges::max_element(heard), 7000);
    int largestDifference = 0;  // between one round and the next; the very first is faded in by the mixer
    for (std::size_t at = 2 * Length; at < 5 * test_sounds::Rate; ++at) {
        largestDifference = std::max(largestDifference, std::abs(heard[at] - heard[at - Length]));
    }
    EXPECT_LE(largestDifference, 2);
}

TEST_F(AudioTest, AStreamBeginsAtOneOfItsSections) {
    AudioSource source;
    source.Clip = Player->Find("tone");  // 0.7 s long, with sections at 0 and 0.6
    // Section 2 counts round to 2 % 2 = 0. After 0.4 s the whole tone has 0.3 s left, while the
    // 0.1 s from section 1 is over.
    for (const auto& [section, isLong] : {std::pair{0, true}, {1, false}, {2, true}}) {
        source.Section = section;
        source.Play();
        Pass(0.4f);
        EXPECT_EQ(source.IsPlaying(), isLong) << section;
    }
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
    // The clip was found while its file existed, so the failure comes only when it is played. If
    // all 300 attempts kept a mixer source, low might get none.
    std::filesystem::remove(Folder / "tone.ogg");
    for (int i = 0; i < 300; ++i) source.PlayOnce(gone);
    source.PlayOnce(Player->Find("low"));
    Pass(0.1f);
    EXPECT_EQ(HeardLevels(), std::vector{1});
}

// OpenAL tries its drivers once in a process, so each case has a process of its own. Tests with this ending run first.
struct SoundDriverDeathTest : testing::Test {
    std::filesystem::path Folder = testing::TempDir() + fmt::format("sound-driver-test-{}", getpid());

    void SetUp() override { std::filesystem::create_directories(Folder); }
    void TearDown() override { std::filesystem::remove_all(Folder); }
};

TEST_F(SoundDriverDeathTest, WhichDriversAreAsked) {
    struct Case {
        const char* name;
        Audio::Output output;
        const char* chosen;             // by the player, in ALSOFT_DRIVERS
        std::set<std::string> drivers;  // empty: those that the machine has
    };
    const Case cases[] = {
        {"speakers", Audio::Output::Speakers, "", {}},
        {"speakers, chosen", Audio::Output::Speakers, "oss", {"\"oss\""}},
        {"frames", Audio::Output::Frames, "", {"\"null\""}},
        {"frames, chosen", Audio::Output::Frames, "oss", {"\"null\""}},
    };
    for (const Case& c : cases) {
        const std::string log = Folder / c.name;
        const auto open = [&] {
            setenv("ALSOFT_LOGLEVEL", "3", true);
            setenv("ALSOFT_LOGFILE", log.c_str(), true);
            setenv("ALSOFT_DRIVERS", c.chosen, true);
            {
                // Has a scope of its own because std::exit does not destroy local objects.
                const Audio audio(Folder, c.output);
            }
            std::exit(0);
        };
        EXPECT_EXIT(open(), testing::ExitedWithCode(0), "") << c.name;

        // OpenAL logs the outcome of each: (Failed to initialize|Initialized) backend "alsa".
        std::set<std::string> asked;
        std::ifstream file(log);
        for (std::string word, before; file >> word; before = word) {
            if (before == "backend" && word[0] == '"') asked.insert(word);
        }
        EXPECT_FALSE(asked.empty() || asked.contains("\"jack\"")) << c.name;
        if (!c.drivers.empty()) EXPECT_EQ(asked, c.drivers) << c.name;
    }
}

// The driver "wave" opens its file as others open a device. A pipe does not open before somebody reads it, and it is
// lost when nobody does any more.
TEST_F(SoundDriverDeathTest, TheGameGoesOnUntilADeviceAnswers) {
    test_sounds::Write(Folder / "low.wav", 1000);
    const std::filesystem::path plugged = Folder / "plugged", unplugged = Folder / "unplugged";
    const std::string device = plugged / "device", settings = Folder / "settings";
    std::filesystem::create_directory(plugged);
    ASSERT_EQ(mkfifo(device.c_str(), 0600), 0);
    std::ofstream(settings) << "[wave]\nfile = " << device << '\n';

    const auto play = [&](int devices, bool isPluggedLater = false) {
        // Moves the folder rather than the pipe: with only the pipe gone, opening its path for
        // writing would create an ordinary file there.
        if (isPluggedLater) std::filesystem::rename(plugged, unplugged);
        setenv("ALSOFT_CONF", settings.c_str(), true);
        setenv("ALSOFT_DRIVERS", "wave", true);
        // Otherwise, writing to a pipe that has lost its reader would end the process instead of
        // failing in the driver.
        std::signal(SIGPIPE, SIG_IGN);
        int heardOn = 0;
        {
            Provided<Audio> audio(Folder, Audio::Output::Speakers);
            AudioSource music;
            music.Clip = audio.Find("low");
            music.Loops = true;
            music.Play();
            audio.Update(Frame);
            if (isPluggedLater) {
                std::this_thread::sleep_for(std::chrono::milliseconds(200));  // until the driver has failed
                audio.Update(Frame);
                std::filesystem::rename(unplugged, plugged);
                // The next search for speakers is due in the frames' time, so these updates reach
                // it without a real wait of 5 s.
                for (float t = 0; t < 5; t += Frame) audio.Update(Frame);
            }
            for (int d = 0; d < devices; ++d) {
                // O_NONBLOCK lets this return even if no writer has come yet. A driver that is
                // waiting for a reader can then go on.
                const int reader = ::open(device.c_str(), O_RDONLY | O_NONBLOCK);
                bool isHeard = false;
                for (int i = 0; i < 200 && !isHeard; ++i) {
                    audio.Update(Frame);
                    std::this_thread::sleep_for(std::chrono::milliseconds(50));
                    std::array<char, 1 << 16> heard{};
                    const ssize_t size = ::read(reader, heard.data(), heard.size());
                    // Silence is zeros, but the first piece begins with the header of the file.
                    isHeard = size > 0 && heard[static_cast<std::size_t>(size) - 1] != 0;
                }
                heardOn += isHeard;
                ::close(reader);
                std::this_thread::sleep_for(std::chrono::milliseconds(200));  // until the driver notices it
            }
        }
        std::exit(heardOn == devices ? 0 : 1);
    };
    // Nobody reads here, so the driver stays blocked while opening the pipe, and the Audio must be
    // destroyed all the same.
    EXPECT_EXIT(play(0), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(play(2), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(play(1, true), testing::ExitedWithCode(0), "");
}
