/*
 * Turns sprites coming into view into two tallies per id, one of all sightings and one of unique
 * ones. A component on each marked sprite watches for the change and tells the tracker service,
 * which sends and empties both tallies at a fixed interval. Each change in the ad totals raises
 * the session number, by which the service and the components know that an id may count afresh.
 */
#include "game/map/sponsored_scenery/sponsored_scenery.h"

#include "app/config/config.h"
#include "app/loading/loader.h"
#include "app/startup/registry.h"
#include "app/tracking/tracking.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"
#include "game/map/camera/camera_service.h"
#include "game/map/sponsored_scenery/register.h"
#include "game/model/worlds/sponsorship.h"
#include "services/ads/ad_service.h"

EnvironmentImpressionTrackerService::EnvironmentImpressionTrackerService() {
    The<AdService>().TotalInterstitialsChanged.Connect(life, [this](int) { RefreshSession(); });
    The<AdService>().TotalRewardedVideosChanged.Connect(life, [this](int) { RefreshSession(); });
    ReportRegularly(life).Forget();
}

Task<> EnvironmentImpressionTrackerService::ReportRegularly(Scope&) {
    constexpr double EventIntervalSeconds = 30;
    while (true) {
        // The wait comes first, so nothing is reported until 30 seconds after the service is made.
        co_await Seconds(EventIntervalSeconds, Time::Real);
        TrackImpressions();
    }
}

void EnvironmentImpressionTrackerService::ImpressionVisible(const std::string& impressionId) {
    ++regularImpressions[impressionId];
    // The insertion succeeds only for an id not yet seen in this session. If an id is sighted
    // twice, then an ad is shown, then it is sighted once more, it has 3 regular and 2 unique
    // impressions, provided no report came between.
    if (uniqueImpressionsThisSession.insert(impressionId).second) ++uniqueImpressions[impressionId];
}

void EnvironmentImpressionTrackerService::RefreshSession() {
    // Only the set of seen ids is emptied. The tallies stay, because they still wait for their
    // report.
    uniqueImpressionsThisSession.clear();
    ++session;
}

void EnvironmentImpressionTrackerService::TrackImpressions() {
    const auto report = [](const char* event, OrderedMap<std::string, int>& counts) {
        // An interval without sightings sends no event.
        if (counts.size() == 0) return;
        std::string debugLine = fmt::format("{} | ", event);
        FendralParameters parameters;
        for (const auto& [id, count] : counts) {
            debugLine += fmt::format("{}:{} ,", id, count);
            parameters.emplace_back(id, ToText(count));
        }
        The<Tracking>().TrackEvent(std::move(debugLine), event, std::move(parameters));
        // Each report holds only what was added since the one before, so the tally starts again
        // from zero.
        counts.Clear();
    };
    report("impressions_sponsorship", regularImpressions);
    report("impressions_sponsorship_session", uniqueImpressions);
}

void StartEnvironmentImpressionTracker(Loading& loading) {
    loading.Make<EnvironmentImpressionTrackerService>();
    The<Tracking>().ScreenNameToReport = SponsorshipService::ScreenNameToReport;
}

namespace {

struct ImpressionTargetSettings {
    std::string ImpressionId;
    float PercentageRequiredForImpression = 0.5f;  // of the sprite, for the check when it is switched on
};
template <class F>
void Fields(F& f, ImpressionTargetSettings& s) {
    f("ImpressionId", s.ImpressionId);
    f("PercentageRequiredForImpression", s.PercentageRequiredForImpression);
}

// Counts once each time its sprite comes into view.
class EnvironmentImpressionTrackerTargetBehaviour : public Component {
public:
    explicit EnvironmentImpressionTrackerTargetBehaviour(ImpressionTargetSettings settings)
        : settings(std::move(settings)) {}

    void OnEnabled() override {
        // The config is read here and not in each frame, so a changed switch takes effect when the
        // component is next enabled.
        sprite = Config<EnvironmentImpressionTrackerConfig>().IsEnabled ? Owner().Get<SpriteView>() : nullptr;
        wasJustEnabled = true;
    }

    void OnFrame() override {
        if (!sprite) return;
        const bool isVisible = sprite->IsVisible();
        if (isVisible == wasVisible && !wasJustEnabled) return;
        auto* const tracker = Maybe<EnvironmentImpressionTrackerService>();
        // Leaving before wasVisible and wasJustEnabled are updated keeps the sighting pending, so
        // it is counted once the tracker exists.
        if (!tracker) return;  // it starts a moment after the game

        // A change from hidden to visible is enough by itself. The area check matters for a sprite
        // that was visible when it was switched off and is still visible when switched on again.
        const bool isSighted = (isVisible && !wasVisible) || (wasJustEnabled && IsVisibleEnough());
        // Once out of view, the sprite may count again in the same session.
        if (wasVisible && !isVisible) countedInSession.reset();
        // The exchange stores the current session and yields the old one. A sprite counted in
        // session 0 and switched off and on in view is not counted again, but after an ad has made
        // it session 1, it is.
        if (isSighted && std::exchange(countedInSession, tracker->Session()) != tracker->Session()) {
            tracker->ImpressionVisible(settings.ImpressionId);
        }
        wasVisible = isVisible;
        wasJustEnabled = false;
    }

private:
    bool IsVisibleEnough() const {
        const Rect bounds = sprite->Bounds(), seen = MapCamera().Seen();
        const float width = std::min(bounds.Max.X, seen.Max.X) - std::max(bounds.Min.X, seen.Min.X);
        const float height = std::min(bounds.Max.Y, seen.Max.Y) - std::max(bounds.Min.Y, seen.Min.Y);
        // Both sides must be tested, since two negative overlaps would multiply to a positive
        // area. With 0.5, a sprite of 4 by 2 needs more than 4 units in view, so exactly half is
        // too little.
        return width > 0 && height > 0 &&
               width * height > settings.PercentageRequiredForImpression * bounds.Width() * bounds.Height();
    }

    const ImpressionTargetSettings settings;
    const SpriteView* sprite = nullptr;   // null while counting is off
    std::optional<int> countedInSession;  // of the current sighting
    bool wasVisible = false, wasJustEnabled = false;
};

}  // namespace

void RegisterSponsoredScenery(Registry& registry) {
    registry.AddConfig<SponsorshipConfig>("Sponsorship");
    registry.AddConfig<EnvironmentImpressionTrackerConfig>("EnvironmentImpressionTracker");
    // The scenery names its component by this string, so the two must stay the same.
    registry.AddThing<EnvironmentImpressionTrackerTargetBehaviour, ImpressionTargetSettings>(
        "EnvironmentImpressionTrackerTargetBehaviour");
}
