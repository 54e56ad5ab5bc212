/*
 * Keeps the journey's saved record and answers questions that combine it with the configured
 * restaurants and days. Queries load a fresh copy of the record, and changes to it go through
 * SaveUserData, which loads, edits and writes it as a whole. While a day is played,
 * JourneyModeBeingPlayed in the game context takes precedence over the saved position.
 * OnJourneyItemCollected adds to its score, and SaveFinishedDay turns that score into stars, coins
 * and the next position. RepairUserData fits a stored record to the content, and
 * UpdatePlayedMapsForUpgradableJourney fills in stars from the position.
 */
#include "game/modes/journey/journey_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/containers/lists.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "base/records/json.h"
#include "ecs/contexts.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/model/items/item_data.h"
#include "game/model/menus/ui_slots.h"
#include "game/modes/journey/journey_config.h"

namespace JourneyModeService {

namespace {

const Logger logger{"Journey"};

constexpr const char* UserDataKey = "Game.Trovara.UserData";
// Stored apart from the record, so replacing or repairing the record does not reset it.
const Persistent<bool> UpgradableVersionPlayed{"Game.Trovara.UpgradableVersionPlayed"};
// Levels count from 0, the state before any upgrade, so the top one is one less than their number.
constexpr int FullStars = 3, TopLevel = JourneyModeItemUpgradeData::Levels - 1;

const JourneyModeConfig& Journey() { return Config<JourneyModeConfig>(); }
// Without a readable record this gives the defaults: a locked feature, no stars and the first day
// of the first restaurant.
JourneyModeUserData Saved() { return GetUserData().value_or(JourneyModeUserData{}); }

// The index is brought into the list first, because a valid saved position can lie one past the
// last restaurant that has days.
const JourneyModeSingleMapViewData& Restaurant(int mapIndex) {
    const auto& all = Journey().AllJourneyMapViews;
    return all.at(ClampedIndex(mapIndex, all.size()));
}

bool IsComingSoon(int mapIndex) { return Restaurant(mapIndex).MapData.IsComingSoon; }

auto IsOfDay(JourneyPosition day) {
    return [day](const JourneyMapStarData& entry) { return JourneyPosition{entry.MapIndex, entry.StepIndex} == day; };
}

int StarsOf(const JourneyModeUserData& data, JourneyPosition day) {
    const auto found = std::ranges::find_if(data.MapStarData, IsOfDay(day));
    return found == data.MapStarData.end() ? 0 : found->Stars;
}

// Moves the position to a day that exists, or to the index right after the designed restaurants,
// which stands for "coming soon". With 3 restaurants of 5 days each, (7, 2) becomes (3, 0), (-1,
// 4) becomes (0, 0), (1, 5) becomes (2, 0) and (1, -2) becomes (1, 0).
void MakeValid(JourneyModeUserData& data) {
    const int comingSoon = static_cast<int>(Journey().LevelDesignData.size());
    const int map = std::clamp(data.CurrentMapIndex, 0, comingSoon);
    if (map == comingSoon || data.CurrentMapIndex < 0) {
        data.MoveTo({map, 0});
    } else if (data.CurrentStepIndex >= GetTotalStepsForMap(map)) {
        data.MoveTo({map + 1, 0});
    } else {
        data.MoveTo({map, std::max(data.CurrentStepIndex, 0)});
    }
    // Stars of days that do not exist would still count in GetTotalStarsCollected and so help to
    // pay for a restaurant.
    std::erase_if(data.MapStarData,
                  [](const JourneyMapStarData& entry) { return !GetStepConfig(entry.MapIndex, entry.StepIndex); });
    for (JourneyMapStarData& entry : data.MapStarData) entry.Stars = std::clamp(entry.Stars, 0, FullStars);
    for (JourneyItemUpgradeData& entry : data.ItemUpgradeData) entry.Level = std::clamp(entry.Level, 0, TopLevel);
}

}  // namespace

// --- switches and the saved record

bool IsFeatureEnabled() { return Maybe<const JourneyModeConfig>() && Journey().IsEnabled; }
bool IsFeatureUnlocked() { return IsFeatureEnabled() && Saved().FeatureUnlocked; }
bool IsJourneyUpgradableVersionEnabled() { return Journey().JourneyModeVersion == 1; }
bool IsUpgradableVersionPlayed() { return UpgradableVersionPlayed.Get(); }
void OnUpgradableVersionPlayed() { UpgradableVersionPlayed.Set(true); }

void UnlockJourneyMode() {
    SaveUserData([](JourneyModeUserData& data) { data.FeatureUnlocked = true; });
    // Without this, UpdatePlayedMapsForUpgradableJourney would later take the days of a new player
    // for days without stars and overwrite what was earned.
    if (IsJourneyUpgradableVersionEnabled()) OnUpgradableVersionPlayed();
    RefreshUiSlots();
    TrackExperimentFeatureUnlocked("journey_mode", Journey().JourneyModeVersion);
}

std::optional<JourneyModeUserData> GetUserData() {
    JourneyModeUserData data;
    if (!GetRecord(The<UserData>(), UserDataKey, TypeOf<JourneyModeUserData>(), &data)) return std::nullopt;
    return data;
}

// The copy is read before `change` runs and written after it. A save made from inside `change`
// would therefore be overwritten by the outer one.
void SaveUserData(const std::function<void(JourneyModeUserData&)>& change) {
    JourneyModeUserData data = Saved();
    change(data);
    SetRecord(The<UserData>(), UserDataKey, TypeOf<JourneyModeUserData>(), &data);
}

void SetMapAndStepIndex(int mapIndex, int stepIndex, bool hasPurchasedCurrentMap) {
    SaveUserData([&](JourneyModeUserData& data) {
        // Fields that are not named here take their defaults, which is what clears the stars and
        // upgrades. The indices are stored as given, and RepairUserData is what fits them to the
        // content.
        data = {.FeatureUnlocked = true, .HasPurchasedCurrentMap = hasPurchasedCurrentMap};
        data.MoveTo({mapIndex, stepIndex});
    });
}

void RepairUserData() {
    UserData& values = The<UserData>();
    const std::string text = values.Has(UserDataKey) ? values.GetText(UserDataKey) : "";
    if (Trimmed(text).empty()) return;

    // GetRecord logs an unreadable record and keeps it aside. The fields that it could read are still good.
    JourneyModeUserData stored;
    const bool isReadable = GetRecord(values, UserDataKey, TypeOf<JourneyModeUserData>(), &stored);
    // The repair works on a copy, so that comparing it with the stored values shows whether
    // anything changed. A readable record that already fits is not written again.
    JourneyModeUserData valid = stored;
    MakeValid(valid);
    if (isReadable && valid == stored) return;
    if (isReadable) {
        logger.Warn("The saved journey does not fit the content and goes on at restaurant {}, day {}.",
                    valid.CurrentMapIndex, valid.CurrentStepIndex);
    } else {
        valid.FeatureUnlocked = true;  // only the unlock creates the record
    }
    SaveUserData([&](JourneyModeUserData& data) { data = valid; });
}

void UpdatePlayedMapsForUpgradableJourney() {
    if (!IsFeatureUnlocked()) return;
    // The plain version rebuilds the stars from the position on each call. The upgradable version
    // does so only while its flag is unset and the player is past the very first day. The flag is
    // set below, after the rebuild, so later calls keep the stars that were really earned.
    if (!IsJourneyUpgradableVersionEnabled() || (!IsUpgradableVersionPlayed() && TotalIndexOf(NextDay()) > 0)) {
        SaveUserData([](JourneyModeUserData& data) {
            data.MapStarData.clear();
            // Positions compare by restaurant first and then by day. With 3 days in the first
            // restaurant and a saved position of (1, 1), the loop fills (0, 0), (0, 1), (0, 2) and
            // (1, 0), and leaves out the day still to be played.
            for (JourneyPosition day; day < data.Position(); day = DayAfter(day)) {
                data.MapStarData.push_back({day.MapIndex, day.StepIndex, FullStars});
            }
        });
    }
    if (IsJourneyUpgradableVersionEnabled()) OnUpgradableVersionPlayed();
}

// --- the position

JourneyPosition NextDay() { return Saved().Position(); }

JourneyPosition CurrentDay() {
    const auto* played = Game().Find<JourneyModeBeingPlayed>();
    return played ? played->Day : NextDay();
}

// Once a normal day is saved, this equals NextDay(). After a replay it is the day after the
// replayed one, which can lie well before the saved position.
JourneyPosition FollowingDay() {
    const auto* played = Game().Find<JourneyModeBeingPlayed>();
    return played && played->IsFinished ? DayAfter(played->Day) : CurrentDay();
}

int GetTotalStepsForMap(int mapIndex) {
    const JourneyModeLevelDesignData* design = At(Journey().LevelDesignData, mapIndex);
    return design ? static_cast<int>(design->LevelConfig.size()) : 0;
}

// With restaurants of 5 and 7 days, {1, 2} gives 5 + 2 = 7. Restaurants beyond the content add
// nothing, and the step itself is not checked.
int TotalIndexOf(JourneyPosition day) {
    int index = day.StepIndex;
    for (int map = 0; map < day.MapIndex; ++map) index += GetTotalStepsForMap(map);
    return index;
}

// The result need not be a playable day: after the last day of the last restaurant it is the
// "coming soon" position, for which GetStepConfig gives null.
JourneyPosition DayAfter(JourneyPosition day) {
    if (day.StepIndex + 1 < GetTotalStepsForMap(day.MapIndex)) return {day.MapIndex, day.StepIndex + 1};
    return {day.MapIndex + 1, 0};
}

bool HasNextMapStep() {
    const auto [map, step] = NextDay();
    return GetStepConfig(map, step) != nullptr;
}

bool HasNextMap() { return !IsComingSoon(NextDay().MapIndex); }
std::string GetNextMapName() { return Restaurant(NextDay().MapIndex).MapData.RestaurantNameForUser; }
std::string GetMapImage(int mapIndex) { return Restaurant(mapIndex).Sprite.Key; }

// --- what a day holds

const JourneyModeLevelConfig* GetStepConfig(int mapIndex, int step) {
    const JourneyModeLevelDesignData* design = At(Journey().LevelDesignData, mapIndex);
    return design ? At(design->LevelConfig, step) : nullptr;
}

const JourneyModeLevelConfig* GetCurrentStepConfig() {
    const auto [map, step] = CurrentDay();
    return GetStepConfig(map, step);
}

int GetGoalForSpecificStep(int mapIndex, int stepIndex) {
    const JourneyModeLevelConfig* day = GetStepConfig(mapIndex, stepIndex);
    return day ? day->ItemCollectionGoal : 0;
}

int GetGoalForCurrentStep() {
    const auto [map, step] = CurrentDay();
    return GetGoalForSpecificStep(map, step);
}

int GetRandomSeed(const JourneyModeLevelConfig& config) {
    // The bound is kept at 1 or more, even if MaxSeed is 0 or negative. A fixed seed is returned
    // unchanged.
    return config.GenerateSeedRandomly ? The<RandomServices>().Game.Int(std::max(config.MaxSeed, 1))
                                       : config.RandomSeed;
}

const ItemData* GetCurrentItemUnlockData() {
    const JourneyModeLevelConfig* day = GetCurrentStepConfig();
    return day ? day->Item.Get() : nullptr;
}

const JourneyCustomerData* GetCurrentCustomerUnlockData() {
    // The key is the day's index across all restaurants, not its step within one.
    return Journey().JourneyCustomerDataList.LevelJourneyCustomerDataDictionary.Find(TotalIndexOf(CurrentDay()));
}

bool IsItemUnlockedOn(JourneyPosition day, std::string_view itemId) {
    const JourneyModeLevelDesignData* design = At(Journey().LevelDesignData, day.MapIndex);
    // A dish without an unlock entry counts as available from the start. One with the entry 3 is
    // locked on steps 0 to 2 and available from step 3 on.
    return !design || std::ranges::none_of(design->GetItemUnlockData(), [&](const auto& unlock) {
        return unlock.first == itemId && unlock.second > day.StepIndex;
    });
}

// --- buying the restaurant of the next day

int GetNextMapUnlockCost() { return Journey().LevelUnlockCoinCosts.Of(NextDay().MapIndex); }

// Never more than can be won in the restaurants before.
int GetNextMapUnlockStarCost() {
    const int map = NextDay().MapIndex;
    // With restaurants of 5 and 7 days before this one, the cap is 3 * 12 = 36, so a configured
    // cost of 40 becomes 36. For the first restaurant the cap is 0.
    return std::min(Journey().LevelUnlockStarCosts.Of(map), FullStars * TotalIndexOf({map, 0}));
}

bool HasPurchasedMap() {
    const JourneyModeUserData data = Saved();
    // A step above 0 shows that the restaurant has already been played, so it counts as bought
    // even if the flag is unset.
    return data.HasPurchasedCurrentMap || data.CurrentStepIndex > 0 || GetNextMapUnlockCost() <= 0;
}

// Only checks: stars are compared, not spent, and the caller must take the coins before it calls
// UnlockNextMap. The plain version asks for coins alone.
bool CanUnlockNextMap() {
    if (MainCurrencyBalance() < GetNextMapUnlockCost()) return false;
    return !IsJourneyUpgradableVersionEnabled() || GetTotalStarsCollected() >= GetNextMapUnlockStarCost();
}

void UnlockNextMap() {
    SaveUserData([](JourneyModeUserData& data) {
        data.HasPurchasedCurrentMap = true;
        data.CurrentStepIndex = 0;
    });
}

// --- upgrades

JourneyItemUpgradeData GetItemUpgradeData(std::string_view itemId) {
    // The loop binds to a member of the temporary record, which keeps that record alive until the
    // loop ends. The entry is returned by value for the same reason.
    for (const JourneyItemUpgradeData& entry : Saved().ItemUpgradeData) {
        if (entry.ItemId == itemId) return entry;
    }
    return {std::string(itemId), 0};
}

const JourneyModeItemUpgradeCoinsData* GetItemUpgradeCoinsDataByItemData(const ItemData& item) {
    // The price table depends on the restaurant of the current day, in a replay the replayed one,
    // while the level is saved per item and holds in every restaurant.
    const JourneyModeItemUpgradeData* upgrades = Journey().UpgradesOf(item, CurrentDay().MapIndex);
    return upgrades ? At(upgrades->CoinsData, GetItemUpgradeData(item.Id).Level) : nullptr;
}

int PricePerPortion(const ItemData& item) {
    const JourneyModeItemUpgradeCoinsData* row = GetItemUpgradeCoinsDataByItemData(item);
    return row ? row->PricePerPortion : 0;
}

void OnItemUpgrade(const JourneyModeItemUpgradeData& itemUpgradeData, int level) {
    const std::string& id = itemUpgradeData.Item->Id;
    SaveUserData([&](JourneyModeUserData& data) {
        // Removing the old entry first keeps one entry per item, since GetItemUpgradeData stops at
        // the first match.
        std::erase_if(data.ItemUpgradeData, [&](const JourneyItemUpgradeData& entry) { return entry.ItemId == id; });
        data.ItemUpgradeData.push_back({id, level});
    });
}

bool HasAllItemsUpgraded() {
    // True as well when nothing is on offer.
    return std::ranges::all_of(UpgradesOnOffer(), [](const JourneyModeItemUpgradeData* upgrades) {
        return GetItemUpgradeData(upgrades->Item->Id).Level == TopLevel;
    });
}

std::vector<const JourneyModeItemUpgradeData*> UpgradesOnOffer() {
    JourneyPosition day = FollowingDay();
    // Until the second restaurant is bought, the upgrades of the first stay on offer. The
    // comparison with NextDay() leaves out a replay of the first restaurant's last day by a player
    // who is already further on.
    const bool isFirstRestaurantJustFinished = day == JourneyPosition{1, 0} && day == NextDay() && !HasPurchasedMap();
    // The step is set one past the last day, so that dishes unlocked on any day of that restaurant
    // pass IsItemUnlockedOn.
    if (isFirstRestaurantJustFinished || IsComingSoon(day.MapIndex))
        day = {day.MapIndex - 1, GetTotalStepsForMap(day.MapIndex - 1)};
    std::vector<const JourneyModeItemUpgradeData*> offered;
    for (const JourneyModeItemUpgradeData& entry : Journey().ItemUpgradeData) {
        if (entry.MapIndex == day.MapIndex && IsItemUnlockedOn(day, entry.Item->Id)) offered.push_back(&entry);
    }
    return offered;
}

// --- stars

int GetTotalStarsCollected() {
    int stars = 0;
    for (const JourneyMapStarData& entry : Saved().MapStarData) stars += entry.Stars;
    return stars;
}

int GetStarDataForLevel(int mapIndex, int stepIndex) { return StarsOf(Saved(), {mapIndex, stepIndex}); }

void OnJourneyItemCollected(const ItemData& item) {
    auto* played = Game().Find<JourneyModeBeingPlayed>();
    // The score is frozen once the day is finished, so dishes collected after that change neither
    // stars nor coins.
    if (!played || played->IsFinished || !IsUpgradableVersionPlayed()) return;
    played->ScoreFromPricesPerPortion += PricePerPortion(item);
}

int CalculateStarsForLevel(const JourneyModeBeingPlayed& played) {
    // The day must exist in the content, because its config is used without a null check. With
    // thresholds of 100, 200 and 300, a score of 200 or 250 gives 2 stars.
    const std::vector<int>& thresholds = GetStepConfig(played.Day.MapIndex, played.Day.StepIndex)->StarsUpTo;
    const auto isReached = [&](int threshold) { return played.ScoreFromPricesPerPortion >= threshold; };
    return static_cast<int>(std::ranges::count_if(thresholds, isReached));
}

int SaveFinishedDay(const JourneyModeBeingPlayed& played) {
    const JourneyPosition day = played.Day;
    const bool hasStars = IsJourneyUpgradableVersionEnabled();
    // In the plain version every day counts as a full one, as UpdatePlayedMapsForUpgradableJourney does at the start.
    const int before = StarsOf(Saved(), day);
    const int best = hasStars ? std::max(before, CalculateStarsForLevel(played)) : FullStars;
    // Published before the save below, which overwrites the old stars in the record.
    Game().Replace(JourneyCurrentLevelPreviousStarAmount{before});
    SaveUserData([&](JourneyModeUserData& data) {
        std::erase_if(data.MapStarData, IsOfDay(day));
        data.MapStarData.push_back({day.MapIndex, day.StepIndex, best});
        // A replay has its stars saved by now but leaves the position and the purchase as they
        // are.
        if (played.IsBeingPlayedFromNode) return;
        data.MoveTo(DayAfter(day));
        // The flag speaks for the current restaurant only, so it must not carry over to the next
        // one.
        if (data.CurrentMapIndex != day.MapIndex) data.HasPurchasedCurrentMap = false;
    });

    // A day is worth the threshold of its highest star, and pays only what it has not paid before.
    const std::vector<int>& thresholds = GetStepConfig(day.MapIndex, day.StepIndex)->StarsUpTo;
    // With thresholds of 100, 200 and 300, going from 1 star to 3 pays 300 - 100 = 200, and a
    // replay that is no better pays 0. No stars look up index -1, which is worth 0.
    const auto worth = [&](int stars) { return At(thresholds, stars - 1) ? thresholds[stars - 1] : 0; };
    return hasStars ? std::max(worth(best) - worth(before), 0) : 0;
}

// --- the nodes of the tab

bool IsDayOpen(JourneyPosition day) {
    const JourneyPosition current = Saved().Position();
    // With (1, 2) saved, every day of restaurant 0 is open, and so are days 0 to 2 of restaurant
    // 1. If restaurant 1 is not bought, none of its days are.
    return day.MapIndex < current.MapIndex || (day <= current && HasPurchasedMap());
}

bool CanPlayFromNode(JourneyPosition day) {
    // A day with full stars has nothing more to earn and cannot be replayed.
    return IsJourneyUpgradableVersionEnabled() && IsDayOpen(day) && StarsOf(Saved(), day) < FullStars;
}

}  // namespace JourneyModeService
