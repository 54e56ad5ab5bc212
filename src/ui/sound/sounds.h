// Plays sounds by name:
//
//   CreateAppAudio("reward");
//   CreateGameAudio("map-complete").Add(Volume{0.5f});
//
// A clip that is requested several times in one frame plays once.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "ecs/reactive.h"
#include "engine/sound/audio.h"
#include "ui/sound/sound_records.h"

class Loading;

AudioEntity CreateAppAudio(std::string_view clip);     // for interface sounds
AudioEntity CreateGameAudio(std::string_view clip);    // for sounds of the map
AudioEntity CreatePooledAudio(std::string_view clip);  // on its own source, so its pitch is independent

// Created before the loaders run, so that even the first sound respects the player's setting.
class AudioService {
public:
    AudioService();
    ~AudioService();
    AudioService(const AudioService&) = delete;
    AudioService& operator=(const AudioService&) = delete;

    // The setting is saved.
    void SetMuted(bool muted);
    bool IsMuted() const { return app.Muted; }

    AudioSource& FindIdleSource();  // returns an idle source from the pool

    void Announce();  // publishes the sources and the mute flag as records

private:
    AudioSource app, game;
    std::vector<std::unique_ptr<AudioSource>> pooled;
};

void InitAudio(Loading& loading);

class PlayAudioSystem : public Reactive {
public:
    PlayAudioSystem();
};

class MusicSystem : public Reactive {
public:
    MusicSystem();
};
