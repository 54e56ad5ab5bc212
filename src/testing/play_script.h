// Plays the whole game from the text of a script (docs/scripts.md).
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string_view>
#include <vector>

// One run of the game, which begins with what earlier runs left in the data folder. It succeeds if the script ends with
// status 0 and no error is logged but those that contain one of the tolerated texts:
//
//     EXPECT_TRUE(PlayScript("go-on\ntap item any\nexpect map.found 1", folder.Path));
testing::AssertionResult PlayScript(std::string_view script, const std::filesystem::path& data,
                                    const std::vector<std::string_view>& toleratedErrors = {});

// Plays the script in a process of its own, and then ends that process as the command `kill` does. Returns false if the
// script failed before.
bool PlayAndKill(std::string_view script, const std::filesystem::path& data);

// Kills the game after each of the steps in turn, each time from a copy of the data. `afterRestart` is then played on
// that copy: it takes whatever is still on offer, and checks the purse.
void KillAfterEachStep(std::initializer_list<std::string> steps, const std::string& afterRestart,
                       const std::filesystem::path& data);
