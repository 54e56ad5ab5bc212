/*
 * Turns the reward records of a battle pass into what a view shows and what the player receives. A
 * configuration holds what is particular to one reward, such as an amount. What its kind shares
 * arrives from outside as a display asset, which a method casts down where it needs the extra
 * members. GetInitializeData fills the view, and Grant pays through the wallet, the inventory or
 * an unlock. The parts of a premium map pass both calls on to a fallback reward while no map is
 * being unlocked.
 */
#include "game/liveops/battle_pass/reward_kinds.h"

#include "app/data/wallet.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/records/fields.h"
#include "base/text/text.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/economy/wallet_coins/wallet_coins.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_tracking.h"
#include "game/liveops/battle_pass/battle_pass_widgets.h"
#include "game/model/products/currency_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/profile/player_profile.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

using namespace BattlePassService;

// Each Fields overload hands the visitor a name and a reference to the member, so one list of
// members serves whatever the visitor does with them. A new member needs a line here or the
// visitor never meets it.
template <class F>
void Fields(F& f, CoinsBattlePassRewardConfiguration& r) {
    f("CoinAmount", r.CoinAmount);
}

template <class F>
void Fields(F& f, CoinsPurseBattlePassRewardConfiguration& r) {
    // The cast picks the overload for coins. Without it the call would resolve to this same
    // function and never end.
    Fields(f, static_cast<CoinsBattlePassRewardConfiguration&>(r));
}

template <class F>
void Fields(F& f, BoostersBattlePassRewardConfiguration& r) {
    f("BoosterData", r.BoosterData);
    f("Amount", r.Amount);
}

template <class F>
void Fields(F& f, AvatarBattlePassRewardConfiguration& r) {
    f("AvatarData", r.AvatarData);
}

template <class F>
void Fields(F& f, PremiumMapBattlePassRewardConfiguration& r) {
    f("PremiumMapData", r.PremiumMapData);
}

template <class F>
void Fields(F& f, PremiumMapPartsBattlePassRewardConfiguration& r) {
    f("Amount", r.Amount);
}

// There is nothing to visit, but the overload lets this kind be handled like the others.
template <class F>
void Fields(F&, EmptyBattlePassRewardConfiguration&) {}

template <class F>
void Fields(F& f, BattlePassRewardData& d) {
    f("Name", d.Name);
    f("RewardConfigType", d.RewardConfigType);
    f("CustomContentViewTemplate", d.CustomContentViewTemplate);
}

template <class F>
void Fields(F& f, CoinsBattlePassReward& d) {
    // The base members go first, through the same kind of cast as for the purse: it selects the
    // base overload instead of this one.
    Fields(f, static_cast<BattlePassRewardData&>(d));
    f("RewardSprite", d.RewardSprite);
    f("CoinsRewardTextFormat", d.CoinsRewardTextFormat);
    f("UseNewCurrenciesModule", d.UseNewCurrenciesModule);
    f("CurrencyData", d.CurrencyData);
}

template <class F>
void Fields(F& f, BoostersBattlePassReward& d) {
    Fields(f, static_cast<BattlePassRewardData&>(d));
}

template <class F>
void Fields(F& f, AvatarBattlePassReward& d) {
    Fields(f, static_cast<BattlePassRewardData&>(d));
    f("CommonName", d.CommonName);
    f("UnlockPopupRef", d.UnlockPopupRef);
}

template <class F>
void Fields(F& f, PremiumMapBattlePassReward& d) {
    Fields(f, static_cast<BattlePassRewardData&>(d));
}

template <class F>
void Fields(F& f, PremiumMapPartsBattlePassReward& d) {
    Fields(f, static_cast<BattlePassRewardData&>(d));
    f("FallbackReward", d.FallbackReward);
    f("UnlockPopupRef", d.UnlockPopupRef);
}

bool GrantBattlePassRewardRequest::IsPremium() const { return IsPremiumReward(RewardEntity); }

// --- coins

std::string CoinsBattlePassRewardConfiguration::RewardName(BattlePassEntity) const {
    // An amount of 500 gives "Coins_500". The purse inherits this, so its name does not tell it
    // apart from plain coins.
    return fmt::format("Coins_{}", CoinAmount);
}

// The asset must be a CoinsBattlePassReward, also for a purse; for another type the cast to a
// reference throws std::bad_cast. CountText is a pattern with a placeholder here, while boosters
// and map parts pass the finished number.
InitializeBattlePassRewardData CoinsBattlePassRewardConfiguration::GetInitializeData(const BattlePassRewardData& data,
                                                                                     BattlePassEntity) const {
    const auto& coins = dynamic_cast<const CoinsBattlePassReward&>(data);
    return {.RewardData = &data,
            .NameText = FormatText(coins.CoinsRewardTextFormat, {std::int64_t{CoinAmount}}),
            .CountText = "+{0}",
            .Quantity = CoinAmount,
            .Type = data.Name,
            .Sprite = coins.RewardSprite.Key};
}

// RewardData must be set before this is called, since it is dereferenced at once. The asset, not
// the configuration, decides which of two currency systems pays, and the early return keeps the
// reward from being paid by both.
void CoinsBattlePassRewardConfiguration::Grant(const GrantBattlePassRewardRequest& request) const {
    const auto& coins = dynamic_cast<const CoinsBattlePassReward&>(*request.RewardData);
    const BattlePassEntity reward = request.RewardEntity;
    if (!coins.UseNewCurrenciesModule) {
        CollectCurrencyAt(GoldCurrencyId, request.Position, CoinAmount);
        return TrackBattlePassCurrencyReceived(reward, CoinAmount, The<Wallet>().GetBalance(GoldCurrencyId));
    }
    CurrenciesService& currencies = The<CurrenciesService>();
    // Read before the collection starts, so the tracked balance does not include this reward.
    const double balanceBefore = currencies.GetBalance(*coins.CurrencyData);
    const std::string details =
        fmt::format("level_{}_{}", LevelIndexOf(reward), NameOf(reward.Get<BattlePassType>().Value));
    currencies.CollectCurrencyAtPosition(FlyingCurrencyOrigin{request.Position}, CoinAmount, *coins.CurrencyData,
                                         {"battlePass_reward_granted", details, {}});
    TrackBattlePassCurrencyReceived(reward, CoinAmount, static_cast<int>(balanceBefore));
}

// --- boosters

std::string BoostersBattlePassRewardConfiguration::RewardName(BattlePassEntity) const {
    // Three of a booster give its type name followed by "_x3".
    return fmt::format("{}_x{}", NameOf(BoosterData->Type), Amount);
}

InitializeBattlePassRewardData BoostersBattlePassRewardConfiguration::GetInitializeData(
    const BattlePassRewardData& data, BattlePassEntity) const {
    // The name goes out with "@" in front, as the text key of a premium map does below. The asset
    // needs no cast, because its type adds no members to the base.
    return {.RewardData = &data,
            .NameText = "@" + BoosterData->Name,
            .CountText = ToText(Amount),
            .Quantity = Amount,
            .Type = fmt::format("Booster_{}", NameOf(BoosterData->Type)),
            .Sprite = BoosterData->Icon.Key};
}

// One flight is started whatever the Amount is; the flight is only the effect, and AddConsumable
// changes the stock.
void BoostersBattlePassRewardConfiguration::Grant(const GrantBattlePassRewardRequest& request) const {
    FlyBoosterToUi(*BoosterData, request.Position);
    AddConsumable(BoosterData->Type, Amount, GetRewardLocation(request.RewardEntity));
}

void FlyBoosterToUi(const BoosterData& booster, Vec2 screenPosition) {
    FlyingElementInfo info = FlyingConsumable(booster);
    info.Picture = booster.Icon.Key;
    // The request gives pixels of the screen, but the element flies on the game canvas, so the
    // point is converted first.
    info.StartPosition = The<Views>().On(CanvasType::Game).FromScreen(screenPosition);
    info.TargetElementId = BoosterRewardTargetId;
    info.CustomBezierMultiplier = Vec2{-0.25f, 0.5f};
    SpawnFlyingConsumable(booster, std::move(info), std::string(BoosterRewardTargetId));
    // The balance view may not exist at this moment. The booster flies all the same, and only the
    // notice is left out.
    if (BattlePassBoosterBalanceView* balance = FindBoosterBalanceView()) balance->OnBoosterRewardFlying(booster);
}

// --- avatars

const AvatarData& AvatarBattlePassRewardConfiguration::AvatarOf(BattlePassEntity reward) const {
    // This has to come first, because the modulo below would divide by zero for an empty list.
    if (AvatarData.empty()) Fail("an avatar reward of the battle pass names no avatar");
    const BattlePassSeason* season = GetBattlePassFromRewardEntity(reward).Find<BattlePassSeason>();
    // Seasons count from 1. With three avatars, season 1 takes index 0, season 3 index 2, and
    // season 4 index 0 again. A pass without a season takes the first. Adding or reordering
    // avatars changes what a season gives, and with it the results of IsOwned and RewardName.
    return *AvatarData[season ? static_cast<std::size_t>(season->Value - 1) % AvatarData.size() : 0];
}

std::string AvatarBattlePassRewardConfiguration::RewardName(BattlePassEntity reward) const {
    return "Avatar_" + AvatarOf(reward).ID;
}

// The text is the same for every avatar of the asset, while the picture is that of the season's
// avatar.
InitializeBattlePassRewardData AvatarBattlePassRewardConfiguration::GetInitializeData(const BattlePassRewardData& data,
                                                                                      BattlePassEntity reward) const {
    return {.RewardData = &data,
            .NameText = dynamic_cast<const AvatarBattlePassReward&>(data).CommonName,
            .Quantity = 1,
            .Type = data.Name,
            .Sprite = AvatarOf(reward).Sprite.Key};
}

void AvatarBattlePassRewardConfiguration::Grant(const GrantBattlePassRewardRequest& request) const {
    const auto& data = dynamic_cast<const AvatarBattlePassReward&>(*request.RewardData);
    // The member AvatarData hides the type of that name inside this struct, hence the leading
    // colons.
    const ::AvatarData& avatar = AvatarOf(request.RewardEntity);
    avatar.SetAsUnlocked();
    TrackAvatarUnlocked(avatar.ID, "battlepass_" + IdOf(request.RewardEntity));
    // The avatar is already unlocked here, so a claim that may not open a popup still gives it.
    // The popup receives a pointer to the avatar, not a copy.
    if (request.CanOpenPopup) CreateGamePopup(data.UnlockPopupRef.Key, PlayerProfileAvatarData{&avatar});
}

// Asks about the same avatar that Grant would unlock. Once the list wraps round, it can therefore
// be true before this season's reward is claimed.
bool AvatarBattlePassRewardConfiguration::IsOwned(BattlePassEntity reward) const {
    return AvatarOf(reward).IsUnlocked();
}

// --- a premium map

std::string PremiumMapBattlePassRewardConfiguration::RewardName(BattlePassEntity) const {
    return PremiumMapData->WorldData->Name;
}

InitializeBattlePassRewardData PremiumMapBattlePassRewardConfiguration::GetInitializeData(
    const BattlePassRewardData& data, BattlePassEntity) const {
    const WorldData& world = *PremiumMapData->WorldData;
    return {.RewardData = &data,
            .NameText = "@" + TextKey(world),
            .Quantity = 1,
            .Type = data.Name,
            .Sprite = world.IconRef.Key};
}

// The request is not used: this kind starts no flight and opens no popup of its own here.
void PremiumMapBattlePassRewardConfiguration::Grant(const GrantBattlePassRewardRequest&) const {
    UnlockWithBattlePass(*PremiumMapData);
}

bool PremiumMapBattlePassRewardConfiguration::IsOwned(BattlePassEntity) const { return IsUnlocked(*PremiumMapData); }

// --- parts of a premium map

std::string PremiumItemName(const PremiumMapData& map) {
    // The key is "Pickup.Name." followed by the type of the map's unlock item. The result is
    // already translated, so it goes to the view without the "@".
    return Localized(fmt::format("Pickup.Name.{}", NameOf(map.PremiumItemCurrencyData->Type)));
}

// A fallback reward is of another kind and needs the asset of that kind. Passing on the asset of
// the map parts would make the cast in a coins fallback throw, for example.
static const BattlePassRewardData& DisplayAssetOf(const IBattlePassRewardConfiguration& fallback,
                                                  BattlePassEntity reward) {
    const BattlePassRewardData* data = FindRewardData(GetBattlePassFromRewardEntity(reward), fallback);
    if (!data) Fail("the theme of '{}' has no display asset for its fallback reward", IdOf(reward));
    return *data;
}

std::string PremiumMapPartsBattlePassRewardConfiguration::RewardName(BattlePassEntity) const {
    return "Premium Map Parts";
}

InitializeBattlePassRewardData PremiumMapPartsBattlePassRewardConfiguration::GetInitializeData(
    const BattlePassRewardData& data, BattlePassEntity reward) const {
    // The map is looked up anew here and in Grant, so each call follows the player's progress at
    // that moment.
    const PremiumMapData* map = PremiumMapService::TryGetCurrentUnlockingInProgressPremiumMap();
    if (!map) {
        const IBattlePassRewardConfiguration& fallback =
            *dynamic_cast<const PremiumMapPartsBattlePassReward&>(data).FallbackReward;
        // RewardData in the result then points to the asset of the fallback, so the view shows the
        // fallback and not map parts.
        return fallback.GetInitializeData(DisplayAssetOf(fallback, reward), reward);
    }
    return {.RewardData = &data,
            .NameText = PremiumItemName(*map),
            .CountText = ToText(Amount),
            .Quantity = Amount,
            .Type = data.Name,
            .Sprite = map->PremiumItemCurrencyData->Icon.Key};
}

void PremiumMapPartsBattlePassRewardConfiguration::Grant(const GrantBattlePassRewardRequest& request) const {
    const auto& data = dynamic_cast<const PremiumMapPartsBattlePassReward&>(*request.RewardData);
    const PremiumMapData* map = PremiumMapService::TryGetCurrentUnlockingInProgressPremiumMap();
    if (!map) {
        // The copy keeps the entity, the position and the popup permission, and only the asset is
        // exchanged. FallbackReward must not be of this same kind: without a map it would call
        // itself without end.
        GrantBattlePassRewardRequest instead = request;
        instead.RewardData = &DisplayAssetOf(*data.FallbackReward, request.RewardEntity);
        return data.FallbackReward->Grant(instead);
    }
    AddConsumable(map->PremiumItemCurrencyData->Type, Amount, "battlepass_" + IdOf(request.RewardEntity));
    // The popup gets pointers to this configuration and the map, so both must outlive it.
    if (request.CanOpenPopup) CreateGamePopup(data.UnlockPopupRef.Key, BattlePassPremiumMapPartsReward{this, map});
}

// Configurations and display assets are two separate families, each registered under its own base.
// A new kind needs its line here and a Fields overload above.
void RegisterBattlePassRewardKinds(Registry& registry) {
    registry.AddChoice<CoinsBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();
    registry.AddChoice<CoinsPurseBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();
    registry.AddChoice<BoostersBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();
    registry.AddChoice<AvatarBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();
    registry.AddChoice<PremiumMapBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();
    registry.AddChoice<PremiumMapPartsBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();
    registry.AddChoice<EmptyBattlePassRewardConfiguration, IBattlePassRewardConfiguration>();

    // There are fewer assets than configurations: the purse uses the type of the coins, and the
    // empty reward returns no RewardData to show.
    registry.AddChoice<CoinsBattlePassReward, BattlePassRewardData>();
    registry.AddChoice<BoostersBattlePassReward, BattlePassRewardData>();
    registry.AddChoice<AvatarBattlePassReward, BattlePassRewardData>();
    registry.AddChoice<PremiumMapBattlePassReward, BattlePassRewardData>();
    registry.AddChoice<PremiumMapPartsBattlePassReward, BattlePassRewardData>();
}
