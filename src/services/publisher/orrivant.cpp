/*
 * Turns what the game reports about levels, ads, purchases and currency into records for the
 * core's queue. The shorthand functions collect their values in Params and end in Event or
 * CustomEvent, which lead to Record; AdEvent goes there too, with another endpoint, while
 * Transaction builds a record of its own. Record drops the event if there is no core or the player
 * is offline. The level functions still update their counters and crash keys then, and tell the ad
 * manager. The sound setting and the support mail stand apart from the queue.
 */
#include "services/publisher/orrivant.h"

#include "base/core/log.h"
#include "engine/device/device.h"
#include "engine/network/encoding.h"
#include "engine/sound/audio.h"
#include "services/publisher/counters.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/event_data.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/parent_publisher.h"

static const Logger logger{"Publisher"};

namespace Orrivant {
namespace {

constexpr std::string_view SupportAddress = "support@orrivant.example";
constexpr Counter<int> InGameSoundEnabled{"orrivant_in_game_sound_enabled"};

// Null where nothing is to be recorded.
OrrivantCore* OnlineCore(std::string_view type) {
    OrrivantCore* core = Maybe<OrrivantCore>();
    // Only a missing core is worth a warning, since it means that the event came too early or too
    // late. An offline player is a normal state and is passed over in silence.
    if (!core) logger.Warn("'{}' is not recorded: the publisher's core has not been created", type);
    return core && core->IsOnline() ? core : nullptr;
}

void Record(Endpoint to, std::string_view type, int level, std::string_view originalLevelId, std::int64_t levelTime,
            const Params& parameters) {
    // Logged before the check for a core, so the log also shows events that are not recorded.
    OrrivantLog::Log(to == Endpoint::AdEvent ? "AD" : "EVENT",
                     fmt::format("Event: {}, Level: {}, Parameters: {}", type, level, parameters.ToString()));
    OrrivantCore* core = OnlineCore(type);
    if (!core) return;

    EventData event;
    event.Type = type;
    event.Level = level;
    event.LevelId = originalLevelId;
    // This also applies to events with level -1: they belong to no level, yet carry the id of the
    // level that was current when they were reported.
    if (originalLevelId.empty()) event.LevelId = The<MonitoringUtils>().GetCurrentLevel().OriginalLevel;
    event.LevelTime = levelTime;
    event.Ltv = The<LtvManager>().LifeTimeRevenue();
    event.UserState = The<UserStateManager>().GetUserStateJson();
    MapParams(parameters, event);
    // The type travels outside the record as well. The queue keeps it with the request, and
    // PostQueued hands it on when the record is sent.
    core->AddToQueue(to, std::move(event), std::string(type));
}

// One call fills a pair of keys, for example "started_level" with 12 and "started_level_id" with
// that level's id.
void SetLevelCrashKeys(const std::string& key, int level, const std::string& id) {
    CrashContext::SetKey(key, ToText(level));
    CrashContext::SetKey(key + "_id", id);
    CrashContext::SetKey("total_level_completes", ToText(MetaDataUtils::LevelCompleteCount.Get()));
}

// In milliseconds, counted from the LevelTime of the current level, whichever level is being
// reported. So LevelStarted has to come before LevelCompleted or LevelFailed for the time to fit
// the level. It is 0 while there is no MonitoringUtils.
std::int64_t TimeOnLevel() {
    const MonitoringUtils* monitoring = Maybe<MonitoringUtils>();
    return monitoring ? Timestamp() - monitoring->GetCurrentLevel().LevelTime : 0;
}

void TellAdManager(std::string_view eventName, int level) {
    // A game without an ad manager is allowed, so its absence is neither logged nor an error.
    if (auto* ads = Maybe<IOrrivantAdsAdapter>()) ads->TrackEvent(eventName, Params().Set("value", ToText(level)));
}

Params ParamsOf(AdPlacement placement) {
    return Params()
        .Set("ad_placement_category", placement.Category)
        .Set("ad_placement_source", placement.Source)
        .Set("ad_placement_item", placement.Item);
}

Params ParamsOf(ShopItem item) {
    return Params()
        .Set("product_id", item.ProductId)
        .Set("currency", item.Currency)
        .Set("source", item.Source)
        .Set("price", item.Price);
}

// Takes the parameters by value, because it adds to them. Both parts of "mediation_info" share one
// text: "net" and "42" become "net|42", and the bar stays even if one part is empty.
void AdOutcomeEvent(std::string_view eventType, const OrrivantLevel& level, Params parameters, AdOutcome outcome) {
    parameters.Set("mediation_info", fmt::format("{}|{}", outcome.MediationInfo, outcome.AdUuid));
    parameters.Set("result", outcome.Result);
    Event(eventType, level.Level, parameters, level.OriginalLevel);
}

}  // namespace

void Event(std::string_view type, int level, const Params& parameters, std::string_view originalLevelId) {
    CustomEvent(type, level, originalLevelId, 0, parameters);
}

void CustomEvent(std::string_view type, int level, std::string_view originalLevelId, std::int64_t levelTime,
                 const Params& parameters) {
    Record(Endpoint::Event, type, level, originalLevelId, levelTime, parameters);
}

void LevelStarted(int level, const std::string& originalLevelId, const Params& parameters) {
    SetLevelCrashKeys("started_level", level, originalLevelId);
    // MonitoringUtils is taken with The<> below, which needs it to exist, so the core is checked
    // first. The counters further down do not depend on the core.
    if (Maybe<OrrivantCore>()) {
        // Must precede the event, because Record takes the id of the current level when
        // originalLevelId is empty. After the event it would still be the previous level's.
        The<MonitoringUtils>().SetCurrentLevel(level, originalLevelId);
        The<TemblaEventUtils>().SendLevelEvents(level);
    }
    MetaDataUtils::CountLevelStarted(level, originalLevelId);
    Event("level_started", level, parameters, originalLevelId);
    TellAdManager("level_start", level);
}

void LevelCompleted(int level, const std::string& originalLevelId, const Params& parameters) {
    SetLevelCrashKeys("last_completed_level", level, originalLevelId);
    MetaDataUtils::CountLevelCompleted(level, originalLevelId);
    CustomEvent("level_completed", level, originalLevelId, TimeOnLevel(), parameters);
    TellAdManager("level_complete", level);
    // Raised last, so that listeners find the completion already counted and its event already
    // handed over.
    if (OrrivantCore* core = Maybe<OrrivantCore>()) core->OnLevelCompleted.Raise();
}

void LevelFailed(int level, const std::string& originalLevelId, const Params& parameters) {
    SetLevelCrashKeys("last_failed_level", level, originalLevelId);
    MetaDataUtils::CountLevelFailed(level, originalLevelId);
    CustomEvent("level_failed", level, originalLevelId, TimeOnLevel(), parameters);
    TellAdManager("level_failed", level);
}

void Transaction(std::string type, int level, std::int64_t amount, std::int64_t finalAmount, std::string source) {
    // Checked before anything else, so an offline player's transactions do not reach the parent
    // publisher either.
    OrrivantCore* core = OnlineCore(type);
    if (!core) return;
    // Has to come before the moves below, which empty type and source. The balance before is
    // worked out from the other two: an amount of -30 that leaves 70 gives 100.
    if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) {
        parent->LogGameEconomyEvent(
            {.Source = source, .Type = type, .Amount = amount, .Before = finalAmount - amount, .After = finalAmount});
    }
    TransactionData transaction;
    transaction.Type = std::move(type);
    transaction.Amount = amount;
    transaction.FinalAmount = finalAmount;
    transaction.Source = std::move(source);
    transaction.Level = level;
    core->AddToQueue(Endpoint::Transaction, std::move(transaction));
}

void AdEvent(std::string_view type, int level, std::string_view originalLevelId, std::int64_t levelTime,
             const Params& parameters) {
    Record(Endpoint::AdEvent, type, level, originalLevelId, levelTime, parameters);
}

void AdEventV2(std::string_view type, std::string json) {
    OrrivantLog::Log("AD", fmt::format("Event: {} JSON: {}", type, json));
    const OrrivantCore* core = OnlineCore(type);
    if (!core) return;
    const std::optional<AdConfig>& config = core->GetOpenResponse().AdConfig;
    // Either switch is enough, the server's configuration or the remote value, but without a
    // configuration the remote value is not even asked.
    if (config && (config->AdCallbackLogs || The<RemoteValues>().Get("fendral_ad_callback_logs_enabled", false))) {
        // The type gets a prefix, so "click" is recorded as "AdEvent_click", and the JSON goes
        // along as one custom string.
        AdEvent(fmt::format("AdEvent_{}", type), -1, {}, 0, Params().CustomString(std::move(json)));
    }
}

void RewardedEvent(std::string_view eventType, const OrrivantLevel& level, AdPlacement placement, AdOutcome outcome) {
    AdOutcomeEvent(eventType, level, ParamsOf(placement), outcome);
}

void InterstitialEvent(std::string_view eventType, const OrrivantLevel& level, std::string_view source,
                       AdOutcome outcome) {
    // An interstitial has only a source, so the category and item keys of rewarded ads are absent
    // rather than empty.
    AdOutcomeEvent(eventType, level, Params().Set("ad_placement_source", source), outcome);
}

void RewardedImpressionLost(AdPlacement placement, const Params& parameters) {
    Event("rewarded_impression_lost", -1, ParamsOf(placement).MergeParams(parameters));
}

void IapShopOpened(std::string_view source, const Params& parameters) {
    Event("iap_shop_opened", -1, Params().Set("source", source).MergeParams(parameters));
}

void IapItemTapped(ShopItem item, const Params& parameters) {
    Event("iap_item_tapped", -1, ParamsOf(item).MergeParams(parameters));
}

void IapPurchaseStarted(ShopItem item, const Params& parameters) {
    Event("iap_purchase_started", -1, ParamsOf(item).MergeParams(parameters));
}

void IapPurchaseCompleted(ShopItem item, const Params& parameters) {
    Event("iap_purchase_completed", -1, ParamsOf(item).MergeParams(parameters));
}

void IapPurchaseFailed(ShopItem item, std::string_view reason, const Params& parameters) {
    Event("iap_purchase_failed", -1, ParamsOf(item).Set("reason", reason).MergeParams(parameters));
}

void IapPurchaseRestored(std::string_view productId, std::string_view source, const Params& parameters) {
    Event("iap_purchase_restored", -1,
          Params().Set("product_id", productId).Set("source", source).MergeParams(parameters));
}

void SetInGameSoundEnabled(bool isEnabled) { InGameSoundEnabled.Set(isEnabled ? 1 : 0); }
// The fallback of 1 means that sound counts as on until the game has set it.
bool IsInGameSoundEnabled() { return InGameSoundEnabled.Get(1) != 0; }

Task<> ResetSoundWithDelay(Scope&) {
    constexpr double DelaySeconds = 3;
    // Asked once, before the wait. A change of the value during the 3 seconds has no effect on
    // this reset.
    if (!The<RemoteValues>().Get("sound_fix_enabled", false)) co_return;
    co_await Seconds(DelaySeconds);
    The<Journal>().Write("sound: reset");
    The<Audio>().Reset();
}

void ShowSupportView(std::string_view subject, std::string_view body) {
    // Unlike the events, this takes the core with The<>, so it may be called only while the core
    // exists.
    const OrrivantCore& core = The<OrrivantCore>();
    const std::string text = fmt::format("{}\n\nOrrivant ID: {}\nIDFV: {}\nGame ID: {}", body, core.UserId(),
                                         core.Idfv(), core.Settings().GameId);
    // Both texts are escaped, because a "&" in the body would otherwise begin a new field of the
    // mailto link, and line breaks may not stand in it as they are.
    The<Device>().OpenLink(
        fmt::format("mailto:{}?subject={}&body={}", SupportAddress, EscapeUrl(subject), EscapeUrl(text)));
}

}  // namespace Orrivant
