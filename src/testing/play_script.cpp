/*
 * Plays scripts on the whole game, either in this process, where logged errors make the run fail,
 * or in a forked child that the script has to kill. KillAfterEachStep joins the two: it kills a
 * run, then plays on from the data left behind.
 */
#include "testing/play_script.h"

#include <fmt/ranges.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <mutex>

#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/script/script_player.h"
#include "testing/test_game.h"

testing::AssertionResult PlayScript(std::string_view script, const std::filesystem::path& data,
                                    const std::vector<std::string_view>& toleratedErrors) {
    // Guards the errors, as lines may be logged from several threads.
    std::mutex lock;
    std::string errors;
    int status = 0;
    {
        // Declared before the game, so it is destroyed after it and still catches errors logged
        // while the game shuts down.
        const LogWatch watch([&](const LogLine& line) {
            const auto isInLine = [&](std::string_view text) { return line.Text.find(text) != line.Text.npos; };
            if (line.Level < LogLevel::Error || std::ranges::any_of(toleratedErrors, isInLine)) return;
            const std::lock_guard hold(lock);
            errors += fmt::format("\n{}: {}", line.Name, line.Text);
        });
        TestGame game(data);
        ScriptPlayer player(game.Runs, ParseScript(script, "script"), data);
        AddAllCommands(player);
        status = game.Runs.Run();
    }
    if (status == 0 && errors.empty()) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "the script ended with status " << status << errors;
}

bool PlayAndKill(std::string_view script, const std::filesystem::path& data) {
    return PlayUntilKilled(fmt::format("{}\nkill", script), data);
}

bool PlayUntilKilled(std::string_view script, const std::filesystem::path& data, const std::function<void()>& prepare) {
    const pid_t game = ::fork();
    // In the child, a return from PlayScript means that the script did not kill the game, hence
    // status 1. The call of _exit skips the exit handlers inherited from the test process.
    if (game == 0) {
        if (prepare) prepare();
        (void)PlayScript(script, data);
        ::_exit(1);
    }
    int status = -1;
    ::waitpid(game, &status, 0);
    return WIFEXITED(status) && WEXITSTATUS(status) == KilledStatus;
}

void KillAfterEachStep(std::initializer_list<std::string> steps, const std::string& afterRestart,
                       const std::filesystem::path& data) {
    std::string script;
    for (const std::string& step : steps) {
        // The script grows: steps a and b are played as a, then as a and b, each time on a fresh
        // copy.
        script += step + "\n";
        const TemporaryFolder copy;
        std::filesystem::copy(data, copy.Path, std::filesystem::copy_options::recursive);
        ASSERT_TRUE(PlayAndKill(script, copy.Path)) << step;
        EXPECT_TRUE(PlayScript(afterRestart, copy.Path)) << "killed after " << step;
    }
}

void PlayerTest::SetRemote(std::initializer_list<std::string_view> members) const {
    // Doubled braces print one brace, so the members a and b give {a,b}.
    WriteFile(folder.Path / "remote.json", fmt::format("{{{}}}", fmt::join(members, ",")));
}
