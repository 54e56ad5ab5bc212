// The core over real HTTP, on an engine without the game.
#include "services/publisher/orrivant_core.h"

#include <gtest/gtest.h>

#include "base/core/log.h"
#include "base/files/temporary_folder.h"
#include "engine/device/device.h"
#include "engine/frame/allocations.h"
#include "engine/frame/engine.h"
#include "engine/network/encoding.h"
#include "services/publisher/counters.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/test_publisher.h"

namespace {

using Json = TestPublisher::Json;
using Texts = std::vector<std::string>;

std::string OpenAnswer(std::string_view value) {
    const Json config = {{"tag", "A"}, {"data", {{"keys", {"x"}}, {"values", {value}}}}};
    return Json{{"user_id", "u1"}, {"hash", "h1"}, {"remote_config_json", config.dump()}}.dump();
}

std::string NamesOf(const Json& record) {
    std::string names;
    for (const auto& member : record.items()) names += (names.empty() ? "" : " ") + member.key();
    return names;
}

class OrrivantCoreTest : public testing::Test {
protected:
    OrrivantCoreTest() { server.WriteSettings(folder.Path); }

    void Create() {
        core.reset();
        Folders folders = FindFolders();
        folders.Data = folder.Path;
        engine.emplace(
            EngineOptions{.Folders = folders, .Output = EngineOptions::OutputKind::Nothing, .Scripted = true});
        core.emplace(*engine);
    }
    void Start() {
        Create();
        core->Init();
        Settle();
    }
    void Settle() {
        engine->Frame();
        for (int frame = 0; frame < 1800 && !core->IsIdle(); ++frame) engine->Frame();
        ASSERT_TRUE(core->IsIdle());
    }

    // The last one of that type; null if there is none.
    Json ReceivedEvent(std::string_view type) {
        Json found;
        for (const TestPublisher::Request& request : server.Received("/v3/event")) {
            if (request.Record()["type"] == type) found = request.Record();
        }
        return found;
    }

    TemporaryFolder folder;
    TestPublisher server;
    std::optional<Engine> engine;
    std::optional<Provided<OrrivantCore>> core;
};

}  // namespace

TEST_F(OrrivantCoreTest, TheHandshakeIsSignedAndHasItsMembersInOrder) {
    Start();
    const TestPublisher::Request open = server.Received("/v3/open").at(0);
    const std::string headers =
        fmt::format("Content-Type: application/json\r\nContent-Encoding: gzip\r\nAuthorization: {}\r\nGameID: game\r\n",
                    Hex(HmacSha256("secret", open.Body)));
    EXPECT_NE(open.Head.find(headers), std::string::npos) << open.Head;
    EXPECT_EQ(NamesOf(open.Envelope()), "data current_session_id is_offline is_fail");
    EXPECT_EQ(NamesOf(open.Record()),
              "platform idfa idfv bundle lang app_version build_number device_cpu_arch os_version sdk_version "
              "fendral_version device_model user_tag create_date session_id real_session_id real_time_since_start_up "
              "first_install_time install_time timezone_offset user_id orrivant_id consent_status order mirror_data "
              "adid network_name campaign_name adgroup_name creative_name ua_cost locale is_old_user gdpr_supported "
              "hash tc_string ios_age_range_data android_age_range_data");
    EXPECT_EQ(open.Record()["hash"], nullptr);
    EXPECT_EQ(ReceivedEvent("open_request")["user_id"], "u1");
}

TEST_F(OrrivantCoreTest, OnlyARealAnswerReplacesWhatIsStored) {
    server.Answer("/v3/open", 200, OpenAnswer("stored"));
    Start();

    struct Case {
        int Status;
        std::string Body, Value;
        int UsesRemoteConfig;
    };
    const Case cases[] = {
        {204, "", "stored", 1},
        {500, OpenAnswer("error"), "stored", -1},
        {200, "<html>", "stored", -1},
        {200, "{}", "stored", -1},
        {200, R"({"user_id": 5})", "stored", -1},
        {200, R"({"user_id": "u1", "hash": "h1", "remote_config_json": "{"})", "stored", 1},
        {200, R"({"internal_config": {"ads_disabled": "false", "min_app_version": 9}, )" + OpenAnswer("rest").substr(1),
         "rest", 1},
        {200, OpenAnswer("fresh"), "fresh", 1},
        {200, R"({"user_id": "u1", "hash": "h1"})", "fresh", 1},
        {204, "", "", 1},  // a withdrawn value lasts until the next start
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Body);
        server.Answer("/v3/open", c.Status, c.Body);
        Start();
        EXPECT_EQ(server.Received("/v3/open").back().Record()["hash"], "h1");
        EXPECT_EQ(The<RemoteValues>().Get("x", ""), c.Value);
        EXPECT_EQ(core->UserId(), "u1");
        EXPECT_EQ(ReceivedEvent("open_request")["value_int1"], c.UsesRemoteConfig);
    }
}

TEST_F(OrrivantCoreTest, AUserCreatedAfterAFailedOpenIsKept) {
    server.Answer("/v3/open", 500);
    server.Answer("/v4/user", 200, R"({"user_id": "u2"})");
    Start();
    server.Answer("/v4/user", 500);
    Start();
    EXPECT_EQ(server.Received("/v4/user").at(1).Record()["user_id"], "u2");
    EXPECT_EQ(server.Received("/v4/user").at(1).Record()["locale"], "");
    EXPECT_EQ(core->UserId(), "u2");
}

TEST_F(OrrivantCoreTest, AGameThatEndsBeforeTheStartHasNoSession) {
    Create();
    engine->Quitting.Raise();
    EXPECT_EQ(core->TimeSpend(), 0);
    EXPECT_EQ(core->Queue().Waiting(), 0u);
}

TEST_F(OrrivantCoreTest, TheSoundIsResetAfterThreeSecondsIfTheFixIsOn) {
    Start();
    EXPECT_FALSE(Orrivant::ResetSoundWithDelay(core->Life).IsRunning());

    The<RemoteValues>().Set("sound_fix_enabled", "true");
    const double start = The<Clock>().Time();
    const Task<> reset = Orrivant::ResetSoundWithDelay(core->Life);
    while (reset.IsRunning()) engine->Frame();
    EXPECT_NEAR(The<Clock>().Time() - start, 3, 0.1);
}

TEST_F(OrrivantCoreTest, ASilentServerDelaysTheStartByTenSeconds) {
    boost::asio::io_context context;
    const boost::asio::ip::tcp::acceptor silent(context, {boost::asio::ip::address_v4::loopback(), 0});
    WriteFile(folder.Path / "publisher.json",
              fmt::format(R"({{"ApiHost": "http://127.0.0.1:{}", "GameId": "a", "GameSecret": "b"}})",
                          silent.local_endpoint().port()));
    Create();
    The<Clock>().SetScale(20);
    core->Init();
    while (!core->IsReady() && The<Clock>().Time() < 20) engine->Frame();
    EXPECT_NEAR(The<Clock>().Time(), 10, 0.5);
}

TEST_F(OrrivantCoreTest, ARetryTellsHowTheLastTryFailed) {
    Start();
    The<Device>().Network = NetworkKind::None;
    Orrivant::Transaction("earn", 3, 5, 20, "chest");
    engine->Frame();
    The<Device>().Network = NetworkKind::Local;
    server.Answer("/v3/transaction", 503);
    while (server.Received("/v3/transaction").empty()) engine->Frame();
    server.Answer("/v3/transaction", 200);
    Settle();

    Texts flags;
    for (const TestPublisher::Request& request : server.Received("/v3/transaction")) {
        flags.push_back(request.Envelope()["is_offline"].dump() + " " + request.Envelope()["is_fail"].dump());
    }
    EXPECT_EQ(flags, (Texts{"true false", "false true"}));
}

TEST_F(OrrivantCoreTest, AFailedHealthCheckTurnsTheBreakerOnUntilOneSucceeds) {
    server.Answer("/health_check", 500);
    Start();
    const auto checkAgain = [&] {
        engine->Leave(301);
        Settle();
        return core->Queue().CircuitBreakerEnabled;
    };
    EXPECT_TRUE(checkAgain());
    server.Answer("/health_check", 200, R"({"retry_period": 60, "retry_count": 7})");
    EXPECT_FALSE(checkAgain());
    EXPECT_EQ(core->Health().RetryPeriod, 60);
    EXPECT_EQ(core->Health().RetryCount, 7);
}

TEST_F(OrrivantCoreTest, EveryReturnStartsASessionAndALongAbsenceARealOne) {
    Start();
    const std::int64_t first = core->SessionId();
    engine->Leave(299);
    Settle();
    EXPECT_GT(core->SessionId(), first);
    EXPECT_EQ(core->RealSessionId(), first);
    EXPECT_EQ(server.Received("/v3/session").at(0).Record()["start_time"], first);
    EXPECT_EQ(server.Received("/v3/monitoring").size(), 1u);

    engine->Leave(301);
    Settle();
    Orrivant::Event("back", -1);
    Settle();
    EXPECT_EQ(core->RealSessionId(), core->SessionId());
    EXPECT_EQ(ReceivedEvent("back")["order"], 0);
    EXPECT_EQ(MetaDataUtils::TotalSessionCount.Get(), 2);
    EXPECT_LT(core->TimeSpend(), 60'000) << "the time away does not count";
}

TEST_F(OrrivantCoreTest, ParametersFillTheSlotsInOrder) {
    Start();
    Params parameters;
    for (int i = 1; i <= 9; ++i) parameters.Set(fmt::format("k{}", i), "first");
    parameters.Set("k2", "again").Set("count", 3).MergeParams(Params().Set("count", 4).Set("price", 0.5));
    Orrivant::LevelStarted(7, "seven");
    Orrivant::Event("full", 7, parameters);
    Settle();

    const Json event = ReceivedEvent("full");
    const Json expected = {{"level_id", "seven"},   {"value_string2", "again"}, {"key_string8", "k8"},
                           {"value_int1", 3},       {"key_int2", nullptr},      {"value_double1", 0.5},
                           {"custom_data", nullptr}};
    for (const auto& member : expected.items()) EXPECT_EQ(event.at(member.key()), member.value()) << member.key();
}

TEST_F(OrrivantCoreTest, CountsFailuresAndTheLastTenResults) {
    Create();
    for (int level = 0; level < 9; ++level) Orrivant::LevelCompleted(level);
    for (const int level : {7, 7, 8}) Orrivant::LevelFailed(level);
    EXPECT_EQ(MetaDataUtils::SessionLevelRecurringFailCount.Get(), 2);
    EXPECT_EQ(MetaDataUtils::LastXLevelsFailCount.Get(), "WWWWWWWFFF");

    MetaDataUtils::CountRealSession();
    EXPECT_EQ(MetaDataUtils::SessionLevelFailCount.Get(), 0);
    EXPECT_EQ(MetaDataUtils::LevelCompleteCount.Get(), 9);
}

TEST_F(OrrivantCoreTest, SendsMilestonesAndTheTokensOfRules) {
    server.Answer("/v3/event/retrieve", 200, R"({"events": [
        {"token": "once", "condition": "totalInterstitialCount >= 3", "unique": true},
        {"token": "start", "condition": "newSession"},
        {"token": "paid", "condition": "ltv > 0"}]})");
    Texts tokens;
    const auto start = [&]() -> TemblaEventUtils& {
        Start();
        The<TemblaEventUtils>().TokenReached.Connect(core->Life, [&](const std::string& t) { tokens.push_back(t); });
        return The<TemblaEventUtils>();
    };

    TemblaEventUtils& first = start();
    for (int watch = 0; watch < 10; ++watch) first.SendInterstitialEvents();
    EXPECT_EQ(std::exchange(tokens, {}), (Texts{"start", "once"}));

    TemblaEventUtils& second = start();
    second.SendInterstitialEvents();
    second.SendTimeSpendEvents(500);
    second.SendTimeSpendEvents(500);
    The<LtvManager>().UpdateRevenue(7);
    second.SendLevelEvents(50);
    EXPECT_EQ(tokens, (Texts{"FullScreenWatched_10", "start", "Timespend_30", "Timespend_60", "Revenue_5", "paid",
                             "Level_50", "paid"}));
}

TEST_F(OrrivantCoreTest, RegistersForPushADayAfterTheInstallationAndLogsNoToken) {
    Start();
    std::string log;
    const LogWatch watch([&](const LogLine& line) { log += line.Text; });
    OrrivantLog::UpdateLogLevel(OrrivantLogLevel::Debug);
    for (const int hours : {23, 2}) {
        EXPECT_TRUE(server.Received("/api/v1/register").empty());
        engine->Leave(hours * 3600);
        Settle();
        The<OrrivantPushOrrivantManager>().AskPushPermission();
        for (int frame = 0; frame < 120; ++frame) engine->Frame();
        Settle();
    }
    OrrivantLog::UpdateLogLevel(OrrivantLogLevel::Prod);
    const std::string token = server.Received("/api/v1/register").at(0).Record()["device_token"];
    EXPECT_EQ(ReceivedEvent("orrivant_send_device_token")["value_string1"], token);
    EXPECT_NE(log.find("device_token"), log.npos);
    EXPECT_EQ(log.find(token), log.npos);
}

TEST_F(OrrivantCoreTest, SignsGetAndPutAndHandsOverTheBodyOfAnError) {
    Start();
    server.Answer("/team", 409, "full");
    PublisherResponse response;
    const auto send = [](Scope& scope, SignedRequest request, PublisherResponse* response) -> Task<> {
        *response = co_await SendSigned(scope, std::move(request), The<OrrivantCore>().Settings());
    };
    for (const bool isPut : {false, true}) {
        const std::string body = isPut ? "{}" : "";
        const Task<> sent =
            send(core->Life, {.Host = server.Host(), .Path = "/team", .Body = body, .IsPut = isPut}, &response);
        while (sent.IsRunning()) engine->Frame();

        const std::string head = server.Received("/team").back().Head;
        EXPECT_TRUE(head.starts_with(isPut ? "PUT " : "GET "));
        EXPECT_NE(head.find(Hex(HmacSha256("secret", body))), std::string::npos);
        EXPECT_TRUE(response.IsHttpError);
        EXPECT_EQ(response.Text, "full");
    }
}

TEST_F(OrrivantCoreTest, AnIdleFrameAllocatesNothing) {
    Start();
    for (int frame = 0; frame < 120; ++frame) engine->Frame();  // the first health check
    Settle();
    const std::uint64_t before = AllocationCount();
    for (int frame = 0; frame < 600; ++frame) engine->Frame();
    EXPECT_EQ(AllocationCount(), before);
}

TEST(PublisherSettings, DamageIsOneErrorThatNamesTheMemberAndHidesTheSecret) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"GameId": "a", "GameSecret": "5ec4e7"})", "ApiHost"},
        {R"({"ApiHost": "ftp://a", "GameId": "a", "GameSecret": "5ec4e7"})", "ApiHost"},
        {R"({"ApiHost": "a", "GameId": "a\nb", "GameSecret": "5ec4e7"})", "GameId"},
        {R"({"ApiHost": "a", "GameId": "a", "GameSecret": ["5ec4e7"]})", "GameSecret"},
        {R"({"ApiHost": "a", "GameId": "a", "GameSecret": 5ec4e7})", "GameSecret"},
    };
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path / "publisher.json";
    for (const auto& [text, member] : cases) {
        SCOPED_TRACE(text);
        Texts lines;
        const LogWatch watch([&](const LogLine& line) { lines.emplace_back(line.Text); });
        WriteFile(file, text);
        EXPECT_FALSE(ReadPublisherSettings(file));
        ASSERT_EQ(lines.size(), 1u);
        EXPECT_NE(lines[0].find(member), std::string::npos);
        EXPECT_EQ(lines[0].find("5ec4e7"), std::string::npos);
    }

    WriteFile(file, R"({"ApiHost": "api.example/", "GameId": "a", "GameSecret": "b", "Other": 1})");
    EXPECT_EQ(ReadPublisherSettings(file).value().ApiHost, "https://api.example");
}

TEST(DeviceFacts, OffsetsAndCountries) {
    EXPECT_EQ(TimezoneOffsetText(std::chrono::hours(3)), "03:00:00");
    EXPECT_EQ(TimezoneOffsetText(std::chrono::minutes(-210)), "-03:30:00");
    EXPECT_EQ(GetDeviceCpuArch("ARM64 FP ASIMD"), "ARM64");
    EXPECT_TRUE(IsEeaCountry("gb"));
    EXPECT_FALSE(IsEeaCountry(""));
}
