#include <gtest/gtest.h>

#include "app/data/persistent.h"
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
    EXPECT_TRUE(PlayScript(R"(
        go-on
        go-home
        expect profile.name "<b>{Otter}"
        tap HomeAvatarButton
        type PlayerNameInputField ""
        expect profile.country SE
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
        TestGame game(data.Path);
        ASSERT_TRUE(
            game.RunUntil([] { return Maybe<GameContext>() && The<GameContext>().Has<PlayerProfileRecord>(); }));
        for (int frame = 0; frame < 3; ++frame) game.Runs.Frame();
        Persistent<std::string>("Game.Trovara.Profile.PlayerProfile").Set(R"({"AvatarID": "chef", )");
        game.Runs.Frame();
    }
    const char* script = R"(
        go-on
        wait-for-journal "level_start"
        expect profile.avatar explorer
    )";
    EXPECT_TRUE(PlayScript(script, data.Path, {"expected to have userdata for player profile"}));
}
