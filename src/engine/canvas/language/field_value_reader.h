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

// The moments at which a widget sounds: when it is pressed or released, or is disabled and pressed in vain. A view
// sounds when it opens and closes.
enum class SoundEvent { Press, Release, Refusal, Open = Press, Close = Release };

struct SoundSet {
    std::string Names[3];  // by SoundEvent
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
