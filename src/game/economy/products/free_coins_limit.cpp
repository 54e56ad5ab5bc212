/*
 * Limits the free coins with two saved values: the number of watched videos, and the moment at
 * which that number reached the maximum. While the moment exists a wait is running, and the count
 * no longer decides. The wait is over once the configured hours have passed, but both values stay
 * until a reset deletes them.
 */
#include "game/economy/products/free_coins_limit.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_queries.h"
#include "game/model/products/shop_config.h"

static const Persistent<int> FreeCoinsRvWatched{"Game.Trovara.FreeCoinsRvWatched"};
static const Persistent<DateTime> FreeCoinsRvWatchedTime{"Game.Trovara.FreeCoinsRvWatchedTime"};

// The count can also be above the maximum, after a remote value has lowered that.
static void StartWaitIfLimitIsReached() {
    const bool isReached =
        ShopService::GetTotalFreeCoinsRvWatched() >= Config<ShopConfig>().MaxAmountOfAvailableFreeCoinsRvWatch;
    // A moment that is already saved is kept, so repeated calls do not prolong the wait.
    if (isReached && !FreeCoinsRvWatchedTime.Exists()) FreeCoinsRvWatchedTime.Set(DeviceTimeUtc());
}

namespace ShopService {

bool IsRvCoinLimitEnabled() { return TotalFinds() >= Config<ShopConfig>().LimitEnabledAfterTotalItemCollected; }

bool CanWatchFreeCoinsRv() {
    if (!IsRvCoinLimitEnabled()) return true;
    if (FreeCoinsRvWatchedTime.Exists()) return GetFreeCoinsRvResetTimeSpan() <= TimeSpan{};
    return GetTotalFreeCoinsRvWatched() < Config<ShopConfig>().MaxAmountOfAvailableFreeCoinsRvWatch;
}

void OnFreeCoinsRvWatch() {
    // Videos watched before the limit applies are not counted.
    if (!IsRvCoinLimitEnabled()) return;
    FreeCoinsRvWatched.Set(GetTotalFreeCoinsRvWatched() + 1);
    StartWaitIfLimitIsReached();
}

int GetTotalFreeCoinsRvWatched() { return FreeCoinsRvWatched.Get(); }

bool TryResetTotalFreeCoinsRvWatched() {
    const bool hasWaited = FreeCoinsRvWatchedTime.Exists() && GetFreeCoinsRvResetTimeSpan() <= TimeSpan{};
    if (hasWaited) ResetFreeCoinsRvLimit();
    // If the maximum drops from 5 to 3 while the count is 4, no video has started the wait, so it
    // starts here.
    StartWaitIfLimitIsReached();
    return hasWaited;
}

DateTime GetLastFreeCoinsRvWatched() {
    return StartOfWait(FreeCoinsRvWatchedTime.GetOr(FromTicks(0)),
                       [](DateTime now) { FreeCoinsRvWatchedTime.Set(now); });
}

// Zero or negative once the wait is over: 24 hours of wait leave 19 after 5 hours.
TimeSpan GetFreeCoinsRvResetTimeSpan() {
    const std::chrono::hours wait{Config<ShopConfig>().FreeCoinsRvResetInHours};
    return GetLastFreeCoinsRvWatched() + wait - DeviceTimeUtc();
}

void ResetFreeCoinsRvLimit() {
    FreeCoinsRvWatched.Delete();
    FreeCoinsRvWatchedTime.Delete();
}

}  // namespace ShopService
