// Starts the real program, since the lock on the data folder works between processes.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <chrono>
#include <optional>
#include <thread>

#include "base/files/files.h"
#include "base/files/folder_lock.h"
#include "base/files/temporary_folder.h"
#include "engine/script/script_player.h"

TEST(SecondCopy, IsRefusedOnlyWhileTheFirstRuns) {
    const TemporaryFolder folder;
    const std::filesystem::path data = folder.Path / "data", script = folder.Path / "script", log = folder.Path / "log";
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "trovara";
    // A copy that gets past the lock runs this script and ends with KilledStatus, while a refused
    // one ends with 1, so the exit status tells the two apart.
    ASSERT_TRUE(WriteFile(script, "kill"));
    const auto start = [&] {
        // Each start overwrites the log, so it must be read before the next one.
        const int status = std::system(fmt::format("'{}' --headless --script '{}' --data '{}' 2>'{}'", program.string(),
                                                   script.string(), data.string(), log.string())
                                           .c_str());
        return WEXITSTATUS(status);
    };
    {
        const FolderLock firstCopy(data);
        EXPECT_EQ(start(), 1);
        EXPECT_NE(ReadFile(log).value().find("the game is already running"), std::string::npos);
        EXPECT_TRUE(std::filesystem::is_empty(data));
    }
    EXPECT_EQ(start(), KilledStatus);
    EXPECT_EQ(start(), KilledStatus) << "after a copy that was killed";

    // Held in an optional so that the thread can release it after half a second, while start()
    // blocks this one. The thread is declared after it and therefore joined before it is
    // destroyed.
    std::optional<FolderLock> endingCopy(data);
    std::jthread end([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        endingCopy.reset();
    });
    EXPECT_EQ(start(), KilledStatus) << "while the killed copy still ends";
}
