/*
 * Turns kinds of feedback into vibrations of a fixed length, if the setting allows them. The
 * setting comes from the store, with the configured default until a choice is stored, and its
 * changes are announced through one shared signal.
 */
#include "app/device/taptic_feedback.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "engine/store/values.h"

static constexpr std::string_view Key = "Fendral.Vibration.Enabled";

bool IsVibrationEnabled() { return GetFlag(The<Store>(), Key, Config<AppConfig>().TapticFeedbackEnabledByDefault); }

void SetVibrationEnabled(bool value) {
    // Compares with the value in effect, so choosing the current default neither stores nor
    // announces anything.
    if (IsVibrationEnabled() == value) return;
    SetFlag(The<Store>(), Key, value);
    VibrationStateChanged().Raise(value);
}

Signal<bool>& VibrationStateChanged() {
    // Created at the first call and shared by all callers.
    static Signal<bool> changed;
    return changed;
}

static void Vibrate(int milliseconds) {
    if (milliseconds > 0 && IsVibrationEnabled()) The<Device>().Vibrate(milliseconds);
}

void TapticFeedback(ImpactFeedback feedback) {
    // Indexed by ImpactFeedback, so the order must match: Medium is 20 ms, and None is 0, which
    // Vibrate ignores.
    constexpr int Milliseconds[] = {0, 10, 20, 50};
    Vibrate(Milliseconds[static_cast<int>(feedback)]);
}

void TapticFeedback(NotificationFeedback feedback) { Vibrate(feedback == NotificationFeedback::None ? 0 : 20); }
