#pragma once

#include <string>
#include <vector>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"
#include "ecs/row.h"

struct AudioClip;

// The player has turned music off. After unmuting, it starts at once at home, and on a map with the next map.
struct MusicMuted {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MusicMuted", .Unique = true, .Events = {{On::Added, 143}, {On::Removed, 144}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.MusicMuted";
};

// The music and the ambient sounds of a world's maps, by day and by night.
struct WorldSound {
    std::vector<AssetRef<AudioClip>> Music;  // the first begins, and they take turns
    AssetRef<AudioClip> Ambience, NightAmbience;
};
struct MusicConfig {
    OrderedMap<std::string, WorldSound> Worlds;  // by world id
};

template <class F>
void Fields(F& f, WorldSound& s) {
    f("Music", s.Music);
    f("Ambience", s.Ambience);
    f("NightAmbience", s.NightAmbience);
}
template <class F>
void Fields(F& f, MusicConfig& c) {
    f("Worlds", c.Worlds);
}
