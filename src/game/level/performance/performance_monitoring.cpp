#include "game/level/performance/performance_monitoring.h"

#include "app/config/config.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/sessions_service.h"
#include "app/tracking/tracking.h"
#include "ecs/reactive.h"
#include "engine/frame/allocations.h"
#include "game/level/navigation/home_records.h"
#include "game/level/performance/frame_log.h"
#include "game/level/tracking/level_tracking.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_service.h"

namespace {

void Report(std::string event, TrackingParameters parameters, std::string location) {
    const SessionsService* sessions = Maybe<SessionsService>();
    const TimeSpan session = sessions ? The<Clock>().UtcNow() - sessions->SessionStartTime() : TimeSpan{};
    parameters.emplace_back("location", std::move(location));
    parameters.emplace_back("session_duration_s", std::chrono::duration_cast<std::chrono::seconds>(session).count());
    parameters.emplace_back("total_memory_mb", static_cast<double>(HeapInUse()) / (1024 * 1024));
    The<Tracking>().LogAnalyticsEvent(std::move(event), std::move(parameters), 3);
}

// Frames during loading or in the background are not measured.
class MeasureFramesSystem {
public:
    void Initialise() {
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

template <class Record>
struct LocationSystem : Reactive {
    explicit LocationSystem(void (*set)(PerformanceMonitoringService&))
        : Reactive(Added<Record>(), [set](std::span<const GameEntity>) { set(The<PerformanceMonitoringService>()); }) {}
};

}  // namespace

void PerformanceMonitoringService::SetNewLocation(std::string name) {
    const int least = Config<PerformanceMonitoringConfig>().AverageFpsMinSendIntervalSeconds;
    if (!CurrentLocation().empty() && time > static_cast<float>(least)) SendAverage();
    time = 0;
    frames = 0;
    location = std::move(name);
}

std::string PerformanceMonitoringService::CurrentLocation() const {
    return locationDetails.empty() ? location : location + "_" + locationDetails;
}

void PerformanceMonitoringService::AddFrame(float seconds) {
    const PerformanceMonitoringConfig& config = Config<PerformanceMonitoringConfig>();
    if (const float milliseconds = seconds * 1000;
        milliseconds > static_cast<float>(config.FrameSpikeThresholdMilliseconds)) {
        return Report("frame_spike",
                      {{"duration_msec", milliseconds}, {"screen_name", The<ModalService>().ScreenName()}},
                      CurrentLocation());
    }
    ++frames;
    time += seconds;
    if (time > static_cast<float>(config.AverageFpsAutoSendIntervalSeconds)) SendAverage();
}

void PerformanceMonitoringService::SendAverage() {
    Report("average_fps", {{"fps", static_cast<float>(frames) / time}}, CurrentLocation());
    time = 0;
    frames = 0;
}

PerformanceMonitoringFeature::PerformanceMonitoringFeature() : Feature("PerformanceMonitoringFeature") {
    using Service = PerformanceMonitoringService;
    Add<LocationSystem<HomeRequest>>([](Service& service) { service.SetNewLocation("main_menu"); });
    Add<LocationSystem<CurrentActiveMainMenuUiTab>>([](Service& service) {
        const GameContext& game = The<GameContext>();
        const GameEntity tab = game.FindBy<MainMenuTab>(game.Get<CurrentActiveMainMenuUiTab>().Value);
        if (tab) service.SetLocationDetails(tab.Get<MainMenuTab>().Data->TrackingId);
    });
    Add<LocationSystem<MapDataRecord>>([](Service& service) {
        service.SetNewLocation(LevelLocation(The<GameContext>().Get<LevelTrackingInfo>()));
        service.SetLocationDetails("loading");
    });
    Add<LocationSystem<MapPopulateRequest>>([](Service& service) { service.SetLocationDetails("populating"); });
    Add<LocationSystem<MapPopulated>>([](Service& service) {
        Later(The<CustomLevelProvider>().MapLife(), 2, [&service] { service.SetLocationDetails("playing"); });
    });
    Add<MeasureFramesSystem>();
    Add<FrameLogSystem>();
}
