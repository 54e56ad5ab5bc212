// Sounds are requests: an entity names a clip and the source that shall play it, and is gone in the same frame. They
// are made by the calls in sounds.h.
#pragma once

#include "ecs/row.h"

struct AudioClip;
struct AudioSource;

struct AudioRecord {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Audio"};
    const ::AudioClip* AudioClip = nullptr;
    ::AudioSource* AudioSource = nullptr;
};
// On a request; the source keeps the pitch until the next one.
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
// A source plays this clip from its beginning; without a clip it stops.
struct Music {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "Music", .Unique = true};
    const ::AudioClip* AudioClip = nullptr;
    ::AudioSource* AudioSource = nullptr;
};
// The player wants no sounds. Changed by AudioService::SetMuted only.
struct Muted {
    static constexpr ecs::Row Row{
        .Context = In::Audio, .Name = "Muted", .Unique = true, .Events = {{On::Added, 3}, {On::Removed, 4}}};
};
