// The social layer against literal answers, among them those of a server that is broken or talks nonsense.
#include <gtest/gtest.h>

#include "engine/device/journal.h"
#include "engine/network/encoding.h"
#include "engine/store/store.h"
#include "services/social/boards/boards.h"
#include "services/social/core/reports.h"
#include "services/social/teams/team_manager.h"
#include "services/social/test_social.h"
#include "services/social/tournaments/tournament_data_store.h"
#include "services/social/tournaments/tournament_manager.h"
#include "services/social/tournaments/tournament_repository.h"

namespace social {
namespace {

using Texts = std::vector<std::string>;
using Json = TestSocial::Json;

// The callbacks of a test append to one list, and Heard() empties it, so each check sees just what
// came since the one before, in order.
class SocialTest : public testing::Test, public TestSocial {
protected:
    // The development host gets a path of its own, by which a request shows the environment it was
    // made for.
    SocialTest() { Start({{"SocialHostDev", Server.Host() + "/dev"}}); }

    // Callbacks that note their calls.
    auto Ok() {
        // Takes any number of arguments, so that it fits every callback whose values don't matter
        // to the test.
        return [this](const auto&...) { heard.push_back("ok"); };
    }
    OnError Failed() {
        return [this](const std::string& error) { heard.push_back(error); };
    }
    // Lets the pending work finish before it looks. A test that must show that an answer came at
    // once reads `heard` directly instead.
    Texts Heard() {
        Settle();
        return std::exchange(heard, {});
    }

    // The members of the last request after the common ones.
    std::string OwnFields(const std::string& path) {
        // Cuts after the first comma or brace that follows request_id: `{"request_id":"r","id":5}`
        // gives `"id":5}`, with the closing brace of the body kept. If request_id is the last
        // member, the rest is empty; if there is none, npos + 1 wraps to 0 and the whole body is
        // returned. There must have been a request to this path.
        const std::string body = Bodies(path).back().dump();
        return body.substr(std::min(body.find_first_of(",}", body.find("\"request_id\"")) + 1, body.size()));
    }

    Texts heard;
};

// Follows the registration through a failure with nothing stored, a failure with a stored player,
// and a success.
TEST_F(SocialTest, RegistrationFallsBackOnTheStoredPlayer) {
    Social& entry = The<Social>();
    entry.OnInitializeCallback = Ok();
    entry.OnInitializeFailedCallback = Failed();
    const auto init = [&](std::string_view body, int status,
                          OrrivantEnvironment environment = OrrivantEnvironment::Production) {
        Reply("/player", body, status);
        entry.Init({environment});
        return Heard();
    };
    // With no stored player, the failure reaches its callback. Init may be called again
    // afterwards, as the next line does, and an empty body is a failure here even with status 201.
    EXPECT_EQ(init(R"({"msg": "down"})", 500), Texts{"down"});
    EXPECT_EQ(init("", 201), Texts{"The response holds no record."});

    // A player is left in the store as if by an earlier game, and the layer is then built anew, as
    // at a start. The service and its callbacks have to be fetched and set again after this.
    The<Store>().SetText("SocialDataStorePlayerDataStoreKey", R"({"social_id": "old"})");
    Layer.emplace();
    The<Social>().OnInitializeCallback = Ok();
    Reply("/player", "", 500);
    The<Social>().Init({});
    // The stored player counts as a success for the callback, yet the service doesn't call itself
    // initialized, because the server has not confirmed the player.
    EXPECT_EQ(Heard(), Texts{"ok"});
    EXPECT_FALSE(The<Social>().IsInitialized());
    EXPECT_EQ(The<Social>().GetPlayer().SocialId, "old");

    Register();
    The<Social>().OnInitializeFailedCallback = Failed();
    // A second Init is refused with an error, and the requests after it still work.
    The<Social>().Init({OrrivantEnvironment::Development});
    The<Social>().GetPlayer("a/b?", Ok(), {}, {});
    EXPECT_EQ(Heard(), (Texts{"ok", "Multiple init requested", "ok"}));
    The<Social>().GetPlayer("a/b?", Ok(), {}, {});
    EXPECT_EQ(Heard(), Texts{"ok"});
    // The slash and the question mark must be escaped, or the id would change the path and start a
    // query.
    EXPECT_EQ(Server.Received("/dev/proxy/api/v1/player/a%2Fb%3F/detail").size(), 1u) << "the empty answer is cached";
}

// Heard() is compared with a list of exactly one text, so a callback that is called twice, or both
// callbacks, would fail a row. The 204 row expects one failure with an empty text, which is not
// the same as no call.
TEST_F(SocialTest, EachKindOfAnswerReachesItsCallbackOnce) {
    const struct {
        int Status;
        const char *Body, *Heard;
    } cases[] = {
        {200, "[]", "ok"},
        {201, "", "ok"},
        {204, "", ""},
        {403, R"({"error_code": 7, "msg": "not allowed"})", "not allowed"},
        {500, "", "Error code is null"},
        {500, "<html>", "Error parsing response, error: line 1: expected a value, found '<'"},
        {200, R"([{"id": "x"}])", R"(line 1: [0].id: "x" is no int)"},
    };
    // An error's own msg goes to the caller, and other failures get a text about what was wrong
    // with the body. A member of the wrong type makes even a 200 a failure, and the text names its
    // place, `[0].id`.
    for (const auto& c : cases) {
        Reply("/honorwall", c.Body, c.Status);
        HonorWall::GetHonors(Ok(), Failed());
        EXPECT_EQ(Heard(), Texts{c.Heard}) << c.Status << c.Body;
    }
}

// Compares the text of the members, so their order counts too. An absent description is sent as
// null, while an absent team id is left out. The first two rows show one function choosing its
// path by whether the search text is empty.
TEST_F(SocialTest, RequestsHaveTheirPathsAndMembers) {
    using namespace TeamService;
    const struct {
        // A function, so that the request is sent in its turn in the loop and not while the table
        // is built.
        std::function<void()> Send;
        const char *Path, *Members;
    } cases[] = {
        {[&] { Await(GetTeamsAsync("")); }, "/team/suggest", R"("level":0})"},
        {[&] { Await(GetTeamsAsync("ab")); }, "/team/search", R"("search":"ab"})"},
        {[&] { Await(CreateTeamAsync("A", 50, 3, TeamType::CLOSED, 7, {})); }, "/team/create",
         R"("badge":7,"capacity":50,"name":"A","required_level":3,"team_type":1,"description":null})"},
        {[&] { Await(KickMemberAsync("x")); }, "/team/kick_member", R"("target_social_id":"x"})"},
        {[&] { Await(IncrementStatAsync(2, "s")); }, "/team/stat/increment", R"("incr_val":2,"stat_meta_id":"s"})"},
        {[&] { Await(UpdatePlayerStatAsync("s", StatOp::Set, 5)); }, "/player/update_stat",
         R"("stat_meta_id":"s","op":"set","val":5})"},
        {[&] { Await(SetTeamCoopEventClaimedAsync(3, 4, 5)); }, "/team_coop_event/set_claimed",
         R"("coop_event_id":3,"reward_id":4,"schedule_id":5})"},
        {[&] { Await(GetWarRankingAsync("w", {})); }, "/team_war/ranking", R"("team_war_id":"w"})"},
        {[&] { Await(GetWarPhaseRankingAsync("w", 2, "t")); }, "/team_war/phase_ranking",
         R"("team_war_id":"w","team_id":"t","phase":2})"},
        {[&] { Await(InboxManager::MarkAsRead(5)); }, "/inbox/mark_as_read", R"("id":5})"},
        {[] { The<TournamentRepository>().JoinTournament({3, 8}, 2, {}, {}); }, "/tournament/join",
         R"("tournament_id":3,"schedule_id":8,"segment_id":2})"},
        {[] { The<TournamentRepository>().AddMatch({3, 8}, {}, {}, {}); }, "/tournament/add_match",
         R"("tournament_id":3,"schedule_id":8,"score_updates":[]})"},
    };
    for (const auto& c : cases) {
        c.Send();
        Settle();
        // Must stop the test on a failure, as OwnFields() reads the last body. Each path occurs in
        // one row only, so one request is the right count.
        ASSERT_EQ(Bodies(c.Path).size(), 1u) << c.Path;
        EXPECT_EQ(OwnFields(c.Path), c.Members);
    }
}

// Covers how a team is read, and which failures throw, which return false and which are passed
// over.
TEST_F(SocialTest, TeamsAreReadAndTheirFailuresTakeTheirPaths) {
    Register();
    Reply("/team/detail", R"({"team_id": "t1", "name": "Owls", "online_count": 1, "team_members": [
        {"social_id": "me", "role": 3, "status": 1, "player_info": {"player_name": "Ann", "status": 2}},
        {"social_id": "b", "role": 0, "player_info": {}}],
        "team_stat": {"previous_stats": [{"id": "old", "value": 1}], "current_stats": [null, {"id": "s", "value": 9}]}})");
    // The member whose player_info is empty is left out, so one of two remains. Its status is the
    // 2 of player_info, not the 1 beside it. The null among the statistics is skipped, and "old"
    // isn't found because only the current ones are searched.
    Team team = Await(TeamManager::GetTeam("t1"));
    EXPECT_TRUE(team.IsMember());
    ASSERT_EQ(team.GetTeamMembers().size(), 1u);
    EXPECT_EQ(team.Members[0].Status, 2);
    EXPECT_EQ(team.GetStatValue("s"), 9);
    EXPECT_FALSE(team.GetStat("old") || team.GetStat(""));

    // An answer whose members don't include the player is no valid join: it throws, and the team
    // keeps what it had. A refusal with 403 is an ordinary outcome and returns false.
    Reply("/team/join", R"({"name": "Other", "team_members": [{"social_id": "x"}]})");
    EXPECT_THROW(Await(team.JoinAsync(The<Social>().Life)), InvalidOperation);
    EXPECT_EQ(team.Name, "Owls");
    Reply("/team/join", "", 403);
    EXPECT_FALSE(Await(team.JoinAsync(The<Social>().Life)));

    // The same body has two results: suggestions drop the null, while the list of the player's own
    // requests rejects the answer as a whole.
    Reply("/team/suggest", "[null]");
    EXPECT_TRUE(Await(TeamManager::SuggestedTeams()).empty());
    Reply("/team/player_join_requests", "[null]");
    EXPECT_THROW(Await(TeamService::GetPlayerJoinRequestsAsync()), TeamOperationException);
    Reply("/team/accept", "nonsense");
    EXPECT_FALSE(Await(Team::AcceptJoinRequestAsync("b")));

    Reply("/team/create", R"({"error_code": 7, "msg": "taken"})", 409);
    // Written out instead of EXPECT_THROW because the message and both codes are checked;
    // ADD_FAILURE catches the case that nothing is thrown.
    try {
        Await(TeamManager::CreateTeam("A", 0, "", TeamType::OPEN, 0, 50));
        ADD_FAILURE();
    } catch (const TeamOperationException& error) {
        EXPECT_EQ(fmt::format("{} {} {}", error.what(), error.ErrorCode, error.HttpStatus), "taken 7 409");
    }

    // Noon at an offset of +02:00 is 10:00 in UTC. A date that can't be read becomes 0 ticks and
    // leaves the rest of the state usable.
    Reply("/team_war/state", R"({"state": {"end_date": "2024-05-01T12:00:00+02:00", "phase_1_start_date": "soon"}})");
    const WarState war = Await(TeamManager::GetWarState("w")).value();
    EXPECT_EQ(ToText(war.EndDateUtc()), "2024-05-01T10:00:00Z");
    EXPECT_EQ(Ticks(war.StartDateUtc()), 0);
}

// Init needs both the own entry and the board. It fails first because just one of them is
// answered, and a second call then succeeds.
TEST_F(SocialTest, TheLeaderboardIsCachedAndMergesTheOwnScore) {
    Register();
    Reply("/leaderboard/get_user", R"({"social_id": "me", "score": 10})");
    Leaderboard board(4);
    board.Init(Ok(), Failed());
    EXPECT_EQ(Heard(), Texts{"The response holds no record."});
    Reply(
        "/leaderboard/get_board_ext",
        R"({"global": {"records": [{"social_id": "b", "score": 12}, {"social_id": "me", "score": 10}]}, "local": {"records": []}})");
    board.Init(Ok(), Failed());
    EXPECT_EQ(Heard(), Texts{"ok"});

    // The callback hears 15, the known 10 plus the added 5, whereas the lists show the server's 14
    // afterwards. With 14 the player passes the other's 12 and is first in the global list, and is
    // put into the local list, which was empty.
    Reply("/leaderboard/4/score", R"({"score": 14})");
    board.AddScore(5, [&](const BoardPlayer& entry) { heard.push_back(ToText(entry.Score)); }, Failed());
    EXPECT_EQ(Heard(), Texts{"15"});
    EXPECT_EQ(OwnFields("/leaderboard/4/score"), R"("leaderboard_id":4,"score":5,"operation":"incr"})");
    board.GetLeaderboard(
        [&](const Leaderboard::Container& all) {
            for (const auto& list : {all->Global, all->Local})
                heard.push_back(fmt::format("{} {}", list->Records->at(0).PlayerName, list->Records->at(0).Score));
        },
        Failed());
    // Reads the list without Heard(), which would let a request finish: the answer has to come
    // from the cache within the call.
    EXPECT_EQ(heard, (Texts{"Ann 14", "Ann 14"})) << "at once";

    heard.clear();
    // Once the clock is set back by an hour, the cached board is no longer used.
    The<Clock>().SetDeviceTime(The<Clock>().UtcNow() - std::chrono::hours(1));
    Reply("/leaderboard/get_board_ext", R"({"msg": "busy"})", 503);
    for (int caller = 0; caller < 2; ++caller) board.GetLeaderboard(Ok(), Failed());
    EXPECT_EQ(Heard(), (Texts{"busy", "busy"}));
    // Two requests come from the two calls of Init and one from the two callers at the end, who
    // share it and both hear its error.
    EXPECT_EQ(Bodies("/leaderboard/get_board_ext").size(), 3u);
}

// The fixed time makes the token predictable. It expires 31,104,000 seconds after its issue, which
// is 360 days, and that sum no longer fits a signed 32-bit number.
TEST_F(SocialTest, AReportCarriesATokenThatTheJournalLeavesOut) {
    The<Clock>().SetDeviceTime(FromUnixSeconds(2'140'000'000));
    const std::string token = JwtHelper::GenerateJwtToken("u", "g", "k", "s");
    // Part 1 lies between the dots, after the header. It is compared as encoded text, so the order
    // of the members counts.
    EXPECT_EQ(Split(token, '.').at(1),
              Base64Url(R"({"sub":"u","iss":"g","iat":2140000000,"exp":2171104000,"social_id":"s"})"));

    // An empty id is refused, but it still leaves an event, which is looked for below.
    EXPECT_FALSE(ReportManager::ReportTeam(""));
    EXPECT_TRUE(ReportManager::ReportMessage("a b", "team_1"));
    // Whole lines are compared, so the journal's line must end right after `token=`. The space in
    // the id is written as a plus sign.
    EXPECT_EQ(std::ranges::count(
                  The<Journal>().Lines(),
                  "open https://report.example/report_server/report?message_id=a+b&channel=team_1&type=message&token="),
              1);
    DeliverEvents();
    std::set<std::string> events;
    for (const auto& request : Server.Received("/v3/event")) events.insert(request.Record()["type"]);
    EXPECT_TRUE(events.contains("team_report_null_id") && events.contains("message_reported"));
}

// --- Tournaments

class TournamentTest : public SocialTest {
protected:
    static constexpr TournamentAndScheduleId Played{3, 8};

    // The player has joined tournament 3 in its schedule 8. An offer of any other schedule is
    // therefore a run that the player is not in.
    TournamentTest() {
        Register();
        Offer(8);
        Reply("/tournament/mine", R"({"tournaments": [{"id": 3, "schedule_id": 8}]})");
    }
    // With a server time of 1000, the remaining seconds are `end` less 1000. The null in the list
    // makes each test that uses this also check that such an entry is skipped.
    void Offer(int schedule, int end = 9000) {
        Reply(
            "/tournament/all",
            fmt::format(
                R"({{"server_time": 1000, "tournaments": [null, {{"id": 3, "schedule_id": {}, "end_date": {}, "state": 1}}]}})",
                schedule, end));
    }
    // Returns null when the list of tournaments could not be loaded.
    std::shared_ptr<Tournament> Init() {
        The<TournamentManager>().Init({});
        Settle();
        return The<TournamentManager>().GetTournamentById(3);
    }
    static std::size_t Pending() { return TournamentDataStore::GetOfflineScores(Played).size(); }
};

// A clear success keeps nothing. After a 500 or an unreadable answer the server may or may not
// have the score, so it is kept for later and the caller still hears "ok". The rows share one
// store: their counts add up to 2, until the code for an ended run removes them all.
TEST_F(TournamentTest, AScoreIsKeptOnlyIfTheServerMayNotHaveIt) {
    const auto tournament = Init();
    const struct {
        int Status;
        const char *Body, *Heard;
        std::size_t Pending;
    } cases[] = {
        {200, R"({"added_score": 5})", "ok", 0},
        {201, "", "ok", 0},
        {500, "", "ok", 1},
        {200, "nonsense", "ok", 2},
        {400, R"({"error_code": 4003})", "Tournament has ended", 0},
    };
    for (const auto& c : cases) {
        Reply("/tournament/score", c.Body, c.Status);
        tournament->AddScore(5, Ok(), Failed());
        EXPECT_EQ(Heard(), Texts{c.Heard}) << c.Status;
        EXPECT_EQ(Pending(), c.Pending) << c.Status;
    }

    // Without having joined, a score is refused and not kept, and the one kept earlier stays
    // untouched.
    TournamentDataStore::SaveOfflineScore(Played, 1);
    tournament->HasJoined = false;
    tournament->AddScore(5, Ok(), Failed());
    EXPECT_EQ(Heard(), Texts{"Cannot add score to this tournament."});
    EXPECT_EQ(Pending(), 1u);
}

// The first key of the index holds no number where the tournament's id should be, and it must not
// disturb the reading of the second.
TEST_F(TournamentTest, KeptScoresAreUploadedOnceAndOnlyThoseAreDeleted) {
    The<Store>().SetText("OfflineScores_KeyIndex",
                         R"(["OfflineScores_Tournament_x_1", "OfflineScores_Tournament_3_8"])");
    The<Store>().SetText("OfflineScores_Tournament_3_8", R"([{"Score": 10, "Timestamp": 77}])");
    // A failed list says nothing about which runs are over, so no kept score may be deleted
    // because of it.
    Reply("/tournament/all", "", 500);
    EXPECT_FALSE(Init());
    EXPECT_EQ(Pending(), 1u) << "without a list of runs";

    // The second call comes while the first upload is still under way and must not send the score
    // again. The 15 is saved during that upload too, so its success may delete the 10 alone.
    for (int refresh = 0; refresh < 2; ++refresh) The<TournamentRepository>().SyncOfflineScores(Played);
    TournamentDataStore::SaveOfflineScore(Played, 15);
    Settle();
    ASSERT_EQ(Bodies("/tournament/scores").size(), 1u);
    EXPECT_EQ(Bodies("/tournament/scores")[0]["player_scores"].dump(), R"([{"score":10,"date":77,"online":false}])");
    EXPECT_EQ(TournamentDataStore::GetOfflineScores(Played).at(0).Score, 15);

    // Schedule 8 is no longer offered. Its remaining score is dropped without an upload, and both
    // keys leave the index.
    Offer(9);
    Init();
    EXPECT_EQ(The<Store>().GetText("OfflineScores_KeyIndex"), "[]") << "the run is over";
    EXPECT_EQ(Bodies("/tournament/scores").size(), 1u);
}

// One pointer is held throughout, so that the test sees each refresh change the object that
// callers already have, not replace it.
TEST_F(TournamentTest, ARefreshKeepsTheObjectsAndComesSoonerNearTheEnd) {
    // The run ends 20 seconds after the server's time of 1000.
    Offer(8, 1020);
    const auto tournament = Init();
    The<TournamentManager>().OnTournamentsUpdated.Connect(The<Social>().Life, Ok());
    EXPECT_TRUE(tournament->HasJoined);
    EXPECT_EQ(tournament->GetRemainingSeconds(), 20);

    // The refresh is due after 5 seconds: 4.5 bring nothing, and the next half second brings it.
    // The player's own list still names schedule 8, so the new run counts as not joined.
    Offer(9);
    Pass(4.5);
    EXPECT_EQ(Heard(), Texts{});
    Pass(0.5);
    EXPECT_EQ(Heard(), Texts{"ok"});
    EXPECT_EQ(tournament->Data.ScheduleId, 9);
    EXPECT_FALSE(tournament->HasJoined);

    // A tournament that is missing from the list is marked as completed, because callers may still
    // hold it.
    Reply("/tournament/all", R"({"tournaments": []})");
    Pass(5);
    EXPECT_EQ(Heard(), Texts{"ok"});
    EXPECT_EQ(tournament->Data.TournamentState, TournamentState::Completed);
}

// --- The chat

class ChatTest : public SocialTest {
protected:
    ChatTest() {
        Register();
        chat = OpenChat();
        chat->OnChatError.Connect(life, [this](const std::string& title, const std::string& message) {
            heard.push_back(title + ": " + message);
        });
    }

    // Plays the server's side. The payload is put in as it stands, so it must be JSON text
    // already.
    void Receive(std::string_view type, std::string_view payload, std::string_view channel = "team_t1") {
        Transport->OnMessage.Raise(
            fmt::format(R"({{"type": "{}", "channel": "{}", "payload": {}}})", type, channel, payload));
    }
    // Confirms the event that was sent last, by its id. It has to be called after that send and
    // before the next one.
    void Acknowledge(std::string_view channel = "team_t1") {
        Receive("acked", Json{{"source_event_id", Transport->Sent.back()["id"]}}.dump(), channel);
    }
    static std::string Text(std::string_view id) {
        return fmt::format(R"({{"id": "{}", "payload_type": "text", "payload": {{"text_message": "hi"}}}})", id);
    }
    // The ids are cut to 14 characters, the length of "join_request_b", so that whatever follows
    // in such an id doesn't matter.
    Texts Ids() const {
        Texts ids;
        for (const auto& message : chat->Messages()) ids.push_back(message->ID.substr(0, 14));
        return ids;
    }
    // Empties the list of sent events. Their ids are left out of the texts, so that the expected
    // values can be literal.
    Texts TakeSent() {
        Texts sent;
        for (const Json& event : std::exchange(Transport->Sent, {})) {
            sent.push_back(
                fmt::format("{} {} {}", event.value("type", ""), event.value("channel", ""), event["payload"].dump()));
        }
        return sent;
    }

    std::shared_ptr<TeamChatManager> chat;
    // The tests tie their tasks and callbacks to it. As the last member it is destroyed before the
    // things that they use.
    Scope life{"test"};
};

TEST_F(ChatTest, ASendWaitsForItsAcknowledgment) {
    EXPECT_EQ(TakeSent(), (Texts{"connect player_me {}", "connect player_me {}", "connect team_t1 {}"}));
    // A blank text is refused before anything is sent: it is missing from the events that are
    // checked further down.
    EXPECT_FALSE(Await(chat->SendTextMessageAsync(life, "  ")));
    EXPECT_EQ(Heard(), Texts{"Input Error: Message cannot be empty"});

    // The help is confirmed before its message has arrived, and the message must be marked as
    // helped when it comes. Its type and member names are in another case on purpose, as case
    // doesn't count there.
    const Task<bool> help = chat->SendHelpAsync(life, "h");
    Acknowledge();
    EXPECT_TRUE(Await(help));
    Receive("MESSAGE_CREATED",
            R"({"ID": "h", "payload_type": "Help_Request", "payload": {"help_request": {"requested": 2}}})");
    EXPECT_TRUE(chat->Messages().at(0)->As<HelpMessage>()->IsHelpedByMe);
    EXPECT_EQ(chat->Messages()[0]->Sender.Name, "Unknown");

    // Neither an acknowledgment from another channel nor a denial without an event id ends the
    // wait. The denial is only reported, and the send fails by itself between 9.5 and 10.25
    // seconds.
    const Task<bool> grant = chat->GrantRewardAsync(life, 3, {});
    Acknowledge("team_other");
    Receive("denied", R"({"reason": "no"})");
    Pass(9.5);
    EXPECT_TRUE(grant.IsRunning());
    Pass(0.75);
    EXPECT_EQ(Heard(), (Texts{"Request Denied: no",
                              "Send Error: Failed to grant reward request. Reason: Server acknowledgment timed out"}));
    EXPECT_EQ(TakeSent(),
              (Texts{R"(send_help team_t1 {"target_message_id":"h"})", R"(grant_reward team_t1 {"max_receiver":3})"}));

    // A send whose scope has ended gives false without an error, even if its acknowledgment comes
    // later. The byte that is no UTF-8 must not make the send throw.
    Scope cancelled("cancelled");
    const Task<bool> text = chat->SendTextMessageAsync(cancelled, "a\xFF");
    cancelled.End();
    Acknowledge();
    EXPECT_FALSE(Await(text));
    EXPECT_EQ(Heard(), Texts{});
}

// The flag tells whether the bytes are reported as a parse error; the other rows are dropped in
// silence. The last row is nested 5,000 deep, which must end in an error and not in an exhausted
// stack.
TEST_F(ChatTest, NonsenseIsDroppedOrReported) {
    const std::pair<std::string, bool> cases[] = {
        {"", false},
        {" {}", false},
        {"\xFF\xFE", false},
        {R"({"type": "acked"})", false},
        {R"({"type": "other", "channel": "team_t1", "payload": {}})", false},
        {R"({"type": "message_created", "channel": "team_t1", "payload": null})", false},
        {R"({"type": "message_created", "channel": "team_t1", "payload": {"id": 5}})", false},
        {R"({"type": "message_created", "channel": "team_t1", "payload": {"payload_type": "text", "payload": {}}})",
         false},
        {R"({"type": "message_created", "channel": "team_t1", "payload": []})", true},
        {R"({"type": 5, "channel": "team_t1"})", true},
        {R"({"payload": )" + std::string(5000, '[') + "}", true},
    };
    for (const auto& [bytes, isReported] : cases) {
        // Raised directly and not by Receive(), which would wrap the bytes in a proper event.
        Transport->OnMessage.Raise(bytes);
        const Texts errors = Heard();
        EXPECT_EQ(errors.size() == 1 && errors[0].starts_with("Message Parse Error"), isReported) << bytes;
    }
    EXPECT_EQ(Ids(), Texts{});
    // The stray byte stands right before the closing quote. It alone is replaced by U+FFFD, and
    // the quote still ends the text.
    Receive("message_created", Text("a\xC3"));
    EXPECT_EQ(Ids(), Texts{"a\uFFFD"});
}

TEST_F(ChatTest, TheListIsOrderedAndHasOneEntryForEachApplicant) {
    Reply("/team/detail", R"({"team_id": "t1", "team_members": [{"social_id": "me", "role": 2, "player_info": {}}]})");
    Reply("/team/join_requests", R"([{"social_id": "b", "player_info": {}}])");
    Receive("message_created", Text("z"));
    // The same page is delivered twice, and "z" is known before either, yet each id is listed
    // once. A request during a running one gets an empty list at once.
    for (int page = 0; page < 2; ++page) {
        const auto history = chat->GetHistoryAsync(life, 20);
        EXPECT_EQ(Await(chat->GetHistoryAsync(life, 20)), ChatMessages{}) << "while one is loading";
        Receive("acked",
                fmt::format(R"({{"payload_type": "history_delivered", "payload": {{"messages": [{}, null, {}]}}}})",
                            Text("z"), Text("a")));
        EXPECT_EQ(Await(history)->size(), 3u);
        Pass(1);
    }
    // An update for an unknown id adds the message. The texts carry no dates and come out by id,
    // although they arrived as z, a, m; the join request stands at the end.
    Receive("message_updated", Text("m"));
    EXPECT_EQ(Ids(), (Texts{"a", "m", "z", "join_request_b"}));

    // After the rejection arrives, the applicant's entry goes, as the server lists no more
    // requests.
    Reply("/team/join_requests", "[]");
    Receive("message_deleted", R"({"id": "m"})");
    Receive("message_created", R"({"id": "r", "payload_type": "join_reject", "payload": {"join_reject": {}}})");
    Settle();
    EXPECT_EQ(Ids(), (Texts{"a", "r", "z"}));

    // No answer gives nullopt after about 10 seconds, which callers can tell from the empty list
    // of a call that came while another was loading.
    const auto unanswered = chat->GetHistoryAsync(life, 20);
    Pass(10.25);
    EXPECT_EQ(Await(unanswered), std::nullopt);
}

// The dropped connection leads to a second manager for the same channel, while the test still
// holds the first. Both get the message, as the old one's list shows, but the event is raised
// once.
TEST_F(ChatTest, OnlyTheCurrentManagerRaisesTeamEventsAndAKickDisposesOfAll) {
    TeamEvents& events = TeamManager::Events();
    events.OnMemberLeft.Connect(life, Ok());
    events.OnPlayerKicked.Connect(life, Ok());
    Transport->Drop();
    const auto replacement = Await(TeamChatManager::GetCurrentTeamChatAsync());
    ASSERT_NE(replacement, chat);
    Pass(2.5);
    Receive("message_created", R"({"id": "a", "payload_type": "member_left", "payload": {"member_left": {}}})");
    EXPECT_EQ(Heard(), Texts{"ok"});
    EXPECT_EQ(Ids(), Texts{"a"});

    // A kick comes on the player's own channel, not on the team's. It is heard once and closes
    // both managers.
    Receive("message_created", R"({"payload_type": "KICK"})", "player_me");
    EXPECT_EQ(Heard(), Texts{"ok"});
    EXPECT_FALSE(chat->IsAvailable() || replacement->IsAvailable());
}

TEST_F(ChatTest, ItReconnectsFiveTimesWithGrowingWaits) {
    Transport->AcceptsConnects = false;
    Transport->Addresses.clear();
    Transport->Drop();
    std::vector<int> times;
    for (int second = 1; second < 200; ++second) {
        Pass(1);
        // Adds the current second for each new attempt and does nothing if there was none, so the
        // list holds the time of each.
        times.resize(Transport->Addresses.size(), second);
    }
    // Without the 15 seconds of the attempt before, the waits are 2, 4, 8, 16 and 30: 21 - 2 - 15
    // = 4, and 120 - 75 - 15 = 30. A sixth attempt after another 30 would come at 165, well within
    // the loop.
    EXPECT_EQ(times, (std::vector{2, 21, 44, 75, 120}));  // each attempt takes 15 seconds
    EXPECT_FALSE(The<OrrivantChat>().IsAttemptingReconnection());

    // Giving up ends only the automatic attempts. Asking for the chat connects again, and the old
    // manager becomes available with it.
    Transport->AcceptsConnects = true;
    EXPECT_TRUE(Await(TeamChatManager::GetCurrentTeamChatAsync())->IsAvailable());
    EXPECT_TRUE(chat->IsAvailable());
}

// Here a connection opens and is closed at once, so the attempts take no time. The first comes
// after 2 seconds and the next 4 later, at 6, within the 3 + 4 that pass.
TEST_F(ChatTest, ItReconnectsToAServerThatClosesNewConnectionsAtOnce) {
    Transport->DropsConnects = true;
    Transport->Drop();
    Pass(3);
    Transport->DropsConnects = false;
    Pass(4);
    EXPECT_TRUE(chat->IsAvailable());

    Transport->DropsConnects = true;
    Transport->Drop();
    // The five waits add up to 2 + 4 + 8 + 16 + 30 = 60 seconds. If each short connection started
    // the count afresh, the attempts would not have ended by now.
    Pass(70);
    EXPECT_FALSE(The<OrrivantChat>().IsAttemptingReconnection()) << "after five attempts";
}

TEST_F(ChatTest, QueuedEventsGoOutOnceAndInOrder) {
    FakeTransport transport;
    // The helpers read this pointer, so TakeSent() now sees what the test's own client sends.
    Transport = &transport;
    ChatClient client(transport);
    // Nothing is connected yet, so both events wait in the queue.
    for (const char* const type : {"a", "b"}) client.SendMessageAsync(life, "c", type, "{}", true).Forget();
    transport.FailsSends = true;
    transport.ConnectAsync("", {}).Forget();
    Pass(3);
    transport.Drop();
    // Time without a connection must not count as failed sends: both events are still there after
    // 30 seconds.
    Pass(30);
    EXPECT_EQ(client.QueuedCount(), 2u);

    transport.ConnectAsync("", {}).Forget();
    // The failures go on over the new connection and add to those from before the drop. The second
    // event waits behind the first, so it has its own tries left when sending works again.
    Pass(13.5);
    EXPECT_EQ(client.QueuedCount(), 2u);
    transport.FailsSends = false;
    Pass(1.5);
    EXPECT_EQ(TakeSent(), Texts{"b c {}"}) << "the first is given up after three failures";
}

}  // namespace
}  // namespace social
