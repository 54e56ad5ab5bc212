#include "game/map/music/music_features.h"

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "engine/sound/audio.h"
#include "engine/tween/tween.h"
#include "game/map/map_records.h"
#include "game/map/music/music_records.h"
#include "game/map/music/music_switch_config.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sound_records.h"
#include "ui/themes/theme_config.h"

namespace {

constexpr float Loudness = 0.8f, BehindCheers = 0.4f;

// A looping sound that fades in and out.
class FadingLoop {
public:
    FadingLoop() { source.Loops = true; }

    void Begin(const AudioClip* clip) {
        isWanted = true;
        source.Clip = clip;
        source.Volume = 0;
        source.Play();
        FadeTo(Loudness).Delay(0.5);
    }
    void End() {
        isWanted = false;
        FadeTo(0).OnDone([this] { source.Stop(); });
    }
    void SetLoudness(float loudness) {
        if (isWanted) FadeTo(loudness, 0.5);
    }
    void SetMuted(bool muted) { source.Muted = muted; }

private:
    Tween FadeTo(float volume, double seconds = 2.5) {
        fade.Reopen();  // cancels a fade-out that would stop the new clip
        return The<Tweens>().Each(fade, source.Volume, volume, seconds, [this](float now) { source.Volume = now; });
    }

    Scope fade{"music fades"};
    AudioSource source;
    bool isWanted = false;
};

class BackgroundMusic {
public:
    BackgroundMusic() {
        const AudioContext& audio = The<AudioContext>();
        heard.On<Added<Muted>>(audio, [this] { ambience.SetMuted(true); });
        heard.On<Removed<Muted>>(audio, [this] { ambience.SetMuted(false); });
        ambience.SetMuted(audio.Has<Muted>());
        const GameContext& game = The<GameContext>();
        heard.On<Added<MapComplete>>(game, [this] { music.SetLoudness(BehindCheers); });
        heard.On<Removed<MapComplete>>(game, [this] { music.SetLoudness(Loudness); });
    }

    void Begin(const WorldData& world) {
        if (!Config<MusicSwitchConfig>().MusicEnabled) return;
        const WorldSound* own = Config<MusicConfig>().Worlds.Find(world.Id);
        Audio& audio = The<Audio>();
        if (own && own->Ambience) {
            ambience.Begin(audio.Find(own->Ambience.Key));
        } else {
            ambience.End();  // the previous map's ambience may still be playing
        }
        if (The<GameContext>().Has<MusicMuted>()) return;
        music.Begin(audio.Find(own ? own->Music.Key : Config<ThemeConfig>().Music.Key));
    }
    void EndMusic() { music.End(); }
    void End() {
        music.End();
        ambience.End();
    }

private:
    FadingLoop music, ambience;
    Subscriptions heard;
};

using MusicMutedUserDataSystem = UserDataSystem<MusicMuted>;

struct BackgroundMusicStartSystem : Reactive {
    explicit BackgroundMusicStartSystem(BackgroundMusic& music)
        : Reactive(Added<MapDataRecord>(),
                   [&music](GameEntity map) { music.Begin(*map.Get<MapDataRecord>().Value->WorldData); }) {}
};

struct BackgroundMusicStopSystem : Reactive {
    explicit BackgroundMusicStopSystem(BackgroundMusic& music)
        : Reactive(
              Removed<MapDataRecord>() | Added<MusicMuted>(), [](GameEntity) { return true; },
              [&music](std::span<const GameEntity>) {
                  // A direct map change removes and adds the record in the same frame.
                  const GameContext& game = The<GameContext>();
                  if (game.Has<MusicMuted>()) music.EndMusic();
                  if (!game.Has<MapDataRecord>()) music.End();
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
