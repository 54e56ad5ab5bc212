#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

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
