// The start and the end of a season, its last chance and its extra duration.
#pragma once

#include "game/liveops/battle_pass/battle_pass_service.h"

class Scope;

namespace BattlePassService {

void AddBattlePassStartCondition(BasicPredicate<BattlePassEntity> condition);
bool CanStartBattlePass(BattlePassEntity pass);
void TryStart(BattlePassEntity pass);

double SecondsUntilEndDate(BattlePassEntity pass);  // negative once it has passed
void MendEndDate(BattlePassEntity pass);            // replaces a damaged one
bool HasEnded(BattlePassEntity pass);               // for good

// Sets what follows from the dates of an active pass: its countdown, whether it is in its last chance, and its end. It
// runs each second, so nothing else needs to care for the clock.
void FollowDates(BattlePassEntity pass);
// The last chance stands still until the scope ends, and then goes on from there. Its end date moves by the pause.
void PauseCountdown(Scope& pause, BattlePassEntity pass);
void SetBattlePassCooldown(std::string_view id, double seconds);  // for testers: ends it then, without a last chance

bool CanShowExtraDurationOfferPopup(BattlePassEntity pass);
bool IsExtraDurationExpired(BattlePassEntity pass);
void ApplyExtraDuration(BattlePassEntity pass);  // from now, or from the end date if that is still to come

bool IsGoldenTicketFeatureEnabled(BattlePassEntity pass);
bool IsGoldenTicketPurchased(BattlePassEntity pass);
bool IsExtraDurationFeatureEnabled(BattlePassEntity pass);
bool IsExtraDurationPurchased(BattlePassEntity pass);

}  // namespace BattlePassService
