// Plays the whole game from the text of a script (docs/scripts.md).
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "base/files/temporary_folder.h"

// One run of the game, which begins with what earlier runs left in the data folder. It succeeds if the script ends with
// status 0 and no error is logged but those that contain one of the tolerated texts:
//
//     EXPECT_TRUE(PlayScript("go-on\ntap item any\nexpect map.found 1", folder.Path));
testing::AssertionResult PlayScript(std::string_view script, const std::filesystem::path& data,
                                    const std::vector<std::string_view>& toleratedErrors = {});

// Plays the script in a process of its own, and then ends that process as the command `kill` does. Returns false if the
// script failed before.
bool PlayAndKill(std::string_view script, const std::filesystem::path& data);
// The same for a script that ends the game itself, by `kill-at`. The process calls `prepare` before it plays.
bool PlayUntilKilled(std::string_view script, const std::filesystem::path& data,
                     const std::function<void()>& prepare = {});

// Kills the game after each of the steps in turn, each time from a copy of the data. `afterRestart` is then played on
// that copy: it takes whatever is still on offer, and checks the purse.
void KillAfterEachStep(std::initializer_list<std::string> steps, const std::string& afterRestart,
                       const std::filesystem::path& data);

// A new player for each test. Each run of the game goes on where the one before has ended.
class PlayerTest : public testing::Test {
protected:
    // Replaces all remote values. Each is a member of a JSON object: SetRemote({R"("DailyBonus_IsEnabled": false)"}).
    void SetRemote(std::initializer_list<std::string_view> members) const;
    testing::AssertionResult Play(std::string_view script,
                                  const std::vector<std::string_view>& toleratedErrors = {}) const {
        return PlayScript(script, folder.Path, toleratedErrors);
    }
    void KillAfterEach(std::initializer_list<std::string> steps, const std::string& afterRestart) const {
        KillAfterEachStep(steps, afterRestart, folder.Path);
    }

    const TemporaryFolder folder;
};
