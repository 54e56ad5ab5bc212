// When the no-ads popup opens by itself, and how a period without ads starts and ends.
#pragma once

#include <string>

#include "ecs/feature.h"
#include "ecs/row.h"

class Loading;
struct DebugPage;

// Rewarded videos count too.
struct TotalInterstitialsThisSession {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "TotalInterstitialsThisSession", .Unique = true};
    int Value = 0;
};
struct NoAdsPopupShownAtInterstitialCount {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "NoAdsPopupShownAtInterstitialCount", .Unique = true};
    int Value = 0;
};

constexpr const char* TrovaraNoAdsPopup = "Trovara NoAdsPopup";

namespace NoAdsPopupService {

void ShowNoAdsPopupView();  // it shows whichever offer is current
void TryShowNoAdsPopup();   // the automatic rule

void SetNoAdsPopupAsSeenAtUserData();
bool IsNoAdsPopupAlreadySeenAtUserData();

int ItemsLeftToCollectToShow();
int InterstitialsLeftToSeeToShow();
std::string LogState();

}  // namespace NoAdsPopupService

class NoAdsPopupFeature : public Feature {
public:
    NoAdsPopupFeature();
};

class RemoveAdsForXDaysFeature : public Feature {
public:
    RemoveAdsForXDaysFeature();
};

// A start-up loader: a running period keeps the ads off before the first one could be shown.
void DisableAdsDuringPeriods(Loading& loading);

DebugPage NoAdsPopupCheats();
DebugPage NoAdsForXDaysCheats();
DebugPage NoAdsBundleCheats();
