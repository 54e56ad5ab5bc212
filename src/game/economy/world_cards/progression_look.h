// Makes a picture of a world look as the world does on a progression.
#pragma once

#include "engine/canvas/widget.h"
#include "game/model/modes/game_mode.h"

void ApplyNightModeUIColorOverlayTo(Widget image);
void AddBlackAndWhiteEffectOnUIImage(Widget image);
void ApplyProgressionLook(Widget image, ProgressionType type);  // one of the two, or neither
