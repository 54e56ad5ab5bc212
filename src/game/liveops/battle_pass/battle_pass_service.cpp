#include "game/liveops/battle_pass/battle_pass_service.h"

#include <algorithm>
#include <cmath>
#include <typeinfo>

#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "game/economy/coins/coins_service.h"
#include "game/liveops/battle_pass/battle_pass_saves.h"
#include "game/liveops/battle_pass/battle_pass_tracking.h"
#include "game/liveops/battle_pass/main_screen.h"
#include "game/map/device_time/period_timer.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/product_data.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

namespace BattlePassService {
namespace {

const Logger logger{"BattlePass"};

const PeriodTimer SeasonTimer{"BattlePass.{0}.ClockWrongSince"}, BoosterTimer{"BattlePass.{0}.Booster.ClockWrongSince"};

template <class Fits>
BattlePassEntity FirstOf(ecs::Group<In::BattlePass> passes, Fits fits) {
    for (const BattlePassEntity pass : passes) {
        if (fits(pass)) return pass;
    }
    return {};
}

template <class Fits>
std::vector<BattlePassEntity> RewardsOf(std::string_view id, Fits fits) {
    std::vector<BattlePassEntity> rewards;
    for (const BattlePassEntity reward :
         The<BattlePassContext>().Group(All<BattlePassRewardDataRecord>().None<BattlePassDestroyed>())) {
        if (IdOf(reward) == id && fits(reward)) rewards.push_back(reward);
    }
    return rewards;
}

void UnlockReached(std::span<const BattlePassEntity> rewards, int level) {
    for (const BattlePassEntity reward : rewards) {
        if (LevelIndexOf(reward) < level && HasState(reward, RewardState::Locked))
            SetRewardState(reward, RewardState::Claimable);
    }
}

double Now() { return UnixSeconds(The<Clock>().UtcNow()); }
double InSeconds(TimeSpan time) { return std::chrono::duration<double>(time).count(); }

GameEntity ShowPopup(std::string name, BattlePassEntity pass) {
    return CreateGamePopup(std::move(name), BattlePassBridge{pass});
}

// Reads "MM/dd/yyyy".
std::optional<DateTime> ReadDate(std::string_view text) {
    if (text.size() != 10 || text[2] != '/' || text[5] != '/') return {};
    DateTime date;
    const std::string iso = fmt::format("{}-{}-{}T00:00:00", text.substr(6), text.substr(0, 2), text.substr(3, 2));
    return FromText(iso, date) ? std::optional(date) : std::nullopt;
}

bool IsInDateRange(const IBattlePassConfig& config) {
    const std::optional<DateTime> first = ReadDate(config.StartDate), last = ReadDate(config.EndDate);
    if (!first) {
        logger.Warn("Unable to parse BattlePass start date{}", config.StartDate);
    } else if (!last) {
        logger.Warn("Unable to parse BattlePass End date{}", config.EndDate);
    } else if (*first > *last) {
        logger.Error("Start date '{}' cannot be after end date '{}'", config.StartDate, config.EndDate);
    } else {
        const DateTime now = The<Clock>().UtcNow();
        return *first <= now && now <= *last;
    }
    return false;
}

// In Unix seconds. With a shared cycle, a late starter gets only the rest of the current period.
double GetStartDate(BattlePassEntity pass) {
    const auto* epoch = pass.Find<BattlePassUniversalTimerEpoch>();
    if (!epoch) return Now();
    const double sinceEpoch = Now() - UnixSeconds(epoch->Value);
    if (sinceEpoch < 0) {
        logger.Error("BattlePass: UniversalTimerEpoch cannot be in the future");
        return Now();
    }
    return Now() - std::fmod(sinceEpoch, ConfigOf(pass).DurationSeconds);
}

}  // namespace

// --- passes

BattlePassEntity CreateBattlePassEntity(const IBattlePassConfig& config, std::optional<int> season) {
    const std::string& eventId = config.BattlePassSettingsConfiguration.EventId;
    const BattlePassEntity pass =
        The<BattlePassContext>().Create(BattlePass{}, BattlePassConfig{&config},
                                        BattlePassId{season ? fmt::format("{}_{}", eventId, *season) : eventId});
    pass.Add(BattlePassFlyingParticleType{GetBattlePassTokenID(pass)});
    if (season) pass.Add(BattlePassSeason{*season});
    return pass;
}

void DestroyBattlePass(BattlePassEntity pass) {
    for (const BattlePassEntity reward : GetAllRewards(IdOf(pass))) reward.Set<BattlePassDestroyed>(true);
    pass.Set<BattlePassDestroyed>(true);
}

ecs::Group<In::BattlePass> GetAllBattlePasses() { return The<BattlePassContext>().Group(BattlePassesMatcher); }

ecs::Group<In::BattlePass> GetAllActiveBattlePasses() {
    return The<BattlePassContext>().Group(
        All<BattlePass, BattlePassConfig, BattlePassActive>().None<BattlePassDestroyed>());
}

BattlePassEntity GetBattlePassById(std::string_view id) {
    return FirstOf(GetAllBattlePasses(), [id](BattlePassEntity pass) { return IdOf(pass) == id; });
}

BattlePassEntity GetBattlePassByEventId(std::string_view eventId) {
    return FirstOf(GetAllBattlePasses(), [eventId](BattlePassEntity pass) {
        return ConfigOf(pass).BattlePassSettingsConfiguration.EventId == eventId;
    });
}

BattlePassEntity GetBattlePassFromRewardEntity(BattlePassEntity reward) { return GetBattlePassById(IdOf(reward)); }

BattlePassEntity GetFirstActiveBattlePass() { return GetAllActiveBattlePasses().First(); }

BattlePassEntity GetFirstActiveBattlePassWithLevelCompleteAsTokenSource() {
    return FirstOf(GetAllActiveBattlePasses(),
                   [](BattlePassEntity pass) { return ConfigOf(pass).ReceiveTokensFromLevelComplete; });
}

BattlePassEntity FindBattlePassByIapId(std::string_view iapId) {
    return FirstOf(GetAllBattlePasses(), [iapId](BattlePassEntity pass) {
        return std::ranges::count(ThemeOf(pass).Products(), iapId, &ProductData::StoreId) > 0;
    });
}

const IBattlePassConfig* GetBattlePassConfigById(std::string_view id) {
    if (const BattlePassEntity pass = GetBattlePassById(id)) return &ConfigOf(pass);
    logger.Error("Can't find BattlePass for id: {}", id);
    return nullptr;
}

const std::string& IdOf(BattlePassEntity entity) { return entity.Get<BattlePassId>().Value; }
const IBattlePassConfig& ConfigOf(BattlePassEntity pass) { return *pass.Get<BattlePassConfig>().Value; }
const BattlePassThemeConfiguration& ThemeOf(BattlePassEntity pass) { return *ConfigOf(pass).ThemeConfig; }
std::string GetBattlePassTokenID(BattlePassEntity pass) { return IdOf(pass) + "_Token"; }

bool IsBattlePassActiveAndSeen(BattlePassEntity pass) {
    return pass.Has<BattlePassActive>() && pass.Has<BattlePassScreenSeen>();
}

bool IsBattlePassActiveAndNeedMoreTokens(BattlePassEntity pass) {
    return pass.Has<BattlePassActive>() && !IsLastLevelUnlocked(pass);
}

// --- tokens and levels

void AddBattlePassTokens(std::string_view id, int value) {
    The<BattlePassContext>().Create(BattlePassId{std::string(id)}, BattlePassGrantTokens{value});
}

BattlePassEntity CreateTokensReceivedEntity(const IBattlePassConfig& config, int nbTokens, std::string source,
                                            int multiplier) {
    const std::string& eventId = config.BattlePassSettingsConfiguration.EventId;
    const BattlePassEntity pass = GetBattlePassByEventId(eventId);
    return The<BattlePassContext>().Create(TokensReceived{nbTokens, std::move(source), multiplier},
                                           BattlePassConfig{&config}, BattlePassId{pass ? IdOf(pass) : eventId});
}

int GetBattlePassTokenAmount(std::string_view id) {
    const auto* amount = GetBattlePassById(id).Find<BattlePassTokenAmount>();
    return amount ? amount->Value : 0;
}

void SetBattlePassTokenAmount(std::string_view id, int value) {
    if (const BattlePassEntity pass = GetBattlePassById(id)) pass.Replace(BattlePassTokenAmount{std::max(value, 0)});
}

void ResetBattlePassTokens(std::string_view id) { SetBattlePassTokenAmount(id, 0); }

int GetBattlePassLevel(std::string_view id) { return LevelOf(GetBattlePassById(id)); }

void SetBattlePassLevel(std::string_view id, int value) {
    if (const BattlePassEntity pass = GetBattlePassById(id))
        pass.Replace(BattlePassLevel{std::clamp(value, 0, LevelCountOf(pass))});
}

void SetBattlePassCooldown(std::string_view id, double seconds) {
    if (const BattlePassEntity pass = GetBattlePassById(id)) pass.Replace(BattlePassCountdown{seconds});
}

int LevelOf(BattlePassEntity pass) {
    const auto* level = pass.Find<BattlePassLevel>();
    return level ? level->Value : 0;
}

int LevelCountOf(BattlePassEntity pass) { return ConfigOf(pass).BattlePassSettingsConfiguration.RewardsLevelCount(); }

int LevelUpCostOf(BattlePassEntity pass, int levelIndex) {
    return ConfigOf(pass).BattlePassSettingsConfiguration.GetLevelUpCost(levelIndex);
}

bool IsLastLevelUnlocked(BattlePassEntity pass) { return LevelOf(pass) >= LevelCountOf(pass); }

int GetAccumulatedTokensCostToLevel(BattlePassEntity pass, int targetLevel, int fromLevel) {
    const int initial = ConfigOf(pass).InitialBattlePassLevel;
    int cost = 0;
    for (int level = fromLevel < 1 ? initial : fromLevel; level <= targetLevel; ++level) {
        if (level != initial) cost += LevelUpCostOf(pass, level - 1);
    }
    return cost;
}

int GetTotalTokensAmount(BattlePassEntity pass) {
    return GetAccumulatedTokensCostToLevel(pass, LevelOf(pass)) + pass.Get<BattlePassTokenAmount>().Value;
}

int GetRemainingTokensForLevelUp(BattlePassEntity pass, int targetLevel) {
    if (IsLastLevelUnlocked(pass)) return 0;
    return GetAccumulatedTokensCostToLevel(pass, targetLevel, LevelOf(pass) + 1) -
           pass.Get<BattlePassTokenAmount>().Value;
}

int GetRemainingTokensForLevelUp(BattlePassEntity pass) {
    return GetRemainingTokensForLevelUp(pass, LevelOf(pass) + 1);
}

float GetCurrentLevelProgressPercent(BattlePassEntity pass) {
    const int cost = IsLastLevelUnlocked(pass) ? 0 : LevelUpCostOf(pass, LevelOf(pass));
    if (cost <= 0) return 1;
    return std::clamp(static_cast<float>(cost - GetRemainingTokensForLevelUp(pass)) / static_cast<float>(cost), 0.0f,
                      1.0f);
}

bool IsBattlePassTokenLevelUp(std::span<const BattlePassTokenAwardLevelStep> steps) {
    return std::ranges::any_of(steps, [](const auto& step) { return step.BeforeAwardLevel < step.AfterAwardLevel; });
}

int BoosterMultiplierOf(BattlePassEntity pass) {
    const auto* booster = pass.Find<BattlePassTokensBooster>();
    return booster ? booster->Value : 1;
}

double CalculateMultiplierBoosterRemainingTime(BattlePassEntity pass) {
    const DateTime bought = pass.Get<BattlePassTokensBoosterPurchaseDate>().Value;
    const DateTime end = bought + std::chrono::seconds(ConfigOf(pass).TokensBoosterDurationSeconds);
    return InSeconds(BoosterTimer.TimeLeft(bought, end, The<Clock>().LocalNow(), IdOf(pass)));
}

void StartTokensBooster(BattlePassEntity pass) {
    const IBattlePassConfig& config = ConfigOf(pass);
    BoosterTimer.Begin(IdOf(pass));
    pass.Replace(BattlePassTokensBooster{std::max(config.TokensBoosterMultiplier, 1)});
    pass.Replace(BattlePassTokensBoosterCountdown{static_cast<double>(config.TokensBoosterDurationSeconds)});
    pass.Replace(BattlePassTokensBoosterPurchaseDate{The<Clock>().LocalNow()});
}

// --- rewards

std::vector<BattlePassEntity> GetAllRewards(std::string_view id) {
    return RewardsOf(id, [](BattlePassEntity) { return true; });
}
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

static bool AnyRewardOf(BattlePassEntity pass, ecs::Group<In::BattlePass> rewards, auto fits) {
    return std::ranges::any_of(rewards,
                               [&](BattlePassEntity reward) { return IdOf(reward) == IdOf(pass) && fits(reward); });
}

bool HasAnyAvailableRewards(BattlePassEntity pass) {
    return AnyRewardOf(pass, The<BattlePassContext>().Group(All<BattlePassRewardAvailable>()),
                       [](BattlePassEntity) { return true; });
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

const IBattlePassRewardConfiguration& GiftOf(BattlePassEntity reward) {
    const IBattlePassRewardConfiguration& authored = *reward.Get<BattlePassRewardDataRecord>().Value;
    if (IsRewardClaimed(reward) || !authored.IsOwned(reward)) return authored;
    const BattlePassRewardData* data =
        FindRewardData(GetBattlePassFromRewardEntity(reward), PremiumMapPartsBattlePassRewardConfiguration());
    const auto* parts = dynamic_cast<const PremiumMapPartsBattlePassReward*>(data);
    return parts && parts->FallbackReward ? *parts->FallbackReward : authored;
}

const BattlePassRewardData* FindRewardData(BattlePassEntity pass, const IBattlePassRewardConfiguration& kind) {
    for (const Choice<BattlePassRewardData>& data : ThemeOf(pass).RewardsData) {
        const IBattlePassRewardConfiguration& sample = *data->RewardConfigType;
        if (typeid(sample) == typeid(kind)) return &*data;
    }
    return nullptr;
}

InitializeBattlePassRewardData GetInitializeRewardData(BattlePassEntity reward) {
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
    reward.Replace(BattlePassRewardState{state});
    reward.Set<BattlePassRewardAvailable>(state == RewardState::Claimable);
    if (pass.Has<BattlePassActive>()) SaveRewardState(reward);
    if (state == RewardState::Claimed && std::ranges::all_of(GetAllNonEmptyRewards(IdOf(pass)), IsRewardClaimed)) {
        pass.Set<BattlePassAllRewardsClaimed>(true);
    }
}

void UnlockFreeRewardsTrack(BattlePassEntity pass) { UnlockReached(GetFreeRewards(IdOf(pass)), LevelOf(pass)); }
void UnlockPremiumRewardsTrack(BattlePassEntity pass) { UnlockReached(GetPremiumRewards(IdOf(pass)), LevelOf(pass)); }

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
    const Vec2 from = options.From.value_or(canvas.ToScreen(canvas.Size() * 0.5f));
    if (!ClaimReward({.RewardEntity = reward, .Position = from, .CanOpenPopup = options.CanOpenPopup})) return false;
    SetRewardState(reward, RewardState::Claimed);
    TrackBattlePassRewardCollect(reward, name, options.IsClaimedAll);
    return true;
}

void GiveReachedRewards(BattlePassEntity pass) {
    BattlePassReachedRewards given;
    for (const BattlePassEntity reward : GetAvailableRewards(IdOf(pass))) {
        const InitializeBattlePassRewardData shown = GetInitializeRewardData(reward);
        // One that cannot be granted must not hold up the end.
        if (!CollectReward(reward, {.CanOpenPopup = false})) {
            reward.Set<BattlePassRewardAvailable>(false);
            continue;
        }
        const bool areCoins = dynamic_cast<const CoinsBattlePassReward*>(shown.RewardData) != nullptr;
        given.Amounts[areCoins ? MainCurrency().IconSprite.Key : shown.Sprite] +=
            shown.CountText.empty() ? 0 : shown.Quantity;
    }
    if (!HasLockedRewards(pass)) pass.Replace(BattlePassCountdown{0});  // nothing is left to sell
    if (!given.Amounts.empty()) CreateGamePopup(ThemeOf(pass).ReachedRewardsPopup(), std::move(given));
}

// --- start and end

void AddBattlePassStartCondition(BasicPredicate<BattlePassEntity> condition) {
    BattlePassContext& context = The<BattlePassContext>();
    if (!context.Has<BattlePassStartConditions>()) context.Add(BattlePassStartConditions{});
    context.Get<BattlePassStartConditions>().Value.push_back(std::move(condition));
}

bool CanStartBattlePass(BattlePassEntity pass) {
    const auto* conditions = The<BattlePassContext>().Find<BattlePassStartConditions>();
    return !conditions ||
           std::ranges::all_of(conditions->Value, [pass](const auto& each) { return each.IsSatisfied(pass); });
}

void TryStart(BattlePassEntity pass) {
    const IBattlePassConfig& config = ConfigOf(pass);
    if (!config.BattlePassEnabled || pass.Has<BattlePassPlayerEndDate>() || !CanStartBattlePass(pass)) return;
    if (config.DurationSeconds < 1 || (config.HasLimitedDateRange && !IsInDateRange(config))) return;

    const double start = GetStartDate(pass), end = start + config.DurationSeconds;
    SeasonTimer.Begin(IdOf(pass));
    pass.Replace(BattlePassPlayerStartDate{static_cast<std::int64_t>(start)});
    pass.Replace(BattlePassPlayerEndDate{static_cast<std::int64_t>(end)});
    pass.Replace(BattlePassCountdown{end - Now()});
    pass.Set<BattlePassActive>(true);
    pass.Set<BattlePassFirstActivation>(true);
    TrackBattlePassStart(pass);
    TrackRewardStageOnNewLevelUnlock(pass, 0, false);
}

static std::int64_t StartDateOf(BattlePassEntity pass) {
    const auto* start = pass.Find<BattlePassPlayerStartDate>();
    return start ? start->Value : 0;
}

// With a clock that is behind, an end date before the start date would end the season at once.
static void SetSecondsLeft(BattlePassEntity pass, double seconds) {
    SeasonTimer.Begin(IdOf(pass));
    const double from = std::max(Now(), static_cast<double>(StartDateOf(pass)));
    pass.Replace(BattlePassPlayerEndDate{static_cast<std::int64_t>(from + seconds)});
}

double SecondsUntilEndDate(BattlePassEntity pass) {
    const auto* end = pass.Find<BattlePassPlayerEndDate>();
    if (!end) return 0;
    const auto dateOf = [](std::int64_t seconds) { return DateTime(std::chrono::seconds(seconds)); };
    return InSeconds(
        SeasonTimer.TimeLeft(dateOf(StartDateOf(pass)), dateOf(end->Value), The<Clock>().UtcNow(), IdOf(pass)));
}

// At most the duration plus a bought extra duration.
static double ClampSecondsLeft(BattlePassEntity pass) {
    const double extra = IsExtraDurationPurchased(pass) ? ThemeOf(pass).ExtraDurationSeconds : 0;
    const double most = ConfigOf(pass).DurationSeconds + extra, left = SecondsUntilEndDate(pass);
    if (ConfigOf(pass).DurationSeconds < 1 || left <= most) return left;
    logger.Warn("the end date of '{}' is {:.0f} seconds away; {:.0f} is used", IdOf(pass), left, most);
    SetSecondsLeft(pass, most);
    return most;
}

bool HasEnded(BattlePassEntity pass) { return pass.Has<BattlePassPlayerEndDate>() && !pass.Has<BattlePassActive>(); }

// What is left of the time in which all rewards are on sale once more.
static double LastChanceSecondsLeft(BattlePassEntity pass) {
    const double sinceEnd = -SecondsUntilEndDate(pass);
    if (!ConfigOf(pass).LastChanceEnabled || sinceEnd <= 0 || !HasLockedRewards(pass)) return 0;
    return std::max(ConfigOf(pass).LastChanceDurationSeconds - sinceEnd, 0.0);
}

void ReadCountdown(BattlePassEntity pass) {
    double left = ClampSecondsLeft(pass);
    if (left > 0) {
        pass.Set<BattlePassLastChance>(false);  // the clock was set back
    } else {
        left = pass.Has<BattlePassLastChance>() ? LastChanceSecondsLeft(pass) : 0;
    }
    pass.Replace(BattlePassCountdown{left});
}

bool TryEndBattlePass(BattlePassEntity pass) {
    const bool isLastChance = pass.Has<BattlePassLastChance>();
    const double left = isLastChance ? 0 : LastChanceSecondsLeft(pass);
    const bool mustWait = left > 0 || HasAnyAvailableRewards(pass) || CanShowExtraDurationOfferPopup(pass);
    if (mustWait && !isLastChance) {
        pass.Replace(BattlePassCountdown{left});
        pass.Set<BattlePassLastChance>(true);
    }
    if (mustWait) return false;
    pass.RemoveIfPresent<BattlePassCountdown>();
    pass.Set<BattlePassActive>(false);
    if (pass.Has<BattlePassPlayerEndDate>()) TrackBattlePassEnd(pass);
    return true;
}

void ShowExtraDurationPopup(BattlePassEntity pass) {
    pass.Set<BattlePassExtraDurationOfferSeen>(true);
    ShowPopup(ThemeOf(pass).ExtraDurationPopupRef.Key, pass);
}

bool CanShowExtraDurationOfferPopup(BattlePassEntity pass) {
    return IsExtraDurationFeatureEnabled(pass) && !IsExtraDurationPurchased(pass) &&
           !pass.Has<BattlePassExtraDurationOfferSeen>() && !IsExtraDurationExpired(pass) &&
           !AreAllRewardsClaimed(pass) && !IsLastLevelUnlocked(pass);  // more time would bring nothing new
}

bool IsExtraDurationExpired(BattlePassEntity pass) {
    const double sinceEnd = -SecondsUntilEndDate(pass);
    return sinceEnd <= 0 || sinceEnd > ThemeOf(pass).ExtraDurationCutoffAfterEndSeconds;
}

void ApplyExtraDuration(BattlePassEntity pass) {
    const int extra = ThemeOf(pass).ExtraDurationSeconds;
    const double left = std::max(SecondsUntilEndDate(pass), 0.0);
    pass.Replace(BattlePassCountdown{left + extra});
    if (left > 0) {
        pass.Replace(BattlePassPlayerEndDate{pass.Get<BattlePassPlayerEndDate>().Value + extra});
    } else {
        SetSecondsLeft(pass, extra);
    }
    pass.Set<BattlePassLastChance>(false);  // a slow payment may arrive after the last chance has begun
}

bool IsGoldenTicketFeatureEnabled(BattlePassEntity pass) { return ThemeOf(pass).GoldenTicketEnabled; }
bool IsGoldenTicketPurchased(BattlePassEntity pass) { return pass.Has<BattlePassGoldenTicketIapPurchased>(); }
bool IsExtraDurationFeatureEnabled(BattlePassEntity pass) { return ThemeOf(pass).ExtraDurationEnabled; }
bool IsExtraDurationPurchased(BattlePassEntity pass) { return pass.Has<BattlePassExtraDurationIapPurchased>(); }

// --- screens and popups

void ShowIntroPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).IntroPopup(), pass); }
void ShowInstructionPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).InstructionPopup(), pass); }
void ShowOfferPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).OfferPopup(), pass); }
void ShowTokensBoosterPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).TokensBoosterPopup(), pass); }
void ShowGoldenTicketPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).GoldenTicketPopupRef.Key, pass); }

bool ShowMainScreen(BattlePassEntity pass, const std::string& location) {
    if (The<ModalService>().HasScreen<BattlePassMainScreenView>()) return false;
    CreateGameScreen(ThemeOf(pass).MainScreenPopup(), BattlePassBridge{pass});
    TrackBattlePassRewardsScreenView(location);
    return true;
}

void TryShowGoldenTicketPurchasedPopup(BattlePassEntity pass) {
    const BattlePassThemeConfiguration& theme = ThemeOf(pass);
    if (theme.ShowGoldenTicketPurchasedPopup) ShowPopup(theme.GoldenTicketPurchasedPopupRef.Key, pass);
}

void TryShowExtraDurationPurchasedPopup(BattlePassEntity pass) {
    const BattlePassThemeConfiguration& theme = ThemeOf(pass);
    if (theme.ShowExtraDurationPurchasedPopup) ShowPopup(theme.ExtraDurationPurchasedPopupRef.Key, pass);
}

void TryShowGetAllRewardsIapSuccessPopup(BattlePassEntity pass) {
    const BattlePassThemeConfiguration& theme = ThemeOf(pass);
    if (theme.ShowGetAllRewardsIapSuccessPopup) ShowPopup(theme.GetAllRewardsIapSuccessPopupRef.Key, pass);
}

}  // namespace BattlePassService
