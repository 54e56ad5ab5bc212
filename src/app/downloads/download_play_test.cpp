// The installed game lacks the world Old Harbour, and downloads it.
#include <gtest/gtest.h>

#include "app/config/config_catalog.h"
#include "app/downloads/cdn_service.h"
#include "base/files/files.h"
#include "engine/device/device.h"
#include "engine/network/test_server.h"
#include "engine/script/script_player.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"
#include "testing/test_game.h"
#include "ui/downloads/prewarm.h"

namespace fs = std::filesystem;

namespace {

// Links to everything in the folder, except the files named after the harbour.
void CopyWithoutHarbour(const fs::path& from, const fs::path& to) {
    fs::create_directories(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        // stem() drops the extension, so harbour.pages is left out. A folder is linked whole, with
        // any harbour files in it, which is why the constructor rebuilds atlas and scenery.
        if (entry.path().stem() != "harbour") fs::create_symlink(entry.path(), to / entry.path().filename());
    }
}

// The content host cuts the line halfway through the first large file.
class DownloadTest : public testing::Test {
protected:
    DownloadTest() {
        CopyWithoutHarbour(made, folders.Generated);
        for (const char* part : {"atlas", "scenery"}) {
            // Removes the link and not what it points to. Were it still there, the paths below it
            // would lead into `made`.
            fs::remove(folders.Generated / part);
            CopyWithoutHarbour(made / part, folders.Generated / part);
        }
        fs::create_directory(folders.Data);
        WriteFile(folders.Data / "remote.json", fmt::format(R"({{"ContentHost": "{}"}})", server.Url("")));
    }

    std::string Answer(const std::string& request) {
        // The request's path begins with a slash, so it is appended as text: joined with the /
        // operator it would replace `made`.
        std::string body = ReadFile(made.string() + request.substr(4, request.find(" HTTP") - 4)).value_or("");
        // Written before the body is halved, so the answer still promises the full length: of 1000
        // bytes it declares 1000 and sends 500, and the client can notice the cut.
        const std::string header = fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", body.size());
        if (request.find(".pages HTTP") != std::string::npos && ++largeRequests == 1) body.resize(body.size() / 2);
        return header + body;
    }

    static const PreWarmDownloadGroup& Harbour() { return *FindWorld("harbour")->DownloadConfig; }
    static bool HasHarbour() { return The<CdnService>().IsDownloaded(Harbour()); }
    // The context is looked for first, because it may not exist yet while the game starts.
    static bool IsPlaying() { return Maybe<GameContext>() && Game().Has<MapPopulated>(); }

    TemporaryFolder folder;
    const fs::path made = FindFolders().Generated;
    const Folders folders{FindFolders().Content, folder.Path / "made", folder.Path / "data"};
    // Counts the .pages requests. Answer halves the one that raises it to 1, so a test that sets
    // it to 1 beforehand gets whole files. It stands before `server`, whose handler uses it.
    std::atomic<int> largeRequests = 0;
    TestServer server{[this](const std::string& request) { return Answer(request); }};
};

}  // namespace

TEST_F(DownloadTest, AWorldIsPlayedThoughTheLineWasCut) {
    const char* const runs[] = {
        R"(
wait-for "Trovara TapToPlayMenu"
tap Play
ask-for-map harbour
wait-for-journal "crash reports: [MapLoading] : Download error for map: harbour."
tap TryAgain
load-map harbour
tap item any
expect map.id harbour
expect map.found 1
quit)",
        R"(
wait-for "Trovara TapToPlayMenu"
tap Play
load-map harbour
expect map.found 1
quit)"};
    // Both runs use the same folders. The first asks twice, as TryAgain follows the cut answer.
    // The second starts the game anew and must find the world and the collected item on disk, so
    // the count stays at 2.
    for (const char* const run : runs) {
        TestGame game(folders);
        ScriptPlayer player(game.Runs, ParseScript(run, "download"), folder.Path);
        AddAllCommands(player);
        EXPECT_EQ(game.Runs.Run(), 0);
        EXPECT_EQ(largeRequests, 2);
    }
}

TEST_F(DownloadTest, TheNextWorldComesWhenAMapIsCompleted) {
    TestGame game(folders);
    ASSERT_TRUE(game.RunUntil(IsPlaying));
    largeRequests = 1;  // only the first large file is cut, so none is
    EXPECT_FALSE(HasHarbour());
    // Nothing here asks for the harbour: collecting the items completes the map, and the game has
    // to start the download by itself.
    for (const GameEntity item : Game().Group(UncollectedItemsMatcher)) item.Set<Collected>(true);
    EXPECT_TRUE(game.RunUntil(HasHarbour));
}

TEST_F(DownloadTest, TestersDownloadAndDeleteAWorld) {
    largeRequests = 1;  // so none is cut
    TestGame game(folders);
    ScriptPlayer player(game.Runs, {}, {});
    AddAllCommands(player);
    ASSERT_TRUE(game.RunUntil(IsPlaying));
    const auto option = [&](const char* name) {
        EXPECT_TRUE(game.RunUntil(player.Start(fmt::format(R"(cheat Downloads "{} harbour")", name))));
    };
    option("Download");
    EXPECT_TRUE(game.RunUntil(HasHarbour));
    option("Delete");
    EXPECT_FALSE(HasHarbour());
    // The deletion follows without a wait for the files, so it can meet a download under way. A
    // frame later nothing may have arrived.
    option("Download");
    option("Delete");
    game.Runs.Frame();
    EXPECT_FALSE(HasHarbour());
    option("Download");
    EXPECT_TRUE(game.RunUntil(HasHarbour)) << "the deletion ended the download";
}

TEST_F(DownloadTest, TheStartWaitsForCriticalWorlds) {
    TestGame game(folders);
    ASSERT_TRUE(game.RunUntil(IsPlaying));
    The<ConfigCatalog>().Replace(
        PreWarmConfig{.CriticalGroups = {{"harbour", &Harbour()}, {"park", &*FindWorld("park")->DownloadConfig}}});
    Scope start("start");
    Loading loading("prewarm", start);

    The<Device>().Network = NetworkKind::Carrier;
    EXPECT_FALSE(Prewarm(loading).IsRunning()) << "the player would pay for it";
    EXPECT_EQ(largeRequests, 0);

    The<Device>().Network = NetworkKind::Local;
    // largeRequests is still 0, so this download is cut and the popup follows. Closing it must
    // lead to another attempt, which gets the whole file.
    const Task<> prewarmed = Prewarm(loading);
    View* popup = nullptr;
    ASSERT_TRUE(game.RunUntil([&] {
        const std::vector<View*> open = The<Interface>().OpenViews();
        const auto found = std::ranges::find(open, "NoInternetPopup", &View::TemplateName);
        // `popup` is set only once the view is found, and the wait goes on until it takes input.
        return found != open.end() && (popup = *found)->TakesInput();
    }));
    EXPECT_TRUE(prewarmed.IsRunning());
    popup->Close();
    EXPECT_TRUE(game.RunUntil([&] { return !prewarmed.IsRunning(); }));
    EXPECT_TRUE(HasHarbour());
}
