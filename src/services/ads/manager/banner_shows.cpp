/*
 * Loads the banner through its load cycle and keeps its visibility in step with two flags, loaded
 * and wanted. LoadBanner waits for MediationStarted and then requests the unit, which leads back
 * to Create; the cycle's results and the callers' wishes meet in Update, which alone changes the
 * flags.
 */
#include "services/ads/manager/banner_shows.h"

#include "base/text/text.h"
#include "services/ads/manager/ads_events.h"

// Every request begins a cycle and creates the banner anew.
class BannerShows::Unit : public SingleUnit {
public:
    explicit Unit(BannerShows& banner) : SingleUnit(banner.cycle, banner.unit), banner(banner) {}

    bool StartsCycle(const std::string&) override { return true; }
    void Load(const std::string&) override { banner.Create(); }

private:
    BannerShows& banner;
};

BannerShows::BannerShows(LoadCycle& loadCycle, std::string id, TemblaAdsEvents& events)
    : cycle(loadCycle), unit(std::move(id)) {
    cycle.Use(std::make_unique<Unit>(*this));
    cycle.Loaded.Connect(life, [this, &events](const AdInfo&) {
        events.OnTemblaAdsAdLoadedEvent.Raise();
        // isWanted is read after the event was raised, so a ShowBanner or HideBanner that a
        // listener calls during it still counts.
        Update(true, isWanted);
    });
    cycle.LoadFailed.Connect(life, [this, &events](const ErrorInfo& error) {
        Update(false, isWanted);
        events.OnTemblaAdsAdFailedEvent.Raise(error.Message);
    });
    AdCallbacks& on = cycle.Kit.On(AdFormat::Banner);
    on.Clicked.Connect(life, [this, &events](const AdInfo& ad) {
        cycle.ReportClicked(ad, {});
        events.OnTemblaAdsAdClickedEvent.Raise();
    });
    on.Expanded.Connect(life, [this, &events](const AdInfo& ad) {
        cycle.Report("OnAdExpandedEvent", ad);
        events.OnTemblaAdsAdExpandedEvent.Raise(ad.NetworkName);
    });
    on.Collapsed.Connect(life, [this, &events](const AdInfo& ad) {
        cycle.Report("OnAdCollapsedEvent", ad);
        events.OnTemblaAdsAdCollapsedEvent.Raise(ad.NetworkName);
    });
}

void BannerShows::MediationStarted() { mediationStartTime = The<Clock>().UnscaledTime(); }

void BannerShows::LoadBanner(bool autoShow) {
    // Before the load this only notes the wish, and the banner appears when Loaded comes. Without
    // autoShow an earlier wish stays in force.
    if (autoShow) ShowBanner();
    loading.Reopen();
    Load(loading).Forget();
}

Task<> BannerShows::Load(Scope&) {
    constexpr double SettlingSeconds = 2;
    co_await Until([this] { return mediationStartTime.has_value(); });
    // The wait is a full 2 seconds, not the rest of them: if the mediation started 1.5 seconds
    // ago, the request goes out 3.5 seconds after its start.
    if (The<Clock>().UnscaledTime() - *mediationStartTime <= SettlingSeconds)
        co_await Seconds(SettlingSeconds, Time::Real);
    cycle.Units().RequestFirst();
}

void BannerShows::Create() {
    MediationKit& kit = cycle.Kit;
    kit.CreateBanner(unit);
    kit.SetBannerPlacement(unit, "MY_BANNER_PLACEMENT");
    kit.SetExtraParameter(AdFormat::Banner, unit, "adaptive_banner", TrueOrFalse(isAdaptive));
    // A text that is no color leaves the kit's background unset.
    if (Color color; FromText(backgroundColor, color)) kit.SetBannerBackgroundColor(unit, color);
}

void BannerShows::DestroyBanner() {
    loading.Reopen();
    cycle.Stop();
    // Hides a visible banner while it still exists, and drops the wish, so that a later
    // LoadBanner(false) does not show it.
    Update(false, false);
    cycle.Kit.DestroyBanner(unit);
}

void BannerShows::Update(bool loaded, bool wanted) {
    const bool wasVisible = IsVisible();
    isLoaded = loaded;
    isWanted = wanted;
    // The kit is called only when the visibility changes, so a second ShowBanner in a row does
    // nothing.
    if (IsVisible() != wasVisible) wasVisible ? cycle.Kit.HideBanner(unit) : cycle.Kit.ShowBanner(unit);
}
