/*
 * Creates, marks for removal and looks up the battle pass entities of the ECS context, and reads
 * their basic records. A pass is tied to its rewards by the id alone: both carry the same
 * BattlePassId, so the lookups go from one to the other by comparing it. The searches by id, event
 * id, store id and token source scan a group and give a null entity when nothing fits.
 */
#include "game/liveops/battle_pass/battle_pass_service.h"

#include <algorithm>

#include "base/core/log.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/model/products/product_data.h"

namespace BattlePassService {
namespace {

const Logger logger{"BattlePass"};

// The scan stops at the first match in the group's order, so callers whose condition can fit
// several passes get just one of them.
template <class Fits>
BattlePassEntity FirstOf(ecs::Group<In::BattlePass> passes, Fits fits) {
    for (const BattlePassEntity pass : passes) {
        if (fits(pass)) return pass;
    }
    return {};
}

}  // namespace

// With the event id "spring" and season 3 this gives "spring_3".
std::string IdOfSeason(const IBattlePassConfig& config, int season) {
    return fmt::format("{}_{}", config.BattlePassSettingsConfiguration.EventId, season);
}

BattlePassEntity CreateBattlePassEntity(const IBattlePassConfig& config, std::optional<int> season) {
    const std::string id = season ? IdOfSeason(config, *season) : config.BattlePassSettingsConfiguration.EventId;
    // The entity keeps a pointer to the configuration, not a copy, so the configuration must
    // outlive the pass.
    const BattlePassEntity pass =
        The<BattlePassContext>().Create(BattlePass{}, BattlePassConfig{&config}, BattlePassId{id});
    // The timers are named after the id, for instance "BattlePass.spring_3.BeforeStart", which
    // keeps two seasons of one event apart.
    const std::string key = "BattlePass." + id;
    pass.Add(BattlePassTimers{PeriodTimer{key + ".BeforeStart"}, PeriodTimer{key + ".Booster.BeforeStart"}});
    // The token id is derived from BattlePassId, so the entity must already have its id here.
    pass.Add(BattlePassFlyingParticleType{GetBattlePassTokenID(pass)});
    if (season) pass.Add(BattlePassSeason{*season});
    return pass;
}

void DestroyBattlePass(BattlePassEntity pass) {
    // The rewards are found through the pass's id. Both they and the pass are merely flagged here,
    // and GetAllActiveBattlePasses skips a flagged pass at once.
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
        // One matching product of the theme is enough, whichever of its offers it belongs to.
        return std::ranges::count(ThemeOf(pass).Products(), iapId, &ProductData::StoreId) > 0;
    });
}

const IBattlePassConfig* GetBattlePassConfigById(std::string_view id) {
    if (const BattlePassEntity pass = GetBattlePassById(id)) return &ConfigOf(pass);
    logger.Error("Can't find BattlePass for id: {}", id);
    return nullptr;
}

// The result refers to the entity's own record, so copy it if it must outlast the entity.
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

}  // namespace BattlePassService
