// Content with which no map can be played: the game and the content check both name the mistake, and neither crashes.
#include <gtest/gtest.h>

#include <atomic>

#include "base/core/log.h"
#include "base/files/files.h"
#include "program/content_tools.h"
#include "testing/test_game.h"

namespace fs = std::filesystem;

namespace {

struct Case {
    const char* File;         // below "content" or "made"
    std::string_view Before;  // the text that is replaced; empty for the whole file
    std::string_view After;
    const char* GameSays;
    const char* CheckSays = GameSays;
};
const Case Cases[] = {
    {"content/things/Trovara Camera.json", "", R"({"Compon)", "has no component 'Camera'"},
    {"content/things/Collectable.json", "", "{}", "has no component 'CollectableView'"},
    {"content/config/TrovaraProgression.json", "", "{}", "has no default progression"},
    {"made/records/config/Trovara.json", "", R"({"Worlds": []})", "Worlds is empty"},
    {"made/records/areas/park.json", "", "{}", "it has no areas", "needs a mode, a world and areas"},
    {"made/records/areas/park.json", R"("x":0)", R"("x":-1000000000)", "is outside the grid"},
};

void LinkFiles(const fs::path& from, const fs::path& to) {
    fs::create_directory(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        const fs::path link = to / entry.path().filename();
        if (entry.is_directory()) {
            LinkFiles(entry, link);
        } else {
            fs::create_symlink(entry, link);
        }
    }
}

// Links to the real files, but for the one that is damaged.
Folders DamagedCopy(const fs::path& root, const Case& c) {
    const Folders real = FindFolders();
    const Folders copy{root / "content", root / "made", root / "data"};
    LinkFiles(real.Content, copy.Content);
    LinkFiles(real.Made, copy.Made);
    fs::create_directory(copy.Data);

    const fs::path file = root / c.File;
    std::string text = ReadFile(file).value();
    text.replace(text.find(c.Before), c.Before.empty() ? text.size() : c.Before.size(), c.After);
    fs::remove(file);
    WriteFile(file, text);
    return copy;
}

TEST(BrokenContent, IsNamedByTheGameAndByTheCheck) {
    for (const Case& c : Cases) {
        SCOPED_TRACE(c.GameSays);
        const TemporaryFolder folder;
        const Folders folders = DamagedCopy(folder.Path, c);

        testing::internal::CaptureStdout();
        EXPECT_EQ(CheckContent(folders), 1);
        const std::string report = testing::internal::GetCapturedStdout();
        EXPECT_NE(report.find(c.CheckSays), report.npos) << report;

        std::atomic<bool> wasNamed = false;
        const LogWatch watch([&](const LogLine& line) {
            if (line.Level >= LogLevel::Error && line.Text.find(c.GameSays) != line.Text.npos) wasNamed = true;
        });
        TestGame game(folders);
        EXPECT_TRUE(game.RunUntil([&] { return wasNamed.load(); }));
        for (int frame = 0; frame < 60; ++frame) game.Runs.Frame();
    }
}

}  // namespace
