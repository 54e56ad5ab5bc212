/*
 * Connects the leaderboard race to startup, debugging and the content check. RegisterHuntRace adds
 * its configs and views, a JSON print of the current state, and a debug page whose entries read or
 * overwrite the Game() records of the race. CheckHuntRace examines the loaded configs and collects
 * what is wrong in Problems, without stopping at the first. The configs must therefore be loaded
 * before the check, which uses the file paths only to say where a problem lies.
 */
#include "game/liveops/hunt_race/register.h"

#include <cmath>

#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/math/numbers.h"
#include "base/records/json.h"
#include "ecs/value_of.h"
#include "engine/canvas/language/texts.h"
#include "game/economy/rewards/reward_check.h"
#include "game/liveops/hunt_race/generators.h"
#include "game/liveops/hunt_race/hunt_race_feature.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "game/map/device_time/device_time.h"
#include "ui/views/create_view.h"

namespace {

using namespace HuntRaceLeaderboardService;
using namespace LeaderboardService;

const Logger logger{"HuntRaceCheats"};

// A snapshot: the default initialisers read the live state when an object is made, so LeagueLine{}
// is all that the print needs.
struct LeagueLine {
    bool Unlocked = IsFeatureEnabledAndUnlocked();
    std::string League{NameOf(CurrentLeague())}, WeekStart = StoredWeekStart();
    int Rank = ValueOf<LeaderboardCurrentRank>(), Players = GetAmountOfPlayerOnCurrentLeaderboard();
    int Finds = ValueOf<LeaderboardTotalCollectedAmount>(),
        FindsToPopup = ValueOf<HuntRaceLeftToCollectToShowLeaderboard>();
    int Joins = ValueOf<LeaderboardLifetimeJoins>();
};
// Sets the names and the order of the output, which differ from those of the members.
template <class F>
void Fields(F& f, LeagueLine& l) {
    f("unlocked", l.Unlocked);
    f("league", l.League);
    f("rank", l.Rank);
    f("players", l.Players);
    f("finds", l.Finds);
    f("findsToPopup", l.FindsToPopup);
    f("weekStart", l.WeekStart);
    f("joins", l.Joins);
}

// --- debug options

constexpr int NoNumber = 99999;

// Replaces only the counter. A disabled or already unlocked feature is left alone, with a log line
// to say why nothing happened.
void OneItemLeftToUnlock() {
    if (!IsFeatureEnabled()) return logger.Info("[Hunt Race] Feature must be enabled on config RC to be tested");
    if (IsFeatureEnabledAndUnlocked()) return logger.Info("[Hunt Race] Already unlocked");
    Game().Replace(HuntRaceLeaderboardLeftToCollectToUnlock{1});
}

std::string LeftToCollectToUnlock() {
    if (!IsFeatureEnabled()) return "Disabled";
    return IsFeatureEnabledAndUnlocked() ? "Already Unlocked"
                                         : ToText(ValueOf<HuntRaceLeaderboardLeftToCollectToUnlock>());
}

// NoNumber is the answer for a locked feature and also the fallback handed to ValueOf.
int ItemsLeftToShowLeaderboard() {
    return IsFeatureEnabledAndUnlocked() ? ValueOf<HuntRaceLeftToCollectToShowLeaderboard>(NoNumber) : NoNumber;
}

void OneItemLeftToShowLeaderboard() {
    if (IsFeatureEnabledAndUnlocked()) Game().Replace(HuntRaceLeftToCollectToShowLeaderboard{1});
}

// Estimates the finds still needed from the average number of places that one find gains. If
// LeagueUpRank were 100, then 1100 players and 500 needed items would give 2 places a find; from
// rank 299 there are 200 places to go, hence 100 finds.
int ItemsLeftToLeagueUp() {
    if (!IsFeatureEnabledAndUnlocked() || IsLeagueEndless()) return NoNumber;
    const float placesPerFind = Ratio(GetAmountOfPlayerOnCurrentLeaderboard() - LeagueUpRank, ItemsNeededToLeagueUp());
    const auto places = static_cast<float>(ValueOf<LeaderboardCurrentRank>() - LeagueUpRank + 1);
    // When there are no more players than LeagueUpRank the ratio is not positive and says nothing
    // about progress; the test also avoids dividing by zero.
    return placesPerFind > 0 ? static_cast<int>(std::lrint(places / placesPerFind)) : NoNumber;
}

void OneItemLeftToLeagueUp() {
    if (!IsFeatureEnabledAndUnlocked()) return;
    // Must come first, since it reads the rank that the next line overwrites. With LeagueUpRank at
    // 100 and a rank of 250 it stores 149 and then rank 101, and the rank popup adds the two to
    // start its climb at 250.
    Game().Replace(LeaderboardRankIncreaseAmount{ValueOf<LeaderboardCurrentRank>() - (LeagueUpRank + 1)});
    Game().Replace(LeaderboardCurrentRank{LeagueUpRank + 1});
}

// Does nothing in the last league, which CheckLeagues requires to be the endless one.
void RequestRewardPopup() {
    if (IsFeatureEnabledAndUnlocked() && CurrentLeague() != LastLeague) CreateGameScreen("LeaderboardRewardPopup");
}

// Moves the device time, not the end of the week: with an hour left it adds 3590 seconds. With
// fewer than ten seconds left the amount is negative.
void WeekEndsIn10Secs() {
    if (const auto end = TryGetWeeklyLeaderboardEndTime())
        AddToDeviceTime(*end - DeviceTime() - std::chrono::seconds(10));
}

// The two flags are logged in any case, the rest only while there is an end time.
void OutputLeaderboardInfo() {
    std::string text =
        fmt::format("Enabled: {}\nEnabledUnlocked: {}\n", IsFeatureEnabled(), IsFeatureEnabledAndUnlocked());
    if (const auto end = TryGetWeeklyLeaderboardEndTime()) {
        text += fmt::format(
            "StartTime: {}\nRank: {}\nLeague: {}\nIncrease: {}\nDecrease: {}\nTot Collected: {}\nPrev Collected: {}\n"
            "Players On leaderboard: {}\nEnd Time: {}",
            ToText(ValueOf<LeaderboardStartTime>()), ValueOf<LeaderboardCurrentRank>(), NameOf(CurrentLeague()),
            ValueOf<LeaderboardRankIncreaseAmount>(), ValueOf<LeaderboardRankDecreaseAmount>(),
            ValueOf<LeaderboardTotalCollectedAmount>(), ValueOf<LeaderboardPreviousCollectedAmount>(),
            GetAmountOfPlayerOnCurrentLeaderboard(), ToText(*end));
    }
    logger.Info("{}", text);
}

// Entries with Run are actions and those with Value are readings. Both hold functions, not
// results, so building the page neither changes nor reads the state.
DebugPage LeaderboardCheats() {
    return {"Leaderboard",
            {
                {.Name = "OneItemLeftToUnlock", .Run = OneItemLeftToUnlock},
                {.Name = "LeftToCollectToUnlock", .Value = LeftToCollectToUnlock},
                {.Name = "ItemsLeftToShowLeaderboard", .Value = ItemsLeftToShowLeaderboard},
                {.Name = "OneItemLeftToShowLeaderboard", .Run = OneItemLeftToShowLeaderboard},
                {.Name = "ItemsLeftToLeagueUp", .Value = ItemsLeftToLeagueUp},
                {.Name = "OneItemLeftToLeagueUp", .Run = OneItemLeftToLeagueUp},
                {.Name = "ShowLeaderboardRewardPopup", .Run = RequestRewardPopup, .ClosesPanel = true},
                {.Name = "WeekEndsIn10Secs", .Run = WeekEndsIn10Secs, .ClosesPanel = true},
                {.Name = "OutputLeaderboardInfo", .Run = OutputLeaderboardInfo},
                {.Name = "League", .Value = [] { return NameOf(CurrentLeague()); }},
                {.Name = "Rank", .Value = [] { return ValueOf<LeaderboardCurrentRank>(NoNumber); }},
            }};
}

// --- the content check

void CheckLeagues(const std::string& file, const Texts& texts, Problems& problems) {
    const LeaderboardConfig& config = Config<LeaderboardConfig>();
    if (!config.ChestDisplayData) problems.Add(file, 0, "ChestDisplayData is missing");
    for (const EnumValue& value : ValuesOf<LeaderboardLeagueType>()) {
        const auto league = static_cast<LeaderboardLeagueType>(value.Number);
        // Counting catches a missing entry and a duplicate alike.
        if (std::ranges::count(config.LeagueSpecifications, league, &LeaderboardLeagueSpesification::LeagueType) != 1) {
            problems.Add(file, 0, "LeagueSpecifications must have one entry for {}", value.Name);
        }
        if (std::ranges::count(config.LeaderboardLeagueAttributes, league, &LeaderboardLeagueAttributes::LeagueType) !=
            1) {
            problems.Add(file, 0, "LeaderboardLeagueAttributes must have one entry for {}", value.Name);
        }
        // The header of the rank popup refers to its league by the first of these keys.
        for (const std::string& key : {NameKey(league), NameKey(league) + ".Capitals"}) {
            if (!texts.Find(key)) problems.Add(file, 0, "{}: there is no text '{}'", value.Name, key);
        }
    }
    // Shared by all leagues and both kinds of reward, then passed on together under one section
    // name.
    Faults faults;
    for (const LeaderboardLeagueAttributes& league : config.LeaderboardLeagueAttributes) {
        // Fails both ways: when the flag is set on another league, and when it is not set on the
        // last.
        if (league.IsEndlessLeague != (league.LeagueType == LastLeague)) {
            faults.push_back(
                fmt::format("{}: IsEndlessLeague must be true for the last league alone", NameOf(league.LeagueType)));
        }
        // Stands after the endless test, which applies to this league too; only its rewards go
        // unchecked.
        if (league.LeagueType == LeaderboardLeagueType::Officer) continue;  // nobody moves up into it
        CheckRewardLines(league.ChestRewardData, faults);
        CheckRewardLines(league.CurrencyRewardData, faults);
    }
    ReportFaults(file, "LeaderboardLeagueAttributes", faults, problems);
}

void CheckRaceLists(const std::string& file, Problems& problems) {
    // Tests a lower bound only, so extra entries pass.
    const auto needs = [&](std::string_view name, std::size_t count, std::size_t least) {
        if (count < least) problems.Add(file, 0, "{} needs at least {} entries", name, least);
    };
    const TrovaraHuntRaceLeaderboardConfig& config = Settings();
    needs("ShowProgressPopupAtCollectedIntervalMinMaxRange",
          config.ShowProgressPopupAtCollectedIntervalMinMaxRange.Values.size(), 2);
    needs("ShowProgressPopupAtCollectedIntervalEndlessMinMaxRange",
          config.ShowProgressPopupAtCollectedIntervalEndlessMinMaxRange.Values.size(), 2);
    // One entry for each league type, so a league added to the enum makes a list of the old length
    // fail.
    needs("ItemsToMoveLeagueUpCommaSeparated", config.ItemsToMoveLeagueUpCommaSeparated.Values.size(),
          ValuesOf<LeaderboardLeagueType>().size());
    needs("EndlessLeaderboardProgressCurve", config.EndlessLeaderboardProgressCurve.Keys.size(), 1);
}

}  // namespace

void RegisterHuntRace(Registry& registry) {
    registry.AddConfig<LeaderboardConfig>("Leaderboard");
    registry.AddConfig<LeaderboardNameGenerator>("LeaderboardNames");
    registry.AddConfig<TrovaraHuntRaceLeaderboardConfig>("TrovaraHuntRaceLeaderboard");
    AddLeagueViews(registry);
    // The lambda makes a new LeagueLine at each call, so the print shows the state of that moment
    // and not of registration.
    registry.AddPrint("league", [] { return WriteJson(LeagueLine{}); });
    registry.AddDebugPage(LeaderboardCheats);
}

void CheckHuntRace(const std::filesystem::path& content, const Texts& texts, Problems& problems) {
    CheckLeagues(content / "config/Leaderboard.json", texts, problems);
    CheckRaceLists(content / "config/TrovaraHuntRaceLeaderboard.json", problems);
}
