#pragma once

#include <optional>

#include "services/ads/manager/load_cycle.h"

struct TemblaAdsEvents;

// The banner is visible exactly while it is loaded and wanted.
class BannerShows {
public:
    BannerShows(LoadCycle& cycle, std::string unit, TemblaAdsEvents& events);

    void MediationStarted();
    void LoadBanner(bool autoShow);  // waits for the mediation
    void ShowBanner() { Update(isLoaded, true); }
    void HideBanner() { Update(isLoaded, false); }
    void DestroyBanner();
    bool IsVisible() const { return isLoaded && isWanted; }

    // Both hold from the next load on.
    void SetBannerBackground(std::string htmlColor) { backgroundColor = std::move(htmlColor); }
    void SetAdaptiveBannerEnabled(bool isEnabled) { isAdaptive = isEnabled; }

private:
    class Unit;

    Task<> Load(Scope& scope);
    void Create();
    void Update(bool loaded, bool wanted);

    LoadCycle& cycle;
    const std::string unit;
    std::string backgroundColor = "#ffffff";
    std::optional<double> mediationStartTime;
    bool isLoaded = false, isWanted = false, isAdaptive = false;
    Scope loading{"banner load"};
    Scope life{"banner"};
};
