// The progress chest, which fills as items are found. It has a series of milestones, and rests after the last.
#pragma once

#include <vector>

#include "base/core/clock.h"
#include "ecs/feature.h"
#include "game/economy/chests/chest_reward_data.h"

class AssetFiles;
class Problems;
class Registry;

struct ProgressChestMilestone {
    int ItemsToCollect = 0;  // counted from the previous milestone
    ChestRewardData Chest;
};
struct ProgressChestData {
    std::vector<ProgressChestMilestone> Milestones;
    TimeSpan CooldownDuration{};  // the rest after the last milestone
};

// The numbers are saved.
enum class ProgressChestState { Available, Completed, Cooldown };

struct ProgressChestFeatureUnlocked {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProgressChestFeatureUnlocked", .Unique = true};
};
struct ProgressChestStateRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "ProgressChestState",
                                  .Unique = true,
                                  .Events = {{On::Added, 162}, {On::Removed, 163}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.ProgressChestState";
    ProgressChestState Value = ProgressChestState::Available;
};
// The milestone that is being filled.
struct ProgressChestIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProgressChestIndex", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.ProgressChestIndex";
    int Value = 0;
};
struct ProgressChestProgress {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ProgressChestProgress", .Unique = true, .Events = {{On::Added, 161}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.ProgressChestProgress";
    int Value = 0;
};
struct ProgressChestTarget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProgressChestTarget", .Unique = true};
    int Value = 0;
};
// When the last chest was claimed, in UTC.
struct ProgressChestCollectDateTime {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProgressChestCollectDateTime", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.ProgressChestCollectDateTime";
    DateTime Value;
};
// How many chests have opened by themselves.
struct ProgressChestPopupsOpenedWhenReady {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProgressChestPopupsOpenedWhenReady", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.ProgressChestPopupsOpenedWhenReady";
    int Value = 0;
};

ProgressChestState CurrentChestState();
const ChestRewardData& CurrentChestRewards();
TimeSpan ChestRestLeft();  // zero unless it rests

void AddChestProgress(int finds);  // does nothing while the chest is full or rests
void SkipChestRest();
void OpenProgressChest();  // opens its popup, if the chest is full
// Moves on to the next milestone. Call it together with the grant, so that both are in one save.
void ConsumeProgressChest();

// Whether opening the chest costs a rewarded video, as ProgressChestClaimRvVersion decides.
bool IsChestOpenedWithVideo();

class ProgressChestFeature : public Feature {
public:
    ProgressChestFeature();
};

void RegisterProgressChest(Registry& registry);
void CheckProgressChests(const AssetFiles& assets, Problems& problems);

template <class F>
void Fields(F& f, ProgressChestMilestone& m) {
    f("ItemsToCollect", m.ItemsToCollect);
    f("Chest", m.Chest);
}
template <class F>
void Fields(F& f, ProgressChestData& d) {
    f("Milestones", d.Milestones);
    f("CooldownDuration", d.CooldownDuration);
}
