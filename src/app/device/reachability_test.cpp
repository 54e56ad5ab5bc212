/*
 * Runs the reachability service in a scripted engine against a local test server that answers
 * well, badly or not at all. Requests and polls advance only while the tests run frames, so the
 * helpers turn frames into waiting. Listeners and a recording analytics object collect what the
 * service tells.
 */
#include <gtest/gtest.h>

#include <optional>

#include "app/config/app_config.h"
#include "app/device/reachability_service.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/tracking/tracking.h"
#include "base/files/temporary_folder.h"
#include "engine/frame/engine.h"
#include "engine/network/test_server.h"

namespace {

// Picks the reply by path. The space after the path is part of the match, so "/well" does not
// match a longer path that begins with it.
std::string Reply(const std::string& request) {
    const auto asks = [&](std::string_view path) { return request.starts_with("GET " + std::string(path) + " "); };
    if (asks("/well")) return "HTTP/1.1 204 No Content\r\n\r\n";
    if (asks("/busy")) return "HTTP/1.1 429 Too Many Requests\r\nContent-Length: 0\r\n\r\n";
    // The body "no" is announced as gzip but is not, so it arrives and cannot be decoded.
    if (asks("/garbled")) return "HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: 2\r\n\r\nno";
    if (asks("/broken")) return "HTTP/1.1 500 Broken\r\nContent-Length: 0\r\n\r\n";
    // Promises 100 bytes and sends 4, so the transfer stays incomplete.
    if (asks("/half")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
    return "";
}

// Joins the user properties into one text, in which both their order and a repeated report show.
struct NetworkReports : Analytics {
    void LogEvent(std::string_view, const FendralParameters&) override {}
    void SetUserProperty(std::string_view name, std::string_view value) override {
        Told += std::string(name) + "=" + std::string(value) + " ";
    }
    std::string Told;
};

class ReachabilityTest : public testing::Test {
protected:
    // The service member is built before this body runs, so its first network report precedes the
    // opening of the tracking. The last test expects that report all the same.
    ReachabilityTest() { tracking.Open(reports); }

    void Wait(double seconds) {
        for (double t = 0; t < seconds; t += Engine::FrameSeconds) engine.Frame();
    }
    // The optional tells "no answer yet" from the answer false. Ask writes to this local variable,
    // which is valid because the loop does not leave before the answer is there.
    bool IsOnline(std::string host) {
        config.ReachabilityHost = std::move(host);
        std::optional<bool> answer;
        Ask(life, &answer).Forget();
        while (!answer) engine.Frame();
        return *answer;
    }
    Task<> Ask(Scope& scope, std::optional<bool>* answer) { *answer = co_await service.IsOnline(scope); }

    TestServer server{Reply};
    TemporaryFolder folder;
    Engine engine{{.Folders = {"content", "build/content", folder.Path},
                   .Output = EngineOptions::OutputKind::Nothing,
                   .Scripted = true}};
    Provided<AppPausedService> pauses;
    Provided<FendralService> hub;
    Provided<Tracking> tracking;
    NetworkReports reports;
    AppConfig config{.ReachabilityOnlineInterval = 30, .ReachabilityOfflineInterval = 5};
    Provide<const AppConfig> configHere{config};
    ReachabilityService service;
    // Declared last and thus destroyed first, which ends the polling while the service and the
    // engine still exist.
    Scope life{"test"};
};

TEST_F(ReachabilityTest, AnswersWhateverTheServerDoes) {
    const std::pair<const char*, bool> cases[] = {
        {"/well", true}, {"/busy", true}, {"/garbled", true}, {"/broken", false}, {"/half", false}, {"/silent", false},
    };
    for (const auto& [path, isOnline] : cases) EXPECT_EQ(IsOnline(server.Url(path)), isOnline) << path;
    EXPECT_FALSE(IsOnline("http://127.0.0.1:1/refused"));
    EXPECT_TRUE(IsOnline(""));  // without a server, the device's own state counts
    // Without a network the answer is false even for the path that succeeded above.
    The<Device>().Network = NetworkKind::None;
    EXPECT_FALSE(IsOnline(server.Url("/well")));
    EXPECT_FALSE(IsOnline(""));
}

// With both intervals at 0, Poll falls back to its shortest wait of one second. Without that wait,
// the call to Poll would not return, since no host is configured and each round has its answer at
// once.
TEST_F(ReachabilityTest, LetsFramesPassWhateverTheIntervals) {
    config.ReachabilityOnlineInterval = config.ReachabilityOfflineInterval = 0;
    service.Poll(life).Forget();
    Wait(2);
    EXPECT_EQ(service.Last(), Reachability::Online);
}

TEST_F(ReachabilityTest, TellsEachChangeOnce) {
    using enum Reachability;
    std::vector<Reachability> told;
    service.Changed.Connect(life, [&](Reachability now) { told.push_back(now); });
    // An update with an unchanged network reports nothing, and following the network is no check
    // of reachability.
    hub.Updated.Raise();
    EXPECT_EQ(service.Last(), None);
    service.Poll(life).Forget();
    // No frame has run yet: without a host, the first round finishes inside the call to Poll.
    EXPECT_EQ(told, std::vector{Online});
    The<Device>().Network = NetworkKind::None;
    // The next poll is due after 30 seconds, so the lost network is not noticed yet.
    Wait(29);
    EXPECT_EQ(told, std::vector{Online});
    // Now at 41 seconds: the polls at about 30, 35 and 40 seconds all find the device offline.
    Wait(12);  // several polls, but only one change
    EXPECT_EQ(told, (std::vector{Online, Offline}));
    // Lets the service see the offline state before the network changes again. The second of the
    // two later updates finds no change.
    hub.Updated.Raise();
    The<Device>().Network = NetworkKind::Carrier;
    hub.Updated.Raise();
    hub.Updated.Raise();
    Wait(5);
    EXPECT_EQ(told, (std::vector{Online, Offline, Online}));
    EXPECT_EQ(reports.Told, "network_status=wifi network_status=offline network_status=data ");
}

}  // namespace
