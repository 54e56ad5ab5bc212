// A request to play a clip on a source. The entity is destroyed in the same frame. The functions in sounds.h create it.
#pragma once

#include "ecs/row.h"

struct AudioClip;
struct AudioSource;

struct AudioRecord {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Audio"};
    const ::AudioClip* AudioClip = nullptr;
    ::AudioSource* AudioSource = nullptr;
};
// Volume and Pitch are options of a request. The source keeps the pitch until the next request.
struct Volume {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Volume"};
    float Value = 1;
};
struct Pitch {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Pitch"};
    float Value = 1;
};

struct AppAudioSource {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "AppAudioSource", .Unique = true};
    AudioSource* Value = nullptr;
};
struct GameAudioSource {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "GameAudioSource", .Unique = true};
    AudioSource* Value = nullptr;
};
// Plays the clip on the source from its beginning. A null clip stops the music.
struct Music {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Music", .Unique = true};
    const ::AudioClip* AudioClip = nullptr;
    ::AudioSource* AudioSource = nullptr;
};
// The player has turned sound off. Only AudioService::SetMuted changes it.
struct Muted {
    static constexpr ecs::Row Row{
        .Context = In::Audio, .Name = "Muted", .Unique = true, .Events = {{On::Added, 3}, {On::Removed, 4}}};
};
