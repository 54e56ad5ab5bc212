// The server's rules for teams, the chat and the tournament, without sockets.
#include <gtest/gtest.h>

#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "engine/network/encoding.h"
#include "server/backend.h"

namespace {

using Json = nlohmann::json;

// Each test calls a Backend in its own temporary folder directly, and finds in `received` the
// texts that would have gone to the sockets. The constructor has registered four players before a
// test body runs.
class SocialBackendTest : public testing::Test {
protected:
    struct User {
        std::string Id, SocialId;
        int Socket = 0;
    };

    // The order matters. WriteSettingsFor produces the publisher.json whose GameId and GameSecret
    // Send needs for each request. Then /v3/open gives a user id, and that id lets /player give
    // the social id. The sockets become 1 for ann, 2 for bob, 3 for cleo and 4 for dan.
    SocialBackendTest() {
        WriteFile(folder.Path / "answers.json", "{}");
        Restart();
        backend->WriteSettingsFor(folder.Path);
        settings = Json::parse(*ReadFile(folder.Path / "publisher.json"));
        for (User* const user : {&ann, &bob, &cleo, &dan}) {
            user->Id = Json::parse(Send("/v3/open", Json::object()).Body)["user_id"];
            user->SocialId = Ask(*user, "/player")["social_id"];
            user->Socket = ++lastSocket;
        }
    }
    void Restart() {
        // emplace destroys the old backend before it builds the new one over the same data folder,
        // so a test sees what was kept on disk. The callback goes with the old object and has to
        // be set again.
        backend.emplace(folder.Path / "data", folder.Path / "answers.json", "http://127.0.0.1:1");
        backend->CarryOrder = [this](SocketOrder order) { received[order.Socket].push_back(order.Text); };
    }

    std::string Signature(const std::string& text) const {
        return HmacSha256(settings["GameSecret"].get<std::string>(), text);
    }
    HttpAnswer Send(const std::string& path, const Json& record) {
        // The body is dumped once, because the signature has to cover exactly the bytes that are
        // sent.
        const std::string body = record.dump();
        return backend->Handle({.Target = path,
                                .Headers = {{"gameid", settings["GameId"]}, {"authorization", Hex(Signature(body))}},
                                .Body = body});
    }
    HttpAnswer Post(const User& user, const std::string& path, Json record = {}) {
        // A record left at its default is a JSON null, which turns into an object at this
        // assignment.
        record["user_id"] = user.Id;
        return Send("/proxy/api/v1" + path, record);
    }
    Json Ask(const User& user, const std::string& path, Json record = {}) {
        return Json::parse(Post(user, path, record).Body);
    }
    int Act(const User& user, const std::string& action, const User& target) {
        return Post(user, "/team/" + action, {{"target_social_id", target.SocialId}}).Status;
    }

    void CreateTeam(int capacity, int requiredLevel = 0) {
        // Ann becomes the leader. `team` holds just the id, so it serves unchanged as the body of
        // join and detail requests.
        team["team_id"] = Ask(ann, "/team/create",
                              {{"name", "Owls"}, {"capacity", capacity}, {"required_level", requiredLevel}})["team_id"];
    }
    Json Roles() {
        Json roles = Json::array();
        // Dan asks because the detail needs no membership. In the answer 3 is the leader, 2 a
        // co-leader and 1 a member.
        const Json detail = Ask(dan, "/team/detail", team);
        for (const Json& member : detail["team_members"]) roles.push_back(member["role"]);
        return roles;
    }

    std::string TokenOf(const User& user) const {
        const std::string content =
            "e30." + Base64Url(Json{{"sub", user.Id}, {"iss", settings["GameId"]}, {"exp", 1}}.dump());
        // The signature covers both parts before it, joined by the dot, so a change to either
        // spoils the token. It is the same HMAC as in Send, but in Base64Url instead of hex.
        return content + "." + Base64Url(Signature(content));
    }
    int Connect(const User& user, const std::string& token) {
        return backend
            ->Handle({.Target = "/chat_server/api/v1/ws/es?social_id=" + user.SocialId + "&token=" + token,
                      .Headers = {{"authorization", "Bearer " + user.SocialId}},
                      .Socket = user.Socket})
            .Status;
    }
    // The answer to the event.
    Json Chat(const User& user, const std::string& type, const Json& payload = Json::object()) {
        const Json event = {{"id", "e"},
                            {"type", type},
                            {"channel", "team_" + team["team_id"].get<std::string>()},
                            {"payload", payload}};
        backend->HandleChatEvent(user.Socket, event.dump());
        // The answer is taken to be the last text for this socket, so the server has to send it
        // after any copy of the message that goes to the same player.
        return Json::parse(received[user.Socket].back());
    }

    // Declared before the backend, so that it is created earlier and destroyed later than the
    // object that uses its files.
    const TemporaryFolder folder;
    std::optional<Backend> backend;
    Json settings, team;
    User ann, bob, cleo, dan;
    int lastSocket = 0;
    std::map<int, std::vector<std::string>> received;
};

TEST_F(SocialBackendTest, RolesDecideWhoMayDoWhat) {
    // The required level does not bind the founder. With ann inside, bob and cleo fill the three
    // places, so dan is refused for lack of room although his level is 5 by then.
    CreateTeam(3, 5);
    EXPECT_EQ(Ask(bob, "/team/join", team)["msg"], "your level is too low");
    for (const User& user : {bob, cleo, dan}) Post(user, "/player/save", {{"level", 5}});
    for (const User& user : {bob, cleo}) EXPECT_EQ(Post(user, "/team/join", team).Status, 200);
    EXPECT_EQ(Ask(dan, "/team/join", team)["msg"], "the team is full");

    // Bob is a plain member and may not kick. Cleo, once a co-leader, still may not promote, and
    // the leader is out of her reach.
    EXPECT_EQ(Act(bob, "kick_member", cleo), 403);
    EXPECT_EQ(Act(ann, "promote_member", cleo), 200);
    EXPECT_EQ(Act(cleo, "promote_member", bob), 403);
    EXPECT_EQ(Act(cleo, "kick_member", ann), 403);
    EXPECT_EQ(Roles(), Json({3, 1, 2}));

    // The roles have to survive on disk for the rest of the test to hold.
    Restart();
    EXPECT_EQ(Post(ann, "/team/leave").Status, 200);
    // Bob joined before cleo, so he takes the lead although her role was higher.
    EXPECT_EQ(Roles(), Json({3, 2})) << "the oldest member leads";
    EXPECT_EQ(Act(bob, "demote_member", cleo), 200);
    EXPECT_EQ(Act(bob, "kick_member", cleo), 200);
    EXPECT_EQ(Roles(), Json::array({3}));
}

TEST_F(SocialBackendTest, TheChatIsForMembersWithTheirOwnToken) {
    CreateTeam(9);
    // Bob's token is genuine but names another user, hence 403. One extra character spoils the
    // signature, hence 401.
    EXPECT_EQ(Connect(ann, TokenOf(bob)), 403);
    EXPECT_EQ(Connect(ann, TokenOf(ann) + "x"), 401);
    for (const User& user : {ann, bob, cleo, dan}) ASSERT_EQ(Connect(user, TokenOf(user)), 101);
    // A socket opens for a player without a team. Membership counts at the connect event, and the
    // same socket is accepted after the join.
    EXPECT_EQ(Chat(dan, "connect")["type"], "denied");
    for (const User& user : {bob, cleo, dan}) Post(user, "/team/join", team);
    for (const User& user : {ann, bob, cleo, dan}) EXPECT_EQ(Chat(user, "connect")["type"], "acked");

    Chat(ann, "request_help", {{"requested", 2}});
    const Json target = {{"target_message_id", Json::parse(received[bob.Socket].back())["payload"]["id"]}};
    // The order of the rows matters: ann may not help herself, bob may help once, and cleo gives
    // the second of the two helps, which leaves none for dan.
    const std::pair<User, const char*> helps[] = {
        {ann, "denied"}, {bob, "acked"}, {bob, "denied"}, {cleo, "acked"}, {dan, "denied"}};
    for (const auto& [user, answer] : helps) EXPECT_EQ(Chat(user, "send_help", target)["type"], answer) << user.Socket;
    EXPECT_EQ(Chat(dan, "claim_reward", target)["type"], "denied");

    Act(ann, "kick_member", dan);
    // The kick itself sends a text to dan, so the record is emptied before the check that he hears
    // nothing more.
    received.clear();
    Chat(ann, "new_message", {{"body", "secret"}});
    EXPECT_FALSE(received.contains(dan.Socket));

    // Bob, cleo and dan joined before the help request, so a page of two cannot reach all the
    // older messages and has_more is true.
    const Json page = Chat(bob, "history_requested",
                           {{"limit", 2}, {"from_message_id", target["target_message_id"]}})["payload"]["payload"];
    EXPECT_EQ(page["messages"].size(), 2u);
    EXPECT_EQ(page["messages"][1]["payload"]["join_accept"]["target_social_id"], dan.SocialId);
    EXPECT_EQ(page["has_more"], true);

    // The file changes under a running backend and works without a restart. The fault is used up
    // after one message, so the second gets through.
    WriteFile(folder.Path / "answers.json",
              R"({"faults": {"chat/new_message": {"status": 403, "body": "muted", "times": 1}}})");
    EXPECT_EQ(Chat(ann, "new_message", {{"body", "a"}})["payload"]["reason"], "muted");
    EXPECT_EQ(Chat(ann, "new_message", {{"body", "a"}})["type"], "acked");
}

TEST_F(SocialBackendTest, TheNextRunStartsWhenOneEnds) {
    const Json run = {{"tournament_id", 1}, {"schedule_id", 1}, {"score", 5}};
    Post(ann, "/tournament/join", run);
    Post(ann, "/development/end_run");
    const Json next = Ask(ann, "/tournament/all")["tournaments"][0];
    EXPECT_EQ(next["schedule_id"], 2);
    EXPECT_EQ(next["start_date"], Ask(ann, "/tournament/result")["tournaments"][0]["end_date"]);
    // The record still names schedule 1, which has ended, so the same score is refused now.
    EXPECT_EQ(Post(ann, "/tournament/score", run).Status, 400);
    EXPECT_EQ(Ask(ann, "/tournament/score", run)["error_code"], 4003);
}

TEST_F(SocialBackendTest, TheReportPageShowsWhatItWasGiven) {
    // The team id decodes to "a <b>", and the page has to show its "<" escaped.
    const std::string address = "/report_server/report?team_id=a+%3Cb%3E&type=team&token=";
    EXPECT_EQ(backend->Handle({.Target = address + "a.b.c"}).Status, 401);
    const std::string page = backend->Handle({.Target = address + TokenOf(ann)}).Body;
    EXPECT_NE(page.find("team_id: a &lt;b>"), page.npos) << page;
    // The page lists the parameters it was given, but the token must not be among them.
    EXPECT_EQ(page.find(TokenOf(ann)), page.npos);
}

}  // namespace
