// Opens the screens and popups of a pass.
#pragma once

#include "game/liveops/battle_pass/battle_pass_service.h"

namespace BattlePassService {

void ShowIntroPopup(BattlePassEntity pass);
void ShowInstructionPopup(BattlePassEntity pass);
bool ShowMainScreen(BattlePassEntity pass, const std::string& location);  // false if one is open already
void ShowOfferPopup(BattlePassEntity pass);
void ShowTokensBoosterPopup(BattlePassEntity pass);
void ShowExtraDurationPopup(BattlePassEntity pass);
void ShowGoldenTicketPopup(BattlePassEntity pass);
void TryShowGoldenTicketPurchasedPopup(BattlePassEntity pass);
void TryShowExtraDurationPurchasedPopup(BattlePassEntity pass);
void TryShowGetAllRewardsIapSuccessPopup(BattlePassEntity pass);

}  // namespace BattlePassService
