// Whole games against the development server, over TLS.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <future>

#include "base/files/files.h"
#include "engine/script/script_player.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"

namespace {

// Each game waits at the terms, which saves it from loading a map.
class SocialGames : public testing::Test {
protected:
    // Ann's folder is the one that the server object brings along; Bob's gets settings for the
    // same server here, so that both players meet on it.
    SocialGames() {
        server->WriteSettingsFor(bob);
        for (const auto& player : {ann, bob}) {
            WriteFile(player / "remote.json", R"({"tournament_update_interval": 1, "social_player_timeout": 60,
                "tournament_add_score_timeout": 60, "tournament_add_scores_timeout": 60})");
        }
    }

    // In a process of its own, so that it may run beside another, or be killed. The future holds its exit status.
    static std::future<int> Launch(const std::string& script, const std::filesystem::path& data) {
        // The script lies in the player's own folder, so two games that run at once must be given
        // different folders.
        WriteFile(data / "script", script);
        // Looks for the game beside the test binary, whatever the working directory is. The /proc
        // link ties this to Linux.
        const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "trovara";
        // The single quotes hold a path with spaces together in the shell, so the paths themselves
        // must contain none.
        const std::string command =
            fmt::format("'{0}' --headless --script '{1}/script' --data '{1}'", program.string(), data.string());
        // std::system blocks until the game ends, hence the thread. The command is captured by
        // copy because the local is gone by then. The destructor of a future from std::async waits
        // for its thread, so a test that stops early still waits for its games.
        return std::async(std::launch::async, [command] { return WEXITSTATUS(std::system(command.c_str())); });
    }

    // The order of the members counts: ann is read from the server, and bob is built from ann as
    // its sibling folder.
    DevServer server{"{}", true};
    const std::filesystem::path ann = server.Player, bob = ann.parent_path() / "bob";
};

// Ann's team is created in a finished game first, so that Bob can't ask for it too early. The two
// later games run at once and keep in step only by their wait-until lines, each waiting for
// something that the other causes. Their message numbers depend on one another: one more message
// in either script shifts all later numbers in both.
TEST_F(SocialGames, TwoMeetInATeamAndItsChat) {
    ASSERT_TRUE(
        PlayScript("social init\nsocial name Ann\nteam create Eulen closed\nexpect team.members.0.role LEADER", ann));

    // The messages: 0 the acceptance, 1 and 2 texts, 3 help, 4 reward, 5 to 7 texts, 8 the kick.
    std::future<int> leader = Launch(R"(
social init
chat open
chat history 10
wait-until chat.messages.0.type JOIN_REQUEST
team accept Bob
wait-until chat.messages.1.text "Grüße aus Köln 🦉"
expect social.events.0 OnMemberJoined
chat say Schön, dass du da bist 👋
chat ask-help 2
wait-until chat.messages.3.received 1
wait-until chat.messages.4.type REWARD
chat claim
expect chat.messages.4.byMe true
chat say bereit
wait-until chat.available false
wait-until chat.available true
chat say "wieder da"
chat history 50
wait-until chat.messages.7.text tschüss
team read
expect team.members.1.helps 1
team kick Bob
wait-until chat.messages.8.type KICK
)",
                                     ann);
    // Bob's first `chat open` fails because he is in no team yet. Ann says "bereit" after her
    // claim, so once Bob sees it, the count of the reward needs no wait of its own. The dropped
    // sockets cut off both players; a text said while one of them is away is fetched by the `chat
    // history 50` that follows.
    std::future<int> member = Launch(R"(
social init
social name Bob
chat open
expect social.last.error "Player is not in a team"
team join Eulen
wait-until social.events.0 OnTeamJoined
chat open
chat history 50
chat say Grüße aus Köln 🦉
wait-until chat.messages.3.type HELP
expect chat.messages.2.text "Schön, dass du da bist 👋"
chat help
expect chat.messages.3.byMe true
chat grant coins 1
wait-until chat.messages.5.text bereit
expect chat.messages.4.received 1
server drop-sockets
wait-until chat.available false
wait-until chat.available true
chat history 50
wait-until chat.messages.6.text "wieder da"
expect chat.errors []
chat say tschüss
wait-until social.events.1 OnPlayerKicked
expect chat.messages []
team read
expect team.id ""
)",
                                     bob);
    // EXPECT lets the second status be reported even when the first is bad, and get() waits for
    // both games before the server goes.
    EXPECT_EQ(leader.get(), 0);
    EXPECT_EQ(member.get(), 0);
}

// Both players score 10 online. Bob then adds 20 and 300 without a network and is killed with both
// still pending. His next game must upload them, and the board shows 10 + 20 + 300 = 330: a lost
// score would make it less, one counted twice would make it more.
TEST_F(SocialGames, ScoresMadeOfflineSurviveAKillAndCountOnce) {
    const auto joining = [](const char* name) {
        return fmt::format("social init\nsocial name {}\ntournament init\ntournament join 1\ntournament score 1 10\n",
                           name);
    };
    std::future<int> first = Launch(joining("Ann"), ann);
    std::future<int> second = Launch(joining("Bob") + R"(
network none
tournament score 1 20
tournament score 1 300
expect social.last.ok true
expect tournaments.runs.0.pending 2
kill
)",
                                     bob);
    // Ann's 10 must have arrived before the board is read below. Bob's status proves that he
    // really was killed, since a normal exit would not test what is on the disk.
    ASSERT_EQ(first.get(), 0);
    ASSERT_EQ(second.get(), KilledStatus);

    // The scores made online and the joined run have to outlast this restart on the server's side.
    server.Stop();
    server.Start();
    // After `server end-run` the run goes on as schedule 2, while the result of schedule 1 waits
    // until it is claimed.
    EXPECT_TRUE(PlayScript(R"(
social init
tournament init
wait-until tournaments.runs.0.pending 0
tournament board 1
expect tournaments.runs.0.board [{"name":"Bob","score":330},{"name":"Ann","score":10}]
server end-run
wait-until tournaments.results.0.schedule 1
expect tournaments.runs.0.schedule 2
tournament claim 1
expect social.last.ok true
wait-until tournaments.results []
)",
                           bob));
}

// The rows run in one game and build on one another, so their order matters. The score is set to
// 3, raised by 5 and read as 8; the team is found as Eulen before it is renamed; the reward can be
// claimed only after the 100 points; and leaving the team comes just before the last row. A new
// row must not disturb what later ones expect.
TEST_F(SocialGames, TheOtherOperationsAreCalledByName) {
    const struct {
        const char *Call, *Path, *Value;
    } calls[] = {
        {"Social.GetPlayer nobody", "error", "\"there is no such player\""},
        {"Leaderboard.SetScore 1 3", "result.score", "3"},
        {"Leaderboard.AddScore 1 5", "result.score", "8"},
        {"Leaderboard.GetLeaderboard 1", "result.global.records.0.score", "8"},
        {"Leaderboard.GetRecords 1 local", "result.0.player_name", "Ann"},
        {"Leaderboard.GetEventGroup 1", "result.0.score", "8"},
        {"HonorWall.GrantHonor 1", "ok", "true"},
        {"HonorWall.GetHonors", "result.0.player_name", "Ann"},
        {"InboxManager.GetInbox", "result.0.id", "1"},
        {"InboxManager.MarkAsRead 1", "ok", "true"},
        {"InboxManager.GetInbox", "result", "[]"},
        {"TeamManager.IsUserOnline", "result", "true"},
        {"TeamManager.Search eul", "result.0.name", "Eulen"},
        {"Team.UpdateTeamInfoAsync t1 Uhus 0 open wise 4 9", "result.capacity", "9"},
        {"Team.IncrementStatAsync t1 4 finds", "ok", "true"},
        {"TeamManager.GetTeamTopStat finds 5", "result.0.value", "4"},
        {"Player.UpdateStatAsync finds set 6", "ok", "true"},
        {"TeamManager.GetPlayerTopStat finds 5", "result.0.player.player_name", "Ann"},
        {"TeamMember.GetStat me finds", "result.value", "6"},
        {"Team.GetStat t1 other", "result", "null"},
        {"TeamService.GetTeamAsync t9", "error", "\"Failed to retrieve team t9: there is no such team\""},
        {"TeamManager.SetTeamCoopEventClaimed 1 1 1", "ok", "false"},
        {"TeamManager.IncrementTeamCoopEvent 1 100", "ok", "true"},
        {"TeamManager.SetTeamCoopEventClaimed 1 1 1", "ok", "true"},
        {"TeamManager.GetTeamCoopEvent 1", "result.rewards.0.claimed", "true"},
        {"TeamManager.AddWarScore w1 7 1", "ok", "true"},
        {"TeamManager.GetWarState w1", "result.phases.0.mine.phase_score", "7"},
        {"TeamManager.GetWarPhaseRanking w1 1", "result.board.0.score", "7"},
        {"TournamentManager.IsOnline", "result", "true"},
        {"Tournament.Join 1", "result.0.score", "0"},
        {"Tournament.AddMatch 1 me 9", "ok", "true"},
        {"Tournament.ListMatches 1", "result.0.score_updates.0.score", "9"},
        {"TournamentOps.RefreshTournament 1 1", "ok", "true"},
        {"TournamentOps.RefreshTournament 1 7", "error", "\"Error 404: there is no such run\""},
        {"TournamentOps.GetTournamentStates 1 1", "result.0.tournament_id", "1"},
        {"TournamentManagerOps.GetTournamentInitialConfig", "result.player_tournaments.0.id", "1"},
        {"ReportManager.ReportTeam t1", "ok", "true"},
        {"Team.LeaveAsync t1", "ok", "true"},
        {"TeamManager.SuggestedTeams", "result", "[]"},
    };
    std::string script = "social init Development\nsocial name Ann\nteam create Eulen open\ntournament init\n";
    // Each call is checked at once, because social.last holds just the latest outcome. The second
    // row becomes `social call Leaderboard.SetScore 1 3` and `expect social.last.result.score 3`.
    for (const auto& c : calls)
        script += fmt::format("social call {}\nexpect social.last.{} {}\n", c.Call, c.Path, c.Value);
    EXPECT_TRUE(PlayScript(script, ann));
}

// A failed call must leave an outcome with an error, not end the script, which has to get to its
// last line for this to pass.
TEST_F(SocialGames, WithoutSettingsEveryCallFailsAndTheScriptGoesOn) {
    // The path argument makes this std::filesystem::remove. With the file goes the host, so the
    // calls have no server to ask.
    remove(ann / "publisher.json");
    EXPECT_TRUE(PlayScript(R"(
social init
expect social.last.error "The service has no host."
team create Eulen open
expect social.last.ok false
chat open
chat say hello
expect chat.state Closed
tournament init
expect tournaments.runs []
)",
                           ann));
}

}  // namespace
