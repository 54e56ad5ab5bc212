/*
 * Turns game events into analytics events: each function picks an event name, gathers its
 * parameters and passes them to the Tracking service with a readable line for debugging. Most go
 * through a few shared helpers: TrackFeatureEvent for plain events, TrackWithUserProperties for
 * those that also refresh the user's properties, TrackFunnel for progress steps and
 * TrackInventoryChange for boosters gained or spent. Event and parameter names are the contract
 * with whoever reads the data, so renaming one splits its history. Values that do not apply are
 * mostly left out instead of being sent empty.
 */
#include "game/economy/tracking/trovara_tracking.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "ecs/contexts.h"
#include "game/economy/inventory_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/items/items.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

namespace {

// The result holds bare numbers without names, so the order of the types is part of the format.
// Amounts of 2, 0, 17, 0 and 12000 give "2,0,17,0,9999".
std::string BoostersBalance() {
    using enum ConsumableType;
    std::string text;
    for (const ConsumableType type : {MagnifyingGlass, Compass, Hourglass, Darts, Energy}) {
        // Even a zero adds a digit, so the text is empty only before the first amount and the
        // commas fall just between the numbers.
        text += (text.empty() ? "" : ",") + ToText(std::clamp(HeldAmount(type), 0, 9999));
    }
    return text;
}

// Passed to the Tracking service as a callback by TrackWithUserProperties, so it reads the state
// of the game at the time it is called.
void SetUserProperties(Tracking& tracking) {
    tracking.SetAnalyticsUserProperty("nb_completed_maps", ToText(CompletedWorldsCount(ProgressionType::Default)));
    // Without an unlocked world, both properties about the highest one are left as they were.
    if (const WorldData* highest = HighestUnlockedWorld()) {
        tracking.SetAnalyticsUserProperty("highest_unlocked_map", ToText(highest->TrackingId));
        tracking.SetAnalyticsUserProperty("highest_unlocked_map_unlock_method",
                                          UnlockMethod(*highest, ProgressionType::Default));
    }
    // The balance is read only once the inventory exists, since events may come before it.
    if (Game().Has<Inventory>()) tracking.SetAnalyticsUserProperty("boosters_balance", BoostersBalance());
    tracking.SetAnalyticsUserProperty("user_info", "");
}

std::string DebugLine(std::string_view operation, const FendralParameters& parameters) {
    return fmt::format("{} {}", operation, ToJoinString(parameters));
}

void TrackFeatureEvent(std::string_view operation, std::string event, FendralParameters parameters) {
    // The line has to be made first, because the next call moves the parameters away.
    std::string line = DebugLine(operation, parameters);
    The<Tracking>().TrackEvent(std::move(line), std::move(event), std::move(parameters), 2);
}

// A funnel without steps passes nullopt, and then neither the parameters nor the debug line
// mention a step. With key "item_set_daily" and step "unlock" the line reads "progression_funnel
// -> key: item_set_daily step: unlock".
void TrackFunnel(std::string key, std::optional<std::string> step) {
    FendralParameters parameters{{"key", key}};
    if (step) parameters.emplace_back("step", *step);
    The<Tracking>().TrackEvent("progression_funnel -> key: " + key + (step ? " step: " + *step : ""),
                               "progression_funnel", std::move(parameters));
}

void TrackInventoryChange(bool isSpent, std::string_view type, int amount, int balance, std::string_view location) {
    // Stands in when no level is on record, so the code below can read its fields without further
    // checks.
    LevelTrackingInfo none;
    LevelTrackingInfo* last = Game().Find<LevelTrackingInfo>();
    // The totals are brought up to date in the stored record itself, and must be before they are
    // read below.
    if (last) UpdateTotalCollected(*last);
    const LevelTrackingInfo& level = last ? *last : none;

    FendralParameters parameters{
        {"location", std::string(location)}, {"amount", amount}, {"balance", balance}, {"type", UnderscoreCase(type)}};
    // Only spending carries the level's id, and it is sent even when no level is on record. The
    // map name and progression id are left out when empty, while both totals go with every change.
    if (isSpent) parameters.emplace_back("level_id", level.LevelId);
    if (!level.MapName.empty()) parameters.emplace_back("map_name", level.MapName);
    if (!level.ProgressionId.empty()) parameters.emplace_back("progression_id", level.ProgressionId);
    parameters.emplace_back("total_unit_collected", level.TotalCollectedItems);
    parameters.emplace_back("total_group_collected", level.TotalCollectedGroups);
    // The operation names are spelled out because __func__ would give this helper's name for both
    // directions.
    TrackWithUserProperties(isSpent ? "TrackTrovaraCurrencySpend" : "TrackTrovaraCurrencyReceive",
                            isSpent ? "currency_spend" : "currency_receive", std::move(parameters));
}

void TrackCurrenciesTransaction(const std::string& event, const CurrencyTransaction& transaction) {
    FendralParameters parameters{{"location", transaction.TriggerLocation},
                                 {"amount", static_cast<std::int64_t>(std::nearbyint(transaction.Quantity))},
                                 {"quantity", transaction.Quantity},
                                 {"balance", static_cast<std::int64_t>(transaction.Balance)},
                                 {"details", transaction.Details},
                                 {"currency_type", transaction.TrackingName}};
    // The transaction's own extra parameters come last and are not checked against the names
    // above.
    parameters.insert(parameters.end(), transaction.OtherParameters.begin(), transaction.OtherParameters.end());
    TrackFeatureEvent("TrackCurrenciesTransaction:" + event + " -", event, std::move(parameters));
}

void TrackTrovaraCollectionBadgeEvent(std::string badgeStatus, std::string_view badgeTitle) {
    // The status serves as the event's name. Here __func__ names this helper, so in the debug line
    // claims and receipts share one operation.
    TrackFeatureEvent(__func__, std::move(badgeStatus),
                      {{"feature", "collections"}, {"badge_name", ToUnderscoreCase(badgeTitle)}});
}

}  // namespace

// For events that should carry fresh user properties. SetUserProperties goes along as the last
// argument, and the debug line is again written before the parameters are moved.
void TrackWithUserProperties(std::string_view operation, std::string event, FendralParameters parameters) {
    std::string line = DebugLine(operation, parameters);
    The<Tracking>().TrackEvent(std::move(line), std::move(event), std::move(parameters), 3, SetUserProperties);
}

void TrackTrovaraLevelUnlocked(int levelNumber, std::string levelId, int totalScore) {
    // __func__ puts the function's own name into the debug line, so renaming the function changes
    // that line but not the event.
    TrackWithUserProperties(__func__, "level_unlock",
                            {{"level", levelNumber}, {"level_id", std::move(levelId)}, {"total_score", totalScore}});
}

void TrackTrovaraPopupFlow(std::string flowName, std::string result) {
    TrackWithUserProperties(__func__, "popup_flow",
                            {{"flow_name", std::move(flowName)}, {"result", std::move(result)}});
}

void TrackTrovaraCurrencyReceive(std::string_view type, int amount, int balance, std::string_view location) {
    TrackInventoryChange(false, type, amount, balance, location);
}

void TrackTrovaraCurrencySpend(std::string_view type, int amount, int balance, std::string_view location) {
    TrackInventoryChange(true, type, amount, balance, location);
}

// These events share their names with the ones from TrackInventoryChange but carry other
// parameters: currency_type here, type there. A reader of the data has to expect both forms.
void TrackCurrenciesReceived(const CurrencyTransaction& transaction) {
    TrackCurrenciesTransaction("currency_receive", transaction);
}

void TrackCurrenciesSpend(const CurrencyTransaction& transaction) {
    TrackCurrenciesTransaction("currency_spend", transaction);
}

// Only a rewarded video has a word of its own. Other sources are sent as the number of their enum
// value, so reordering the enum would change what they mean in the data.
std::string ToTrackingName(EventSource source) {
    return source == EventSource::RewardedVideo ? "rewarded_video" : ToText(static_cast<int>(source));
}

// Any result other than Complete counts as a timeout, including values added to the enum later.
std::string ToTrackingName(MapResultType result) { return result == MapResultType::Complete ? "complete" : "timeout"; }

void TrackTrovaraAddTime(std::string_view worldId, GameMode gameMode, std::string mapId, int secondsAdded,
                         EventSource source) {
    // The world's id appears only in the debug line and is not among the parameters.
    TrackFeatureEvent(fmt::format("{} world: {},", __func__, worldId), "trovara_add_time",
                      {{"game_mode", static_cast<int>(gameMode)},
                       {"map_id", mapId},
                       {"level_start_ts", saved::StartTs[mapId].GetOr(-1)},
                       {"seconds_added", secondsAdded},
                       {"source", ToTrackingName(source)}});
}

void OnAdRevenuePaidEvent(const AdImpressionData* impressionData) {
    if (!impressionData) return;
    // The binding takes the fields by position, so it depends on their order in AdImpressionData.
    const auto& [network, unit, format, revenue] = *impressionData;
    // Revenue is kept to six decimals: 0.0012345678 becomes 1234.5678, is rounded to 1235 and sent
    // as 0.001235.
    const double value = std::nearbyint(revenue * 1e6) / 1e6;  // a midpoint goes to the even neighbour
    The<Tracking>().TrackEvent(fmt::format("OnAdRevenuePaidEvent ad_platform: Mediation ad_source: {} ad_unit_name: {} "
                                           "ad_format: {} value: {} currency: USD",
                                           network, unit, format, value),
                               "custom_ad_impression",
                               {{"ad_platform", "Mediation"},
                                {"ad_source", network},
                                {"ad_unit_name", unit},
                                {"ad_format", format},
                                {"value", value},
                                {"currency", "USD"}},
                               3);
}

void TrackSkelvarNoAdsTempPurchase(int durationSeconds, std::string startTime) {
    TrackFeatureEvent(__func__, "no_ads_temp",
                      {{"duration_sec", durationSeconds}, {"start_time", std::move(startTime)}});
}

void TrackTrovaraEventStart(std::string eventId, DateTime time, std::optional<std::string> simultaneousEventId) {
    // The timestamp is sent as text holding Unix seconds, not as a number.
    FendralParameters parameters{{"event_id", std::move(eventId)}, {"timestamp", ToText(UnixSeconds(time))}};
    // The parameter is missing altogether when no other event runs at the same time.
    if (simultaneousEventId) parameters.emplace_back("sim_event_id", *simultaneousEventId);
    TrackFeatureEvent(__func__, "trovara_event_start", std::move(parameters));
}

void TrackTrovaraEventEnd(std::string eventId, DateTime time, float timerSeconds, int starsCount, int rank,
                          std::optional<std::string> simultaneousEventId) {
    FendralParameters parameters{{"event_id", std::move(eventId)},
                                 {"timestamp", ToText(UnixSeconds(time))},
                                 {"timer_seconds", timerSeconds},
                                 {"nr_stars", starsCount},
                                 {"rank", rank}};
    if (simultaneousEventId) parameters.emplace_back("sim_event_id", *simultaneousEventId);
    TrackFeatureEvent(__func__, "trovara_event_end", std::move(parameters));
}

void TrackTrovaraEventLive(std::string eventId) {
    // The id is copied into both arguments. Moving it into one could empty it for the other, as
    // the order in which arguments are evaluated is not fixed.
    The<Tracking>().TrackEvent("TrackTrovaraEventLive " + eventId, "trovara_event_live", {{"event_id", eventId}}, 2);
}

void TrackTrovaraDailyBonusClaimedEvent(std::string dailyBonusType, int day, std::string sceneId) {
    TrackFeatureEvent(__func__, "daily_reward",
                      {{"reward_name", std::move(dailyBonusType)}, {"day", day}, {"scene_id", std::move(sceneId)}});
}

void TrackTrovaraCollectionsUnlocked(int totalCollectedItems) {
    TrackFeatureEvent(__func__, "collections_feature_unlock", {{"unlocked_items", totalCollectedItems}});
}

void TrackTrovaraCollectionBadgeClaimed(std::string_view badgeTitle) {
    TrackTrovaraCollectionBadgeEvent("badge_claim", badgeTitle);
}

void TrackTrovaraCollectionBadgeReceived(std::string_view badgeTitle) {
    TrackTrovaraCollectionBadgeEvent("badge_receive", badgeTitle);
}

void TrackTrovaraCollectionItemCollected(const ItemData& item, const CollectionQuestProgress& quest, bool isAdUnlock) {
    // An item unlocked by an ad must not be credited to a level that happens to be on record, so
    // the level is not even looked up.
    const LevelTrackingInfo* level = isAdUnlock ? nullptr : Game().Find<LevelTrackingInfo>();
    const std::string location =
        level ? fmt::format("{}--{}--{}", level->Progression, level->LevelType, level->MapName) : "ad_unlock";
    TrackFeatureEvent(__func__, "collections_item_unlock",
                      {{"set_name", ToUnderscoreCase(quest.Name)},
                       {"item_unlocked", std::string(TrackingId(item))},
                       {"unlock_location", location},
                       {"items_locked_set", quest.UncollectedItems},
                       {"items_locked_total", quest.TotalUncollectedItems},
                       {"items_goal_set", quest.Items},
                       {"items_goal_total", quest.TotalItems}});
}

// The step comes from the caller here, while the daily collection's steps below are fixed, one
// function for each.
void TrackJumbleProgressionFunnel(std::string step) { TrackFunnel("jumble", std::move(step)); }
void TrackDailyCollectionUnlockProgress() { TrackFunnel("item_set_daily", "unlock"); }
void TrackDailyCollectionTutorialCompleteProgress() { TrackFunnel("item_set_daily", "tutorial_complete"); }
void TrackDailyCollectionQuestCompleteProgress() { TrackFunnel("item_set_daily", "set_complete"); }
void TrackTrovaraEndOfContent() { TrackFunnel("end_of_content", std::nullopt); }

void TrackExperimentFeatureUnlocked(std::string featureName, int featureVersion) {
    // The debug line has only the values, without parameter names, so it is formatted here and not
    // by DebugLine.
    The<Tracking>().TrackEvent(fmt::format("{} {} {}", __func__, featureName, featureVersion),
                               "experiment_feature_unlocked",
                               {{"feature_name", featureName}, {"feature_version", featureVersion}}, 2);
}

void TrackTrovaraSocialLogin(std::string platform) {
    // The operation is written out because the debug line adds a word to the function's name,
    // which __func__ alone would not give.
    TrackWithUserProperties("TrackTrovaraSocialLogin Linked", "social_connect", {{"platform", std::move(platform)}});
}

void TrackTrovaraSocialLogout(std::string platform) {
    TrackWithUserProperties("TrackTrovaraSocialLogout Removed", "social_remove", {{"platform", std::move(platform)}});
}
