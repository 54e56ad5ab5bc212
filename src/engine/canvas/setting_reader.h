// Reads the value of a field as templates write it: numbers or names of the theme, colours, pictures, places.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/fields.h"
#include "engine/canvas/lines.h"

class Pictures;
class Theme;

namespace canvas {

// For a press, a release and one that is refused; for views, for coming and going.
struct SoundSet {
    std::string Names[3];
    friend bool operator==(const SoundSet&, const SoundSet&) = default;
};

class SettingReader {
public:
    SettingReader(const Theme& theme, Pictures& pictures, std::vector<SoundSet>& sounds)
        : theme(theme), pictures(pictures), sounds(sounds) {}

    // Answers what is wrong, or nothing.
    std::string Read(std::string_view text, int field, Setting& setting) const;

private:
    const Theme& theme;
    Pictures& pictures;
    std::vector<SoundSet>& sounds;
};

}  // namespace canvas
