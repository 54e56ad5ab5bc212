/*
 * Decides whether the internet can be reached, and separately reports the kind of network to
 * analytics. Poll and IsOnline share one rule: the device's state and the configuration may settle
 * the answer, otherwise the configured host is asked. Poll keeps the last result and raises
 * Changed when it differs. The network kind is compared on each Updated signal, independent of the
 * polling.
 */
#include "app/device/reachability_service.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/hub/fendral_service.h"
#include "app/tracking/tracking.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "engine/network/network.h"

static const Logger logger{"ReachabilityService"};

// The answer where no server has to be asked.
static std::optional<bool> KnownReachability() {
    // Tested before the host, so a device without a network is offline even if no host is
    // configured.
    if (The<Device>().Network == NetworkKind::None) return false;
    if (Config<AppConfig>().ReachabilityHost.empty()) return true;  // trust the device
    return std::nullopt;
}

static Task<bool> Reaches(Scope& scope, int timeOut) {
    if (const std::optional<bool> known = KnownReachability()) co_return *known;

    const std::string& host = Config<AppConfig>().ReachabilityHost;
    constexpr int TooManyRequests = 429;
    const WebAnswer answer = co_await The<Network>().Ask(scope, {.Url = host, .TimeOut = timeOut});
    // What counts is that a server replied. Status 429 and a body that cannot be decoded both
    // prove that, while a status such as 500 counts as offline.
    const bool isOnline =
        answer.Succeeded() || answer.Result == WebResult::DataError || answer.Status == TooManyRequests;
    if (!isOnline) logger.Debug("{}: {}", host, answer.Error);
    co_return isOnline;
}

// Reports the initial network itself, because FollowNetwork speaks up only after a change.
ReachabilityService::ReachabilityService() : network(The<Device>().Network) {
    ReportNetwork();
    frames = The<FendralService>().Updated.Connect([this] { FollowNetwork(); });
}

void ReachabilityService::FollowNetwork() {
    if (network == The<Device>().Network) return;
    network = The<Device>().Network;
    ReportNetwork();
}

void ReachabilityService::ReportNetwork() const {
    // Indexed by NetworkKind, so the order must match that enum.
    constexpr const char* Names[] = {"offline", "data", "wifi"};
    The<Tracking>().Track(
        {[status = network](Tracking&) { Tracking::Logger.Debug("TrackNetworkStatus Status: {}", NameOf(status)); },
         [status = network](Tracking& tracking) {
             tracking.SetAnalyticsUserProperty("network_status", Names[static_cast<int>(status)]);
         }});
}

Task<bool> ReachabilityService::IsOnline(Scope& scope) {
    constexpr int Patience = 15;
    return Reaches(scope, Patience);
}

// Runs until its scope ends. The first round always raises Changed, because the last result starts
// as None.
Task<> ReachabilityService::Poll(Scope& scope) {
    while (true) {
        constexpr int Patience = 60;  // a timeout, or a hanging request would keep the game offline
        const std::optional<bool> known = KnownReachability();  // spares the resting frames a task
        const bool isOnline = known ? *known : co_await Reaches(scope, Patience);
        const Reachability now = isOnline ? Reachability::Online : Reachability::Offline;
        if (now != last) {
            // Stored before the signal is raised, so that a listener calling Last() gets the new
            // result.
            last = now;
            logger.Info("{}", NameOf(now));
            Changed.Raise(now);
        }
        // Read anew in each round, so a changed interval applies from the next wait on.
        const AppConfig& config = Config<AppConfig>();
        const float interval = isOnline ? config.ReachabilityOnlineInterval : config.ReachabilityOfflineInterval;
        constexpr float Shortest = 1;  // an interval of 0 would never return to the frame
        co_await Seconds(std::max(interval, Shortest));
    }
}
