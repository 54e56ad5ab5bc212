/*
 * Turns a wish for a sound into an entity with an AudioRecord, which PlayAudioSystem later plays
 * on the source it names and then destroys. AudioService owns the sources, and Announce has to
 * publish those of the app and the game before requests can find them. SetMuted keeps three copies
 * of the mute flag in step: in the sources, in the store and in the Muted record that
 * PlayAudioSystem reads.
 */
#include "ui/sound/sounds.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>

#include "ecs/value_of.h"
#include "engine/canvas/interface.h"
#include "engine/store/store.h"

static constexpr std::string_view MutedKey = "Fendral.Audio.Muted";

static AudioEntity Request(std::string_view clip, AudioSource* source) {
    return The<AudioContext>().Create(AudioRecord{The<Audio>().Find(clip), source});
}

AudioEntity CreateAppAudio(std::string_view clip) { return Request(clip, ValueOf<AppAudioSource>()); }

AudioEntity CreateGameAudio(std::string_view clip) { return Request(clip, ValueOf<GameAudioSource>()); }

AudioEntity CreatePooledAudio(std::string_view clip) { return Request(clip, &The<AudioService>().FindIdleSource()); }

AudioService::AudioService() {
    SetMuted(The<Store>().GetInt(MutedKey) == 1);
    using Times = std::map<std::string, double, std::less<>>;
    The<Interface>().OnSound = [this, lastTimes = Times()](std::string_view clip) mutable {
        // Several views may open or close within a few frames, which is heard as one movement.
        constexpr double OneMovement = 0.1;  // seconds
        const double now = The<Audio>().Time();
        // A first sound stores its own time, so without isFirst the difference of 0 would suppress
        // it.
        const auto [last, isFirst] = lastTimes.try_emplace(std::string(clip), now);
        if (!isFirst && now - last->second < OneMovement) return;
        // Suppressed calls leave the time alone: of calls at 0, 0.06 and 0.12 seconds the first
        // and the third are heard.
        last->second = now;
        if (Maybe<AudioContext>() && The<AudioContext>().Has<AppAudioSource>()) {
            CreateAppAudio(clip);
        } else if (!IsMuted()) {  // the audio systems are not running yet
            app.PlayOnce(The<Audio>().Find(clip));
        }
    };
}

// The callback holds `this`, so it must not outlive the service.
AudioService::~AudioService() { The<Interface>().OnSound = {}; }

void AudioService::SetMuted(bool muted) {
    app.Muted = game.Muted = muted;
    The<Store>().SetInt(MutedKey, muted);
    // The flag is on an entity of the app, so that it survives a game switch.
    const AudioContext* audio = Maybe<AudioContext>();
    // Before Announce there is no holder; Announce then takes the flag from the sources.
    if (const AudioEntity holder = audio ? audio->Holder<AppAudioSource>() : AudioEntity()) holder.Set<Muted>(muted);
}

void AudioService::Announce() {
    AudioContext& audio = The<AudioContext>();
    audio.Add(AppAudioSource{&app}).Set<Muted>(IsMuted());
    audio.Add(GameAudioSource{&game});
}

AudioSource& AudioService::FindIdleSource() {
    // A source lent earlier in the frame is not playing yet, so a pending request also counts as
    // use.
    const auto isFree = [requests = The<AudioContext>().Group(All<AudioRecord>())](const auto& source) {
        const auto isForIt = [&](AudioEntity request) {
            return request.Get<AudioRecord>().AudioSource == source.get();
        };
        return !source->IsPlaying() && std::ranges::none_of(requests, isForIt);
    };
    const auto found = std::ranges::find_if(pooled, isFree);
    // Requests hold raw pointers, which stay valid while the vector grows because each source has
    // its own allocation.
    return found != pooled.end() ? **found : *pooled.emplace_back(std::make_unique<AudioSource>());
}

void InitAudio(Loading&) { The<AudioService>().Announce(); }

PlayAudioSystem::PlayAudioSystem()
    : Reactive(Added<AudioRecord>(), [](std::span<const AudioEntity> requests) {
          const bool isMuted = The<AudioContext>().Has<Muted>();
          // Keyed by clip alone: the first request wins, even if a later one has another source or
          // volume.
          std::set<const AudioClip*> played;
          for (const AudioEntity request : requests) {
              const AudioRecord& audio = request.Get<AudioRecord>();
              if (!isMuted && audio.AudioSource && played.insert(audio.AudioClip).second) {
                  audio.AudioSource->PlayOnce(audio.AudioClip, ValueOf<Volume>(request, 1));
                  audio.AudioSource->Pitch = ValueOf<Pitch>(request, 1);
              }
              // Muted and repeated requests go too, or they would keep their pooled source from
              // being lent again.
              request.Destroy();
          }
      }) {}

MusicSystem::MusicSystem()
    : Reactive(Added<Music>(), [](AudioEntity entity) {
          const Music& music = entity.Get<Music>();
          if (!music.AudioClip) return music.AudioSource->Stop();
          music.AudioSource->Clip = music.AudioClip;
          music.AudioSource->Play();
      }) {}
