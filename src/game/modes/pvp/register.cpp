/*
 * Connects the duel to the program's registry and checks its configuration. RegisterPvp hands over
 * the config, assets and views, along with a debug print and a page of cheats, which are passed as
 * functions and so read the game's state when they are called. CheckPvpConfig tests the loaded
 * settings and uses the file's text to find the line to report.
 */
#include "game/modes/pvp/register.h"

#include <algorithm>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "ecs/value_of.h"
#include "game/modes/pvp/pvp_lobby.h"
#include "game/modes/pvp/pvp_match_views.h"
#include "game/modes/pvp/pvp_service.h"
#include "game/modes/pvp/pvp_weekend.h"

using namespace PvpService;

namespace {

struct PlayerLine {
    std::string Id, Name;
    int Found = 0, EliminatedAt = 0;
};
struct WeekendLine {
    bool On = false;
    int Cups = 0;
    bool FreeEntry = false, ChestCollected = false;
};
struct DuelLine {
    std::string State;
    int Stage = 0, Target = 0, Matches = 0, Cups = 0;
    std::vector<PlayerLine> Players;
    WeekendLine Weekend;
};

// These strings become the keys of the printed JSON, so whatever reads the print depends on them.
template <class F>
void Fields(F& f, PlayerLine& p) {
    f("id", p.Id);
    f("name", p.Name);
    f("found", p.Found);
    f("eliminatedAt", p.EliminatedAt);
}
template <class F>
void Fields(F& f, WeekendLine& w) {
    f("on", w.On);
    f("cups", w.Cups);
    f("freeEntry", w.FreeEntry);
    f("chestCollected", w.ChestCollected);
}
template <class F>
void Fields(F& f, DuelLine& d) {
    f("state", d.State);
    f("stage", d.Stage);
    f("target", d.Target);
    f("matches", d.Matches);
    f("cups", d.Cups);
    f("players", d.Players);
    f("weekend", d.Weekend);
}

// Also works outside a match, where the stage and target are printed as 0. Players come in
// scoreboard order, and the weekend's cups are the raw count, which may exceed the goal.
std::string PrintDuel() {
    DuelLine line{.State = std::string(NameOf(State())),
                  .Stage = Stage().StageIndex,
                  .Target = Stage().TargetItemCollectCountToCompleteStage,
                  .Matches = GetTotalMatchesPlayed(),
                  .Cups = PvpUserDataService::GetEarnedCupCount(),
                  .Weekend = {.On = Game().Has<PvpWeekendEventEnabled>(),
                              .Cups = GetPvpWeekendTotalTrophiesCollected(),
                              .FreeEntry = TimeUntilPvpWeekendFreeEntry() == TimeSpan{},
                              .ChestCollected = IsPvpWeekendChestCollected()}};
    for (const GameEntity player : GetPlayersInScoreboardOrderForStageResult()) {
        line.Players.push_back({player.Get<PvpPlayerId>().Value, player.Get<PvpPlayerProfileData>().Value.PlayerName,
                                FoundBy(player), ValueOf<PvpPlayerEliminatedAtStage>(player)});
    }
    return WriteJson(line);
}

void CollectOneItemForAnAI() {
    const std::vector<GameEntity> opponents = GetAllNonEliminatedPvpOpponents();
    // Makes a request instead of calling Score directly. With no opponent left, nothing happens.
    if (!opponents.empty()) opponents.front().Set<PvpScoreIncreaseRequest>(true);
}

void CollectPvpWeekendTrophiesExceptOne() {
    // Starts at 1 to stop one short: from an empty count, a goal of 5 gives 4, and the next trophy
    // makes the chest ready.
    for (int i = 1; i < Settings().PvpWeekendTotalTrophyCount; ++i) OnPvpWeekendTrophyCollected();
}

DebugPage PvpCheats() {
    // The page is empty without a game, since the cheats work on its entities.
    if (!Maybe<GameContext>()) return {};
    return {
        "Pvp",
        {
            {.Name = "CollectOneItemForAnAI", .Run = CollectOneItemForAnAI},
            {.Name = "CollectPvpWeekendRewards", .Run = [] { CollectPvpWeekendChestReward(); }, .ClosesPanel = true},
            {.Name = "CollectPvpWeekendTrophiesExceptOne", .Run = CollectPvpWeekendTrophiesExceptOne},
        }};
}

// Every value of the standing enum needs an entry whose minimum does not exceed its maximum; equal
// ones pass. A reference without an asset passes here, which also keeps the lambda from
// dereferencing null.
bool HasAllStandings(const AssetRef<PvpAIPlayStyleData>& style) {
    return !style.Get() || std::ranges::all_of(ValuesOf<PlayerAIPlayStyleState>(), [&](const EnumValue& standing) {
        return std::ranges::any_of(style->SecondsWhenCollectedMoreThanPlayer, [&](const PvpAIIdleSeconds& entry) {
            return static_cast<int>(entry.State) == standing.Number && entry.MinSecond <= entry.MaxSecond;
        });
    });
}

}  // namespace

void RegisterPvp(Registry& registry) {
    registry.AddConfig<TrovaraPvpConfig>("TrovaraPvp");
    registry.AddAsset<PvpAIPlayStyleData>("duel-styles");
    registry.AddAsset<PvpLevelsData>("duel-levels");
    registry.AddView<PvpSurfacingPopupView>();
    registry.AddView<PvpLevelGridElement>();
    registry.AddView<PickYourAvatarUIHuntPvpPopup>();
    registry.AddView<PlayerProfileUIViewPvpLobby>();
    registry.AddView<PvpLobbyScreen>();
    registry.AddView<PvpStageStartPopup>();
    registry.AddView<PlayerProfileUIViewPvpBottomBar>();
    registry.AddView<BottomBarPvp>();
    registry.AddView<PlayerProfileUIViewPvpRoundResult>();
    registry.AddView<PvpStageCompletedPopupView>();
    registry.AddView<PvpWeekendEnabledPopupView>();
    registry.AddView<PvpWeekendEventWidgetView>();
    registry.AddPrint("duel", PrintDuel);
    registry.AddDebugPage(PvpCheats);
}

void CheckPvpConfig(const std::string& file, Problems& problems) {
    const TrovaraPvpConfig& config = Settings();
    // An unreadable file gives an empty text. The checks still run, as they test Settings() and
    // need the text just for line numbers.
    const std::string text = ReadFile(file).value_or("");
    // Reports a failure and goes on, so one run lists all the problems. The field's name is also
    // what is searched for in the text.
    const auto require = [&](bool holds, std::string_view field, std::string_view demand) {
        if (!holds) problems.Add(file, LineOf(text, {field}), "{}: {}", field, demand);
    };
    // The limit is written out in the message, so a change of MostOpponents must be made there
    // too.
    require(config.OpponentCount >= 1 && config.OpponentCount <= MostOpponents, "OpponentCount", "must be from 1 to 3");
    // The asset is tested before it is dereferenced. With 3 opponents, 3 maps fail and 4 pass.
    require(config.Levels.Get() && std::ssize(config.Levels->PvpMaps) > config.OpponentCount, "Levels",
            "needs one more map than there are opponents");
    require(!config.PossibleRewards.empty(), "PossibleRewards", "is empty");
    require(!config.PvpAIPlayTypes.empty(), "PvpAIPlayTypes", "is empty");
    // An empty list would pass this test, hence the separate one above.
    require(std::ranges::all_of(config.PvpAIPlayTypes, HasAllStandings), "PvpAIPlayTypes",
            "each style needs a range of seconds for all three standings");
    require(config.MinQuestCountInPvpStage >= 1 && config.MinQuestCountInPvpStage <= config.MaxQuestCountInPvpStage,
            "MinQuestCountInPvpStage", "must be from 1 to MaxQuestCountInPvpStage");
    // Empty text is allowed and means no weekend. Anything else must parse: 5;18:8;0 fails because
    // of day 8.
    require(config.PvpWeekendStartEndDaysOfWeek.empty() || GetPvpWeekendEventData(), "PvpWeekendStartEndDaysOfWeek",
            "is not a window such as 5;18:7;24");
}
