// What the player has brought in through ads and purchases, which is reported for marketing. The service is also a
// registry through which features share figures about the player without knowing each other.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "base/tasks/signal.h"

class Loading;
class Scope;

enum class LtvParam {
    IdleCollect,
    IdleUpgrades,
    SkinsUnlocked,
    Retries,
    LevelStarts,
    LevelStartsFirstSession,
    LevelCompletes,
    LevelCompletesFirstSession,
    MaxLevel,
};

struct LtvChangedArgs {
    double AdLtv = 0, IapLtv = 0;
};

class LtvService {
public:
    LtvService();  // reports the saved values

    double AdLtv() const;   // in US dollars
    double IapLtv() const;  // the sum of the prices in the store's currency, which is not converted
    void SetAdLtv(double value);
    void SetIapLtv(double value);
    void IncreaseAdLtv(float amount);  // these two fail for a negative amount
    void IncreaseIapLtv(float amount);
    Signal<LtvChangedArgs> LtvChanged;

    // Replaces an earlier function. The registration ends with the scope.
    void RegisterRetrievingFunction(Scope& scope, LtvParam param, std::function<int()> function);
    int RetrieveValue(LtvParam param, int defaultValue) const;

private:
    std::map<LtvParam, std::weak_ptr<std::function<int()>>> retrievingFunctions;
};

void TrackLtv(const LtvService& ltv);

void CreateLtvService(Loading& loading);
