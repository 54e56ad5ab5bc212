/*
 * Gives a chest to a player who comes back after enough days away. A new CurrentDay starts the
 * check, which runs at most once for each day number and sets a saved flag when the absence was
 * long enough. The home popups ask IsDue and open the chest, and claiming it clears the flag. As
 * the flag is saved, an unclaimed chest is still due after a restart.
 */
#include "game/liveops/welcome_back/welcome_back.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/startup/registry.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/rewards/reward_check.h"
#include "game/level/flow/generic_chest_popup.h"
#include "game/map/device_time/day_rule.h"
#include "game/model/menus/ui_slots.h"

namespace {

struct WelcomeBackConfig {
    bool IsEnabled = false;
    int DaysAway = 0;
    std::vector<ProductReward> Rewards;
};
template <class F>
void Fields(F& f, WelcomeBackConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
    f("DaysAway", c.DaysAway).Remote();
    f("Rewards", c.Rewards);
}

struct DailySpinConfig {};
template <class F>
void Fields(F&, DailySpinConfig&) {}

const Persistent<int> LastCheckedDay{"Game.Trovara.WelcomeBack.LastCheckedDay"};
const Persistent<bool> IsRewardReady{"Game.Trovara.WelcomeBack.Ready"};

// IsEnabled is tested again here, so switching the feature off hides a waiting chest without
// losing the flag.
bool IsDue() { return Config<WelcomeBackConfig>().IsEnabled && IsRewardReady.Get(); }

void OpenChest() {
    CreateGenericChestPopup({.Rewards = Config<WelcomeBackConfig>().Rewards,
                             .TrackingId = "welcome_back",
                             .DisplayType = ChestDisplayType::Gold,
                             .CustomTitleText = "@WelcomeBack.Title",
                             .GoHomeAfterPopupClosed = true,
                             .OnClaimed = [] { IsRewardReady.Set(false); }});
}

void CheckForReward() {
    if (LastCheckedDay.Get() == CurrentDayNumber()) return;
    // Stored before the other tests, so a day on which the feature is off or the absence too short
    // is not checked a second time.
    LastCheckedDay.Set(CurrentDayNumber());
    const WelcomeBackConfig& config = Config<WelcomeBackConfig>();
    // DaysAway is 0 by default, which gives no reward until the configuration sets at least 1.
    if (!config.IsEnabled || config.DaysAway < 1 || !FollowsAbsenceOf(config.DaysAway)) return;
    IsRewardReady.Set(true);
    RefreshUiSlots();
}

struct WelcomeBackRewardCheckSystem : Reactive {
    WelcomeBackRewardCheckSystem() : Reactive(Added<CurrentDay>(), [](GameEntity) { CheckForReward(); }) {}
    void Initialise() {
        AddHomePopup({.Template = "WelcomeBackChest", .Kind = PopupKind::Result, .IsDue = IsDue, .Open = OpenChest});
    }
};

}  // namespace

WelcomeBackFeature::WelcomeBackFeature() : Feature("WelcomeBackFeature") { Add<WelcomeBackRewardCheckSystem>(); }

void RegisterWelcomeBack(Registry& registry) {
    registry.AddConfig<WelcomeBackConfig>("TrovaraWelcomeBack");
    registry.AddPrint("daily.welcomeBack", [] { return fmt::format(R"({{"ready":{}}})", IsDue()); });
}

void RegisterDailySpin(Registry& registry) { registry.AddConfig<DailySpinConfig>("DailySpin"); }

void CheckWelcomeBack(const std::string& file, Problems& problems) {
    Faults faults;
    CheckRewardLines(Config<WelcomeBackConfig>().Rewards, faults);
    ReportFaults(file, "Rewards", faults, problems);
}
