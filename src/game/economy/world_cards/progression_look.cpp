/*
 * Tints or greys a widget's picture to suit a progression.
 */
#include "game/economy/world_cards/progression_look.h"

#include "app/config/config.h"
#include "game/model/config/night_mode_config.h"

void ApplyNightModeUIColorOverlayTo(Widget image) { image.SetTint(Config<NightModeConfig>().NightUIColorOverlay); }
void AddBlackAndWhiteEffectOnUIImage(Widget image) { image.SetGrey(1); }

void ApplyProgressionLook(Widget image, ProgressionType type) {
    // Both effects are reset first, since a card can be set up again for another progression and
    // would otherwise keep the night tint or the grey.
    image.SetTint({1, 1, 1, 1});
    image.SetGrey(0);
    if (type == ProgressionType::Night) ApplyNightModeUIColorOverlayTo(image);
    if (type == ProgressionType::BlackAndWhite) AddBlackAndWhiteEffectOnUIImage(image);
}
