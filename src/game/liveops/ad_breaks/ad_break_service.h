// Starts ad breaks, and knows the intervals between them.
#pragma once

#include <string>
#include <string_view>

#include "base/tasks/task.h"
#include "ecs/feature.h"

namespace AdBreakService {

struct Interval {
    int Items = 0;
    float Seconds = 0;

    friend bool operator==(const Interval&, const Interval&) = default;
};

// The table is "finds,items,seconds;...". The last entry whose number of finds is reached holds.
Interval GetInterstitialItemSecondsData(std::string_view table, int totalCollectedItems);
bool InPlayerOnInitialProgressInterstitialMode();
float GetInterstitialTimeInterval();
int GetInterstitialCollectedItemsInterval();

// These two count only on maps with interstitials, and not during a booster.
bool CanUpdateAdBreakTimeIntervals();
bool CanCollectItemsForAdBreak();
bool CanBreakWithPopupCome();  // on this map, and with an ad that is loaded

void ResetNextAdBreakDelay();
void ResetRemainingCollectCount();
void ResetRemainingCollectCountSilent();  // raises no event
void ResetAllAdBreakConditions();
void RefreshAdBreakProgress();

// A forced break opens its popup even if no ad is ready. ShowAdBreakWhileStoppingGame also pauses the level timer, and
// does nothing without a map. Unless forced, its break waits for a calm moment.
void ShowAdBreakWhileStoppingGame(std::string trigger, bool isForce);
Task<> ShowAdBreakAndAwaitCompleteAsync(Scope& scope, std::string trigger, bool isForce);

}  // namespace AdBreakService

class AdBreakFeature : public Feature {
public:
    AdBreakFeature();
};
