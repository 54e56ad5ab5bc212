// The overlay and popups that accompany an ad.
#pragma once

#include "base/tasks/task.h"
#include "ui/loading/async_loading.h"

// Covers the game while an ad loads and plays, and keeps the return from starting a new session:
//
//   const LoadingAd covers;
//   co_await covers.Transition();  // waits until the overlay has faded in
//   co_await provider.Show(ad);
class LoadingAd {
public:
    LoadingAd();
    ~LoadingAd();
    LoadingAd(const LoadingAd&) = delete;
    LoadingAd& operator=(const LoadingAd&) = delete;

    task::Wait Transition() const;

private:
    const LoadingOverlay overlay{{.FadesIn = true}};
};

// Tells the player that no rewarded video is available.
void ShowNoAdsAvailablePopup();
