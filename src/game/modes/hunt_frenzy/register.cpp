/*
 * Plugs the hunt frenzy into the game at startup: its quest assets, its configuration, the view of
 * its items, its UI views, a tap command and a printout of the current state. The printout gathers
 * the live records of the game and the saved chest debt into one flat line of JSON. A separate
 * check goes through the loaded configuration and reports what the rest of the mode relies on but
 * the data doesn't provide.
 */
#include "game/modes/hunt_frenzy/register.h"

#include <set>

#include "app/startup/registry.h"
#include "base/records/json.h"
#include "game/map/taps/tap_item_command.h"
#include "game/modes/hunt_frenzy/frenzy_item_view.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_service.h"

namespace {

using namespace HuntFrenzyService;

// Holds one printout. Empty strings and zeros mean that there is nothing to report; Stage counts
// from 1, so 0 stands for no stage.
struct FrenzyLine {
    std::string State, Quest, LastResult, ChestOwed;
    int FindsToNext = 0, Stage = 0, Found = 0, Goal = 0, Seconds = 0;
};
// Names each member for the JSON writer. A member added to FrenzyLine must be added here too, or
// it won't be printed.
template <class F>
void Fields(F& f, FrenzyLine& l) {
    f("state", l.State);
    f("findsToNext", l.FindsToNext);
    f("quest", l.Quest);
    f("stage", l.Stage);
    f("found", l.Found);
    f("goal", l.Goal);
    f("seconds", l.Seconds);
    f("lastResult", l.LastResult);
    f("chestOwed", l.ChestOwed);
}

// Fills in only what exists at the moment, so it can be called in any state of the mode.
std::string PrintFrenzy() {
    GameContext& game = Game();
    FrenzyLine line{.State = std::string(NameOf(GetHuntFrenzyState())), .ChestOwed = saved::frenzy::ChestOwed.Get()};
    if (const auto* left = game.Find<HuntFrenzyCollectAmountLeftToNextEvent>()) line.FindsToNext = left->Value;
    if (const auto* time = game.Find<HuntFrenzyActiveEventTimerCountdown>())
        line.Seconds = static_cast<int>(time->Value);
    if (const auto* last = TryGetLatestEventResult()) line.LastResult = NameOf(last->Result);
    // Progress belongs to a stage, current or last completed, so the stage's data is read only
    // when there is progress. The first stage of a quest has index 0 and is printed as 1.
    if (const auto* progress = TryGetLastCompletedOrCurrentEventEntity().Find<HuntFrenzyEventProgress>()) {
        const HuntFrenzyEventData& event = *TryGetCurrentOrLatestCompletedHuntFrenzyEvent();
        line.Quest = event.QuestData->ID;
        line.Stage = event.QuestData->TryGetIndexOf(event) + 1;
        line.Found = progress->CollectedAmount;
        line.Goal = progress->TotalAmountToCollect;
    }
    return WriteJson(line);
}

}  // namespace

void RegisterHuntFrenzy(Registry& registry) {
    registry.AddAsset<HuntFrenzyQuestData>("frenzy-quests");
    registry.AddConfig<TrovaraHuntFrenzyConfig>("TrovaraHuntFrenzy");
    registry.AddThing<CollectableHuntFrenzyItemView>("CollectableHuntFrenzyItemView");
    AddHuntFrenzyViews(registry);
    // The command applies to things that carry the hunt frenzy's item component.
    AddTapCommand(registry, "frenzy-item", [](GameEntity thing) { return thing.Has<HuntFrenzyCollectableItem>(); });
    registry.AddPrint("frenzy", PrintFrenzy);
}

// Collects the problems instead of stopping at the first, so one run shows them all. It reads the
// settings, so the configuration must be loaded before.
void CheckHuntFrenzy(const std::string& configFile, Problems& problems) {
    const TrovaraHuntFrenzyConfig& config = Settings();
    if (config.HuntFrenzyQuests.empty()) problems.Add(configFile, 0, "HuntFrenzyQuests is empty");
    if (config.HuntFrenzyQuestRewards.empty()) problems.Add(configFile, 0, "HuntFrenzyQuestRewards is empty");
    if (!config.ChestDisplayData) problems.Add(configFile, 0, "ChestDisplayData is missing");
    for (const HuntFrenzyQuestReward& table : config.HuntFrenzyQuestRewards) {
        if (table.HuntFrenzyQuestRewards.empty())
            problems.Add(configFile, 0, "a table of HuntFrenzyQuestRewards is empty");
        for (const ProductRewardRandomWeighted& line : table.HuntFrenzyQuestRewards) {
            // An amount is drawn by weight, which needs at least one entry to draw from.
            if (!line.WeightedRandomAmounts.RandomWeightedChances.empty()) continue;
            problems.Add(configFile, 0, "the reward '{}' has no RandomWeightedChances", line.RewardData.Key);
        }
    }
    // Shared by all quests, so a stage ID must be unique across quests and not just within its
    // own.
    std::set<std::string> ids;
    for (const AssetRef<HuntFrenzyQuestData>& quest : config.HuntFrenzyQuests) {
        if (!quest.Get()) continue;  // reported as a broken reference
        const std::size_t stages = quest->EventsData.size();
        // The tutorial popup reads the quest's first stage without checking that there is one.
        if (stages == 0) problems.Add(configFile, 0, "EventsData of the quest '{}' is empty", quest.Key);
        // Both lists must cover every stage. With 5 easy steps and 3 hard ones the limit is 3, so
        // a quest of 4 stages is reported.
        if (stages > std::min(config.EventConfigurationStepsEasy.size(), config.EventConfigurationStepsHard.size())) {
            problems.Add(configFile, 0, "EventConfigurationStepsEasy or ...Hard is too short for the quest '{}'",
                         quest.Key);
        }
        for (const HuntFrenzyEventData& event : quest->EventsData) {
            if (!ids.insert(event.ID).second) problems.Add(configFile, 0, "two stages have the ID '{}'", event.ID);
            // Stage numbers are looked up through the stage's own quest, so a wrong one would give
            // a wrong number, and views read the item's icon without a check.
            if (event.QuestData != quest || !event.ItemData) {
                problems.Add(configFile, 0, "the stage '{}' must name its own quest and an item", event.ID);
            }
        }
    }
}
