// The game's main currency, the coins: whether they are on, what side modes pay, and the store's daily gift.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/core/clock.h"
#include "game/economy/currencies/currency_transaction.h"

struct CurrencyData;
struct DebugPage;

bool IsCurrencyEnabled();
const CurrencyData& MainCurrency();
double MainCurrencyBalance();

// The parameters that coin events add: the map that is or was last played, and how much of it is found.
FendralParameters GetAdditionalTrackingParameters();
CurrencyTransactionRequest CoinTransaction(std::string_view location);  // tracked, with those parameters

enum class SideMode { Collections, Challenges, Dailies, NewArea, ProgressChest };

struct SideModeReward {
    std::string Name;
    int Amount = 0;
};
std::vector<SideModeReward> GetSideModeRewardAmountData();  // a malformed entry is logged and skipped
bool IsCurrenciesEnabledIn(SideMode mode);
int GetCurrencyRewardAmount(SideMode mode);  // 0 if it has no entry
bool IsCoinMultiplierEnabledFor(SideMode mode);

bool IsDailyFreeCoinGiftEnabled();
DateTime GetDailyCoinGiftLastCollectedDate();
TimeSpan GetTimeSinceCoinGiftCollection();
TimeSpan GetTimeUntilNextCoinGiftCollection();  // negative once the gift is overdue
bool IsDailyFreeCoinGiftReadyOnStore();
void OnDailyCoinGiftCollected();  // also schedules the reminder

DebugPage DailyFreeCoinGiftPage();
