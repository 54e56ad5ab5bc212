// What the player sees round an ad.
#pragma once

#include "base/tasks/task.h"
#include "ui/loading/async_loading.h"

// Covers the game while an ad is on its way and shown; coming back from it is no new session.
//
//     const LoadingAd covers;
//     co_await covers.Transition();  // first the game goes out of sight
//     co_await provider.Show(ad);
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

// There is no video to be rewarded for.
void ShowNoAdsAvailablePopup();
