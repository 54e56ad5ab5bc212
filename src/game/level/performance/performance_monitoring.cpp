/*
 * Measures frame times by location and sends two kinds of tracking event: a spike for a single
 * slow frame and an average for the others. The frame system feeds AddFrame, which reports a spike
 * or adds to `frames` and `time`. The average goes out when enough time has gathered or when the
 * location changes. The location systems react to records of the home screen and of map loading
 * and set the name and details, which Report sends along with the session length and the heap
 * size.
 */
#include "game/level/performance/performance_monitoring.h"

#include "app/config/config.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/sessions_service.h"
#include "app/tracking/tracking.h"
#include "base/text/text.h"
#include "ecs/reactive.h"
#include "engine/frame/allocations.h"
#include "game/level/navigation/home_records.h"
#include "game/level/performance/frame_log.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "ui/loading/async_loading.h"
#include "ui/views/modal_records.h"
#include "ui/views/view_records.h"

namespace {

// The whole name of the top modal, as "trovarasettingsscreen". The event "screen_view" uses a shorter form.
std::string GetCurrentScreenName() {
    const AppPausedService* pauses = Maybe<AppPausedService>();
    // An ad counts as the screen whatever modal is open under it. The name stays empty if there is
    // no modal or the top one is already ending.
    if (pauses && pauses->IsShowingAd()) return "ad";
    const ModalHistory* history = Game().Find<ModalHistory>();
    if (!history || history->Value.empty()) return "";
    const GameEntity top = history->Value.back();
    if (!top || top.Has<Destroyed>() || !top.Has<Asset>()) return "";
    std::string name = LowerCase(top.Get<Asset>().Value);
    std::erase(name, ' ');
    return name;
}

// The debug line starts with `measured`.
void Report(std::string_view measured, std::string event, FendralParameters parameters, std::string location) {
    const SessionsService* sessions = Maybe<SessionsService>();
    // Without a sessions service the duration is reported as 0. The cast below cuts off fractions,
    // so 59.9 seconds become 59.
    const TimeSpan session = sessions ? The<Clock>().UtcNow() - sessions->SessionStartTime() : TimeSpan{};
    const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(session).count();
    const double memory = static_cast<double>(HeapInUse()) / (1024 * 1024);
    parameters.insert(parameters.end(),
                      {{"location", location}, {"session_duration_s", seconds}, {"total_memory_mb", memory}});
    The<Tracking>().TrackEvent(fmt::format("{}, location: {}, sessionDurationSeconds: {}, totalMemory: {}", measured,
                                           location, seconds, memory),
                               std::move(event), std::move(parameters), 3);
}

// Frames during loading or in the background are not measured.
class PerformanceMonitoringTrackFpsSystem {
public:
    void Initialise() {
        // The argument is ignored: both the start and the end of a pause set the flag, and the
        // next Execute clears it and skips one frame.
        pauses = The<AppPausedService>().PauseChanged.Connect([this](bool) { wasPaused = true; });
    }

    void Execute(PerformanceMonitoringService& service, const AppContext& app, const Clock& clock) {
        const AppPausedService& paused = The<AppPausedService>();
        if (std::exchange(wasPaused, false)) return;  // this frame's duration includes the time away
        if (paused.IsPaused() || paused.IsShowingAd() || app.Has<AsyncLoading>()) return;
        service.AddFrame(clock.UnscaledDelta());
    }

private:
    Connection pauses;
    bool wasPaused = false;
};

// Calls `set` with the service when a Record is added. The entities are not passed on, so `set`
// looks up what it needs in the game context. As a plain function pointer it accepts only lambdas
// without captures.
template <class Record>
struct LocationSystem : Reactive {
    explicit LocationSystem(void (*set)(PerformanceMonitoringService&))
        : Reactive(Added<Record>(), [set](std::span<const GameEntity>) { set(The<PerformanceMonitoringService>()); }) {}
};

}  // namespace

void PerformanceMonitoringService::SetNewLocation(std::string name, bool sendLastLocationFps) {
    const int least = Config<PerformanceMonitoringConfig>().AverageFpsMinSendIntervalSeconds;
    // The average has to go out before `location` changes, because SendAverage reports the current
    // one. A stay that is too short is dropped: with a minimum of 10 seconds, 8 are discarded and
    // 12 are sent.
    if (sendLastLocationFps && !CurrentLocation().empty() && time > static_cast<float>(least)) SendAverage();
    time = 0;
    frames = 0;
    location = std::move(name);
}

std::string PerformanceMonitoringService::CurrentLocation() const {
    // "main_menu" with the details "shop" becomes "main_menu_shop".
    return locationDetails.empty() ? location : location + "_" + locationDetails;
}

void PerformanceMonitoringService::AddFrame(float seconds) {
    const PerformanceMonitoringConfig& config = Config<PerformanceMonitoringConfig>();
    // A spike returns early and so never counts towards the average. With a threshold of 100, a
    // frame of 0.15 seconds is 150 ms and is reported on its own.
    if (const float milliseconds = seconds * 1000;
        milliseconds > static_cast<float>(config.FrameSpikeThresholdMilliseconds)) {
        const std::string screen = GetCurrentScreenName();
        return Report(fmt::format("TrackFrameSpike durationMillis: {}, screenName: {}", milliseconds, screen),
                      "frame_spike", {{"duration_msec", milliseconds}, {"screen_name", screen}}, CurrentLocation());
    }
    ++frames;
    time += seconds;
    if (time > static_cast<float>(config.AverageFpsAutoSendIntervalSeconds)) SendAverage();
}

void PerformanceMonitoringService::SendAverage() {
    // 150 frames in 5 seconds give 30. Without frames the result is 0, which avoids a division by
    // zero.
    const float fps = frames < 1 ? 0 : static_cast<float>(frames) / time;
    Report(fmt::format("TrackAverageFps averageFps: {}", fps), "average_fps", {{"fps", fps}}, CurrentLocation());
    time = 0;
    frames = 0;
}

PerformanceMonitoringFeature::PerformanceMonitoringFeature() : Feature("PerformanceMonitoringFeature") {
    using Service = PerformanceMonitoringService;
    Add<LocationSystem<HomeRequest>>([](Service& service) { service.SetNewLocation("main_menu", true); });
    Add<LocationSystem<CurrentActiveMainMenuUiTab>>([](Service& service) {
        const GameContext& game = Game();
        const GameEntity tab = game.FindBy<MainMenuTab>(game.Get<CurrentActiveMainMenuUiTab>().Value);
        // If the tab has no page, the previous details stay.
        if (tab) service.SetLocationDetails(tab.Get<MainMenuTab>().Data->TrackingId);
    });
    Add<LocationSystem<MapDataRecord>>([](Service& service) {
        // The name is set before the details, so that the last average still goes out under the
        // complete old location.
        service.SetNewLocation(LevelLocation(Game().Get<LevelTrackingInfo>()), true);
        service.SetLocationDetails("loading");
    });
    Add<LocationSystem<MapPopulateRequest>>([](Service& service) { service.SetLocationDetails("populating"); });
    // The change is delayed, so the first frames after the map is populated still count as
    // "populating".
    Add<LocationSystem<MapPopulated>>(
        [](Service& service) { Later(MapLife(), 2, [&service] { service.SetLocationDetails("playing"); }); });
    Add<PerformanceMonitoringTrackFpsSystem>();
    Add<PerformanceLoggerSystem>();
}
