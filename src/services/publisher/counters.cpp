/*
 * Keeps the publisher's counters in the store and updates them as sessions and levels go by.
 * Counter<T> picks the store's call by type at compile time, and each Set is also logged.
 * CountRealSession begins a new session's counts, and a won or lost level ends in
 * CountLevelFinished, which records the last result.
 */
#include "services/publisher/counters.h"

#include <fmt/core.h>

#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/store/store.h"
#include "services/publisher/orrivant_log.h"

template <class T>
static constexpr std::string_view StoredTypeName = std::is_same_v<T, int>           ? "int"
                                                   : std::is_same_v<T, float>       ? "float"
                                                   : std::is_same_v<T, std::string> ? "string"
                                                                                    : "long";

template <class T>
T Counter<T>::Get(T missing) const {
    Store& store = The<Store>();
    if constexpr (std::is_same_v<T, int>) {
        return store.GetInt(Key, missing);
    } else if constexpr (std::is_same_v<T, float>) {
        return store.GetFloat(Key, missing);
    } else if constexpr (std::is_same_v<T, std::string>) {
        return store.GetText(Key, missing);
    } else {
        FromText(store.GetText(Key), missing);
        return missing;
    }
}

template <class T>
void Counter<T>::Set(const T& value) const {
    OrrivantLog::Log("OFFER", fmt::format("Set {} with key: {} and value: {}", StoredTypeName<T>, Key, value));
    Store& store = The<Store>();
    if constexpr (std::is_same_v<T, int>) {
        store.SetInt(Key, value);
    } else if constexpr (std::is_same_v<T, float>) {
        store.SetFloat(Key, value);
    } else {
        store.SetText(Key, fmt::format("{}", value));
    }
}

// The members are defined in this file, so a Counter of another type needs a line here, or its
// users elsewhere fail to link.
template struct Counter<int>;
template struct Counter<float>;
template struct Counter<std::string>;
template struct Counter<std::int64_t>;

namespace MetaDataUtils {
namespace {

void FlushSession() {
    OrrivantLog::Log("OFFER", "Flush Session");
    // The ad revenue total is not reset, so its present value becomes the mark that
    // GetSessionAdLtv subtracts. The other session counters are deleted and then read as their
    // missing value.
    SessionStartAdLtv.Set(TotalAdLtv.Get());
    for (const std::string_view key :
         {SessionInterstitialCount.Key, SessionRewardedCount.Key, SessionLevelCompleteCount.Key,
          SessionLevelFailCount.Key, SessionLevelRecurringFailCount.Key, SessionLevelStartCount.Key,
          SessionLastXOffers.Key}) {
        The<Store>().Delete(key);
    }
}

void IncrementDailySessionCount() {
    const std::string today = FormatValue(The<Clock>().LocalNow(), "yyyyMMdd");
    // A second session on the same local day turns 1 into 2, and another date starts again at 1.
    // The stored date must be compared before the next line overwrites it.
    DailySessionCount.Set(LastRecordedDate.Get() == today ? DailySessionCount.Get() + 1 : 1);
    LastRecordedDate.Set(today);
}

void UpdateLastXLevelsFailCount(char state) {
    constexpr std::size_t Kept = 10;
    const std::string results = LastXLevelsFailCount.Get() + state;
    // Keeps the newest ten: 11 letters are cut at 11 - 10 = 1, and 3 letters at 3 - 3 = 0. Without
    // std::min the unsigned subtraction would wrap for short texts and substr would throw.
    LastXLevelsFailCount.Set(results.substr(results.size() - std::min(results.size(), Kept)));
}

void CountLevelFinished(int level, const std::string& id, bool isWon) {
    LastLevel.Set(level);
    LastLevelId.Set(id);
    LastLevelState.Set(isWon ? "SUCCESS" : "FAILED");
    UpdateLastXLevelsFailCount(isWon ? 'W' : 'F');
}

}  // namespace

// With 1.25 at the start of the session and 1.75 now, the result is 0.5.
float GetSessionAdLtv() { return TotalAdLtv.Get() - SessionStartAdLtv.Get(); }

void CountRealSession() {
    FlushSession();
    TotalSessionCount.IncrementByOne();
    IncrementDailySessionCount();
}

void CountLevelStarted(int level, const std::string& id) {
    CurrentLevel.Set(level);
    CurrentLevelId.Set(id);
    LevelStartCount.IncrementByOne();
    SessionLevelStartCount.IncrementByOne();
}

void CountLevelCompleted(int level, const std::string& id) {
    LevelCompleteCount.IncrementByOne();
    SessionLevelCompleteCount.IncrementByOne();
    CountLevelFinished(level, id, true);
}

void CountLevelFailed(int level, const std::string& id) {
    SessionLevelFailCount.IncrementByOne();
    // Has to run before CountLevelFinished, which sets LastLevel to this level and would make the
    // comparison true every time.
    if (SessionLevelRecurringFailCount.Get() == 0 || level == LastLevel.Get()) {
        SessionLevelRecurringFailCount.IncrementByOne();
    }
    CountLevelFinished(level, id, false);
}

}  // namespace MetaDataUtils
