// What the live-ops server is told about the player when the game asks for an offer.
#pragma once

#include <concepts>

#include "services/publisher/base_data.h"
#include "services/publisher/offers/offer_history.h"

namespace Orrivant {

// An amount that the game does not set is sent as 0, just like one that is used up.
struct CurrencyAmount {
    int Health = 0, Coin = 0, Booster = 0;
};
// The strings are the keys of the request and the members are bound by reference. A member can be
// renamed freely, but another string changes what the server receives.
template <class F>
void Fields(F& f, CurrencyAmount& r) {
    f("health", r.Health);
    f("coin", r.Coin);
    f("booster", r.Booster);
}

struct InventoryItem {
    std::string Name;
    int Amount = 0, MaxAmount = 0;
};
template <class F>
void Fields(F& f, InventoryItem& r) {
    f("name", r.Name);
    f("amount", r.Amount);
    f("max_amount", r.MaxAmount);
}

// The figures that only the game knows, for all time or for this real session.
struct GameStats {
    // This type has no Fields function of its own: its members are written one by one among the
    // counters of TotalStats and SessionStats.
    int IapCount = 0;
    float IapLtv = 0, CurrencyTransactionAmount = 0;
    int BossLevelStartedCount = 0, BossLevelCompletedCount = 0;
    int ChallengeLevelStartedCount = 0, ChallengeLevelCompletedCount = 0;
};

// The game's part of the request: {.TriggerPoint = "level_failed", .Total = {.IapCount = 2}}
struct OfferMetaData {
    std::string TriggerPoint;
    // These are sent by way of the Game members of the two statistics, so changing them after the
    // request is filled has no effect on what is written.
    GameStats Total, Session;
    // The type is qualified because the member has the same name and hides it inside the struct.
    Orrivant::CurrencyAmount CurrencyAmount;
    std::vector<InventoryItem> InventoryItems;
    // No value means that the game said nothing, which differs from an empty text or list.
    std::optional<std::string> SubscriptionType;
    std::optional<std::vector<std::string>> PurchasedProducts;
};

struct Level {
    int Current = 0, LastPlayed = 0;
    std::string State, Status, CurrentId, LastId;
};
template <class F>
void Fields(F& f, Level& r) {
    f("current", r.Current);
    f("last_played", r.LastPlayed);
    f("state", r.State);
    f("status", r.Status);
    f("current_id", r.CurrentId);
    f("last_id", r.LastId);
}

struct TotalStats {
    GameStats Game;
    int InterstitialCount = 0, RewardedCount = 0, LevelStartCount = 0, LevelCompleteCount = 0, SessionCount = 0;
    std::int64_t Playtime = 0;  // milliseconds
    float AdLtv = 0;
};
struct SessionStats {
    GameStats Game;
    int InterstitialCount = 0, RewardedCount = 0, LevelStartCount = 0, LevelCompleteCount = 0, DailySessionCount = 0;
    std::int64_t Playtime = 0;
    float AdLtv = 0;
    std::vector<Offer> ListOfOffers;
    int FailCount = 0, RecurringFailCount = 0;
};

// One function serves both statistics, so their shared keys cannot drift apart. The constraint
// keeps this open template from accepting other records.
template <class F, class Stats>
    requires std::same_as<Stats, TotalStats> || std::same_as<Stats, SessionStats>
void Fields(F& f, Stats& r) {
    // A branch of "if constexpr" that is not taken is not instantiated. With a plain "if" this
    // would not compile, since TotalStats has no DailySessionCount and SessionStats has no
    // SessionCount.
    constexpr bool IsSession = std::same_as<Stats, SessionStats>;
    f("interstitial_count", r.InterstitialCount);
    f("rewarded_count", r.RewardedCount);
    f("iap_count", r.Game.IapCount);
    f("playtime", r.Playtime);
    f("level_start_count", r.LevelStartCount);
    f("level_complete_count", r.LevelCompleteCount);
    if constexpr (IsSession) {
        f("daily_session_count", r.DailySessionCount);
    } else {
        f("session_count", r.SessionCount);
    }
    f("iap_ltv", r.Game.IapLtv);
    f("ad_ltv", r.AdLtv);
    f("currency_transaction_amount", r.Game.CurrencyTransactionAmount);
    if constexpr (IsSession) {
        f("list_of_offers", r.ListOfOffers);
        f("fail_count", r.FailCount);
        f("recurring_fail_count", r.RecurringFailCount);
    }
    f("boss_level_started_count", r.Game.BossLevelStartedCount);
    f("boss_level_completed_count", r.Game.BossLevelCompletedCount);
    f("challenge_level_started_count", r.Game.ChallengeLevelStartedCount);
    f("challenge_level_completed_count", r.Game.ChallengeLevelCompletedCount);
}

// Game is a store for the caller's figures and not a key of its own: Fields spreads its parts over
// the top level and the two statistics.
struct OfferMetaDataRequest : BaseData {
    OfferMetaData Game;
    Orrivant::Level Level;
    Orrivant::TotalStats TotalStats;
    Orrivant::SessionStats SessionStats;
    std::vector<Offer> Offers;
    std::vector<FirstOfferTimestamp> FirstOfferTimestamps;
    std::vector<std::string> PurchasedOffers;
    std::vector<Orrivant::OfferCounts> OfferCounts;
};
template <class F>
void Fields(F& f, OfferMetaDataRequest& r) {
    // The cast selects the overload for BaseData. Without it the call would choose this same
    // function and recurse without end. The base's keys land on the same level as those below.
    Fields(f, static_cast<BaseData&>(r));
    f("level", r.Level);
    f("total_stats", r.TotalStats);
    f("offers", r.Offers);
    f("inventory_items", r.Game.InventoryItems);
    f("currency_amount", r.Game.CurrencyAmount);
    f("session_stats", r.SessionStats);
    f("trigger_point", r.Game.TriggerPoint);
    f("first_offer_timestamps", r.FirstOfferTimestamps);
    f("purchased_offers", r.PurchasedOffers);
    f("purchased_products", r.Game.PurchasedProducts);
    f("subscription_type", r.Game.SubscriptionType);
    f("offer_counts", r.OfferCounts);
}

// Adds the publisher's counters and the history. The caller sets the two play times.
OfferMetaDataRequest FillOfferMetaDataRequest(const OfferMetaData& metaData, const OfferHistory& history);

}  // namespace Orrivant
