// Haptic feedback for touches. It does nothing if the player has turned vibration off.
#pragma once

#include "base/tasks/signal.h"

enum class ImpactFeedback { None, Light, Medium, Heavy };
enum class NotificationFeedback { None, Success, Warning, Error };

void TapticFeedback(ImpactFeedback feedback);
void TapticFeedback(NotificationFeedback feedback);

bool IsVibrationEnabled();
void SetVibrationEnabled(bool value);
Signal<bool>& VibrationStateChanged();
