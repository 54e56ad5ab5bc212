/*
 * Fills a chest with the items the player finds and leads it through its states: Available while
 * it fills, Completed when it is full, then Available again for the next milestone or Cooldown
 * after the last. The state lives in unique records of the game context, which the functions here
 * replace and save in one step. Finds and clock ticks arrive through reactive systems, while the
 * popup asks for the rewards and calls ConsumeProgressChest as it pays. Reading a milestone needs
 * a non-empty list, which HasChestData tells.
 */
#include "game/economy/chests/progress_chest.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "base/core/log.h"
#include "ecs/value_of.h"
#include "game/economy/rewards/reward_check.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/sessions/calm_moment.h"
#include "game/model/config/config_versions.h"
#include "game/model/config/progress_chest_config.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"ProgressChest"};

// Local time of the last claim. ConsumeProgressChest leaves it alone while no chest costs a video,
// so it can be missing although chests were opened.
const Persistent<DateTime> LastOpened{"Game.Trovara.LastDateChestOpenedKey"};

// Saves at once, because a claim must be in the same save as what it pays.
template <class Record>
void SetAndSave(Record record) {
    Game().Replace(record);
    SavedRecords<Record>::Save();
}

const std::vector<ProgressChestMilestone>& Milestones() { return CurrentProgressChest()->Milestones; }
bool HasChestData() { return CurrentProgressChest().Get() && !Milestones().empty(); }

// Remote values may switch to a shorter list at any time.
const ProgressChestMilestone& CurrentMilestone() {
    // An index of 4 on a list cut to 3 is written back as 0. The progress is kept, and counts
    // towards the first milestone from then on.
    const int index = ValueOf<ProgressChestIndex>();
    if (index >= 0 && index < std::ssize(Milestones())) return Milestones()[index];
    logger.Warn("there is no chest {}, so the first one follows", index);
    SetAndSave(ProgressChestIndex{0});
    return Milestones().front();
}

// The target is not saved, because it follows from the index and the config. Call this after
// either may have changed, and only with a non-empty list.
void UpdateTarget() { Game().Replace(ProgressChestTarget{CurrentMilestone().ItemsToCollect}); }

// Which chests cost a rewarded video. Remote values may have other numbers, which mean none.
enum class ClaimVideo { Never, AllButTheFirst, AllButTheFirstOfEachDay, Always };
ClaimVideo ClaimVideoVersion() {
    return static_cast<ClaimVideo>(Config<ProgressChestConfig>().ProgressChestClaimRvVersion);
}

// Decides both whether the button shows and whether finds count, so that finds do not fill a chest
// whose button is hidden.
bool IsChestInPlay() {
    const GameContext& game = Game();
    const GameModeData* mode = GetCurrentMode();
    return game.Has<ProgressChestFeatureUnlocked>() && !game.Has<PlayableTimeLimitedEvent>() && mode && mode->HasChest;
}

class InitializeProgressChestSystem {
public:
    void Initialise() {
        AddToSlot({.Slot = UiSlot::HudLeft, .Template = "ChestButton", .Order = 10, .IsShown = IsChestInPlay});
        The<UserData>().WhenLoaded(life, [] {
            SavedRecords<ProgressChestStateRecord, ProgressChestIndex, ProgressChestProgress,
                         ProgressChestCollectDateTime, ProgressChestPopupsOpenedWhenReady>::Restore();
            // Set even without chest data: PrintChest and ChestCheats take this record as the sign
            // that the others are there to read.
            Game().Replace(ProgressChestTarget{});
            if (!HasChestData()) return;
            // With 12 saved and only 10 needed now, AddChestProgress(0) caps the progress at 10
            // and completes the chest, without waiting for another find.
            UpdateTarget();
            // The chest may have become smaller than its saved progress.
            if (ValueOf<ProgressChestProgress>() >= ValueOf<ProgressChestTarget>()) AddChestProgress(0);
        });
    }

private:
    Scope life{"progress chest"};
};

struct UnlockProgressChestSystem : Reactive {
    UnlockProgressChestSystem()
        : Reactive(Added<TotalCollectedItemsInAllMaps>() | Added<MapWon>(), [](std::span<const GameEntity>) {
              const ProgressChestConfig& config = Config<ProgressChestConfig>();
              const bool isUnlocked =
                  TotalFinds() >= config.ProgressChestUnlockCollectableCountRequirement &&
                  CompletedWorldsCount(ProgressionType::Default) >= config.ProgressChestUnlockMapsCountRequirement &&
                  HasChestData();
              // Both triggers fire often, so the slots are refreshed only when the answer changes.
              // It can also change back, if the config raises a requirement.
              if (isUnlocked == Game().Has<ProgressChestFeatureUnlocked>()) return;
              Game().Set<ProgressChestFeatureUnlocked>(isUnlocked);
              RefreshUiSlots();
          }) {}
};

struct ProgressChestProgressSystem : Reactive {
    ProgressChestProgressSystem()
        : Reactive(Added<Collected>(), IsItemFind, [](std::span<const GameEntity> finds) {
              if (IsChestInPlay()) AddChestProgress(static_cast<int>(finds.size()));
          }) {}
};

struct ProgressChestRestSystem : Reactive {
    ProgressChestRestSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) {
              // ChestRestLeft is also zero for a chest that does not rest or has no data, so both
              // are ruled out before zero is taken as the end of the rest.
              if (CurrentChestState() != ProgressChestState::Cooldown || !HasChestData()) return;
              if (ChestRestLeft() == TimeSpan{}) SetAndSave(ProgressChestStateRecord{ProgressChestState::Available});
          }) {}
};

// Automatic openings are limited by a saved count, which OpenProgressChest raises. A configured
// count of 0 turns them off.
bool OpensByItself() {
    return CurrentChestState() == ProgressChestState::Completed && IsChestInPlay() &&
           ValueOf<ProgressChestPopupsOpenedWhenReady>() <
               Config<ProgressChestConfig>().ProgressChestOpenPopupWhenReadyChestsCount;
}

// A chest that is filled by a map's last find opens on the next map. One that the player leaves full is not offered
// again after each find, as an automatic popup would be.
struct OpenProgressChestWhenReadySystem : Reactive {
    OpenProgressChestWhenReadySystem()
        : Reactive(Added<ProgressChestStateRecord>() | Added<MapPopulated>(), [this](std::span<const GameEntity>) {
              constexpr double FlightSeconds = 1;  // lets the find reach its card first
              if (!OpensByItself() || waiting.IsRunning()) return;
              waiting = RunWhenCalm(FlightSeconds, [] {
                  // Asked again, because the chest may have been claimed or the mode changed
                  // during the wait.
                  if (OpensByItself()) OpenProgressChest();
              });
          }) {}

    // Kept so that a second trigger during the wait does not start another opening.
    Task<> waiting;
};

Faults FaultsOf(const ProgressChestData& data) {
    Faults faults;
    if (data.Milestones.empty()) faults.emplace_back("has no Milestones");
    for (const ProgressChestMilestone& milestone : data.Milestones) {
        // A target of 0 would complete the chest at the first call of AddChestProgress, since
        // min(0 + 1, 0) already equals the target.
        if (milestone.ItemsToCollect < 1) faults.emplace_back("ItemsToCollect must be at least 1");
        if (!milestone.Chest.ChestDisplayData) faults.emplace_back("a chest has no ChestDisplayData");
        CheckRewardLines(milestone.Chest.Rewards, faults);
    }
    return faults;
}

}  // namespace

ProgressChestState CurrentChestState() { return ValueOf<ProgressChestStateRecord>(); }

const ChestRewardData& CurrentChestRewards() { return CurrentMilestone().Chest; }

// Measures from the saved claim time: with a claim at 10:00 and a CooldownDuration of 4 hours, one
// hour is left at 13:00. The callback lets StartOfWait save a new start.
TimeSpan ChestRestLeft() {
    if (CurrentChestState() != ProgressChestState::Cooldown || !HasChestData()) return {};
    const DateTime began = StartOfWait(ValueOf<ProgressChestCollectDateTime>(),
                                       [](DateTime now) { SetAndSave(ProgressChestCollectDateTime{now}); });
    return TimeUntil(began + CurrentProgressChest()->CooldownDuration);
}

void AddChestProgress(int finds) {
    if (CurrentChestState() != ProgressChestState::Available || !HasChestData()) return;
    UpdateTarget();
    const int target = ValueOf<ProgressChestTarget>();
    // Finds beyond the target are dropped: 8 + 5 of 10 gives 10, and the next milestone starts
    // from 0.
    const int progress = std::min(ValueOf<ProgressChestProgress>() + finds, target);
    SetAndSave(ProgressChestProgress{progress});
    // Written after the progress. If the game stops between the two saves, the check at the next
    // start finds a full chest that is still Available and completes it.
    if (progress == target) SetAndSave(ProgressChestStateRecord{ProgressChestState::Completed});
}

// Dates the claim one day back, which ends a rest of up to 24 hours. The state itself changes in
// ProgressChestRestSystem, at the next change of DeviceTimeSeconds.
void SkipChestRest() { SetAndSave(ProgressChestCollectDateTime{DeviceTimeUtc() - std::chrono::days(1)}); }

void OpenProgressChest() {
    if (CurrentChestState() != ProgressChestState::Completed) return;
    // Must be asked before the count goes up. A press on the button uses up one of the automatic
    // openings too, while some are left.
    if (OpensByItself())
        SetAndSave(ProgressChestPopupsOpenedWhenReady{ValueOf<ProgressChestPopupsOpenedWhenReady>() + 1});
    CreateGamePopup("ProgressChestPopup");
}

// With three milestones, a claim at index 0 leads to 1 and Available, and a claim at index 2 wraps
// to 0 and Cooldown. It does not check the state, so call it once per grant.
void ConsumeProgressChest() {
    const int next = ValueOf<ProgressChestIndex>() + 1;
    const bool wasLast = next >= std::ssize(Milestones());
    if (ClaimVideoVersion() != ClaimVideo::Never) LastOpened.Set(The<Clock>().LocalNow());
    SetAndSave(ProgressChestIndex{wasLast ? 0 : next});
    SetAndSave(ProgressChestProgress{0});
    SetAndSave(ProgressChestCollectDateTime{DeviceTimeUtc()});
    // Written after the claim time, from which ChestRestLeft measures as soon as the state is
    // Cooldown.
    SetAndSave(ProgressChestStateRecord{wasLast ? ProgressChestState::Cooldown : ProgressChestState::Available});
    UpdateTarget();
}

// Reads only the config, the clock and LastOpened, so the answer holds across restarts until a
// claim or a new day changes it.
bool IsChestOpenedWithVideo() {
    const auto dayOf = [](DateTime time) { return std::chrono::floor<std::chrono::days>(time); };
    switch (ClaimVideoVersion()) {
        case ClaimVideo::AllButTheFirst:
            return LastOpened.Exists();
        case ClaimVideo::AllButTheFirstOfEachDay:
            // Compares calendar days, not 24 hours: after a claim at 23:00 the chest is free again
            // at midnight. With >= a clock that was set back to an earlier day still asks for the
            // video.
            return LastOpened.Exists() && dayOf(LastOpened.Get()) >= dayOf(The<Clock>().LocalNow());
        case ClaimVideo::Always:
            return true;
        default:
            return false;
    }
}

ProgressChestFeature::ProgressChestFeature() : Feature("ProgressChestFeature") {
    Add<InitializeProgressChestSystem>();
    Add<ProgressChestRestSystem>();
    Add<ProgressChestProgressSystem>();
    Add<UnlockProgressChestSystem>();  // after the progress: the find that unlocks the chest does not count for it
    Add<OpenProgressChestWhenReadySystem>();
}

void CheckProgressChests(const AssetFiles& assets, Problems& problems) { CheckEach(assets, problems, FaultsOf); }
