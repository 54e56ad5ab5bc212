/*
 * Keeps the rules and records of a duel: its players, stages, prize, maps and analytics. The
 * lobby's search clears the old match and creates opponents, and then a map is requested.
 * BeginStage sets the target and the waits, CountDownOpponents marks an opponent that has found
 * something, Score counts the find, and HasReachedTarget tells when the stage is over. StageLoser
 * and IsLastStage then decide how the match goes on. The state of a match lives in unique records
 * of the game context and in components on the player entities, while a few counts and the owed
 * prize are saved on the device.
 */
#include "game/modes/pvp/pvp_service.h"

#include <algorithm>
#include <tuple>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/tracking/tracking.h"
#include "base/containers/lists.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "ecs/value_of.h"
#include "game/economy/rewards/rewards.h"
#include "game/level/navigation/going_home.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_queries.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Pvp"};

const Persistent<int> TotalMatchesPlayed{"Game.Trovara.Pvp.TotalMatchesPlayed"};
const Persistent<std::string> ProgressionFunnel{"Game.Trovara.Pvp.ProgressionFunnel"};
const Persistent<int> TotalCupsEarned{"Game.Trovara.Pvp.TotalCupsEarned"};
const Persistent<bool> AnnouncementPopupShown{"Game.Trovara.Pvp.AnnouncementPopupShown"};
const Persistent<int> PrizeOwed{"Game.Trovara.Pvp.PrizeOwed"};  // its place in PossibleRewards

constexpr const char *LobbyScreen = "PvpLobbyScreen", *AvatarSelectionPopup = "PickYourAvatarUIHuntPvpPopup";

// Destroyed entities can still be in the context for a while, so the matchers below exclude them.
// This one does not need to, because it only serves to mark opponents as destroyed.
constexpr auto OpponentsMatcher = All<PvpPlayerAI>();
constexpr auto AllPlayersMatcher = All<PvpPlayerId>().None<Destroyed>();
constexpr auto NonEliminatedOpponentsMatcher = All<PvpPlayerAI>().None<PvpPlayerEliminatedAtStage, Destroyed>();
// The human is recognised by having an id without the AI mark, not by the text of the id.
constexpr auto PlayerMatcher = All<PvpPlayerId>().None<PvpPlayerAI, Destroyed>();

RandomService& Random() { return The<RandomServices>().Game; }

// The human and the opponents get the same components, so scoring, sorting and results treat them
// alike. What sets an opponent apart is added afterwards.
GameEntity CreatePvpPlayerEntity(std::string id, int order, PlayerProfile profile) {
    return Game().Create(PvpPlayerId{std::move(id)}, PvpPlayerOrder{order}, PvpPlayerProfileData{std::move(profile)},
                         PvpTotalCollectedItemCount{}, PvpCollectedItemCountInStage{});
}

// Compares the finds of this stage only: 3 against 1 gives a lead of 2 and
// CollectedMoreThanPlayer. The human's entity must exist, because its count is read here.
PlayerAIPlayStyleState GetPvpAIState(GameEntity opponent) {
    using enum PlayerAIPlayStyleState;
    const int lead = PvpService::FoundBy(opponent) - PvpService::FoundBy(PvpService::GetPlayerEntity());
    return lead > 0 ? CollectedMoreThanPlayer : lead < 0 ? CollectedLessThanPlayer : CollectedSameWithPlayer;
}

// The wait depends on the standing at this moment and is then fixed. If the player overtakes the
// opponent during the wait, only the next draw takes that into account.
void ResetPvpAIPlayerIdleSeconds(GameEntity opponent) {
    const float seconds = opponent.Get<PvpPlayerAIPlayStyle>().Value->GetRandomIdleSeconds(GetPvpAIState(opponent));
    opponent.Replace(PvpAIPlayerIdleSeconds{seconds});
    PvpService::LogPvp(fmt::format("Idle Seconds Changed for Player Id: {} : Idle Seconds : {}",
                                   opponent.Get<PvpPlayerId>().Value, seconds));
}

// "Play again" opens the lobby over the map of the last match, on which nothing is left to do.
void CancelDuelMatchmaking() {
    PvpService::DestroyOpponents();
    // ReturnFromMatch reads the remembered map and uses it up, so the record may be removed only
    // afterwards. The last line covers the case in which the lobby was not opened over a duel map.
    if (IsPlayerOnMapOfMode(GameMode::Pvp)) PvpService::ReturnFromMatch();
    Game().RemoveIfPresent<PvpLatestPlayedMapData>();
}

// The debug line repeats the parameters: "level_start -> progression: PVP level_id: 5 level: 2".
void Track(const std::string& event, FendralParameters parameters) {
    std::string line = event + " ->";
    for (const FendralParameter& each : parameters) line += fmt::format(" {}: {}", each.Name, each.ValueText());
    The<Tracking>().TrackEvent(std::move(line), event, std::move(parameters));
}

// The level_id is the number of matches played and the level is the stage within the match, which
// is 0 when no stage is active.
FendralParameters StageParameters() {
    return {{"progression", "PVP"},
            {"level_id", PvpService::GetTotalMatchesPlayed()},
            {"level", PvpService::Stage().StageIndex}};
}

}  // namespace

// Despite its name, the list is searched for any standing, so it needs an entry for each of the
// three. A missing one is a configuration error and fails. The result is a whole number of
// seconds.
float PvpAIPlayStyleData::GetRandomIdleSeconds(PlayerAIPlayStyleState standing) const {
    const auto entry = std::ranges::find(SecondsWhenCollectedMoreThanPlayer, standing, &PvpAIIdleSeconds::State);
    if (entry == SecondsWhenCollectedMoreThanPlayer.end()) Fail("a play style has no entry for {}", NameOf(standing));
    return static_cast<float>(Random().Int(entry->MinSecond, entry->MaxSecond));
}

// Starts from the level's own options and overrides what a duel needs. The number of items is
// drawn anew in each call, so two loads of the same map can have different targets.
MapLoadingOptions PvpLevelData::CreateMapLoadingOptions(bool useRandomVariation) const {
    MapLoadingOptions options = LevelData.CreateMapLoadingOptions(useRandomVariation);
    options.CustomMapName = MapName;
    options.GameModeOverride = PvpService::Settings().PvpMode.Get();
    options.ItemsAmount = PvpService::GetRandomQuestCountForStage();
    return options;
}

namespace PvpService {

const TrovaraPvpConfig& Settings() { return Config<TrovaraPvpConfig>(); }
bool IsPvpEnabled() { return Settings().IsPvpEnabled; }
void LogPvp(std::string_view message) { logger.Info("[PVP] : {}", message); }

// --- players

GameEntity CreatePlayerEntity() {
    if (const GameEntity player = GetPlayerEntity()) return player;
    if (!Game().Has<PlayerProfileRecord>()) {
        logger.Error("[PVP] no player profile is accessible on context. check execution order");
        return {};
    }
    return CreatePvpPlayerEntity("Player", 0, PlayerProfileService::OwnProfile());
}

GameEntity CreateRandomPvpAIEntity(std::string id, int playerOrder) {
    const GameEntity opponent =
        CreatePvpPlayerEntity(std::move(id), playerOrder, PlayerProfileService::GetRandomProfileDataFromTheList());
    // The opponent keeps a pointer to the configured style and not a copy, so the configuration
    // must outlive it.
    const PvpAIPlayStyleData& style = *Random().Element(Settings().PvpAIPlayTypes);
    opponent.Set<PvpPlayerAI>(true);
    opponent.Add(PvpPlayerAIPlayStyle{&style});
    // The standing is given here and not computed, so an opponent can be created before there is a
    // human to compare with. BeginStage replaces this wait.
    opponent.Add(PvpAIPlayerIdleSeconds{style.GetRandomIdleSeconds(PlayerAIPlayStyleState::CollectedLessThanPlayer)});
    return opponent;
}

// The ids start from AI0 again, so earlier opponents are marked as destroyed first. A configured
// count of 0 still gives one opponent, and MostOpponents is the upper limit. Order 0 belongs to
// the human, so AI0 gets 1.
std::vector<GameEntity> CreateRandomOpponents() {
    DestroyOpponents();
    std::vector<GameEntity> opponents;
    for (int i = 0; i < std::clamp(Settings().OpponentCount, 1, MostOpponents); ++i) {
        opponents.push_back(CreateRandomPvpAIEntity(fmt::format("AI{}", i), i + 1));
    }
    return opponents;
}

void DestroyOpponents() {
    for (const GameEntity opponent : Game().Group(OpponentsMatcher)) opponent.Set<Destroyed>(true);
}

// Gives a null entity while no player has been created.
GameEntity GetPlayerEntity() {
    for (const GameEntity player : Game().Group(PlayerMatcher)) return player;
    return {};
}

// Sorted by the order number, so the human comes first and callers do not depend on the order of
// the group.
std::vector<GameEntity> GetAllPvpPlayers() {
    std::vector<GameEntity> players = Game().Group(AllPlayersMatcher).Entities();
    std::ranges::stable_sort(players, {}, [](GameEntity player) { return player.Get<PvpPlayerOrder>().Value; });
    return players;
}

std::vector<GameEntity> GetAllNonEliminatedPvpOpponents() {
    return Game().Group(NonEliminatedOpponentsMatcher).Entities();
}

// --- a stage

PvpGameState State() { return ValueOf<PvpActiveGameState>(); }

// Without an active stage this is an empty one with index and target 0. The first BeginStage
// thereby counts to 1. HasReachedTarget is true for everybody in that state, so it only means
// something during a stage.
const PvpStageData& Stage() {
    static constexpr PvpStageData None;
    const auto* stage = Game().Find<PvpActiveStageData>();
    return stage ? stage->Value : None;
}

void BeginStage(int target) {
    // The old stage is read before it is replaced. After a first stage with target 5,
    // BeginStage(6) stores index 2, target 6 and total 11.
    Game().Replace(PvpActiveStageData{{Stage().StageIndex + 1, target, Stage().TotalRequestedItemCount + target}});
    LogPvp(fmt::format("Starting the Stage : {}", Stage().StageIndex));
    for (const GameEntity player : GetAllPvpPlayers()) {
        // Drops a find that was marked but not counted before the last stage ended, so that it
        // does not score in this one.
        player.Set<PvpScoreIncreaseRequest>(false);
        player.Replace(PvpCollectedItemCountInStage{});
    }
    // Must follow the reset of the counts, so that each new wait is drawn for a tie and not for
    // the standing of the last stage.
    for (const GameEntity opponent : GetAllNonEliminatedPvpOpponents()) ResetPvpAIPlayerIdleSeconds(opponent);
}

// A find ends the pass, so no two opponents score in the same second.
void CountDownOpponents() {
    // Each call takes one second off, so it has to be called once a second. With waits of 5, 1 and
    // 7 the first becomes 4, the second is marked, and the third stays at 7 because the pass has
    // ended. An opponent already marked does not end the pass again.
    for (const GameEntity opponent : Game().Group(NonEliminatedOpponentsMatcher)) {
        const float left = opponent.Get<PvpAIPlayerIdleSeconds>().Value - 1;
        if (left <= 0 && !opponent.Has<PvpScoreIncreaseRequest>()) return opponent.Set<PvpScoreIncreaseRequest>(true);
        opponent.Replace(PvpAIPlayerIdleSeconds{left});
    }
}

int FoundBy(GameEntity player) { return player.Get<PvpCollectedItemCountInStage>().Value; }

// Counts one find for a human or an opponent and clears the mark. The new wait comes last, so that
// it is drawn for the standing after this find.
void Score(GameEntity player) {
    player.Set<PvpScoreIncreaseRequest>(false);
    player.Replace(PvpTotalCollectedItemCount{player.Get<PvpTotalCollectedItemCount>().Value + 1});
    player.Replace(PvpCollectedItemCountInStage{FoundBy(player) + 1});
    LogPvp("Collected One Item - Player Id: " + player.Get<PvpPlayerId>().Value);
    if (player.Has<PvpPlayerAI>()) ResetPvpAIPlayerIdleSeconds(player);
}

bool HasReachedTarget(GameEntity player) { return FoundBy(player) >= Stage().TargetItemCollectCountToCompleteStage; }

// Sorts downwards by finds, then puts the human before opponents, then those who stayed longer
// before those eliminated earlier. With 4 finds each, the human is ahead of the opponent.
// Eliminated opponents have 0 finds in later stages, and the 99 keeps a remaining opponent without
// finds above them.
std::vector<GameEntity> GetPlayersInScoreboardOrderForStageResult() {
    static constexpr int NotEliminated = 99;
    std::vector<GameEntity> players = GetAllPvpPlayers();
    std::ranges::stable_sort(players, std::greater{}, [](GameEntity player) {
        return std::tuple(FoundBy(player), !player.Has<PvpPlayerAI>(),
                          ValueOf<PvpPlayerEliminatedAtStage>(player, NotEliminated));
    });
    return players;
}

// Counts from 0, so the winner has place 0. A player who is not in the match gets -1.
int GetPlayerScoreboardPlacementInStage(GameEntity player) {
    const std::vector<GameEntity> players = GetPlayersInScoreboardOrderForStageResult();
    const auto found = std::ranges::find(players, player);
    return found == players.end() ? -1 : static_cast<int>(found - players.begin());
}

// Walks the whole scoreboard and keeps the last player who is still in. With finds of 5, 3 and 3
// the lower of the tied two loses, and in a tie with the human it is the opponent. Nobody is
// marked here, that is left to the caller.
GameEntity StageLoser() {
    GameEntity loser;
    for (const GameEntity player : GetPlayersInScoreboardOrderForStageResult()) {
        if (!player.Has<PvpPlayerEliminatedAtStage>()) loser = player;
    }
    return loser;
}

// Must be asked before the stage's loser is marked, since it counts the opponents who played this
// stage. Without elimination a match has a single stage.
bool IsLastStage() { return !Settings().IsEliminationActive || GetAllNonEliminatedPvpOpponents().size() <= 1; }
bool HasPlayerWon() { return GetPlayerScoreboardPlacementInStage(GetPlayerEntity()) == 0; }

// The human's entity stays and only loses its elimination mark. Removing the stage record makes
// the next stage number 1, and removing the shuffled levels makes the next load draw a new order.
void ClearMatch() {
    const GameEntity player = GetPlayerEntity();
    player.RemoveIfPresent<PvpPlayerEliminatedAtStage>();
    // Written straight into the record and not through Replace, so this change raises no event for
    // a new state.
    if (auto* state = Game().Find<PvpActiveGameState>()) state->Value = PvpGameState::Inactive;
    DestroyOpponents();
    Game().RemoveIfPresent<PvpActiveStageData, PvpLevelStartTime, PvpShuffledLevels>();
}

// The +1 ensures that the configured maximum itself can be drawn.
int GetRandomQuestCountForStage() {
    return Random().Int(Settings().MinQuestCountInPvpStage, Settings().MaxQuestCountInPvpStage + 1);
}
float GetRandomFindPlayerDuration() {
    return Random().Float(Settings().MatchmakingFindPlayerMinSeconds, Settings().MatchmakingFindPlayerMaxSeconds);
}
// --- the prize of a won match

const ProductReward& GetRandomReward() { return Random().Element(Settings().PossibleRewards); }

void OwePrize(const ProductReward& prize) {
    if (!The<AdService>().PaysVideosAtOnce()) return;
    // The distance from the start of the list is the place to save, so the third reward gives 2.
    // The prize must therefore be an element of PossibleRewards itself.
    PrizeOwed.Set(static_cast<int>(&prize - Settings().PossibleRewards.data()));
}

// An owed prize is offered again as the same one. Otherwise each call draws at random, so a caller
// that shows the prize and later grants it must keep the result. The -1 stands for nothing saved,
// since 0 is a valid place.
const ProductReward& PrizeOnOffer() {
    const auto* owed = At(Settings().PossibleRewards, PrizeOwed.GetOr(-1));
    return owed ? *owed : GetRandomReward();
}

void ForgetPrizeOwed() { PrizeOwed.Delete(); }

// Pays the debt once and then deletes it. If the saved place is no longer in the configured list,
// nothing is granted and the debt is dropped all the same.
void PayPrizeOwed() {
    if (!PrizeOwed.Exists()) return;
    if (const auto* prize = At(Settings().PossibleRewards, PrizeOwed.Get())) {
        GrantRewards({prize, 1}, "pvp_reward_claim");
    }
    PrizeOwed.Delete();
}

// --- screens and maps

void OpenLobbyScreenOrAvatarSelectionOnFirstSession() {
    if (PlayerProfileUserDataService::HasSelectedAvatarOnFirstSession()) return OpenLobbyScreen(false);
    OpenAvatarSelectionPopup(false);
}

// Forcing skips only the check for a running map. A second lobby is refused in either case.
void OpenLobbyScreen(bool forceOpen) {
    if (!forceOpen && IsPlayingMap()) return;
    if (IsModalShowed(LobbyScreen)) return logger.Warn("Lobby screen is already opened");
    OpenLobbyFor({.Title = "@Pvp.Title",
                  .Hint = Settings().IsEliminationActive ? "@Pvp.Lobby.Hint" : "@Pvp.Lobby.HintOneStage",
                  .Opponents =
                      [] {
                          ClearMatch();
                          return CreateRandomOpponents();
                      },
                  .FindPlayerDuration = GetRandomFindPlayerDuration,
                  .LoadMap = [] { LoadPvpMap(0); },
                  .OnCancelled = CancelDuelMatchmaking,
                  .CanGoBack = true});
}

// Opening a lobby counts as having chosen an avatar, so the selection is not put in front of it
// next time. The player is created before the screen, which can then rely on it.
GameEntity OpenLobbyFor(PvpMatchmaking matchmaking) {
    PlayerProfileUserDataService::SetHasSelectedAvatarOnFirstSession();
    CreatePlayerEntity();
    return CreateGameScreen(LobbyScreen, std::move(matchmaking));
}

GameEntity OpenAvatarSelectionPopup(bool forceOpen) {
    if (!forceOpen && IsPlayingMap()) return {};
    if (IsModalShowed(AvatarSelectionPopup) || IsModalShowed("PickYourAvatarUIPopup")) {
        logger.Warn("Profile Edition popup is already opened");
        return {};
    }
    TrySendFunnelValueOnTrackingIfNeverTrackedBefore(PvpTrackingProgressionFunnelType::AvatarSelected);
    return CreateGamePopup(AvatarSelectionPopup);
}

// Index 0 starts a match and shuffles the maps. Later indexes keep that order, so maps repeat only
// after the list wraps around: with three maps, index 4 is position 1. The map is not loaded here,
// a request entity is created for it.
void LoadPvpMap(int index) {
    if (index == 0 || !Game().Has<PvpShuffledLevels>()) {
        PvpShuffledLevels shuffled;
        for (const PvpLevelData& level : Settings().Levels->PvpMaps) shuffled.Value.push_back(&level);
        Shuffle(shuffled.Value, Random());
        Game().Replace(std::move(shuffled));
    }
    const std::vector<const PvpLevelData*>& levels = Game().Get<PvpShuffledLevels>().Value;
    const PvpLevelData& level = *levels.at(WrappedIndex(index, levels.size()));
    Game().Create(LoadMapRequest{level.LevelData.Map.Get(), level.CreateMapLoadingOptions(false)});
}

// Stages count from 1 and the first has position 0, so position 1 is never played.
void LoadNextPvpMap() { LoadPvpMap(Stage().StageIndex + 1); }

// Names the first configured map, whatever the shuffled order of the match was.
void GoBackToPvpMode() {
    GoBackHome(UiTab::Home, {.Mode = GameMode::Pvp, .Map = Settings().Levels->PvpMaps.at(0).LevelData.Map.Get()});
}

// A weekend match returns to the map it was entered from, and other matches go home. The record is
// removed after the request because the map is read from it, and removing it keeps a later
// ordinary match from returning there.
void ReturnFromMatch() {
    const auto* latest = Game().Find<PvpLatestPlayedMapData>();
    if (!latest) return GoBackHome();
    RequestMap(*latest->Value, "pvp_weekend", "");
    Game().Remove<PvpLatestPlayedMapData>();
}

// --- saved counts and analytics

int GetTotalMatchesPlayed() { return TotalMatchesPlayed.Get(); }

// The saved count is raised first, so that the tracking record carries the number of the new
// match.
void IncrementTotalMatchesPlayed() {
    TotalMatchesPlayed.Set(GetTotalMatchesPlayed() + 1);
    Game().Replace(PvpTracking{GetTotalMatchesPlayed()});
}

void TrySendFunnelValueOnTrackingIfNeverTrackedBefore(PvpTrackingProgressionFunnelType funnelType) {
    PvpTrackingProgressionFunnelType sent{};
    const bool hasSent = FromText(TypeOf<PvpTrackingProgressionFunnelType>(), &sent, ProgressionFunnel.Get());
    // Steps only move forward in the order of the enum. Once a later step is saved, an earlier one
    // is not sent any more. When the saved text is no known step, the current one is sent.
    if (hasSent && sent >= funnelType) return;
    Track("progression_funnel", {{"key", "pvp_mode"}, {"step", UnderscoreCase(NameOf(funnelType))}});
    ProgressionFunnel.Set(std::string(NameOf(funnelType)));
}

void TrackPvpLevelStart() { Track("level_start", StageParameters()); }

// Has to run before the stage's loser is marked. StageLoser passes over marked players, so a human
// who has just lost would no longer be recognised. Leaving outweighs the other results, and losing
// the last stage is reported as eliminated and not as complete.
void TrackStageComplete(bool isLeaving) {
    const GameEntity player = GetPlayerEntity();
    const char* result = isLeaving                           ? "exit"
                         : StageLoser() == player            ? "eliminated"
                         : State() == PvpGameState::LevelEnd ? "complete"
                                                             : "next_stage";
    // Without a start time the duration is 0. Fractions are cut off, so 59.9 seconds are reported
    // as 59.
    const auto* start = Game().Find<PvpLevelStartTime>();
    const auto seconds =
        std::chrono::duration_cast<std::chrono::seconds>(start ? DeviceTime() - start->Value : TimeSpan{});
    FendralParameters parameters = StageParameters();
    parameters.insert(parameters.end(), {{"result", result},
                                         {"level_score", FoundBy(player)},
                                         {"total_score", GetPlayerScoreboardPlacementInStage(player) + 1},
                                         {"session_duration_sec", static_cast<double>(seconds.count())}});
    Track("level_end", std::move(parameters));
}

}  // namespace PvpService

// These reach only the saved values. Setting the cup count here does not change the record in the
// game context.
int PvpUserDataService::GetEarnedCupCount() { return TotalCupsEarned.Get(); }
void PvpUserDataService::SetEarnedCupCount(int count) { TotalCupsEarned.Set(count); }
bool PvpUserDataService::GetAnnouncementPopupShown() { return AnnouncementPopupShown.Get(); }
void PvpUserDataService::SetAnnouncementPopupShown() { AnnouncementPopupShown.Set(true); }
