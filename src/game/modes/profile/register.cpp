/*
 * Makes the profile's content, config and views known to the registry, offers the profile as a
 * printout, and checks the content. The printout is what play scripts query, as in "expect
 * profile.avatar explorer". The check looks for what the profile code relies on without testing it
 * at run time, such as a first avatar and a first country.
 */
#include "game/modes/profile/register.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/files/files.h"
#include "base/math/random.h"
#include "base/records/json.h"
#include "game/economy/widgets/buy_button.h"
#include "game/modes/profile/avatar_picker.h"

namespace {

struct ProfileLine {
    std::string Name, Avatar, Country;
    std::vector<std::string> Unlocked;
};

template <class F>
void Fields(F& f, ProfileLine& p) {
    // These names are what scripts write after "profile.", so renaming one breaks them.
    f("name", p.Name);
    f("avatar", p.Avatar);
    f("country", p.Country);
    f("unlocked", p.Unlocked);
}

std::string PrintProfile() {
    const PlayerProfile& profile = PlayerProfileService::OwnProfile();
    ProfileLine line{profile.PlayerName, profile.AvatarID, profile.CountryID, {}};
    for (const AssetRef<AvatarData>& avatar : Config<TrovaraPlayerProfileConfig>().AvatarData) {
        if (avatar->IsUnlocked()) line.Unlocked.push_back(avatar->ID);
    }
    return WriteJson(line);
}

}  // namespace

void RegisterProfile(Registry& registry) {
    registry.AddAsset<AvatarData>("avatars");
    registry.AddAssetKind<AvatarProductData, ProductData>("avatar-products");
    registry.AddAsset<PlayerProfileCountriesListData>("countries");
    registry.AddConfig<TrovaraPlayerProfileConfig>("TrovaraPlayerProfile");
    registry.AddView<PlayerProfileUIViewBase>("ProfileCard");
    registry.AddView<StandingsRow>();
    registry.AddView<PlayerProfileUIViewAvatar>();
    // A plain BuyButton under a second name, which gives the avatar cards a template of their own.
    registry.AddView<BuyButton>("AvatarBuyButton");
    registry.AddView<PlayerProfileAvatarContainerUI>();
    registry.AddView<PlayerProfileEditorUI>();
    registry.AddView<PickYourAvatarUIPopup>();
    registry.AddView<HomeAvatarButton>();
    registry.AddPrint("profile", PrintProfile);
}

void CheckProfileContent(const std::filesystem::path& content, Problems& problems) {
    const TrovaraPlayerProfileConfig& config = Config<TrovaraPlayerProfileConfig>();
    const std::string file = content / "config/TrovaraPlayerProfile.json";
    const auto* countries = config.CountriesListData.Get();
    if (!countries || countries->Countries.empty()) problems.Add(file, 0, "CountriesListData has no country");
    // This ends the check, because reading the player table below draws an avatar for each player
    // and needs one to draw from.
    if (config.AvatarData.empty()) return problems.Add(file, 0, "AvatarData is empty");
    for (const AssetRef<AvatarData>& avatar : config.AvatarData) {
        if (!avatar.Get()) return;  // reported as a broken reference
        // AvatarData has no field for an amount of currency, so that way of buying cannot be
        // priced. An IAP needs its product; free and video avatars need nothing more.
        if (avatar->BuyType == BuyType::Currency || (avatar->BuyType == BuyType::IAP && !avatar->IAPProductData)) {
            problems.Add(file, 0, "the avatar '{}' has no price", avatar.Key);
        }
    }
    // Any seed will do, as only the number of players matters here and not their avatars.
    RandomService random(0);
    const std::string path = content / config.FakePlayersData.Table;
    // The table is read by the same function and separator as in the game, so a file whose lines
    // are all too short is reported as well.
    if (PvpCsvReader::ReadFakePlayerFile(ReadFile(path).value_or(""), config.AvatarData, ',', random).empty()) {
        problems.Add(path, 0, "the table has no player");
    }
}
