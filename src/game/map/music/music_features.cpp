#include "game/map/music/music_features.h"

#include <algorithm>
#include <map>

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "base/math/random.h"
#include "engine/sound/audio.h"
#include "engine/tween/tween.h"
#include "game/map/map_records.h"
#include "game/map/music/music_records.h"
#include "game/map/music/music_switch_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sound_records.h"
#include "ui/themes/theme_config.h"

namespace {

constexpr float Loudness = 0.8f, BehindCheers = 0.4f;
constexpr double SlowFade = 2.5, QuickFade = 0.03;  // in seconds

// A looping sound that fades in and out.
class FadingLoop {
public:
    FadingLoop() {
        source.Loops = true;
        source.Volume = 0;
    }

    // What still plays fades out first. Silence from one sample to the next would click.
    void Begin(const AudioClip* clip, int section = 0, double fadeOut = QuickFade) {
        hasBegun = false;
        FadeTo(0, source.Volume > 0 ? fadeOut : 0).OnDone([this, clip, section] {
            hasBegun = true;
            source.Clip = clip;
            source.Section = section;
            source.Play();
            FadeTo(loudness).Delay(0.5);
        });
    }
    void End() {
        hasBegun = false;
        FadeTo(0).OnDone([this] { source.Stop(); });
    }
    void SetLoudness(float value) {
        loudness = value;
        if (hasBegun) FadeTo(loudness, 0.5);
    }
    void SetMuted(bool muted) { source.Muted = muted; }

private:
    Tween FadeTo(float volume, double seconds = SlowFade) {
        fade.Reopen();  // cancels a fade-out that would stop the new clip
        return The<Tweens>().Each(fade, source.Volume, volume, seconds, [this](float now) { source.Volume = now; });
    }

    Scope fade{"music fades"};
    AudioSource source;
    float loudness = Loudness;
    bool hasBegun = false;
};

class BackgroundMusic {
public:
    BackgroundMusic() {
        const AudioContext& audio = The<AudioContext>();
        listeners.On<Added<Muted>>(audio, [this] { ambience.SetMuted(true); });
        listeners.On<Removed<Muted>>(audio, [this] { ambience.SetMuted(false); });
        ambience.SetMuted(audio.Has<Muted>());
        const GameContext& game = Game();
        listeners.On<Added<MapComplete>>(game, [this] { music.SetLoudness(BehindCheers); });
        listeners.On<Removed<MapComplete>>(game, [this] { music.SetLoudness(Loudness); });
    }

    // Without a map the player is at home, where the theme's own music sounds.
    void Begin(const MapData* map) {
        if (!Config<MusicSwitchConfig>().MusicEnabled) return;
        const WorldSound own = map ? SoundOf(*map) : WorldSound{};
        if (const auto& around = PostEffectOf(map).ShowsLights ? own.NightAmbience : own.Ambience) {
            ambience.Begin(The<Audio>().Find(around.Key));
        } else {
            ambience.End();  // the previous map's ambience may still be playing
        }
        const AssetRef<AudioClip>& theme = Config<ThemeConfig>().Music;
        songs = !own.Music.empty() ? own.Music : theme ? std::vector{theme} : std::vector<AssetRef<AudioClip>>{};
        if (songs.empty() || Game().Has<MusicMuted>()) return EndMusic();
        PlayNextSong(map ? QuickFade : SlowFade);
    }
    void EndMusic() {
        turn.Reopen();
        music.End();
    }

private:
    // The songs of a place take turns on a long map, and each begins at its next section.
    void PlayNextSong(double fadeOut) {
        constexpr double TurnSeconds = 180;
        const std::string song = songs.front().Key;
        std::ranges::rotate(songs, songs.begin() + 1);
        const auto [section, isFirst] = sections.try_emplace(song);
        if (isFirst) section->second = The<RandomServices>().Looks.Int(100);
        music.Begin(The<Audio>().Find(song), section->second++, fadeOut);
        turn.Reopen();
        if (songs.size() > 1) The<Tweens>().After(turn, TurnSeconds, [this] { PlayNextSong(SlowFade); });
    }

    // A challenge has a world of its own. It sounds like the place that its first area shows, such as "station/plaza".
    static WorldSound SoundOf(const MapData& map) {
        const auto& worlds = Config<MusicConfig>().Worlds;
        const WorldSound* own = worlds.Find(map.WorldData->Id);
        if (!own && !map.Areas.empty()) {
            const std::string& area = map.Areas.front().Key;
            own = worlds.Find(area.substr(0, area.find('/')));
        }
        return own ? *own : WorldSound{};
    }

    FadingLoop music, ambience;
    std::vector<AssetRef<AudioClip>> songs;  // of this place, the next one first
    std::map<std::string, int> sections;     // where each song begins the next time
    Scope turn{"song plays"};
    Subscriptions listeners;
};

using MusicMutedUserDataSystem = UserDataSystem<MusicMuted>;

struct BackgroundMusicStartSystem : Reactive {
    explicit BackgroundMusicStartSystem(BackgroundMusic& music)
        : Reactive(Added<MapDataRecord>(), [&music](GameEntity map) { music.Begin(map.Get<MapDataRecord>().Value); }),
          music(music) {}

    void Initialise(GameContext&) {
        if (!BeginsOnMap()) music.Begin(nullptr);
    }

private:
    BackgroundMusic& music;
};

struct BackgroundMusicStopSystem : Reactive {
    explicit BackgroundMusicStopSystem(BackgroundMusic& music)
        : Reactive(Removed<MapDataRecord>() | Added<MusicMuted>() | Removed<MusicMuted>(), Always,
                   [&music](std::span<const GameEntity>) {
                       // A direct map change removes and adds the record in the same frame.
                       const GameContext& game = Game();
                       if (game.Has<MusicMuted>()) music.EndMusic();
                       if (!game.Has<MapDataRecord>()) music.Begin(nullptr);
                   }) {}
};

}  // namespace

struct MusicFeatures::State {
    BackgroundMusic Music;
};

MusicFeatures::MusicFeatures() : Feature("MusicFeatures"), state(std::make_unique<State>()) {
    Add<MusicMutedUserDataSystem>();
    Add<BackgroundMusicStartSystem>(state->Music);
    Add<BackgroundMusicStopSystem>(state->Music);
}

MusicFeatures::~MusicFeatures() = default;
