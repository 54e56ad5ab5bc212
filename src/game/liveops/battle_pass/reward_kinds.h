// The seven kinds of reward of a pass. A reward of a level is a record of one kind. What all rewards of a kind share
// is in its display asset, which the theme lists.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "base/records/choice.h"
#include "ecs/entity.h"

class Registry;
class View;
struct AvatarData;
struct BattlePassRewardData;
struct BoosterData;
struct CurrencyData;
struct Picture;
struct PremiumMapData;

enum class RewardBackgroundDisplayMode { DefaultUiSetting = 0, Hide = 1, Show = 2 };

// What the view of a reward is filled from. Without RewardData there is nothing to show.
struct InitializeBattlePassRewardData {
    const BattlePassRewardData* RewardData = nullptr;
    std::string NameText, CountText;  // the count text is empty for what is owned only once
    int Quantity = 0;
    std::string Type, Sprite;
    RewardBackgroundDisplayMode BackgroundDisplayMode = {};
    bool HideRewardLabel = false;
};

struct GrantBattlePassRewardRequest {
    BattlePassEntity RewardEntity;
    Vec2 Position;  // where its effects start, in pixels of the screen
    bool CanOpenPopup = false;
    const BattlePassRewardData* RewardData = nullptr;  // filled in by ClaimReward

    bool IsPremium() const;
};

struct IBattlePassRewardConfiguration {
    virtual ~IBattlePassRewardConfiguration() = default;

    virtual std::string RewardName(BattlePassEntity reward) const = 0;  // for analytics
    virtual InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData& data,
                                                             BattlePassEntity reward) const = 0;
    virtual void Grant(const GrantBattlePassRewardRequest& request) const = 0;
    // Whether the player already has it, for example from an earlier season.
    virtual bool IsOwned(BattlePassEntity) const { return false; }
};

// --- the kinds

struct CoinsBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    int CoinAmount = 0;

    std::string RewardName(BattlePassEntity reward) const override;
    InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData& data,
                                                     BattlePassEntity reward) const override;
    void Grant(const GrantBattlePassRewardRequest& request) const override;
};

// It differs from the coins only in its display asset.
struct CoinsPurseBattlePassRewardConfiguration : CoinsBattlePassRewardConfiguration {};

struct BoostersBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    AssetRef<::BoosterData> BoosterData;
    int Amount = 0;

    std::string RewardName(BattlePassEntity reward) const override;
    InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData& data,
                                                     BattlePassEntity reward) const override;
    void Grant(const GrantBattlePassRewardRequest& request) const override;
};

struct AvatarBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    std::vector<AssetRef<::AvatarData>> AvatarData;  // the seasons give them in turn

    std::string RewardName(BattlePassEntity reward) const override;
    InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData& data,
                                                     BattlePassEntity reward) const override;
    void Grant(const GrantBattlePassRewardRequest& request) const override;
    bool IsOwned(BattlePassEntity reward) const override;

private:
    const ::AvatarData& AvatarOf(BattlePassEntity reward) const;
};

struct PremiumMapBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    AssetRef<::PremiumMapData> PremiumMapData;

    std::string RewardName(BattlePassEntity reward) const override;
    InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData& data,
                                                     BattlePassEntity reward) const override;
    void Grant(const GrantBattlePassRewardRequest& request) const override;
    bool IsOwned(BattlePassEntity reward) const override;
};

// Unlock items of the premium map that the player is working on.
struct PremiumMapPartsBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    int Amount = 0;

    std::string RewardName(BattlePassEntity reward) const override;
    InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData& data,
                                                     BattlePassEntity reward) const override;
    void Grant(const GrantBattlePassRewardRequest& request) const override;
};

inline constexpr std::string_view EmptyRewardName = "EmptyReward";

struct EmptyBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    std::string RewardName(BattlePassEntity) const override { return std::string(EmptyRewardName); }
    InitializeBattlePassRewardData GetInitializeData(const BattlePassRewardData&, BattlePassEntity) const override {
        return {};
    }
    void Grant(const GrantBattlePassRewardRequest&) const override {}
};

// --- their display assets

struct BattlePassRewardData {
    virtual ~BattlePassRewardData() = default;

    std::string Name;
    Choice<IBattlePassRewardConfiguration> RewardConfigType;  // a sample of the kind that it describes
    AssetRef<View> CustomContentViewTemplate;
};

struct CoinsBattlePassReward : BattlePassRewardData {
    AssetRef<Picture> RewardSprite;
    std::string CoinsRewardTextFormat;    // {0} is the amount
    bool UseNewCurrenciesModule = false;  // pays CurrencyData instead of the app's wallet
    AssetRef<::CurrencyData> CurrencyData;
};
struct BoostersBattlePassReward : BattlePassRewardData {};
struct AvatarBattlePassReward : BattlePassRewardData {
    std::string CommonName = "Avatar";
    AssetRef<View> UnlockPopupRef;
};
struct PremiumMapBattlePassReward : BattlePassRewardData {};
struct PremiumMapPartsBattlePassReward : BattlePassRewardData {
    // Given once all premium maps are unlocked, and in place of an avatar or a map that the player owns.
    Choice<IBattlePassRewardConfiguration> FallbackReward;
    AssetRef<View> UnlockPopupRef;
};

// --- the flight of a booster

inline constexpr std::string_view BoosterRewardTargetId = "battle_pass_booster_reward_target";

void FlyBoosterToUi(const BoosterData& booster, Vec2 screenPosition);

// The name of the unlock items of a premium map, in the player's language.
std::string PremiumItemName(const PremiumMapData& map);

void RegisterBattlePassRewardKinds(Registry& registry);
