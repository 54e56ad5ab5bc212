/*
 * Runs the music features on a simulated clock, records what they play to a file and checks how
 * loud it was at given times. A test changes records of the game context, lets time pass with
 * Wait, and calls Heard once at its end. A level is about a thousandth of the sample value: the
 * tune is written at 10000 and played at 0.8, which gives 8.
 */
#include "game/map/music/music_features.h"

#include <gtest/gtest.h>

#include "app/config/test_config.h"
#include "app/data/user_data.h"
#include "base/core/clock.h"
#include "base/files/temporary_folder.h"
#include "base/math/random.h"
#include "ecs/contexts.h"
#include "engine/sound/audio.h"
#include "engine/sound/test_sounds.h"
#include "engine/store/store.h"
#include "engine/tween/tween.h"
#include "game/map/map_records.h"
#include "game/map/music/music_records.h"
#include "game/map/music/music_switch_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/themes/theme_config.h"

namespace {

struct MusicTest : testing::Test {
    MusicTest() {
        test_sounds::Write(folder.Path / "tune.wav", 10000);
        store.emplace(folder.Path);
        data.emplace(*store).Load();
        audio.emplace(folder.Path, Audio::Output::Frames);
        audio->Record(folder.Path / "heard.wav");
        musicSwitchConfig.MusicEnabled = true;
        saved::MenuDiscovered.Set(true);
        config_.Worlds["park"].Music = {{"tune"}};
        map.WorldData = {"park", &world};
        music.emplace();
        music->Initialise();
    }
    // Users go before what they use: the features hold sound sources, and the user data was built
    // on the store. After Heard the first two are empty already, and resetting them again does
    // nothing.
    ~MusicTest() override {
        music.reset();
        audio.reset();
        data.reset();
        store.reset();
    }

    // Loading the map that is already in play counts as a new load, because the replaced record is
    // reported as added again. Tests rely on this to restart the music.
    void Load() { contexts.Game.Replace(MapDataRecord{&map}); }
    void Leave() { contexts.Game.Remove<MapDataRecord>(); }
    void Wait(double seconds) {
        // The margin of 0.01 absorbs rounding in the sum of the steps, so that one second is
        // always 20 steps. Within a step the tweens run before the audio, which thus plays with
        // the volumes of that step.
        for (double t = 0; t < seconds - 0.01; t += 0.05) {
            clock.Advance(0.05);
            music->Execute();
            contexts.Game.DeliverEvents();
            tweens.Step(Tweens::Phase::Normal);
            audio->Update(0.05f);
        }
    }
    // Each tenth of a second, from 0 to 8.
    std::vector<int> Heard() {
        // Ends the recording before it is read. Wait uses both objects, so it must not be called
        // after this.
        music.reset();
        audio.reset();
        return test_sounds::ReadLevels(folder.Path / "heard.wav");
    }

    TemporaryFolder folder;
    Contexts contexts;
    Provided<Clock> clock;
    Provided<Tweens> tweens{clock};
    std::optional<Provided<Store>> store;
    std::optional<Provided<UserData>> data;
    std::optional<Provided<Audio>> audio;
    TestConfig<MusicSwitchConfig> musicSwitchConfig;
    TestConfig<ThemeConfig> theme;
    Provided<RandomServices> random{1};
    MusicConfig config_;
    Provide<const MusicConfig> configHere_{config_};
    WorldData world{.Id = "park"};
    MapData map;
    std::optional<MusicFeatures> music;
};

}  // namespace

TEST_F(MusicTest, ComesAndGoesWithTheMap) {
    Load();
    Wait(4);
    Leave();
    Wait(1);
    Load();  // the old tune was still fading
    Wait(3);
    contexts.Game.Set<MapComplete>(true);  // cheers shall be heard
    Wait(1);
    contexts.Game.Set<MusicMuted>(true);
    Wait(1);
    // This sets the loudness back while the music is muted. It must not bring back a loop that has
    // ended, so 11.8 seconds is still silent.
    contexts.Game.Set<MapComplete>(false);
    Wait(2);
    contexts.Game.Set<MusicMuted>(false);  // from the next map on
    Wait(1);
    Load();
    Wait(4);
    const std::vector<int> heard = Heard();
    // Times count from the start of the test: the second load is at 5 seconds, the completion at
    // 8, muting at 9, unmuting at 12 and the last load at 13. At 5.2 the old tune has faded out
    // quickly and the new one still waits for its half second of delay.
    const std::pair<double, int> levels[] = {{0.3, 0}, {3.5, 8},  {5.2, 0},  {7.9, 8},
                                             {8.8, 4}, {11.8, 0}, {12.8, 0}, {16.5, 8}};
    for (const auto& [seconds, level] : levels) {
        EXPECT_EQ(heard[static_cast<std::size_t>(seconds * 10)], level) << seconds;
    }
}

TEST_F(MusicTest, HomeIsHeardFromTheStartAndWhenMusicIsSwitchedOnAgain) {
    theme.Music = {"tune"};
    // The fixture has initialised its features before the theme had music, so they are built again
    // to begin at home with the tune.
    music.emplace();
    music->Initialise();
    Wait(4);
    contexts.Game.Set<MusicMuted>(true);
    Wait(4);
    contexts.Game.Set<MusicMuted>(false);
    Wait(4);
    const std::vector<int> heard = Heard();
    EXPECT_EQ(heard[35], 8);
    EXPECT_EQ(heard[75], 0);
    EXPECT_EQ(heard.back(), 8);
}

TEST_F(MusicTest, APlaceIsNotHeardInTheNextOne) {
    // Muting stops the songs but not the ambience, so whatever is heard here is ambience alone.
    contexts.Game.Set<MusicMuted>(true);
    config_.Worlds["park"].Ambience = {"tune"};
    Load();
    Wait(4);
    WorldData snow{.Id = "snow"};
    config_.Worlds["snow"] = {};
    map.WorldData = {"snow", &snow};
    // There is no Leave in between, so beginning the new map has to end the ambience of the old
    // one itself.
    Load();
    Wait(4);
    const std::vector<int> heard = Heard();
    EXPECT_EQ(heard[35], 8);
    EXPECT_EQ(heard.back(), 0);
}

TEST_F(MusicTest, APlaceSoundsTheSameInEachWorldThatShowsIt) {
    for (const auto& [clip, level] : {std::pair{"day", 2500}, {"night", 5000}, {"home", 7500}}) {
        test_sounds::Write(folder.Path / (std::string(clip) + ".wav"), level);
    }
    theme.Music = {"home"};
    config_.Worlds["park"] = {.Music = {{"tune"}}, .Ambience = {"day"}, .NightAmbience = {"night"}};
    const PostEffectData lights{.DefaultVolumeProfile = {.ShowsLights = true}};
    const GameModeData night{.HasPostEffects = true, .PostEffectData = {"Night", &lights}};
    const WorldData challenges{.Id = "special"};
    const AreaData lake;
    // No sounds are configured for "special", so they are looked up by the part of the first
    // area's key before the slash, which is "park".
    map.WorldData = {"special", &challenges};
    map.Areas = {{"park/lake", &lake}};
    Load();
    Wait(4);
    map.GameMode = {"Night", &night};
    Load();
    Wait(4);
    Leave();
    // Going home fades slowly: 2.5 seconds out, 0.5 of delay and 2.5 in make 5.5. The home music
    // then plays at 7500 times 0.8, which is level 6.
    Wait(7);
    const std::vector<int> heard = Heard();
    EXPECT_EQ(heard[38], 10);  // the tune and the day, at four fifths
    EXPECT_EQ(heard[78], 12);
    EXPECT_EQ(heard.back(), 6);
}

TEST_F(MusicTest, SongsTakeTurnsOnALongMap) {
    test_sounds::Write(folder.Path / "other.wav", 5000);
    config_.Worlds["park"].Music = {{"tune"}, {"other"}};
    Load();
    Wait(4);
    // Only the clock and the tweens move here, so these minutes are not recorded. Together with
    // the 4 seconds before they pass the 180 seconds of a turn, and the second song takes over.
    for (double t = 0; t < 177; t += Clock::LargestDelta) {
        clock.Advance(Clock::LargestDelta);
        tweens.Step(Tweens::Phase::Normal);
    }
    Wait(7);
    const std::vector<int> heard = Heard();
    EXPECT_EQ(heard[38], 8);
    EXPECT_EQ(heard.back(), 4);
}

TEST_F(MusicTest, SilenceHolds) {
    contexts.Game.Set<MusicMuted>(true);
    // One step lets the choice be saved. No step follows the removal below, so the saved choice
    // still says muted when the new features read it.
    Wait(0.05);
    contexts.Game.Set<MusicMuted>(false);  // as in a new start of the game
    music.emplace();
    music->Initialise();
    Load();
    Wait(4);
    EXPECT_TRUE(contexts.Game.Has<MusicMuted>());
    EXPECT_EQ(Heard().back(), 0);
}
