#pragma once

#include <string>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"
#include "ecs/row.h"

struct AudioClip;

// The player wants no music. Changed by SetMusicMuted only.
struct MusicMuted {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MusicMuted", .Unique = true, .Events = {{On::Added, 143}, {On::Removed, 144}}};
};

// What is heard while a world's maps are played: its tune, and the place itself.
struct WorldSound {
    AssetRef<AudioClip> Music, Ambience;
};
struct MusicConfig {
    OrderedMap<std::string, WorldSound> Worlds;  // by their ids
};

template <class F>
void Fields(F& f, WorldSound& s) {
    f("Music", s.Music), f("Ambience", s.Ambience);
}
template <class F>
void Fields(F& f, MusicConfig& c) {
    f("Worlds", c.Worlds);
}
