// What the publisher counts on the device, for its event rules and offers: MetaDataUtils::LevelStartCount.Get()
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A key of the store together with the type of its value: int, float, text, or a 64-bit integer kept as text.
template <class T>
struct Counter {
    std::string_view Key;

    T Get(T missing = {}) const;
    void Set(const T& value) const;
    void IncrementByOne() const
        requires std::is_integral_v<T>
    {
        Set(Get() + 1);
    }
};

namespace MetaDataUtils {

constexpr Counter<int> CurrentLevel{"orrivant_current_level"};
constexpr Counter<std::string> CurrentLevelId{"orrivant_current_level_id"};
constexpr Counter<int> LastLevel{"orrivant_last_level"};
constexpr Counter<std::string> LastLevelId{"orrivant_last_level_id"};
constexpr Counter<std::string> LastLevelState{"orrivant_last_level_state"};                // "SUCCESS" or "FAILED"
constexpr Counter<std::string> LastXLevelsFailCount{"orrivant_last_X_levels_fail_count"};  // "WWF", oldest first
constexpr Counter<int> LevelStartCount{"orrivant_level_start_count"};
constexpr Counter<int> LevelCompleteCount{"orrivant_level_complete_count"};
constexpr Counter<int> TotalInterstitialCount{"orrivant_TB_Interstitial_watch_Counter"};
constexpr Counter<int> TotalRewardedCount{"orrivant_TB_rewarded_watch_Counter"};
constexpr Counter<int> TotalSessionCount{"orrivant_total_session_count"};
constexpr Counter<int> DailySessionCount{"orrivant_daily_session_count"};
constexpr Counter<std::string> LastRecordedDate{"orrivant_last_recorded_date"};
constexpr Counter<float> TotalAdLtv{"ltv_storage_key"};  // written by the ad revenue tracking
constexpr Counter<float> AdLifetimeRevenue{"LtvManagerltv_storage_key"};

// These begin anew with every real session.
constexpr Counter<int> SessionLevelStartCount{"orrivant_session_level_start_count"};
constexpr Counter<int> SessionLevelCompleteCount{"orrivant_session_level_complete_count"};
constexpr Counter<int> SessionLevelFailCount{"orrivant_session_level_fail_count"};
constexpr Counter<int> SessionLevelRecurringFailCount{"orrivant_session_level_recurring_fail_count"};
constexpr Counter<int> SessionInterstitialCount{"orrivant_session_TB_Interstitial_watch_Counter"};
constexpr Counter<int> SessionRewardedCount{"orrivant_session_TB_rewarded_watch_Counter"};
constexpr Counter<std::string> SessionLastXOffers{"orrivant_session_last_X_offers"};
constexpr Counter<float> SessionStartAdLtv{"orrivant_session_start_ltv_storage_key"};

float GetSessionAdLtv();

void CountRealSession();
void CountLevelStarted(int level, const std::string& id);
void CountLevelCompleted(int level, const std::string& id);
void CountLevelFailed(int level, const std::string& id);

}  // namespace MetaDataUtils
