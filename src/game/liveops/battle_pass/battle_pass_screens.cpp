/*
 * Opens the popups and the main screen of a pass under the names that its theme gives. The popups
 * go through ShowPopup, which hands the pass to the view in a BattlePassBridge. The functions that
 * begin with Try first ask the theme whether their popup is wanted, and otherwise do nothing.
 */
#include "game/liveops/battle_pass/battle_pass_screens.h"

#include "game/liveops/battle_pass/battle_pass_tracking.h"
#include "game/liveops/battle_pass/main_screen.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

namespace BattlePassService {
namespace {

GameEntity ShowPopup(std::string name, BattlePassEntity pass) {
    return CreateGamePopup(std::move(name), BattlePassBridge{pass});
}

}  // namespace

void ShowIntroPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).IntroPopup(), pass); }
void ShowInstructionPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).InstructionPopup(), pass); }
void ShowOfferPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).OfferPopup(), pass); }
void ShowTokensBoosterPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).TokensBoosterPopup(), pass); }
void ShowGoldenTicketPopup(BattlePassEntity pass) { ShowPopup(ThemeOf(pass).GoldenTicketPopupRef.Key, pass); }

void ShowExtraDurationPopup(BattlePassEntity pass) {
    // From here on CanShowExtraDurationOfferPopup is false, so the offer is not made again and
    // FollowDates no longer keeps a finished pass open for it.
    pass.Set<BattlePassExtraDurationOfferSeen>(true);
    ShowPopup(ThemeOf(pass).ExtraDurationPopupRef.Key, pass);
}

bool ShowMainScreen(BattlePassEntity pass, const std::string& location) {
    // The check goes by the type of the view, so an open main screen of another pass blocks this
    // one too. In that case no screen view is tracked.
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
