// Whether the game has music at all. The tracks are in MusicConfig. A section of content/config/Trovara.json.
#pragma once

struct MusicSwitchConfig {
    bool MusicEnabled = false;
};

template <class F>
void Fields(F& f, MusicSwitchConfig& c) {
    f("MusicEnabled", c.MusicEnabled).Under("Music").Remote();
}
