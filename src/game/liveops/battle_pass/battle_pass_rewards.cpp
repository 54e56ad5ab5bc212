/*
 * Answers questions about the rewards of a pass and moves each reward from locked to claimable to
 * claimed. Rewards are entities in a shared context and belong to a pass by its id, so most
 * queries are filters over a group. State changes go through SetRewardState, which keeps the
 * available marker, the stored value and the all-claimed flag of the pass in step. To collect a
 * reward, GiftOf picks what is paid, FindRewardData finds its theme entry, the gift is granted,
 * and then the state becomes claimed. That order matters, because GiftOf depends on both ownership
 * and state.
 */
#include "game/liveops/battle_pass/battle_pass_rewards.h"

#include <algorithm>
#include <typeinfo>

#include "base/core/enums.h"
#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "game/economy/coins/coins_service.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_saves.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_tracking.h"
#include "game/model/products/currency_data.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

namespace BattlePassService {
namespace {

const Logger logger{"BattlePass"};

// Returns a copy and not the live group, so a caller can change states and markers while it loops.
// The order is that of the group; nothing is sorted here.
template <class Fits>
std::vector<BattlePassEntity> RewardsOf(std::string_view id, Fits fits) {
    std::vector<BattlePassEntity> rewards;
    for (const BattlePassEntity reward :
         The<BattlePassContext>().Group(All<BattlePassRewardDataRecord>().None<BattlePassDestroyed>())) {
        if (IdOf(reward) == id && fits(reward)) rewards.push_back(reward);
    }
    return rewards;
}

// Level indexes count from 0: at level 3 the rewards with indexes 0, 1 and 2 open, and index 3
// stays locked. Testing for Locked keeps a claimed reward from becoming claimable again when this
// runs more than once.
void UnlockReached(std::span<const BattlePassEntity> rewards, int level) {
    for (const BattlePassEntity reward : rewards) {
        if (LevelIndexOf(reward) < level && HasState(reward, RewardState::Locked))
            SetRewardState(reward, RewardState::Claimable);
    }
}

}  // namespace

std::vector<BattlePassEntity> GetAllRewards(std::string_view id) { return RewardsOf(id, Always); }
std::vector<BattlePassEntity> GetAllNonEmptyRewards(std::string_view id) {
    return RewardsOf(id, std::not_fn(IsEmptyReward));
}
std::vector<BattlePassEntity> GetFreeRewards(std::string_view id) {
    return RewardsOf(id, std::not_fn(IsPremiumReward));
}
std::vector<BattlePassEntity> GetPremiumRewards(std::string_view id) { return RewardsOf(id, IsPremiumReward); }

std::vector<BattlePassEntity> GetAvailableRewards(std::string_view id) {
    return RewardsOf(id, [](BattlePassEntity reward) { return reward.Has<BattlePassRewardAvailable>(); });
}

// Stops at the first match and builds no vector. The caller narrows the group by component, so
// fits has to test only what the group does not settle.
static bool AnyRewardOf(BattlePassEntity pass, ecs::Group<In::BattlePass> rewards, auto fits) {
    return std::ranges::any_of(rewards,
                               [&](BattlePassEntity reward) { return IdOf(reward) == IdOf(pass) && fits(reward); });
}

// SetRewardState gives the marker to claimable rewards alone, so being in the group is enough.
bool HasAnyAvailableRewards(BattlePassEntity pass) {
    return AnyRewardOf(pass, The<BattlePassContext>().Group(All<BattlePassRewardAvailable>()), Always);
}

bool HasLockedRewards(BattlePassEntity pass) {
    return AnyRewardOf(pass, The<BattlePassContext>().Group(All<BattlePassRewardState>()),
                       [](BattlePassEntity reward) { return HasState(reward, RewardState::Locked); });
}

int LevelIndexOf(BattlePassEntity reward) { return reward.Get<BattlePassRewardLevel>().Value; }

bool IsPremiumReward(BattlePassEntity reward) {
    return reward.Get<BattlePassType>().Value == BattlePassRewardTrackType::Premium;
}

bool IsEmptyReward(BattlePassEntity reward) {
    const auto* data = reward.Find<BattlePassRewardDataRecord>();
    return data && dynamic_cast<const EmptyBattlePassRewardConfiguration*>(data->Value);
}

// Without a state the answer is false even for Locked, so UnlockReached passes over such a reward.
bool HasState(BattlePassEntity reward, RewardState state) {
    const auto* current = reward.Find<BattlePassRewardState>();
    return current && current->Value == state;
}

bool IsRewardClaimed(BattlePassEntity reward) { return HasState(reward, RewardState::Claimed); }
bool AreAllRewardsClaimed(BattlePassEntity pass) { return pass.Has<BattlePassAllRewardsClaimed>(); }

bool NeedsGoldenTicket(BattlePassEntity reward) {
    const BattlePassEntity pass = GetBattlePassFromRewardEntity(reward);
    return IsPremiumReward(reward) && IsGoldenTicketFeatureEnabled(pass) && !IsGoldenTicketPurchased(pass);
}

std::string GetRewardLocation(BattlePassEntity reward) {
    return fmt::format("{}_reward_{}_{}", IdOf(reward), LevelIndexOf(reward),
                       NameOf(reward.Get<BattlePassType>().Value));
}

// A claimed reward keeps its authored gift, because the grant itself may have made the player own
// it. The authored gift also stays if the theme has no fallback. The result refers to data of the
// reward or of the theme and is not a copy.
const IBattlePassRewardConfiguration& GiftOf(BattlePassEntity reward) {
    const IBattlePassRewardConfiguration& authored = *reward.Get<BattlePassRewardDataRecord>().Value;
    if (IsRewardClaimed(reward) || !authored.IsOwned(reward)) return authored;
    // The temporary serves only as a type to look for; FindRewardData compares its typeid and does
    // not keep it.
    const BattlePassRewardData* data =
        FindRewardData(GetBattlePassFromRewardEntity(reward), PremiumMapPartsBattlePassRewardConfiguration());
    const auto* parts = dynamic_cast<const PremiumMapPartsBattlePassReward*>(data);
    return parts && parts->FallbackReward ? *parts->FallbackReward : authored;
}

// Matches the exact dynamic type, so an entry for a base class does not serve a derived one. The
// first match wins, and null means that the theme has no entry for this kind.
const BattlePassRewardData* FindRewardData(BattlePassEntity pass, const IBattlePassRewardConfiguration& kind) {
    for (const Choice<BattlePassRewardData>& data : ThemeOf(pass).RewardsData) {
        const IBattlePassRewardConfiguration& sample = *data->RewardConfigType;
        if (typeid(sample) == typeid(kind)) return &*data;
    }
    return nullptr;
}

InitializeBattlePassRewardData GetInitializeRewardData(BattlePassEntity reward) {
    // An empty reward and a missing theme entry both give an empty result, but only the second is
    // an error worth logging.
    if (IsEmptyReward(reward)) return {};
    const IBattlePassRewardConfiguration& gift = GiftOf(reward);
    if (const BattlePassRewardData* data = FindRewardData(GetBattlePassFromRewardEntity(reward), gift))
        return gift.GetInitializeData(*data, reward);
    logger.Error(
        "[BattlePass_{}] Can't find RewardData for reward type: {}. Add this missing reward data in BattlePass "
        "ThemeConfig.",
        IdOf(reward), gift.RewardName(reward));
    return {};
}

void SetRewardState(BattlePassEntity reward, RewardState state) {
    const BattlePassEntity pass = GetBattlePassFromRewardEntity(reward);
    // Must come first: SaveRewardState reads the state back from the entity, and the check for all
    // claimed includes this reward.
    reward.Replace(BattlePassRewardState{state});
    reward.Set<BattlePassRewardAvailable>(state == RewardState::Claimable);
    // For a pass that is not active, the stored state stays as it was.
    if (pass.Has<BattlePassActive>()) SaveRewardState(reward);
    if (state == RewardState::Claimed && std::ranges::all_of(GetAllNonEmptyRewards(IdOf(pass)), IsRewardClaimed)) {
        pass.Set<BattlePassAllRewardsClaimed>(true);
    }
}

void UnlockFreeRewardsTrack(BattlePassEntity pass) { UnlockReached(GetFreeRewards(IdOf(pass)), LevelOf(pass)); }
void UnlockPremiumRewardsTrack(BattlePassEntity pass) { UnlockReached(GetPremiumRewards(IdOf(pass)), LevelOf(pass)); }

// The request is a copy, so its RewardData can be filled in here. The state is left alone;
// CollectReward sets it after a successful grant.
bool ClaimReward(GrantBattlePassRewardRequest request) {
    const BattlePassEntity reward = request.RewardEntity;
    if (IsEmptyReward(reward)) return false;
    const IBattlePassRewardConfiguration& gift = GiftOf(reward);
    request.RewardData = FindRewardData(GetBattlePassFromRewardEntity(reward), gift);
    if (!request.RewardData) {
        logger.Error("ClaimReward: Can't find RewardData for reward type: {}. Make sure to add it in BattlePass Theme.",
                     gift.RewardName(reward));
        return false;
    }
    return Guarded(logger, GetRewardLocation(reward), [&] { gift.Grant(request); });
}

bool CollectReward(BattlePassEntity reward, CollectOptions options) {
    const std::string name = GiftOf(reward).RewardName(reward);  // before the grant makes the player own it
    const Canvas& canvas = The<Views>().On(CanvasType::Game);
    // Half the canvas size is its centre: 1000 by 2000 gives the point 500, 1000, which ToScreen
    // then converts.
    const Vec2 from = options.From.value_or(canvas.ToScreen(canvas.Size() * 0.5f));
    // On failure nothing is marked or tracked, so the reward stays claimable.
    if (!ClaimReward({.RewardEntity = reward, .Position = from, .CanOpenPopup = options.CanOpenPopup})) return false;
    SetRewardState(reward, RewardState::Claimed);
    TrackBattlePassRewardCollect(reward, name, options.IsClaimedAll);
    return true;
}

void GiveReachedRewards(BattlePassEntity pass) {
    BattlePassReachedRewards given;
    for (const BattlePassEntity reward : GetAvailableRewards(IdOf(pass))) {
        // Read before collecting, because GiftOf returns the authored gift once the reward is
        // claimed, and the popup would then show that in place of a fallback.
        const InitializeBattlePassRewardData shown = GetInitializeRewardData(reward);
        // One that cannot be granted must not hold up the end.
        if (!CollectReward(reward, {.CanOpenPopup = false})) {
            // FollowDates keeps a pass open while a reward has this marker. Only the marker goes;
            // the state stays Claimable.
            reward.Set<BattlePassRewardAvailable>(false);
            continue;
        }
        // Equal keys add up, and coin rewards share the key of the main currency: 100 and 50 coins
        // become one entry of 150. A reward without count text adds 0 but still gets its entry.
        const bool areCoins = dynamic_cast<const CoinsBattlePassReward*>(shown.RewardData) != nullptr;
        given.Amounts[areCoins ? MainCurrency().IconSprite.Key : shown.Sprite] +=
            shown.CountText.empty() ? 0 : shown.Quantity;
    }
    if (!given.Amounts.empty()) CreateGamePopup(ThemeOf(pass).ReachedRewardsPopup(), std::move(given));
}

}  // namespace BattlePassService
