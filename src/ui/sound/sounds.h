// Sounds by their names:
//
//     CreateAppAudio("reward");
//     CreateGameAudio("map-complete").Add(Volume{0.5f});
//
// However many ask for a clip in one frame, it starts once.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "ecs/reactive.h"
#include "engine/sound/audio.h"
#include "ui/sound/sound_records.h"

class Loading;

AudioEntity CreateAppAudio(std::string_view clip);     // of the interface
AudioEntity CreateGameAudio(std::string_view clip);    // of the map that is played
AudioEntity CreatePooledAudio(std::string_view clip);  // on a source of its own, whose pitch nobody else changes

// Made beside main, so that the first sound already obeys the player.
class AudioService {
public:
    AudioService();
    ~AudioService();
    AudioService(const AudioService&) = delete;
    AudioService& operator=(const AudioService&) = delete;

    // For good, until the player wants sounds again.
    void SetMuted(bool muted);
    bool IsMuted() const { return app.Muted; }

    AudioSource& FindSilent();  // of those that are lent for one sound

    void Announce();  // to the app's state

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
