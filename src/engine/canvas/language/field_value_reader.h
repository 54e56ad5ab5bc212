// Parses a field's value as written in a template: a number, a theme name, a colour, a picture or an alignment.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/language/lines.h"
#include "engine/canvas/tree/fields.h"

class Pictures;
class Theme;

namespace canvas {

// The sounds for a press, a release and a refused press. For a view, they are those for opening and closing.
struct SoundSet {
    std::string Names[3];
    friend bool operator==(const SoundSet&, const SoundSet&) = default;
};

class FieldValueReader {
public:
    FieldValueReader(const Theme& theme, Pictures& pictures, std::vector<SoundSet>& sounds)
        : theme(theme), pictures(pictures), sounds(sounds) {}

    // Returns an error message, or an empty string on success.
    std::string Read(std::string_view text, int field, FieldValue& value) const;

private:
    const Theme& theme;
    Pictures& pictures;
    std::vector<SoundSet>& sounds;
};

}  // namespace canvas
