/*
 * Keeps the player's own profile and makes up those of simulated players. Once the user data has
 * loaded, Load reads the saved JSON or makes a new profile and puts it into the unique
 * PlayerProfileRecord; from then on, each replacement of that record is written back by a reactive
 * system. Choosing an avatar replaces the record and also creates a selection entity, to which a
 * second system responds by unlocking the avatar and tracking the choice. OwnProfile reads the
 * record, so it may be called only after the load. Simulated profiles are drawn from a table that
 * is read on demand.
 */
#include "game/modes/profile/player_profile.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/device/locale_service.h"
#include "app/tracking/tracking.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/math/random.h"
#include "base/records/json.h"
#include "ecs/reactive.h"
#include "engine/device/device.h"
#include "engine/frame/folders.h"
#include "engine/text/text.h"
#include "game/economy/rewards/reward_records.h"
#include "game/model/menus/ui_slots.h"
#include "ui/system_popups/purchase_popups.h"

namespace {

const Logger logger{"Profile"};

const Persistent<std::string> SavedProfile{"Game.Trovara.Profile.PlayerProfile"};
const Persistent<bool> IsAvatarSelected{"Game.Trovara.Profile.IsAvatarSelected"};
const Persistent<bool> AvatarUnlocked{"Game.Trovara.Profile.{0}.AvatarUnlocked"};
const Persistent<bool> LegacyAvatarUnlocked{"Game.Trovara.Pvp.{0}.AvatarUnlocked"};  // only read

const TrovaraPlayerProfileConfig& Settings() { return Config<TrovaraPlayerProfileConfig>(); }
const std::vector<PlayerProfileCountry>& Countries() { return Settings().CountriesListData->Countries; }
RandomService& Random() { return The<RandomServices>().Game; }

// The first avatar in the config is the default, so reordering that list changes what new players
// wear.
PlayerProfile NewProfile() {
    return {.PlayerName = fmt::format("Player{}", The<RandomServices>().Looks.Int(99999)),
            .AvatarID = Settings().AvatarData.at(0)->ID,
            .CountryID = Settings().CountriesListData->TryGetCountyBasedOnSystemLanguageOrDefault().ID};
}

class InitializePlayerProfileUserdataSystem {
public:
    void Initialise() {
        The<UserData>().WhenLoaded(life, Load);
        AddToSlot({.Slot = UiSlot::HomeAvatar, .Template = "HomeAvatarButton"});
    }

private:
    static void Load() {
        PlayerProfile profile;
        Problems problems;
        const bool wasSaved = SavedProfile.Exists();
        // Existence is tested first, so a first start makes a profile without logging an error.
        // Text that cannot be read replaces the whole profile: a cut-off {"AvatarID": "chef",
        // loses the chef too.
        if (!wasSaved || !ReadJson(SavedProfile.Get(), profile, problems) || profile.PlayerName.empty()) {
            if (wasSaved) logger.Error("[Player Profile] expected to have userdata for player profile");
            profile = NewProfile();
            SavedProfile.Set(WriteJson(profile));
        }
        // Only the name is replaced here; a readable avatar and country survive. The new name is
        // saved through the Added event of the record below.
        if (!PlayerProfileService::IsVisible(profile.PlayerName)) profile.PlayerName = NewProfile().PlayerName;
        Game().Replace(PlayerProfileRecord{std::move(profile)});
    }

    Scope life{"player profile"};
};

struct UpdatePlayerProfileUserdataSystem : Reactive {
    UpdatePlayerProfileUserdataSystem()
        : Reactive(Added<PlayerProfileRecord>(), [](std::span<const GameEntity>) {
              SavedProfile.Set(WriteJson(PlayerProfileService::OwnProfile()));
          }) {}
};

struct UnlockPlayerProfileAvatarSystem : Reactive {
    UnlockPlayerProfileAvatarSystem() : Reactive(Added<PlayerProfileAvatarSelected>(), Unlock) {}

    static void Unlock(GameEntity selection) {
        const AvatarData& avatar = *selection.Get<PlayerProfileAvatarSelected>().Value;
        // Free avatars get the unlocked flag here too, at their first selection. For one that was
        // bought, writing true again changes nothing.
        avatar.SetAsUnlocked();
        The<Tracking>().TrackEvent(fmt::format("avatar_selected -> avatar_id: {} ", avatar.ID), "avatar_selected",
                                   {{"avatar_id", avatar.ID}});
    }
};

}  // namespace

std::string PlayerProfile::AvatarSprite() const { return PlayerProfileService::GetAvatarSpriteById(AvatarID); }
std::string PlayerProfile::CountrySprite() const { return PlayerProfileService::GetCountrySpriteById(CountryID); }

// Either key is enough, while new unlocks go to the Profile key alone. The ID is part of both
// keys, as in "Game.Trovara.Profile.chef.AvatarUnlocked", so renaming an ID in the content loses
// what players have unlocked.
bool AvatarData::IsUnlocked() const { return LegacyAvatarUnlocked[ID].Get() || AvatarUnlocked[ID].Get(); }
void AvatarData::SetAsUnlocked() const { AvatarUnlocked[ID].Set(true); }

void AvatarProductData::Grant() const {
    Avatar->SetAsUnlocked();
    Game().Create(PurchaseSuccessData{this});
    ShowLatePurchase(*this);
}

const PlayerProfileCountry& PlayerProfileCountriesListData::TryGetCountyBasedOnSystemLanguageOrDefault() const {
    const LocaleService* locale = Maybe<LocaleService>();  // the game also starts without it
    // The region is compared with the ID of a country, so SE finds the entry SE. If that fails,
    // the first entry with the device's language wins, so the order matters among countries that
    // share one.
    auto found = std::ranges::find(Countries, locale ? locale->Region : "", &PlayerProfileCountry::ID);
    if (found == Countries.end()) {
        found = std::ranges::find(Countries, The<Device>().Speaks(), &PlayerProfileCountry::SystemLanguage);
    }
    // The list must not be empty, or at(0) throws.
    return found == Countries.end() ? Countries.at(0) : *found;
}

const std::vector<PlayerProfile>& FakePlayerInfoData::FakePlayerData() const {
    // The list is filled once and then left alone, so references into it, such as those from
    // GetRandomProfileDataFromTheList, stay valid.
    if (players.empty()) {
        RandomService random(1);  // a fixed seed, so that a simulated player has the same avatar in every run
        const std::string table = ReadFile(The<const Folders>().Content / Table).value_or("");
        players = PvpCsvReader::ReadFakePlayerFile(table, Settings().AvatarData, ',', random);
    }
    return players;
}

namespace PlayerProfileService {

const PlayerProfile& OwnProfile() { return Game().Get<PlayerProfileRecord>().Value; }

// The name is laid out with the game's fonts, and it counts as visible if at least one glyph gives
// a quad to draw.
bool IsVisible(std::string_view name) { return !The<Fonts>().Lay(name, {}).Quads.empty(); }

void SelectAvatar(const AvatarData& avatar) {
    PlayerProfile profile = OwnProfile();
    profile.AvatarID = avatar.ID;
    // The record is replaced before the selection is announced, so whoever responds to the
    // selection already finds the new avatar in OwnProfile. The selection carries a pointer, so
    // the avatar must be one that stays alive, as those in the config do.
    Game().Replace(PlayerProfileRecord{std::move(profile)});
    Game().Create(PlayerProfileAvatarSelected{&avatar});
}

std::string GetAvatarSpriteById(std::string_view id) {
    for (const AssetRef<AvatarData>& avatar : Settings().AvatarData) {
        if (avatar->ID == id) return avatar->Sprite.Key;
    }
    return {};
}

std::string GetCountrySpriteById(std::string_view id) {
    const auto found = std::ranges::find(Countries(), id, &PlayerProfileCountry::ID);
    return (found == Countries().end() ? Countries().at(0) : *found).CountrySprite.Key;
}

PlayerProfile GetRandomFakePlayerProfile(float defaultUserNamePercentage, float playerTagChancePercentage) {
    if (Random().Float() <= defaultUserNamePercentage) return CreateRandomDefaultNamedProfileData();
    // The second chance applies only to what the first leaves over. With 0.5 and 0.5, half of the
    // players get a default name, a quarter a tag, and a quarter a plain name from the table.
    if (Random().Float() <= playerTagChancePercentage) return GetProfileDataWithRandomPlayerTag();
    return GetRandomProfileDataFromTheList();
}

const PlayerProfile& GetRandomProfileDataFromTheList() {
    return Random().Element(Settings().FakePlayersData.FakePlayerData());
}

PlayerProfile CreateRandomDefaultNamedProfileData() {
    // Only the avatar of the drawn player remains; name and country are both drawn anew.
    PlayerProfile profile = GetRandomProfileDataFromTheList();
    profile.PlayerName = GetRandomDefaultName();
    profile.CountryID = Random().Element(Countries()).ID;
    return profile;
}

PlayerProfile GetProfileDataWithRandomPlayerTag() {
    PlayerProfile profile = GetRandomProfileDataFromTheList();
    profile.PlayerName = GetNameWithTag(profile.PlayerName);
    return profile;
}

// The number is padded to five digits: 417 gives Player00417.
std::string GetRandomDefaultName() { return fmt::format("Player{:05}", Random().Int(100, 99999)); }
std::string GetNameWithTag(std::string_view name) { return fmt::format("{}{:02}", name, Random().Int(99)); }

}  // namespace PlayerProfileService

// What counts is that the key exists, not its value; even a stored false would read as selected.
bool PlayerProfileUserDataService::HasSelectedAvatarOnFirstSession() { return IsAvatarSelected.Exists(); }
void PlayerProfileUserDataService::SetHasSelectedAvatarOnFirstSession() { IsAvatarSelected.Set(true); }

std::vector<PlayerProfile> PvpCsvReader::ReadFakePlayerFile(std::string_view table,
                                                            const std::vector<AssetRef<AvatarData>>& avatars,
                                                            char separator, RandomService& random) {
    // This handles each style of line ending. "\r\n" becomes two breaks with an empty line between
    // them, which is skipped below for having too few fields. The lines are views into this
    // string, so it has to live as long as the loop.
    const std::string text = ReplaceAll(std::string(table), "\r", "\n");
    const std::vector<std::string_view> lines = Split(text, '\n');
    std::vector<PlayerProfile> profiles;
    for (const std::string_view line : std::span(lines).subspan(1)) {
        const std::vector<std::string_view> fields = Split(line, separator);
        if (fields.size() < 4) continue;
        // One avatar is drawn for each accepted line and none for a skipped one. With a fixed
        // seed, adding a line in the middle of the table therefore shifts the avatars of the
        // players after it.
        profiles.push_back({std::string(fields[3]), random.Element(avatars)->ID, std::string(fields[0])});
    }
    return profiles;
}

void TrackAvatarUnlocked(const std::string& avatarId, const std::string& method) {
    The<Tracking>().TrackEvent(fmt::format("avatar_unlocked -> avatar_id: {} unlock_type: {} ", avatarId, method),
                               "avatar_unlocked", {{"avatar_id", avatarId}, {"unlock_type", method}});
}

PlayerProfileFeature::PlayerProfileFeature() : Feature("PlayerProfileFeature") {
    Add<InitializePlayerProfileUserdataSystem>();
    Add<UpdatePlayerProfileUserdataSystem>();
    Add<UnlockPlayerProfileAvatarSystem>();
}
