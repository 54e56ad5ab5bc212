/*
 * Holds the rules of a jumble run as free functions over the records in Game(): what a step asks
 * for, which items answer it, and what time, stars and best score follow. A new step starts in
 * GetStepRequirements, which counts the board into two records and then draws from them;
 * IsRequiredItem and AreAllRequirementsOnStepCompleted later read the step that is in force.
 * Stage, step, score and state may be missing, and then read as none, 0 or Inactive, so these can
 * be asked outside a run. Only the best score is kept in persistent storage, separately for each
 * map.
 */
#include "game/modes/jumble/jumble_service.h"

#include <algorithm>
#include <iterator>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "engine/canvas/interface.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/placement_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/level_generator_jumble.h"
#include "ui/views/view_records.h"

namespace JumbleService {
namespace {

const Logger logger{"Jumble"};

std::int64_t UnixNow() { return static_cast<std::int64_t>(UnixSeconds(The<Clock>().UtcNow())); }
std::int64_t GetSecondsSince(std::int64_t unixTimeSeconds) { return UnixNow() - unixTimeSeconds; }

// The map id is part of the key, so a change to this format or to an id loses sight of the records
// already saved.
Persistent<int> HighScore(std::string_view mapId) {
    return Persistent<int>(fmt::format("Game.Trovara.Jumble.Map.{}.HighScore", mapId));
}

// Without a stage this is false even for index 0, and the first test keeps the empty optional from
// being read.
bool HasReachedStage(int index) { return HasCurrentStage() && *TryGetCurrentStageIndex() >= index; }

// Must run before a draw, which sees only these two records and not the board itself.
void CountWhatIsOnBoard() {
    std::map<std::string, int> categories;
    for (const GameEntity item : Game().Group(UncollectedJumbleItemsWithCategoriesMatcher)) {
        // An item counts once in each of its categories, so the amounts can add up to more than
        // the number of items.
        for (const std::string& category : item.Get<JumbleItemCategory>().ListOfCategories) ++categories[category];
    }
    logger.Debug("[Jumble] Generated category on Map count {}", categories.size());
    Game().Replace(JumbleAvailableCategoriesOnMap{std::move(categories)});

    std::vector<std::string> names;
    for (const GameEntity item : Game().Group(UncollectedJumbleItemsWithItemNameMatcher)) {
        names.push_back(item.Get<JumbleItemUniqueName>().Value);
    }
    logger.Debug("[Jumble] Generated item names on Map count {}", names.size());
    Game().Replace(JumbleAvailableItemNamesOnMap{std::move(names)});
}

// This and AvailableNames return references into the records, so they must not be kept across the
// next count.
const auto& AvailableCategories() { return Game().Get<JumbleAvailableCategoriesOnMap>().CategoryAndAmountOnMapPair; }
const auto& AvailableNames() { return Game().Get<JumbleAvailableItemNamesOnMap>().AvailableItemNames; }

int GetAmountOfCollectionRequirementForStep() {
    return HasReachedStage(Settings().JumbleTwoRequirementStageIndexUnlockThreshold) ? 2 : 1;
}

JumbleCollectionRequirementType GetCollectionRequirementType() {
    using enum JumbleCollectionRequirementType;
    // A kind with nothing on the board is ruled out first, whatever the stage, since a draw from
    // an empty list has no result.
    if (AvailableNames().empty()) return Category;
    if (AvailableCategories().empty()) return ItemName;
    if (!HasReachedStage(Settings().JumbleItemNameRequirementTypeStageIndexUnlockThreshold)) return Category;
    const int weight = Settings().JumbleCategoryWeightedChance;
    return The<RandomServices>().App.Int(weight + Settings().JumbleItemNameWeightedChance) <= weight ? Category
                                                                                                     : ItemName;
}

JumbleStageStepRequirement GetCategoryOrNameToFind(JumbleCollectionRequirementType type) {
    RandomService& random = The<RandomServices>().Game;
    if (type == JumbleCollectionRequirementType::ItemName) {
        // Names are listed once for each item, so one that stands on 3 of 10 items is drawn 3
        // times in 10.
        const std::string& name = random.Element(AvailableNames());
        logger.Debug("[Jumble] Random item name to find '{}', find 1/1", name);
        return {name, 1};
    }
    // Here each category has the same chance, however many items it has. The map is sorted, so the
    // same index on the same board gives the same category.
    const int index = random.Int(static_cast<int>(AvailableCategories().size()));
    const auto& [category, available] = *std::next(AvailableCategories().begin(), index);
    const int amount = GetCategoryAmountToFindOnRequirement(available);
    logger.Debug("[Jumble] Random category to find '{}', find {}/{}", category, amount, available);
    return {category, amount};
}

// The last draw stands even if it repeats a name, since the board may offer only one.
JumbleStageStepRequirement TryGetUniqueStepRequirement(JumbleCollectionRequirementType type,
                                                       const std::vector<JumbleStageStepRequirement>& others,
                                                       int tryCount) {
    // Draws at most tryCount + 1 times: starting from 10, the eleventh draw meets a count of 0 and
    // is returned whatever it is.
    for (;; --tryCount) {
        JumbleStageStepRequirement drawn = GetCategoryOrNameToFind(type);
        const auto same =
            std::ranges::find(others, drawn.CategoryOrItemName, &JumbleStageStepRequirement::CategoryOrItemName);
        if (tryCount < 1 || same == others.end()) return drawn;
    }
}

}  // namespace

const TrovaraJumbleConfig& Settings() { return Config<TrovaraJumbleConfig>(); }
bool IsJumbleEnabled() { return Settings().IsJumbleEnabled; }
bool IsPlayingJumbleMap() { return IsPlayerOnMapOfMode(GameMode::Jumble) && IsJumbleEnabled(); }

// Looks only into the first world on the jumble progression. The result is null if there is no
// such world or none of its maps has the configured mode.
const MapData* JumbleMap() {
    const std::vector<const WorldData*> worlds = WorldsOnProgression(ProgressionType::Jumble);
    if (worlds.empty()) return nullptr;
    for (const AssetRef<MapData>& map : worlds.front()->Maps) {
        if (map->GameMode.Get() == Settings().JumbleMode.Get()) return map.Get();
    }
    return nullptr;
}

JumbleStateType GetJumbleState() {
    const auto* state = Game().Find<JumbleGameState>();
    // Switching the mode off hides a state that is still stored, so a run in progress reads as
    // Inactive too.
    return state && IsJumbleEnabled() ? state->Value : JumbleStateType::Inactive;
}

bool IsSearching() {
    // The state alone is not enough, because the timer can be stopped while a step is in progress.
    return GetJumbleState() == JumbleStateType::StageStepInProgress && !Game().Has<LevelTimerStopped>();
}

std::optional<int> TryGetCurrentStageIndex() {
    const auto* stage = Game().Find<JumbleCurrentStage>();
    return stage ? std::optional(stage->CurrentStageIndex) : std::nullopt;
}

bool HasCurrentStage() { return TryGetCurrentStageIndex().has_value(); }

// Points into the record, so ask again after the step has been replaced or removed.
const JumbleCurrentStageStep* TryGetCurrentStageStep() { return Game().Find<JumbleCurrentStageStep>(); }

int CurrentScore() {
    const auto* score = Game().Find<JumbleScore>();
    return score ? score->CurrentScore : 0;
}

int GetRequiredCollectItemCountInThisStage() {
    const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
    // Counts requirements, not single items, and takes the current step as the pattern for the
    // whole stage: 2 requirements and 3 steps give 6, even if one of them asks for 4 items.
    return step ? static_cast<int>(step->StepRequirements.size()) * step->TotalAmountOfStepsOnStage : 0;
}

bool AreAllRequirementsOnStepCompleted() {
    const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
    if (!step) return false;
    // all_of is true for an empty list, so without this test a step that asks for nothing would
    // count as completed.
    if (step->StepRequirements.empty()) {
        logger.Error("[Jumble] requirements are null or empty");
        return false;
    }
    return std::ranges::all_of(step->StepRequirements, &JumbleStageStepRequirement::IsRequirementCompleted);
}

void LogCurrentStageStep() {
    const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
    if (!step) return;
    std::string items;
    for (const auto& [name, left] : step->StepRequirements) items += fmt::format("'{}': {}, ", name, left);
    logger.Debug("[Jumble] Total Steps: {}. Left: {}. Items: {}", step->TotalAmountOfStepsOnStage,
                 step->LeftStepsToCompleteStage, items);
}

std::vector<JumbleStageStepRequirement> GetStepRequirements() {
    CountWhatIsOnBoard();
    std::vector<JumbleStageStepRequirement> requirements;
    while (std::ssize(requirements) < GetAmountOfCollectionRequirementForStep()) {
        // The kind is chosen anew for each requirement, so one step can ask for a category and a
        // name. Those already drawn are passed along so that the next one avoids them.
        requirements.push_back(TryGetUniqueStepRequirement(GetCollectionRequirementType(), requirements, 10));
        const auto& [name, amount] = requirements.back();
        logger.Debug("[Jumble] Item to find: '{}' amount {}", name, amount);
    }
    return requirements;
}

int GetCategoryAmountToFindOnRequirement(int available) {
    const std::optional<int> stage = TryGetCurrentStageIndex();
    const auto& rows = Settings().JumbleCategoryDifficultyAtStage;
    // Without a stage or a difficulty table the least possible amount is asked for.
    if (!stage || rows.empty()) return 1;
    // A row holds up to and including its StageIndex, and the last row also serves later stages.
    // With rows for 2 and 5, stage 3 takes the row for 5 and so does stage 9. The rows must be in
    // ascending order.
    const auto row = std::ranges::find_if(rows, [&](const auto& each) { return each.StageIndex >= *stage; });
    const float share = (row == rows.end() ? rows.back() : *row).IdealNormalizedAmountToCollect;
    // Rounds down but asks for at least one: a share of 0.3 gives 2 of 7 items, and 0.1 gives 0,
    // which is raised to 1. The amount available must be at least 1, as clamp needs a valid range;
    // counted categories meet this.
    const int amount = std::clamp(static_cast<int>(share * static_cast<float>(available)), 1, available);
    logger.Debug("[Jumble] At stage {} % is {}, Max amount {} used amount {}", *stage, share * 100, available, amount);
    return amount;
}

std::vector<std::string> GetCollectableItemCategoriesAndItemName(GameEntity item) {
    std::vector<std::string> tags;
    if (const auto* categories = item.Find<JumbleItemCategory>()) tags = categories->ListOfCategories;
    // The name goes in front of the categories, so a caller that takes the first tag gets the most
    // specific one.
    if (const auto* name = item.Find<JumbleItemUniqueName>()) tags.insert(tags.begin(), name->Value);
    return tags;
}

bool IsRequiredItem(GameEntity item) {
    const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
    if (!step) {
        const ItemId* id = item.Find<ItemId>();
        logger.Error("Attempting collection without jumble step requirement on item {}", id ? id->Value : "'NO-ID'");
        return false;
    }
    const std::vector<std::string> tags = GetCollectableItemCategoriesAndItemName(item);
    return std::ranges::any_of(step->StepRequirements, [&](const JumbleStageStepRequirement& requirement) {
        // A completed requirement no longer matches. Once the last item asked for in a category
        // has been found, another of that category is a wrong tap unless a second open requirement
        // fits it.
        return !requirement.IsRequirementCompleted() && std::ranges::count(tags, requirement.CategoryOrItemName) > 0;
    });
}

// Uses the same measure as for freshly packed items, so both can be compared. The item must have
// its data, a position and a scale.
Rect BoundsOnBoard(GameEntity item) {
    return JumbleItemBounds(*item.Get<ItemDataRecord>().Value, item.Get<Position3>().Value.XY(),
                            item.Get<ScaleMultiplier>().Value);
}

std::string TextKeyOfTag(std::string_view categoryOrItemName) {
    // Categories and item names share one key pattern, so a category and an item with the same tag
    // also share their text.
    return fmt::format("Trovara.Objects.Jumble.{}.Name", categoryOrItemName);
}

void AddTimeToLevelTimer(int seconds) {
    const float most = static_cast<float>(Settings().JumbleInitialTimer);
    // Negative seconds are a penalty. With a limit of 60, a timer at 50 goes to 60 for +20 and to
    // 0 for -60. A timer already above the limit is cut back to it, even when 0 seconds are added.
    const float timer = std::max(std::min(Game().Get<LevelTimer>().Value + static_cast<float>(seconds), most), 0.0f);
    Game().Replace(LevelTimer{timer});
    logger.Debug("[Jumble] Add Seconds: {}. [Jumble] New Timer: {}. ", seconds, timer);
}

int GetSecondsToAddOnStageComplete(int stageIndex) {
    const std::vector<int>& bonus = Settings().JumbleBonusTimerAtNewStageProgression;
    // Stages beyond the list get its last entry: with 10, 8 and 5, stage 1 gives 8 and stage 7
    // gives 5.
    return bonus.empty() ? 0 : bonus[std::clamp(stageIndex, 0, static_cast<int>(bonus.size()) - 1)];
}

int GetJumbleStarsBasedOnScore(int score) {
    const std::vector<int>& thresholds = Settings().JumbleStarRewardScores;
    int stars = 0;
    for (int i = 0; i < std::ssize(thresholds); ++i) {
        // The last threshold reached decides, so the list must ascend: with 100, 200 and 300, a
        // score of 250 gives 2 stars.
        if (score >= thresholds[i]) stars = i + 1;
    }
    return stars;
}

float BetterThanPercent(int score) {
    // Answered before the curve is asked, because the curve need not start at 0.
    if (score == 0) return 0;
    const float share = static_cast<float>(score - Settings().MinScoreForMinPercentage) /
                        static_cast<float>(Settings().MaxScoreForMaxPercentage);
    return Settings().BetterThanXPercentCurve(std::clamp(share, 0.0f, 1.0f));
}

int GetJumbleHighScore(std::string_view mapId) { return HighScore(mapId).Get(); }

void SaveJumbleHighScore(std::string_view mapId, int score) {
    // A lower score leaves the record alone, so this can be called at any point of a run.
    if (score >= GetJumbleHighScore(mapId)) HighScore(mapId).Set(score);
}

bool ShouldShowInterstitial() {
    const int interval = Settings().JumbleInterstitialTimeInterval;
    // An interval of 0 turns these breaks off altogether.
    if (!IsJumbleEnabled() || interval == 0) return false;
    const auto* last = Game().Find<JumbleLastInterstitialShownTime>();
    // The time ends with its map, so a new run has none and may show one at once unless
    // RestartInterstitialInterval has been called. If the clock was set back, the difference is
    // negative and a positive interval counts as not yet over.
    return !last || GetSecondsSince(last->Value) >= interval;
}

void RestartInterstitialInterval() { Game().Replace(JumbleLastInterstitialShownTime{UnixNow()}); }

// The first question, which the map's loading asks, decides it for the run.
Vec2 BoardSize() {
    // The record ends with the map, so the next run decides again from the screen as it is then.
    if (const auto* size = Game().Find<JumbleBoardSize>()) return size->Value;
    const Vec2 upright = Settings().JumbleBoardSize;
    // The setting describes an upright board; in landscape 8 by 12 becomes 12 by 8.
    const Vec2 size = The<Interface>().IsLandscape() ? Vec2{upright.Y, upright.X} : upright;
    Game().Replace(JumbleBoardSize{size});
    return size;
}

// Checks one condition after another and logs the first that fails. The order matters: the mode
// must be known before its generator is read, and the area must exist before its data is asked
// for.
std::optional<Board> CanCreateJumbleItemsOnMap() {
    const auto refuse = [](std::string_view why) {
        logger.Error("[Jumble] {}", why);
        return std::nullopt;
    };
    const GameModeData* mode = GetCurrentMode();
    if (!mode) return refuse("Not playing a map");
    if (!Game().Has<MapItemsData>()) return refuse("Has no map items data");
    const GameEntity area = Game().Group(AreaMatcher).First();
    if (!area) return refuse("Expecting at least one area on Jumble");
    if (!area.Has<AreaDataRecord>()) return refuse("Area has no area data component");
    // The cast gives null for a generator of another class, which is then refused like a missing
    // one. The generator still belongs to the mode's data, and the board only refers to it.
    const auto* generator =
        mode->CustomLevelGenerator ? dynamic_cast<const LevelGeneratorJumble*>(&*mode->CustomLevelGenerator) : nullptr;
    if (!generator) return refuse("Level generator is null or is not LevelGeneratorJumble");
    return Board{area, generator};
}

}  // namespace JumbleService
