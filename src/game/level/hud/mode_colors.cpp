/*
 * Converts a mode's colours to the text values that templates take, and falls back to fixed names
 * where the mode brings no colours of its own.
 */
#include "game/level/hud/mode_colors.h"

#include "base/text/text.h"
#include "game/model/modes/game_mode_data.h"

std::string FillOf(const GameModeData& mode) { return ToText(mode.UiColor.WithAlpha(1)); }

std::string InkOf(const GameModeData& mode) {
    constexpr float TooBrightForWhite = 0.65f;
    // Without saturation the channels are equal, so R alone gives the brightness: 0.7 takes
    // "inkDeep", 0.65 still "white".
    return mode.UiColor.Saturated(0).R > TooBrightForWhite ? "inkDeep" : "white";
}

void ThemeableButton::Apply(const GameModeData& mode) {
    const bool isThemed = mode.HasCustomInGameButtonColorTheme;
    look = isThemed ? "neutral" : "second";
    background = isThemed ? ToText(mode.InGameButtonBackgroundColor) : "white";
    icon = isThemed ? ToText(mode.InGameButtonIconColor) : "white";
}

void GameModeLabel::Setup(const GameModeData& mode, std::string text) {
    Text = std::move(text);
    Fill = FillOf(mode);
    Ink = InkOf(mode);
}
