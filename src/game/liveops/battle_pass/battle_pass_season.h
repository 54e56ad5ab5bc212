// The start and the end of a season, its last chance and its extra duration.
#pragma once

#include "game/liveops/battle_pass/battle_pass_service.h"

namespace BattlePassService {

void AddBattlePassStartCondition(BasicPredicate<BattlePassEntity> condition);
bool CanStartBattlePass(BattlePassEntity pass);
void TryStart(BattlePassEntity pass);

double SecondsUntilEndDate(BattlePassEntity pass);  // negative once it has passed
// Sets the countdown of a running pass by the clock. A damaged end date is repaired.
void ReadCountdown(BattlePassEntity pass);
bool HasEnded(BattlePassEntity pass);  // for good

// Returns false while something is left to give or to sell. The pass is then in its last chance.
bool TryEndBattlePass(BattlePassEntity pass);
bool CanShowExtraDurationOfferPopup(BattlePassEntity pass);
bool IsExtraDurationExpired(BattlePassEntity pass);
void ApplyExtraDuration(BattlePassEntity pass);  // from now, or from the end date if that is still to come

bool IsGoldenTicketFeatureEnabled(BattlePassEntity pass);
bool IsGoldenTicketPurchased(BattlePassEntity pass);
bool IsExtraDurationFeatureEnabled(BattlePassEntity pass);
bool IsExtraDurationPurchased(BattlePassEntity pass);

}  // namespace BattlePassService
