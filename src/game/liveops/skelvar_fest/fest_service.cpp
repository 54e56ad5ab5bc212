/*
 * Decides when the mode is unlocked and what a race costs and pays. The unlock and the
 * announcement are saved flags, while the switch, the unlock goal, the fees and the prizes come
 * from the config. TryUnlockMode() joins the two sides: it compares the finds so far with the goal
 * and saves the unlock, after which IsEnabled() holds for as long as the config keeps the mode on.
 */
#include "game/liveops/skelvar_fest/fest_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/text/text.h"
#include "game/liveops/skelvar_fest/fest_records.h"
#include "game/map/map_queries.h"
#include "game/model/menus/ui_slots.h"
#include "ui/views/create_view.h"

namespace SkelvarFestService {
namespace {

const Persistent<bool> IsSkelvarFestUnlocked{SaveKey("IsSkelvarFestUnlocked")};
const Persistent<bool> AnnouncementDue{SaveKey("AnnouncementDue")};

// The last entry serves every higher index. One that is no number, or negative, counts as 0.
int NumberAt(std::string_view list, int index) {
    int number = 0;
    if (Trimmed(list).empty() || !FromText(Trimmed(EntryAt(Split(list, ','), index)), number)) return 0;
    return std::max(number, 0);
}

}  // namespace

std::string SaveKey(std::string_view name) { return fmt::format("SkelvarFest.v{}.{}", SkelvarFestSaveVersion, name); }

const SkelvarFestConfig& Settings() { return Config<SkelvarFestConfig>(); }

bool UserDataIsSkelvarFestUnlocked() { return IsSkelvarFestUnlocked.Get(); }

void SetUserDataIsSkelvarFestUnlocked(bool isUnlocked) {
    IsSkelvarFestUnlocked.Set(isUnlocked);
    Game().Set<SkelvarFestEnabled>(isUnlocked);
    RefreshUiSlots();
}

bool IsEnabled() { return Settings().IsEnabled && UserDataIsSkelvarFestUnlocked(); }

bool HasCollectedSufficientItemsToUnlock() { return TotalFinds() >= Settings().UnlockAfterItemsCollectedCount; }

// Returns true just for the call that does the unlocking, so a caller can react to it once; later
// calls stop at the saved flag.
bool TryUnlockMode() {
    if (!Settings().IsEnabled || UserDataIsSkelvarFestUnlocked() || !HasCollectedSufficientItemsToUnlock())
        return false;
    SetUserDataIsSkelvarFestUnlocked(true);
    return true;
}

bool IsAnnouncementDue() { return IsEnabled() && AnnouncementDue.Get(); }
void SetAnnouncementDue(bool isDue) { AnnouncementDue.Set(isDue); }

void ShowUnlockPopup() {
    SetAnnouncementDue(false);
    CreateGamePopup("SkelvarFestAnnouncementPopupView");
}

int GetTierCount() {
    const std::string& fees = Settings().TierEntryCoinCosts;
    return Trimmed(fees).empty() ? 0 : static_cast<int>(Split(fees, ',').size());
}

int GetCoinCostForTier(int tier) { return NumberAt(Settings().TierEntryCoinCosts, tier); }

int GetCoinRewardForTierAndRank(int tier, int rank) {
    // With fee 100 and multipliers "5,3,2,0", rank 2 reads index 1 and wins 300. Ranks past the
    // end take the last entry, so the list has to end in 0 if the losers are to win nothing. The
    // product is made in 64 bits and capped, because it may not fit an int.
    const std::int64_t fee = GetCoinCostForTier(tier), times = NumberAt(Settings().RankRewardsMultipliers, rank - 1);
    return static_cast<int>(std::min<std::int64_t>(fee * times, std::numeric_limits<int>::max()));
}

}  // namespace SkelvarFestService
