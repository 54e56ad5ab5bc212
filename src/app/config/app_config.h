// Settings of the app as a whole.
#pragma once

#include <string>
#include <vector>

struct KeyRename {
    std::string From, To;
};
template <class F>
void Fields(F& f, KeyRename& r) {
    f("From", r.From);
    f("To", r.To);
}

struct AppConfig {
    int FirstAdFreeSeconds = 0;  // before the first interstitial
    int AdFreeSeconds = 0;       // between interstitials
    int AdFreeSkips = 0;         // how many interstitial opportunities are skipped

    int TargetFrameRate = 60;
    bool EnableInstagramButton = false;

    std::vector<std::string> CurrencyIds{"GC"};  // must contain "GC", in which older saves kept their coins
    std::vector<KeyRename> LocalMigrations;      // renamed keys of the player's store
    bool UseRemoteConfig = false;                // use remote values even in development builds

    std::string MinimumAppVersion;  // older ones cannot skip ForceUpdatePopup, which nothing opens

    std::string ContentHost;  // serves the worlds that are not bundled with the game

    std::string ReachabilityHost;  // polled to detect being online; if empty, the OS is asked
    bool UseReachability = false;
    float ReachabilityOnlineInterval = 30, ReachabilityOfflineInterval = 5;  // seconds between polls
    bool ReachabilityShowOfflinePopup = false;

    bool TapticFeedbackEnabledByDefault = false;

    // Read and shown, but without an effect.
    std::string AppId, LatestAppVersion, LoggingHost;
    std::vector<std::string> AssociatedDomains;
    int LoggingPort = 0, ConversionValueTimeWindow = 0;
};
template <class F>
void Fields(F& f, AppConfig& c) {
    f("AppId", c.AppId);
    f("FirstAdFreeSeconds", c.FirstAdFreeSeconds).Under("Ads").Remote("fendral_ads_first_interstitial_delay");
    f("AdFreeSeconds", c.AdFreeSeconds).Remote("fendral_ads_interstitial_display_interval");
    f("AdFreeSkips", c.AdFreeSkips).Remote("AdFreeSkips");
    f("TargetFrameRate", c.TargetFrameRate).Under("App");
    f("EnableInstagramButton", c.EnableInstagramButton);
    f("CurrencyIds", c.CurrencyIds).Under("Currency");
    f("LocalMigrations", c.LocalMigrations).Under("Data Migration");
    f("AssociatedDomains", c.AssociatedDomains).Under("Analytics");
    f("UseRemoteConfig", c.UseRemoteConfig);
    f("MinimumAppVersion", c.MinimumAppVersion).Under("Force Update").Remote("MinimumAppVersion").WithoutEffect();
    f("LatestAppVersion", c.LatestAppVersion).Remote("LatestAppVersion").WithoutEffect();
    f("LoggingHost", c.LoggingHost).Under("Logging");
    f("LoggingPort", c.LoggingPort);
    f("ConversionValueTimeWindow", c.ConversionValueTimeWindow);
    f("ContentHost", c.ContentHost).Under("Downloads").Remote("ContentHost");
    f("ReachabilityHost", c.ReachabilityHost).Under("Reachability");
    f("UseReachability", c.UseReachability);
    f("ReachabilityOnlineInterval", c.ReachabilityOnlineInterval);
    f("ReachabilityOfflineInterval", c.ReachabilityOfflineInterval);
    f("ReachabilityShowOfflinePopup", c.ReachabilityShowOfflinePopup);
    f("TapticFeedbackEnabledByDefault", c.TapticFeedbackEnabledByDefault).Under("Taptic Feedback");
}
