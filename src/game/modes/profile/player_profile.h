// The player's face in the competitions: a name, a country and an avatar. Simulated players have profiles too.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "ecs/feature.h"
#include "ecs/row.h"
#include "engine/device/language.h"
#include "game/model/products/product_data.h"

class RandomService;

struct PlayerProfile {
    std::string PlayerName, AvatarID, CountryID;

    std::string AvatarSprite() const;   // the key of a picture; empty for an unknown avatar
    std::string CountrySprite() const;  // the first country's flag for an unknown country
    friend bool operator==(const PlayerProfile&, const PlayerProfile&) = default;
};

// --- content

struct AvatarData {
    std::string ID;
    AssetRef<Picture> Sprite;
    bool CanBeBought = true;  // if false, the picker hides it until it is unlocked
    ::BuyType BuyType = ::BuyType::Free;
    AssetRef<ProductData> IAPProductData;

    bool IsUnlocked() const;  // a free avatar can be chosen without being unlocked
    void SetAsUnlocked() const;
};

// Unlocks its avatar, also when the purchase is restored or arrives after a restart.
struct AvatarProductData : CustomGrantProductData {
    AssetRef<AvatarData> Avatar;

    void Grant() const override;
    bool IsProductGranted() const override { return Avatar->IsUnlocked(); }
};

struct PlayerProfileCountry {
    Language SystemLanguage = Language::Unknown;
    std::string ID;  // a region code
    AssetRef<Picture> CountrySprite;
};

struct PlayerProfileCountriesListData {
    std::vector<PlayerProfileCountry> Countries;  // the first is the fallback

    // By the device's region, else by its language.
    const PlayerProfileCountry& TryGetCountyBasedOnSystemLanguageOrDefault() const;
};

struct FakePlayerInfoData {
    std::string Table;  // the path of a file in the content, for PvpCsvReader

    const std::vector<PlayerProfile>& FakePlayerData() const;  // read at the first call

private:
    mutable std::vector<PlayerProfile> players;
};

struct TrovaraPlayerProfileConfig {
    std::vector<AssetRef<::AvatarData>> AvatarData;  // the first is the default
    AssetRef<PlayerProfileCountriesListData> CountriesListData;
    FakePlayerInfoData FakePlayersData;
    Color DefaultAvatarColor, ActiveAvatarColor, RVAvatarColor, IAPAvatarColor;
};

// --- records

// Replacing it saves the profile.
struct PlayerProfileRecord {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PlayerProfile", .Unique = true, .Events = {{On::Added, 503}}};
    PlayerProfile Value;
};
struct PlayerProfileAvatarSelected {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "PlayerProfileAvatarSelected",
                                  .Events = {{On::Added, 154}},
                                  .Cleanup = {Ends::Entity, 58}};
    const AvatarData* Value = nullptr;
};
// On the entity of a popup that shows an avatar.
struct PlayerProfileAvatarData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PlayerProfileAvatarData"};
    const AvatarData* Value = nullptr;
};

// --- operations

namespace PlayerProfileService {

const PlayerProfile& OwnProfile();
bool IsVisible(std::string_view name);        // not when it has only spaces, or emojis, which no font has
void SelectAvatar(const AvatarData& avatar);  // wears it and unlocks it

std::string GetAvatarSpriteById(std::string_view id);
std::string GetCountrySpriteById(std::string_view id);

// Both arguments are chances from 0 to 1: of a name such as "Player00417", and else of a tag as in "Otter07".
PlayerProfile GetRandomFakePlayerProfile(float defaultUserNamePercentage, float playerTagChancePercentage);
const PlayerProfile& GetRandomProfileDataFromTheList();
PlayerProfile CreateRandomDefaultNamedProfileData();
PlayerProfile GetProfileDataWithRandomPlayerTag();
std::string GetRandomDefaultName();
std::string GetNameWithTag(std::string_view name);

}  // namespace PlayerProfileService

namespace PlayerProfileUserDataService {

bool HasSelectedAvatarOnFirstSession();
void SetHasSelectedAvatarOnFirstSession();

}  // namespace PlayerProfileUserDataService

namespace PvpCsvReader {

// The first line is a header. Field 0 is the country and field 3 the name; shorter lines are skipped.
std::vector<PlayerProfile> ReadFakePlayerFile(std::string_view table, const std::vector<AssetRef<AvatarData>>& avatars,
                                              char separator, RandomService& random);

}  // namespace PvpCsvReader

void TrackAvatarUnlocked(const std::string& avatarId, const std::string& method);

class PlayerProfileFeature : public Feature {
public:
    PlayerProfileFeature();
};

template <class F>
void Fields(F& f, PlayerProfile& p) {
    f("PlayerName", p.PlayerName);
    f("AvatarID", p.AvatarID);
    f("CountryID", p.CountryID);
}
template <class F>
void Fields(F& f, AvatarData& a) {
    f("ID", a.ID);
    f("Sprite", a.Sprite);
    f("CanBeBought", a.CanBeBought);
    f("BuyType", a.BuyType);
    f("IAPProductData", a.IAPProductData);
}
template <class F>
void Fields(F& f, AvatarProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
    f("Avatar", p.Avatar);
}
template <class F>
void Fields(F& f, PlayerProfileCountry& c) {
    f("SystemLanguage", c.SystemLanguage);
    f("ID", c.ID);
    f("CountrySprite", c.CountrySprite);
}
template <class F>
void Fields(F& f, PlayerProfileCountriesListData& l) {
    f("Countries", l.Countries);
}
template <class F>
void Fields(F& f, FakePlayerInfoData& d) {
    f("Table", d.Table);
}
template <class F>
void Fields(F& f, TrovaraPlayerProfileConfig& c) {
    f("AvatarData", c.AvatarData);
    f("CountriesListData", c.CountriesListData);
    f("FakePlayersData", c.FakePlayersData);
    f("DefaultAvatarColor", c.DefaultAvatarColor);
    f("ActiveAvatarColor", c.ActiveAvatarColor);
    f("RVAvatarColor", c.RVAvatarColor);
    f("IAPAvatarColor", c.IAPAvatarColor);
}
