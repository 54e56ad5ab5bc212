/*
 * Connects the jumble to the rest of the game and checks its content. RegisterJumble hands the
 * registry the map records, settings, level generator, hint behaviour, views, a JSON print and a
 * debug page. The hint, the print and the debug commands keep no state of their own: they read the
 * run through JumbleService, and the commands act by setting components. CheckJumble works on
 * content that is already loaded, first the settings and then the items of each map, and gathers
 * what it finds in Problems instead of stopping at the first one.
 */
#include "game/modes/jumble/register.h"

#include <algorithm>

#include "app/assets/assets.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/canvas/checker.h"
#include "engine/canvas/language/texts.h"
#include "engine/scene/camera.h"
#include "game/boosters/magnifying_glass/magnifying_glass.h"
#include "game/map/camera/camera_service.h"
#include "game/map/level_timer_records.h"
#include "game/map/nearest_items.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/jumble_views.h"
#include "game/modes/jumble/level_generator_jumble.h"
#include "ui/views/create_view.h"

using namespace JumbleService;
using namespace JumbleKeyedAssetsCatalog;

// What the items of a map may be asked for by. An empty list allows everything.
struct JumbleMapData {
    AssetRef<MapData> Map;
    std::vector<std::string> JumbleCategories, JumbleSingleItemNames;
};
template <class F>
void Fields(F& f, JumbleMapData& m) {
    f("Map", m.Map);
    f("JumbleCategories", m.JumbleCategories);
    f("JumbleSingleItemNames", m.JumbleSingleItemNames);
}

namespace {

const Logger logger{"Jumble"};

// The filter does the work here: it passes required items that are not yet a hint target, so a
// second hint while the first still stands goes to another item. IsSearching is part of the
// filter, so between steps or after the time has run out nothing passes and the result is an empty
// entity.
class JumbleMagnifyingGlassBehavior : public BaseMagnifyingGlassBehavior {
    GameEntity FindHintTargetEntity() const override {
        const auto isWanted = [](GameEntity item) {
            return IsSearching() && !item.Has<HintTarget>() && IsRequiredItem(item);
        };
        // Distance is measured from the position of the camera's owner, so the hint depends on
        // where the player is looking.
        const std::vector<GameEntity> nearest = GetNearestCollectables(
            MapCamera().Owner().WorldPosition(), {.Filter = isWanted}, UncollectedJumbleItemsMatcher);
        if (!nearest.empty()) return nearest.front();
        logger.Info("[Jumble] No item left to hint at.");
        return {};
    }
};

// The behaviour has no data, so there is nothing to visit.
template <class F>
void Fields(F&, JumbleMagnifyingGlassBehavior&) {}

// --- print jumble

struct RequirementLine {
    std::string Name;
    int Left = 0;
};
// PrintJumble fills this and RequirementLine by position, so the order of the members must match
// the braces there. X and Y are the lower left corner, not the centre.
struct ItemLine {
    std::string Id;
    std::vector<std::string> Tags;
    float X = 0, Y = 0, Width = 0, Height = 0;
};
// The defaults are what gets printed when a part of the run is missing: without a step there are
// no requirements and both step counts are 0.
struct JumbleLine {
    std::string State;
    int Stage = 0, StepsLeft = 0, Steps = 0;
    std::vector<RequirementLine> Requirements;
    int Score = 0, Best = 0;
    float Seconds = 0;
    std::vector<ItemLine> Items;
};

template <class F>
void Fields(F& f, RequirementLine& r) {
    f("name", r.Name);
    f("left", r.Left);
}
template <class F>
void Fields(F& f, ItemLine& i) {
    f("id", i.Id);
    f("tags", i.Tags);
    f("x", i.X);
    f("y", i.Y);
    f("width", i.Width);
    f("height", i.Height);
}
// The strings, not the member names, become the keys of the output, so whoever reads the print
// depends on them.
template <class F>
void Fields(F& f, JumbleLine& j) {
    f("state", j.State);
    f("stage", j.Stage);
    f("stepsLeft", j.StepsLeft);
    f("steps", j.Steps);
    f("requirements", j.Requirements);
    f("score", j.Score);
    f("best", j.Best);
    f("seconds", j.Seconds);
    f("items", j.Items);
}

std::string PrintJumble() {
    const GameContext& game = Game();
    JumbleLine line;
    line.State = NameOf(GetJumbleState());
    // A missing stage prints as -1, which keeps it apart from index 0.
    line.Stage = TryGetCurrentStageIndex().value_or(-1);
    line.Score = CurrentScore();
    // The best score is that of the home card's map, whether or not a jumble is being played.
    if (const MapData* map = JumbleMap()) line.Best = GetJumbleHighScore(map->Id);
    // Both conditions are needed: the timer may be absent, and in another mode its value would not
    // be the jumble's.
    if (IsPlayingJumbleMap() && game.Has<LevelTimer>()) line.Seconds = game.Get<LevelTimer>().Value;
    if (const JumbleCurrentStageStep* step = TryGetCurrentStageStep()) {
        line.StepsLeft = step->LeftStepsToCompleteStage;
        line.Steps = step->TotalAmountOfStepsOnStage;
        for (const auto& [name, left] : step->StepRequirements) line.Requirements.push_back({name, left});
    }
    for (const GameEntity item : game.Group(UncollectedJumbleItemsMatcher)) {
        // These bounds ignore what the item's view is doing, so an animation does not change the
        // printed numbers.
        const Rect bounds = BoundsOnBoard(item);
        line.Items.push_back({item.Get<ItemId>().Value, GetCollectableItemCategoriesAndItemName(item), bounds.Min.X,
                              bounds.Min.Y, bounds.Width(), bounds.Height()});
    }
    return WriteJson(line);
}

// --- debug options

void SetJumbleTimerTo3Seconds() {
    // The log call returns nothing, so returning it reports the error and leaves in one statement.
    if (!IsPlayingJumbleMap()) return logger.Error("[Jumble] Can not change jumble timer in this mode");
    Game().Replace(LevelTimer{3});
}

void CollectOneJumbleStageItem() {
    if (!IsPlayingJumbleMap()) return logger.Error("[Jumble] Can not collect item outside of Jumble Mode!");
    const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
    if (!step) return logger.Error("[Jumble] Can not find any stage step data!");
    GameEntity candidate;
    const std::vector<GameEntity> items = GetUncollectedCollectables(UncollectedJumbleItemsMatcher);
    for (const JumbleStageStepRequirement& requirement : step->StepRequirements) {
        if (requirement.IsRequirementCompleted()) continue;
        const auto match = std::ranges::find_if(items, [&](GameEntity item) {
            return std::ranges::count(GetCollectableItemCategoriesAndItemName(item), requirement.CategoryOrItemName) >
                   0;
        });
        candidate = match == items.end() ? GameEntity() : *match;
    }
    if (!candidate) return logger.Error("[Jumble] Can not find item to collect!");
    // Nothing is collected here. The item is only marked as clicked, and the code that reacts to
    // this component does the rest.
    candidate.Set<CollectableClicked>(true);
}

void ShowJumbleAnnouncementPopup() { CreateGamePopup(JumbleSurfacingPopupRef); }

// Without a game context the page is empty, so no command can be run while there is no game to act
// on.
DebugPage JumbleCheats() {
    if (!Maybe<GameContext>()) return {};
    return {"Jumble",
            {
                {.Name = "SetJumbleTimerTo3Seconds", .Run = SetJumbleTimerTo3Seconds},
                {.Name = "CollectOneJumbleStageItem", .Run = CollectOneJumbleStageItem},
                {.Name = "ShowJumbleAnnouncementPopup", .Run = ShowJumbleAnnouncementPopup, .ClosesPanel = true},
            }};
}

// --- the content check

void CheckConfig(const std::string& file, Problems& problems) {
    // The rules are tested on the loaded settings. The file's text serves only to find the line to
    // report, so an unreadable file still gets its problems listed.
    const TrovaraJumbleConfig& config = Settings();
    const std::string text = ReadFile(file).value_or("");
    // The field's name is also what LineOf searches for, so it must be spelled as in the file.
    const auto require = [&](bool holds, std::string_view field, std::string_view demand) {
        if (!holds) problems.Add(file, LineOf(text, {field}), "{}: {}", field, demand);
    };
    require(JumbleMap() && JumbleMap()->ItemsRef.Get(), "JumbleMode",
            "the progression Jumble has no map of this mode with items");
    // The generator multiplies world units by this value to get packing pixels and divides by it
    // to get back. At 100, a side of 1.5 units is 150 pixels; at 0, the way back would divide by
    // zero.
    require(config.JumblePixelSizeReference > 0, "JumblePixelSizeReference", "must be positive");
    // The generator passes both to std::clamp, which is undefined when the lower limit exceeds the
    // upper. Equal limits are allowed.
    require(config.JumbleItemMinRectSize <= config.JumbleItemMaxRectSize, "JumbleItemMinRectSize",
            "exceeds JumbleItemMaxRectSize");
    require(!config.JumbleBonusTimerAtNewStageProgression.empty(), "JumbleBonusTimerAtNewStageProgression", "is empty");
    require(!config.BetterThanXPercentCurve.Keys.empty(), "BetterThanXPercentCurve", "is empty");
    require(config.MaxScoreForMaxPercentage > 0, "MaxScoreForMaxPercentage", "must be positive");
    const auto& difficulty = config.JumbleCategoryDifficultyAtStage;
    // The projection compares the rows by StageIndex alone. Equal neighbours pass: 0, 3, 3 is
    // accepted, 0, 5, 3 is not.
    require(!difficulty.empty() && std::ranges::is_sorted(difficulty, {}, &JumbleCategoryDifficultyAtStage::StageIndex),
            "JumbleCategoryDifficultyAtStage", "needs at least one row, in ascending StageIndex");
    const std::vector<int>& stars = config.JumbleStarRewardScores;
    require(!stars.empty() && stars.size() <= 3 && std::ranges::is_sorted(stars), "JumbleStarRewardScores",
            "needs one to three ascending scores");
}

bool Allows(const std::vector<std::string>& tags, const std::string& tag) {
    return tags.empty() || std::ranges::count(tags, tag) > 0;
}

// An item is checked against one map. The tags are a copy, because the single name joins them only
// after the categories have been compared with the map's; from there on both kinds need a text.
void CheckItem(const AssetFiles::Record& record, const ItemData& item, const JumbleMapData& map,
               const std::vector<CheckedLanguage>& languages, Problems& problems) {
    // The file is read again for each problem, so an item without problems costs no reading.
    const auto tell = [&](const std::string& what) {
        const std::string file(record.File);
        problems.Add(file, LineOf(ReadFile(file).value_or(""), {record.Key}), "{}: {}", record.Key, what);
    };
    std::vector<std::string> tags = item.JumbleCategories;
    for (const std::string& category : tags) {
        if (!Allows(map.JumbleCategories, category)) tell(fmt::format("the map has no category '{}'", category));
    }
    if (const std::string& name = item.JumbleSingleItemName; !name.empty()) {
        if (!Allows(map.JumbleSingleItemNames, name)) tell(fmt::format("the map has no single item '{}'", name));
        tags.push_back(name);
    }
    // Requirements name a category or an item name, so an item with neither could not answer one.
    if (tags.empty()) tell("a jumble item needs a category or a name");
    if (!item.Icon) tell("a jumble item needs an Icon, which gives it its size");
    // Each missing pair of tag and language is its own problem: two categories and a name in three
    // languages make up to nine.
    for (const std::string& tag : tags) {
        for (const CheckedLanguage& language : languages) {
            if (!language.Texts->Find(TextKeyOfTag(tag)))
                tell(fmt::format("its tag has no text '{}' in {}", TextKeyOfTag(tag), language.Name));
        }
    }
}

}  // namespace

// CheckJumble later goes through the JumbleMapData records and the settings that are registered
// here, so this must run before content is loaded.
void RegisterJumble(Registry& registry) {
    registry.AddAsset<JumbleMapData>("jumble-maps");
    registry.AddConfig<TrovaraJumbleConfig>("TrovaraJumble");
    registry.AddChoice<LevelGeneratorJumble, LevelGenerator>();
    registry.AddChoice<JumbleMagnifyingGlassBehavior, IMagnifyingGlassBehavior>();
    AddJumbleBoardViews(registry);
    AddJumbleInterfaceViews(registry);
    registry.AddPrint("jumble", PrintJumble);
    registry.AddDebugPage(JumbleCheats);
}

void CheckJumble(const AssetFiles& assets, const std::string& file, const std::vector<CheckedLanguage>& languages,
                 Problems& problems) {
    CheckConfig(file, problems);
    for (const auto& [key, map] : Assets<JumbleMapData>()) {
        // A map without items is passed over here; CheckConfig reports the case for the home
        // card's map.
        if (!map.Map || !map.Map->ItemsRef.Get()) continue;
        const std::vector<const ItemData*> items = AllItems(*map.Map->ItemsRef);
        if (items.empty()) problems.Add(file, 0, "the item list '{}' of the jumble is empty", map.Map->ItemsRef.Key);
        assets.ForEach([&](const AssetFiles::Record& record) {
            // Records of all kinds come by, and the comparison by address picks those that are
            // items of this map. An item on the lists of two maps is checked once for each,
            // against that map's tags.
            const auto item = std::ranges::find(items, record.Value);
            if (item != items.end()) CheckItem(record, **item, map, languages, problems);
        });
    }
}
