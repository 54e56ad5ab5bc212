/*
 * Checks that a profile survives a restart and that bad saved data is repaired at the start. Each
 * test has its own temporary folder and opens it twice: the first time to leave something in the
 * store, the second to see what the game makes of it.
 */
#include <gtest/gtest.h>

#include "app/data/persistent.h"
#include "engine/store/store.h"
#include "game/modes/profile/player_profile.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

TEST(Profile, IsEditedAtHomeAndKept) {
    const TemporaryFolder data;
    EXPECT_TRUE(PlayScript(R"(
        go-on
        go-home
        expect profile.avatar explorer
        tap HomeAvatarButton
        type PlayerNameInputField "<b>{Otter}"
        choose PlayerNationalityDropdown SE
        tap ConfirmButton
        quit
    )",
                           data.Path));
    // A second run on the same folder shows that the edit was saved. The new name consists of
    // spaces and an emoji that no font draws, so confirming keeps the old name but still applies
    // the country.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        go-home
        expect profile.name "<b>{Otter}"
        expect profile.avatar explorer
        tap HomeAvatarButton
        type PlayerNameInputField " 👨‍👩‍👧 "
        expect profile.country SE
        tap PlayerNationalityDropdown
        resize 1366 768
        wait 0.1
        tap Belgium
        tap PlayerNationalityDropdown
        key Escape
        choose PlayerNationalityDropdown World
        tap ConfirmButton
        expect profile.name "<b>{Otter}"
        expect profile.country World
    )",
                           data.Path));
}

TEST(Profile, IsMadeAnewIfItCannotBeRead) {
    const TemporaryFolder data;
    {
        // The inner block ends this game before the script opens the same folder.
        TestGame game(data.Path);
        ASSERT_TRUE(game.RunUntil([] { return Maybe<GameContext>() && Game().Has<PlayerProfileRecord>(); }));
        for (int frame = 0; frame < 3; ++frame) game.Runs.Frame();
        // The text breaks off after a valid avatar. Expecting explorer below shows that nothing of
        // a half-read profile is kept.
        Persistent<std::string>("Game.Trovara.Profile.PlayerProfile").Set(R"({"AvatarID": "chef", )");
        game.Runs.Frame();
    }
    const char* script = R"(
        go-on
        wait-for-journal "level_start"
        expect profile.avatar explorer
    )";
    // The last argument names the error that this run is expected to log.
    EXPECT_TRUE(PlayScript(script, data.Path, {"expected to have userdata for player profile"}));
}

TEST(Profile, GetsANewNameIfNoFontCanShowTheOldOne) {
    const TemporaryFolder data;
    {
        Store old(data.Path.string());
        old.SetText("Game.Trovara.Profile.PlayerProfile",
                    R"({"PlayerName": "😀", "AvatarID": "chef", "CountryID": "SE"})");
        old.SetInt("Game.Trovara.Pvp.chef.AvatarUnlocked", 1);  // as the oldest saves have it
    }
    TestGame game(data.Path);
    ASSERT_TRUE(game.RunUntil([] { return Maybe<GameContext>() && Game().Has<PlayerProfileRecord>(); }));
    const PlayerProfile& profile = PlayerProfileService::OwnProfile();
    // Only the start of the name can be checked, since its number is random. The avatar must still
    // be the saved one, because just the name is replaced.
    EXPECT_TRUE(profile.PlayerName.starts_with("Player")) << profile.PlayerName;
    EXPECT_EQ(profile.AvatarID, "chef");
    EXPECT_TRUE((AvatarData{.ID = "chef"}.IsUnlocked()));
}
