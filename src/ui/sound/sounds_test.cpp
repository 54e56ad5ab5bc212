/*
 * Plays two constant test clips through the real service and systems, records the output to a file
 * and compares its level in each tenth of a second. The low clip counts as 1 and the high one as
 * 4, and clips that overlap add up, so a level tells which sounds ran together. Play advances one
 * frame and one such tenth; Heard ends the recording and can therefore only be the last step of a
 * test.
 */
#include "ui/sound/sounds.h"

#include "base/records/problems.h"
#include "engine/scene/templates.h"
#include "engine/sound/test_sounds.h"
#include "engine/store/store.h"
#include "ui/sound/muteable_audio_source_view.h"
#include "ui/test_screen.h"

namespace {

struct Sounds : TestScreen {
    Sounds() : TestScreen("popup Notice \"Hello\"\n") {
        test_sounds::Write(folder / "low.wav", 1000);
        test_sounds::Write(folder / "high.wav", 4000);
        audio.emplace(folder, Audio::Output::Frames);
        audio->Record(folder / "heard.wav");
        systems.Add<PlayAudioSystem>();
        systems.Add<MusicSystem>();
    }
    // Runs the requests in one frame, and records a tenth of a second.
    template <class F>
    void Play(F ask) {
        ask();
        Frame();
        // Requests have to be gone after their frame, whether they were played, repeated or muted.
        EXPECT_TRUE(contexts.Audio.Group(All<AudioRecord>()).IsEmpty());
        audio->Update(0.1f);
    }
    std::vector<int> Heard() {
        // The service goes before the audio that its sources play on, and the audio before its
        // recording is read.
        service.reset();
        audio.reset();
        return test_sounds::ReadLevels(folder / "heard.wav");
    }

    std::optional<Provided<Audio>> audio;
    // Optional, so that a test can fill the store before the constructor reads the setting.
    std::optional<Provided<AudioService>> service;
};

}  // namespace

// High at half volume gives 2 and low adds 1, while the second high is dropped: 3. In the next
// frame low may start again on top of the sounds still running: 4.
TEST_F(Sounds, AClipStartsOnceInAFrame) {
    service.emplace();
    service->Announce();
    Play([] {
        CreateGameAudio("high").Add(Volume{0.5f});
        CreateAppAudio("high");
        CreateAppAudio("low");
    });
    Play([] { CreateAppAudio("low"); });
    EXPECT_EQ(Heard(), (std::vector{3, 4}));
}

TEST_F(Sounds, ViewsThatMoveTogetherSoundOnce) {
    service.emplace();
    service->Announce();
    const auto open = [] { The<Interface>().OnSound("low"); };
    // The five calls fall within 0.08 seconds, so only the first is heard. The call after the
    // silent Play comes at 0.2 seconds and adds a second low.
    for (int i = 0; i < 5; ++i) {
        open();
        Frame();
        audio->Update(0.02f);
    }
    Play([] {});
    Play(open);
    EXPECT_EQ(Heard(), (std::vector{1, 1, 2}));
}

TEST_F(Sounds, SilenceHolds) {
    The<Store>().SetInt("Fendral.Audio.Muted", 1);
    service.emplace();
    The<Interface>().OnSound("high");  // before the audio systems run
    audio->Update(0.1f);
    service->Announce();
    Play([] {
        CreateGameAudio("high");
        CreatePooledAudio("high");
    });

    // The setting survives a game switch and is saved.
    contexts.Audio.TagNew("Trovara");
    service->SetMuted(false);
    Play([] { CreateAppAudio("low"); });
    // The low clip is still running here, so the 0 at the end also shows that muting silences
    // sounds already begun.
    service->SetMuted(true);
    for (const AudioEntity entity : contexts.Audio.Tagged("Trovara")) entity.Destroy();
    Play([] { CreateAppAudio("high"); });
    EXPECT_TRUE(contexts.Audio.Has<Muted>());
    EXPECT_EQ(The<Store>().GetInt("Fendral.Audio.Muted"), 1);
    EXPECT_EQ(Heard(), (std::vector{0, 0, 1, 0}));
}

TEST_F(Sounds, LentSourcesAreUsedAgain) {
    service.emplace();
    service->Announce();
    // The request stays pending until the next Frame, which is why the second call gets another
    // source.
    const auto ask = [] { return CreatePooledAudio("low").Get<AudioRecord>().AudioSource; };
    AudioSource* const first = ask();
    AudioSource* const second = ask();
    EXPECT_NE(first, second);
    Play([] {});
    EXPECT_EQ(ask(), second);  // of two requests for one clip only the first was played
    // The clip on the first source runs out here. The Frame then starts the request pending on the
    // second, which leaves the first one idle.
    for (int i = 0; i < 10; ++i) audio->Update(0.1f);
    Frame();
    EXPECT_EQ(ask(), first);
}

TEST_F(Sounds, OneClipIsTheMusic) {
    AudioSource source;
    const AudioClip* low = The<Audio>().Find("low");
    contexts.Audio.Replace(Music{low, &source});
    Frame();
    EXPECT_TRUE(source.IsPlaying());
    // A record without a clip stops the source it names.
    contexts.Audio.Replace(Music{nullptr, &source});
    Frame();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Sounds, MutingStopsAThingUntilItIsSwitchedOnAgain) {
    service.emplace();
    service->Announce();
    systems.Add<EventsOf<AudioContext>>();
    Templates& things = The<Templates>();
    AddMuteableAudioSourceView(things);
    Problems problems;
    things.Add("fountain", R"({"Components": {"MuteableAudioSourceView": {"Clip": "low", "Loops": true}}})", "",
               problems);
    Object& fountain = things.Make("fountain");
    const auto switchOffAndOn = [&] {
        fountain.SetActive(false);
        fountain.SetActive(true);
    };
    Play([] {});
    Play([&] { service->SetMuted(true); });
    Play(switchOffAndOn);
    Play([&] { service->SetMuted(false); });
    Play(switchOffAndOn);
    fountain.Destroy();
    Frame();
    // Unmuting alone leaves the fourth level at 0; only switching the object off and on starts the
    // clip again.
    EXPECT_EQ(Heard(), (std::vector{1, 0, 0, 0, 1}));
}
