// How many videos pay free coins. The store and the offers for boosters share the limit.
#pragma once

#include "base/core/clock.h"

namespace ShopService {

bool IsRvCoinLimitEnabled();
bool CanWatchFreeCoinsRv();
void OnFreeCoinsRvWatch();
int GetTotalFreeCoinsRvWatched();
bool TryResetTotalFreeCoinsRvWatched();  // true if the wait after the last video had ended
DateTime GetLastFreeCoinsRvWatched();    // when the limit was reached
TimeSpan GetFreeCoinsRvResetTimeSpan();
void ResetFreeCoinsRvLimit();  // for testers

}  // namespace ShopService
