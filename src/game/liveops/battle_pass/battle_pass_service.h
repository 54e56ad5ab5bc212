// The passes themselves. All operations on them are functions of this namespace, which keep no data of their own; the
// files beside this one have those for levels, rewards, the season and the screens.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/liveops/battle_pass/battle_pass_config.h"
#include "game/liveops/battle_pass/battle_pass_records.h"

namespace BattlePassService {

// The id is the event id of the configuration, followed by "_" and the season if there is one. A pass that is created
// after the systems were initialised also needs SetUpBattlePass (battle_pass_feature.h).
std::string IdOfSeason(const IBattlePassConfig& config, int season);
BattlePassEntity CreateBattlePassEntity(const IBattlePassConfig& config, std::optional<int> season = {});
void DestroyBattlePass(BattlePassEntity pass);  // with its rewards, at the end of the frame

ecs::Group<In::BattlePass> GetAllBattlePasses();
ecs::Group<In::BattlePass> GetAllActiveBattlePasses();

// These return null if there is none.
BattlePassEntity GetBattlePassById(std::string_view id);
BattlePassEntity GetBattlePassByEventId(std::string_view eventId);  // of whichever season
BattlePassEntity GetBattlePassFromRewardEntity(BattlePassEntity reward);
BattlePassEntity GetFirstActiveBattlePass();
BattlePassEntity GetFirstActiveBattlePassWithLevelCompleteAsTokenSource();
BattlePassEntity FindBattlePassByIapId(std::string_view iapId);
const IBattlePassConfig* GetBattlePassConfigById(std::string_view id);  // logs an error for an unknown id

const std::string& IdOf(BattlePassEntity entity);  // of a pass, or of the pass of a reward or request
const IBattlePassConfig& ConfigOf(BattlePassEntity pass);
const BattlePassThemeConfiguration& ThemeOf(BattlePassEntity pass);
std::string GetBattlePassTokenID(BattlePassEntity pass);  // also the currency's name in analytics

bool IsBattlePassActiveAndSeen(BattlePassEntity pass);
bool IsBattlePassActiveAndNeedMoreTokens(BattlePassEntity pass);

}  // namespace BattlePassService
