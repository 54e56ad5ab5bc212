/*
 * Runs the level loop as systems that react to records. One takes the provider from the active
 * game, and another turns a StartLevel request into a level: it cleans up the old one, maps the
 * level number to a content level and has the provider create it. The game then sets LevelComplete
 * or LevelFailed, and the matching system stores the result, reports it and calls the provider.
 * Other systems time the level, report its start, update HighestLevel and hold back ads. The
 * provider must be set and initialised before the first start, because LevelCount comes from it.
 */
#include "level_loop/level_systems.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "app/config/config.h"
#include "app/systems/game_records.h"
#include "app/systems/game_switcher_service.h"
#include "app/systems/round_records.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "level_loop/level_config.h"
#include "level_loop/level_events.h"
#include "level_loop/level_provider.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "level_loop/level_user_data.h"
#include "services/ads/ad_service.h"
#include "services/no_ads/no_ads.h"
#include "services/purchases/iap_service.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_service.h"

static const Logger logger{"Levels"};

// The LevelProvider record must exist and hold a provider.
static ILevelProvider& Provider() { return *Game().Get<LevelProvider>().Value; }

static void UpdateLevelProvider(bool initializeProvider) {
    if (SetLevelProviderFromActiveGame() && initializeProvider) The<InputContext>().Create(InitializeLevelProvider{});
}

SwitchLevelProviderSystem::SwitchLevelProviderSystem()
    : Reactive(Added<ActiveGame>(), [](AppEntity) { UpdateLevelProvider(true); }) {}

// No initialise request is made here, because InitializeLevelProviderSystem::Initialise already
// calls the provider itself at startup. This has to run before it, so that it finds the record.
void SwitchLevelProviderSystem::Initialise() { UpdateLevelProvider(false); }

InitializeLevelProviderSystem::InitializeLevelProviderSystem()
    : Reactive(Added<InitializeLevelProvider>(), [this](std::span<const InputEntity>) { Initialise(); }) {}

void InitializeLevelProviderSystem::Initialise() {
    if (Game().Has<LevelProvider>()) Provider().Initialize();
}

void InitializeLevelProviderSystem::TearDown(GameContext& game) {
    if (game.Has<LevelProvider>()) Provider().CleanUp();
}

void GrantNoAdsSystem::Execute() {
    IapService* const store = Maybe<IapService>();
    if (!store) return;
    const auto grant = [](const IapItem& item, const PaidTransaction&) { GrantNoAds(item); };
    if (const IapItem* noAds = Config<IapConfig>().NoAds.Get()) store->GrantPaidTransactions(grant, noAds);
}

void LevelTimerSystem::Execute(GameContext& game, const Clock& clock) {
    if (!game.Has<CurrentLevelMetaData>() || !game.Has<CurrentLevel>() || LevelService::HasLevelEnded()) return;
    if (The<GameStateContext>().Has<Pause>() || The<AppContext>().Has<AsyncLoading>()) return;
    if (The<ModalService>().HasAnyModalUi()) return;

    float& duration = LevelService::MetaData().Duration;
    // Tells whether the duration lies in an odd interval. The answer flips at each multiple of
    // SaveInterval, so comparing it before and after the step finds the moment to save without a
    // second timer. With an interval of 5, a step from 4.99 to 5.01 saves, and so does one from
    // 9.99 to 10.01.
    const auto isOddInterval = [&duration] { return std::fmod(duration, 2.0f * SaveInterval) >= SaveInterval; };
    const bool wasOdd = isOddInterval();
    duration += clock.Delta();
    if (isOddInterval() != wasOdd) LevelService::SaveMetaData();
}

TrackLevelStartedSystem::TrackLevelStartedSystem()
    : Reactive(
          Removed<GameUiBlockers>() | Added<TrackLevelStart>(),
          [](GameEntity) {
              // The blockers may go before or after the flag is set, so both events trigger the
              // system and the filter checks both conditions.
              const GameContext& game = Game();
              return game.Has<TrackLevelStart>() && game.Get<GameUiBlockers>().Value.empty() && game.Has<LevelType>() &&
                     LevelService::IsNormalLevel();
          },
          [](std::span<const GameEntity>) {
              LevelTrackingExtension::TrackLevelStart(TrackedLevel::InPlay(), NormalLevelType);
              // Clearing the flag keeps a later removal of blockers from reporting the same start
              // again.
              Game().Set<TrackLevelStart>(false);
          }) {}

StartLevelSystem::StartLevelSystem()
    : Reactive(Added<StartLevel>(), [this](std::span<const GameEntity> requests) { Start(requests); }) {}

void StartLevelSystem::Initialise() {
    if (!LevelService::HasLevels()) {
        logger.Error("game '{}' has no levels", ActiveGameName());
    } else if (const auto* start = The<GameSwitcherService>().Parameter<GameSwitcherStartLevelParameter>()) {
        // The parameter counts levels from 1, so 5 requests level number 4, and 0 or less requests
        // level number 0.
        LevelService::StartLevel(std::max(start->Level, 1) - 1);
    } else {
        LevelService::StartCurrentLevel();
    }
}

void StartLevelSystem::Start(std::span<const GameEntity> requests) {
    // Requests are marked even when there are no levels to start, so IsStartPending does not stay
    // true because of them.
    for (const GameEntity request : requests) request.Set<Destroyed>(true);
    if (!LevelService::HasLevels()) return;

    GameContext& game = Game();
    LevelService::CleanUp();
    const int level = std::max(requests.back().Get<StartLevel>().Value, 0);
    // Comes after CleanUp, which clears this flag. With 10 levels, level number 10 is the first
    // repeat.
    game.Set<LevelReused>(level >= LevelService::LevelCount());
    // The metadata belongs to the level number, not to the content level, so a repeat of old
    // content starts with its own counts.
    LevelService::InitializeMetaData(level);
    CreateLevel(ConvertLevelIndex(level));
    TrackLevelStart();
    game.Replace(TotalLevels{game.Get<TotalLevels>().Value + 1});
}

int StartLevelSystem::RepeatingLevelCount() const { return LevelService::RepeatingLevelCount(); }
int StartLevelSystem::RemovedLowerLevels() const { return LevelService::RemovedLowerLevels(); }
// Only raises the flag; TrackLevelStartedSystem sends the report once the game UI is free.
void StartLevelSystem::TrackLevelStart() { Game().Set<::TrackLevelStart>(true); }

void StartLevelSystem::CreateLevel(int level) {
    // Both records are set before the provider is called, so its CreateLevel and OnLevelStart can
    // already read the level in play.
    Game().Replace(LevelType{std::string(NormalLevelType)});
    Game().Replace(CurrentLevel{level});
    Provider().CreateLevel(level);
    Provider().OnLevelStart(level);
}

// Level numbers within the content map to themselves. Later ones are split into a pass, counted
// from 1, and a position in it. With 10 levels of which 2 are removed, a pass has 8: level number
// 21 is repeat 11, which gives pass 2, position 3.
int StartLevelSystem::ConvertLevelIndex(int level) {
    const int repeat = level - LevelService::LevelCount();
    if (repeat < 0) return level;
    const int perPass = RepeatingLevelCount();
    return GetConvertedLevelIndex(repeat / perPass + 1, repeat % perPass);
}

int StartLevelSystem::GetConvertedLevelIndex(int timesCompleted, int currentRepeatedLevel) {
    std::vector<int>& order = shuffledLevelOrder[timesCompleted];
    // An empty order marks a pass that has not been shuffled yet; afterwards the stored order is
    // used again.
    if (order.empty()) order = GenerateShuffledLevelOrder(timesCompleted);
    return order.at(currentRepeatedLevel);
}

// Levels move only within their group, so a pass still goes from easy to hard. The pass is the seed, so a player who
// comes back to a level number finds the same level.
std::vector<int> StartLevelSystem::GenerateShuffledLevelOrder(int timesCompleted) const {
    const int count = RepeatingLevelCount(), groups = Config<LevelConfig>().ShuffleGroups;
    std::vector<int> order(count);
    // With 10 levels and 2 removed, the order starts as 2 to 9.
    std::iota(order.begin(), order.end(), RemovedLowerLevels());

    RandomService random(timesCompleted);
    // The division rounds down, so there can be more groups than configured: 11 levels in 3 groups
    // give size 3 and groups of 3, 3, 3 and 2. A size of 1 leaves the order unshuffled, which
    // happens when ShuffleGroups is 0 or less, or more than half of count.
    const int size = groups > 0 ? std::max(count / groups, 1) : 1;
    for (int first = 0; first < count; first += size) {
        // The last group may be short, and the span must not reach past the end of the order.
        std::span<int> group = std::span(order).subspan(first, std::min(size, count - first));
        Shuffle(group, random);
    }
    return order;
}

HighestLevelSystem::HighestLevelSystem()
    : Reactive(Added<CurrentLevel>(), [](GameEntity) {
          if (!LevelService::HasLevels() || !LevelService::IsNormalLevel()) return;
          const int completed = LevelService::CompletedLevels();
          const int highest = LevelService::HighestLevelAfter(LevelService::CurrentLevel(), completed);
          Game().Replace(HighestLevel{highest});
          // The property holds the level number counted from 1, not the HighestLevel record, so it
          // goes on growing while content repeats.
          The<Tracking>().SetAnalyticsUserProperty("highest_level", std::to_string(completed + 1));
      }) {}

LevelBlockAdsSystem::LevelBlockAdsSystem()
    : Reactive(Added<CompletedLevels>(), [this](GameEntity) {
          // With a minimum of 3, ads are blocked at 0 to 2 completed levels and unblocked at 3.
          // Stepping back to 2 blocks them again.
          if (LevelService::CompletedLevels() >= Config<LevelConfig>().MinLevelForAds) {
              The<AdService>().Unblock(this);
          } else {
              The<AdService>().Block(this);
          }
      }) {}

// The block is held under this system's address, so it has to be lifted before the system goes
// away.
void LevelBlockAdsSystem::TearDown(AdService& ads) { ads.Unblock(this); }

LevelFailedSystem::LevelFailedSystem() : Reactive(Added<LevelFailed>(), [this](GameEntity) { OnFailed(); }) {}

// The order matters: the failure is counted before the report so that the event includes it, and
// the duration is reset only afterwards so that the event still has the time of this attempt. The
// save then stores both changes.
void LevelFailedSystem::OnFailed() {
    ++LevelService::MetaData().Fails;
    Game().Replace(LevelEndResult{"fail"});
    TrackLevelFailed();
    LevelService::MetaData().Duration = 0;
    LevelService::SaveMetaData();
    Provider().OnLevelFailed(LevelService::CurrentLevel());
}

void LevelFailedSystem::TrackLevelFailed() {
    if (!LevelService::IsNormalLevel()) return;
    LevelTrackingExtension::TrackLevelFail(TrackedLevel::InPlay(), LevelService::MetaData());
}

LevelCompleteSystem::LevelCompleteSystem() : Reactive(Added<LevelComplete>(), [this](GameEntity) { OnComplete(); }) {}

// OpenDefaultCompletePopup reads this record without a check, so it must exist before the first
// level is completed.
void LevelCompleteSystem::Initialise(GameContext& game) {
    game.Replace(LevelCompletePopupDelay{Config<LevelConfig>().WinAnimationDuration});
}

// CompletedLevels is not raised here but in StartNextLevel, so during the reports it is still the
// number of the level just finished.
void LevelCompleteSystem::OnComplete() {
    const LevelMetaData data = LevelService::MetaData();
    LevelService::SaveMetaData();
    Game().Replace(LevelEndResult{data.Skipped ? "skip" : "complete"});
    if (LevelService::IsNormalLevel()) {
        TrackLevelComplete(data);
        TrackAllLevelsComplete();
    }
    Provider().OnLevelComplete(LevelService::CurrentLevel());
}

void LevelCompleteSystem::TrackLevelComplete(const LevelMetaData& data) {
    LevelTrackingExtension::TrackLevelComplete(TrackedLevel::InPlay(), data);
}

void LevelCompleteSystem::TrackAllLevelsComplete() {
    if (!LevelService::IsAtLevelCap()) return;
    const TrackedLevel level = TrackedLevel::InPlay();
    const int completed = LevelService::CompletedLevels(), count = LevelService::LevelCount();
    // Counts the levels finished since the last one of the first run. With 10 levels and 8 per
    // pass, level number 9 gives 0 and is reported, 12 gives 3 and is not, and 17 gives 8, the end
    // of the first repeat pass, and is reported.
    const int repeats = completed - (count - 1);
    if (level.Reused && (repeats < 0 || repeats % LevelService::RepeatingLevelCount() != 0)) return;
    LevelTrackingExtension::TrackAllLevelsCompleted(level, completed, count);
}
