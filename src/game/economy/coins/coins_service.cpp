/*
 * Answers questions about the coins from the current config, and keeps the clock of the daily
 * gift. The side mode functions read one text of name:amount entries, in which a mode goes by its
 * enum name in lower case. The gift rests on a single stored date: collecting writes it and
 * schedules a reminder, and the functions for elapsed time, remaining time and readiness are
 * derived from it. All of these times come from the device clock service, so they can be compared
 * with each other.
 */
#include "game/economy/coins/coins_service.h"

#include <chrono>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/debug/debug_page.h"
#include "app/device/notification_service.h"
#include "base/records/fields.h"
#include "engine/device/notifications.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_queries.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/shop_config.h"
#include "ui/texts/localization.h"

namespace {

const Logger logger{"Coins"};

const Persistent<std::string> DailyCoinGiftLastCollectedDate{"Game.Trovara.DailyCoinGiftLastCollectedDate"};
constexpr std::chrono::hours GiftInterval{24};

// SideMode::NewArea becomes "newarea". Renaming an enum value therefore changes which config
// entries match it.
std::string KeyOf(SideMode mode) { return LowerCase(NameOf(mode)); }

// Asks just whether the name occurs in the text; an amount next to it is not looked at.
bool Mentions(std::string_view text, SideMode mode) { return text.find(KeyOf(mode)) != std::string_view::npos; }

// Stored as text, in seconds since the epoch, which is the form that
// GetDailyCoinGiftLastCollectedDate parses.
void SetGiftCollectedAt(DateTime utc) {
    DailyCoinGiftLastCollectedDate.Set(ToText(std::chrono::duration<double>(utc.time_since_epoch()).count()));
}

void SetupDailyFreeCoinNotification() {
    // The text is localized now, when the reminder is scheduled, and not when it is delivered a
    // day later.
    The<Notifications>().Schedule(
        NotificationService::CreateNotification("daily_free_coins", {.Id = 7000,
                                                                     .Title = "Trovara",
                                                                     .Body = Localized("Coins.DailyReminder"),
                                                                     .ShouldAutoCancel = true,
                                                                     .DeliveryTime = DeviceTimeUtc() + GiftInterval}));
}

}  // namespace

bool IsCurrencyEnabled() { return Config<CurrencyConfig>().IsCurrencyEnabled; }
const CurrencyData& MainCurrency() { return *Config<CurrencyConfig>().Currency; }
double MainCurrencyBalance() { return The<CurrenciesService>().GetBalance(MainCurrency()); }

FendralParameters GetAdditionalTrackingParameters() {
    LevelTrackingInfo level;
    if (LevelTrackingInfo* current = Game().Find<LevelTrackingInfo>()) {
        // Brings the totals up to date before the copy is taken. Without a LevelTrackingInfo the
        // default values are sent, so the parameters are present either way.
        UpdateTotalCollected(*current);
        level = *current;
    }
    return {{"type", "coins"},
            {"map_name", level.MapName},
            {"progression_id", level.ProgressionId},
            {"total_unit_collected", level.TotalCollectedItems},
            {"total_group_collected", level.TotalCollectedGroups}};
}

CurrencyTransactionRequest CoinTransaction(std::string_view location) {
    return CurrencyTransactionRequest::Tracked(std::string(location), GetAdditionalTrackingParameters());
}

std::vector<SideModeReward> GetSideModeRewardAmountData() {
    std::vector<SideModeReward> rewards;
    for (const std::string_view entry : Split(Config<CurrencyConfig>().SideModeCurrencyData, ';')) {
        logger.Debug("side mode currency {}", entry);
        // An empty entry, as a trailing semicolon leaves behind, is passed over without a warning.
        if (entry.empty()) continue;
        const std::vector<std::string_view> parts = Split(entry, ':');
        // "newarea:20" gives 20, while "dailies" and "challenges:x" are skipped. Zero is accepted,
        // a negative amount is not, and parts after the second are ignored.
        if (int amount = 0; parts.size() >= 2 && FromText(parts[1], amount) && amount >= 0) {
            rewards.push_back({std::string(parts[0]), amount});
        } else {
            logger.Warn("side mode currency {} is skipped: it is not name:amount", entry);
        }
    }
    return rewards;
}

bool IsCurrenciesEnabledIn(SideMode mode) {
    return IsCurrencyEnabled() && Mentions(Config<CurrencyConfig>().SideModeCurrencyData, mode);
}

int GetCurrencyRewardAmount(SideMode mode) {
    // The text is parsed anew on each call, so a replaced config takes effect at once. The whole
    // name must match, and of two entries for one mode the first wins.
    for (const SideModeReward& reward : GetSideModeRewardAmountData()) {
        if (reward.Name == KeyOf(mode)) return reward.Amount;
    }
    return 0;
}

bool IsCoinMultiplierEnabledFor(SideMode mode) {
    const CurrencyConfig& config = Config<CurrencyConfig>();
    if (!config.IsCurrencyEnabled || !Mentions(config.CoinMultiplierForCurrenciesInSideModes, mode)) return false;
    const int found = TotalFinds();
    // The minimum itself is not enough: with a minimum of 50, the multiplier starts at 51 finds.
    // Modes other than these two have no minimum.
    if (mode == SideMode::NewArea) return found > config.MinimumTotalItemCollectedForNewAreaMultiplier;
    if (mode == SideMode::ProgressChest) return found > config.MinimumTotalItemCollectedForProgressChestMultiplier;
    return true;
}

bool IsDailyFreeCoinGiftEnabled() {
    return IsCurrencyEnabled() && Config<ShopConfig>().IsDailyFreeCoinGiftRewardEnabled;
}

DateTime GetDailyCoinGiftLastCollectedDate() {
    constexpr double LatestSeconds = 9e9;  // what a DateTime is sure to hold
    double seconds = 0;
    const bool isStored = FromText(DailyCoinGiftLastCollectedDate.Get(), seconds);
    // The range is written as a negated test so that NaN, which fails both comparisons, is
    // rejected too. A missing or unusable date becomes two days ago, which makes the gift ready at
    // once.
    if (!isStored || !(seconds >= 0 && seconds < LatestSeconds)) return DeviceTimeUtc() - 2 * GiftInterval;
    return StartOfWait(DateTime(std::chrono::round<TimeSpan>(std::chrono::duration<double>(seconds))),
                       SetGiftCollectedAt);
}

TimeSpan GetTimeSinceCoinGiftCollection() { return DeviceTimeUtc() - GetDailyCoinGiftLastCollectedDate(); }
// 23 hours after a collection this gives 1 hour, and after 25 hours it gives -1 hour.
TimeSpan GetTimeUntilNextCoinGiftCollection() { return GiftInterval - GetTimeSinceCoinGiftCollection(); }
// Strictly more than the interval: at exactly 24 hours the remaining time is zero and the gift is
// not yet ready.
bool IsDailyFreeCoinGiftReadyOnStore() { return GetTimeSinceCoinGiftCollection() > GiftInterval; }

void OnDailyCoinGiftCollected() {
    SetGiftCollectedAt(DeviceTimeUtc());
    SetupDailyFreeCoinNotification();
}

DebugPage DailyFreeCoinGiftPage() {
    // Going back two intervals makes the gift 48 hours old, clearly past the 24 that it needs. No
    // reminder is scheduled here.
    const auto makeAvailable = [] { SetGiftCollectedAt(DeviceTimeUtc() - 2 * GiftInterval); };
    return {"Daily Free Coin Gift", {{.Name = "MakeDailyFreeCoinGiftAvailable", .Run = makeAvailable}}};
}
