// Why play is interrupted. Returning from an ad or a purchase does not start a new session.
#pragma once

#include "base/tasks/signal.h"

class AppPausedService {
public:
    Signal<bool> PauseChanged, ShowingAdChanged;

    // Whether play rests because the player is elsewhere. That is so while the app is paused, and also while another
    // window is in front of this one, which the game goes on drawing.
    bool IsAway() const;
    bool IsPaused() const { return isPaused; }
    void SetPaused(bool value) { Set(isPaused, value, PauseChanged); }
    bool IsShowingAd() const { return isShowingAd; }
    void SetShowingAd(bool value) { Set(isShowingAd, value, ShowingAdChanged); }
    bool IsPurchasing = false;
    bool IsCheckingNotificationPermissions = false;

private:
    static void Set(bool& flag, bool value, Signal<bool>& changed) {
        if (flag == value) return;
        flag = value;
        changed.Raise(value);
    }

    bool isPaused = false, isShowingAd = false;
};
