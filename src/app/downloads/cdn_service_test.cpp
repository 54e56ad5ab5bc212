/*
 * Runs CdnService against a local HTTP server and checks what callers, records, tracking and the
 * disk show after good, failed, joined and cancelled downloads. A test fills `moods` and starts a
 * download, and Result turns the frames by hand until the task ends. Meanwhile Answer uses up a
 * mood per request of the large file and notes paths in `asked`, and the tracking listener fills
 * `events`. These lists are new for each test, but not for the cases within one.
 */
#include "app/downloads/cdn_service.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <thread>

#include "app/config/app_config.h"
#include "app/downloads/download_records.h"
#include "app/tracking/tracking.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "base/records/json.h"
#include "ecs/contexts.h"
#include "engine/frame/folders.h"
#include "engine/network/network.h"
#include "engine/network/test_server.h"

using namespace std::chrono_literals;
namespace fs = std::filesystem;

namespace {

// A package of two files. The server fails as `moods` says when it is asked for the large one.
class CdnServiceTest : public testing::Test {
protected:
    CdnServiceTest() {
        fs::create_directory(folders.Generated);
        fs::create_directory(folders.Data);
        config.ContentHost = server.Url("");
        // An event becomes one line, its name and then its values, such as "download_start here
        // 0". The duration varies from run to run, so it is left out and whole lines can be
        // compared.
        tracking.AnalyticsEventLogged.Connect(life, [this](std::string_view name, const FendralParameters& all) {
            std::string line(name);
            for (const FendralParameter& each : all) {
                if (each.Name == "duration" || each.Name == "bundle_name") continue;
                std::visit([&](const auto& value) { line += fmt::format(" {}", value); }, each.Value);
            }
            events.push_back(line);
        });
        tracking.Open(nobody);
    }

    std::string Answer(const std::string& request) {
        const std::string path = request.substr(4, request.find(" HTTP") - 4);
        asked.push_back(path);
        const std::string body = path == "/scenery/quay.json" ? "hello" : "hello world";
        // Requests for the small file use up no mood. Once the list is empty the large file is
        // sent properly, so a case lists only its failures.
        const std::string mood = path == "/atlas/harbour.pages" && !moods.empty() ? moods.front() : "";
        if (!mood.empty()) moods.erase(moods.begin());
        if (mood == "slow") std::this_thread::sleep_for(100ms);
        if (mood == "busy") return "HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n";
        // "wrong" has 11 bytes like "hello world", so the size cannot give it away but the hash
        // can. "short" sends 5 bytes and declares 5, so HTTP sees nothing amiss and the size in
        // the package has to.
        const std::string sent = mood == "wrong" ? "hello there" : mood == "short" ? "hello" : body;
        return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", mood == "cut" ? 100 : sent.size(), sent);
    }

    // Drives clock, network and tasks, as no app loop runs here. The server answers in real time,
    // hence the sleep: 2000 frames of 2 ms allow at least 4 seconds. A task still running then
    // fails the test and counts as false.
    bool Result(const Task<bool>& task) {
        bool result = false;
        const auto take = [](Scope&, Task<bool> task, bool* result) -> Task<> { *result = co_await task; };
        const Task<> taken = take(life, task, &result);
        for (int frame = 0; frame < 2000 && taken.IsRunning(); ++frame) {
            clock.Advance(1.0 / 60);
            network.Update();
            tasks.RunTurn();
            std::this_thread::sleep_for(2ms);
        }
        EXPECT_FALSE(taken.IsRunning());
        return result;
    }
    // Whether each download that was reported as complete has succeeded.
    std::vector<bool> Completed() {
        // No frame cleanup runs in this fixture, so the reports pile up during a test.
        std::vector<bool> told;
        for (const GameEntity each : Game().Group(All<ContentDownloadComplete>())) {
            told.push_back(each.Get<ContentDownloadComplete>().Value->IsSucceeded);
        }
        return told;
    }

    struct : Analytics {
        void LogEvent(std::string_view, const FendralParameters&) override {}
        void SetUserProperty(std::string_view, std::string_view) override {}
    } nobody;

    TemporaryFolder folder;
    Folders folders{.Generated = folder.Path / "made", .Data = folder.Path / "data"};
    Provide<const Folders> foldersHere{folders};
    AppConfig config;
    Provide<const AppConfig> configHere{config};
    Provided<Clock> clock;
    Provided<Tasks> tasks{clock};
    Contexts contexts;
    Provided<Tracking> tracking;
    Provided<Network> network;
    std::vector<std::string> moods, asked, events;
    // Members end in reverse order: `downloads` first, then `life`, then the server, whose handler
    // uses the lists above.
    TestServer server{[this](const std::string& request) { return Answer(request); }};
    Scope life{"test"};
    CdnService downloads;

    const std::string hello = "2cf24dba5fb0a30e26e83b2ac5b9e29e1b161e5c1fa7425e73043362938b9824";
    const std::string helloWorld = "b94d27b9934d3e08a52e52d7da7dabfac484efe37a5380ee9088f7ace2efcde9";
    PreWarmDownloadGroup package{
        "harbour", "2", {{"scenery/quay.json", 5, hello}, {"atlas/harbour.pages", 11, helloWorld}}};
};

}  // namespace

TEST_F(CdnServiceTest, EveryCallerGetsAnAnswer) {
    struct Case {
        const char* name;
        std::vector<std::string> moods;  // one for each request of the large file
        int retries;
        bool succeeds;
        std::vector<std::string> events;
    };
    // The number counts the bytes that are there, with files kept from an earlier attempt: 5 when
    // the large file was refused, 5 + 11 = 16 when its content was wrong, 5 + 5 = 10 when it was
    // short.
    const std::string start = "download_start here 0", success = "download_complete 16 success here";
    const std::string busy = "download_complete 5 failure here", wrong = "download_complete 16 failure here";
    const Case cases[] = {
        {"arrives", {}, 0, true, {start, success}},
        {"a server in trouble", {"busy"}, 0, false, {start, busy}},
        {"another file", {"wrong"}, 0, false, {start, wrong}},
        {"half a file that says it is whole", {"short"}, 0, false, {start, "download_complete 10 failure here"}},
        {"better luck the third time", {"busy", "wrong"}, 2, true, {start, busy, start, wrong, start, success}},
        {"no luck", {"busy", "wrong", "busy"}, 2, false, {start, busy, start, wrong, start, busy}},
    };
    const fs::path place = downloads.FolderOf(package);
    for (const Case& c : cases) {
        moods = c.moods;
        asked.clear();
        events.clear();
        EXPECT_EQ(downloads.RemainingDownloadSize(package), 16) << c.name;
        const std::size_t told = Completed().size();
        const Task<bool> download = downloads.Download(life, package, "here", c.retries);
        EXPECT_TRUE(Game().Has<ContentDownloading>()) << c.name;
        EXPECT_EQ(Result(download), c.succeeds) << c.name;

        EXPECT_FALSE(Game().Has<ContentDownloading>()) << c.name;
        EXPECT_EQ(Completed().size(), told + 1) << c.name;
        EXPECT_EQ(Completed().back(), c.succeeds) << c.name;
        EXPECT_EQ(events, c.events) << c.name;
        // The small file is asked for once and the large one 1 + retries times: 4 requests with
        // two retries.
        EXPECT_EQ(asked.size(), 2 + c.retries) << c.name << ": what has come is not asked for again";
        EXPECT_EQ(downloads.RemainingDownloadSize(package), c.succeeds ? 0 : 11) << c.name;
        EXPECT_EQ(ReadFile(place / "scenery/quay.json"), "hello") << c.name;
        EXPECT_EQ(ReadFile(place / "atlas/harbour.pages").value_or("none"), c.succeeds ? "hello world" : "none");
        // The next case must find nothing on disk, or its remaining size would not be 16.
        fs::remove_all(place);
    }
}

TEST_F(CdnServiceTest, RunningDownloadsAreJoinedAndFailedOnesBeginAgain) {
    moods = {"slow", "busy"};
    const Task<bool> behind = downloads.DownloadInBackground(package, "map_complete_park");
    const Task<bool> seen = downloads.Download(life, package, "map_loading_screen");
    EXPECT_TRUE(Result(seen));
    EXPECT_TRUE(Result(behind));
    EXPECT_EQ(asked.size(), 2);
    // Two callers share one download. Each logs a start, the joining one with 1, but the end is
    // logged once, under the location of the first.
    EXPECT_EQ(events,
              (std::vector<std::string>{"download_start map_complete_park 0", "download_start map_loading_screen 1",
                                        "download_complete 16 success map_complete_park"}));

    // A new version deletes the old one, even if its first attempt fails.
    const fs::path old = downloads.FolderOf(package);
    package.Version = "3";
    EXPECT_FALSE(Result(downloads.Download(life, package, "map_loading_screen")));
    EXPECT_FALSE(fs::exists(old));
    EXPECT_TRUE(Result(downloads.Download(life, package, "map_loading_screen")));
    EXPECT_EQ(Completed(), (std::vector{true, false, true}));

    // A caller whose scope has ended gets no report, but the download goes on and is used later.
    package.Version = "4";
    moods = {"slow"};
    {
        Scope left("left");
        downloads.Download(left, package, "map_loading_screen").Forget();
    }
    EXPECT_FALSE(Game().Has<ContentDownloading>());
    EXPECT_TRUE(Result(downloads.DownloadInBackground(package, "again")));
    // Version 2 took 2 requests, the failed try of version 3 took 2, its second try 1, as the
    // small file was kept, and version 4 took 2.
    EXPECT_EQ(asked.size(), 7);
    EXPECT_EQ(Completed().size(), 3);
}

TEST_F(CdnServiceTest, ACancelledDownloadIsNotTriedAgainByItself) {
    moods = {"slow"};
    downloads.CancelCurrentDownload();
    const Task<bool> download = downloads.Download(life, package, "here", 2);
    downloads.CancelCurrentDownload();
    EXPECT_FALSE(Result(download));
    EXPECT_EQ(Completed(), std::vector{false});
    // Two retries were allowed, yet there is one start and no completion event. The caller still
    // gets its answer and its report.
    EXPECT_EQ(events, std::vector<std::string>{"download_start here 0"});
    EXPECT_TRUE(Result(downloads.Download(life, package, "here")));
}

TEST_F(CdnServiceTest, ListsLeadNowhereElse) {
    const std::string outside = folder.Path / "outside";
    // An absolute path replaces the folder it is joined to, and "a/../../b" comes down to "../b".
    // Size and hash are well formed, so the path alone must cause the refusal.
    for (const std::string& path :
         {outside, std::string("../../../../outside"), std::string("a/../../b"), std::string("..")}) {
        package.Files = {{path, 5, hello}};
        events.clear();
        EXPECT_FALSE(Result(downloads.Download(life, package, "here"))) << path;
        // "download_error here " takes 20 of the 70 characters, which leaves 50 for the message. A
        // long temporary path can exceed that.
        EXPECT_EQ(events[1], fmt::format("download_error here '{}' lies outside of its package", path).substr(0, 70))
            << path;
    }
    EXPECT_TRUE(asked.empty());
    EXPECT_TRUE(fs::is_empty(folders.Data));

    // Neither number fits the 32 bits of Size. Wrapped around, -1 would become 4294967295 and the
    // other, 2^63, would become 0.
    for (const char* text : {R"({"Size": -1})", R"({"Size": 9223372036854775808})"}) {
        Problems problems;
        EXPECT_FALSE(ReadJson(text, package.Files[0], problems)) << text;
    }
}

TEST_F(CdnServiceTest, WhatCameWithTheGameIsThere) {
    // The check comes before each file is written, so one of the two is not enough. The content
    // has neither the listed size nor hash: files that came with the game count by being there.
    for (const PackageFile& file : package.Files) {
        EXPECT_FALSE(downloads.IsDownloaded(package));
        fs::create_directories((folders.Generated / file.Path).parent_path());
        WriteFile(folders.Generated / file.Path, "as it was built");
    }
    EXPECT_TRUE(downloads.IsDownloaded(package));
    EXPECT_EQ(downloads.FolderOf(package), folders.Generated);
}
