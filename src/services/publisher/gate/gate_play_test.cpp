/*
 * Plays the start gate, the consent choices, the settings popup and the social rewards as a player
 * would, and checks both the screen and what the server received. Most tests run a PlayScript in
 * the server's Player folder, so a second script in the same folder is a restart of the same
 * player. Tests that have to act between steps drive a TestGame directly instead. Scripts whose
 * records are counted afterwards end with wait-for-publisher, since the posts are queued and not
 * sent on the spot.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "base/files/files.h"
#include "services/publisher/consent/consent_manager.h"

#include "services/publisher/orrivant_core.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"
#include "testing/test_game.h"
#include "ui/screens/settings_sections.h"

namespace {

using Json = nlohmann::json;

// Changes to the server's open response, and remote values.
std::string Answers(std::string_view open, const Json& remote = Json::object()) {
    // The text must be valid JSON, or parse throws. With "{}" the server's usual open response
    // stands, and that one asks for the terms.
    return Json{{"answers", {{"/v3/open", Json::parse(open)}}}, {"remote", remote}}.dump();
}

int CountEvents(const DevServer& server, std::string_view type) {
    // Each event record must carry a "type" that is a string, as get throws on any other kind.
    const auto isOfType = [&](const Json& record) { return record["type"].get<std::string>() == type; };
    return static_cast<int>(std::ranges::count_if(server.Records("/v3/event"), isOfType));
}

// A journal that does not exist reads as empty, so a search in it finds nothing instead of
// failing.
std::string JournalOf(const DevServer& server) { return ReadFile(server.Player / "journal.txt").value_or(""); }

}  // namespace

TEST(Gate, AnOfflinePlayerHasNoGateAndNoPrivacyButton) {
    const TemporaryFolder data;
    // No server is started, which makes this player offline from the first frame.
    TestGame game(data.Path);
    EXPECT_EQ(The<OrrivantUI>().Step(), GateStep::Done);
    ASSERT_TRUE(game.RunUntil([] { return The<GameStateService>().IsGameReady(); }));
    // The limit is in game time, and it fails the test if an offline start begins to wait for
    // answers that cannot come.
    EXPECT_LT(The<Clock>().Time(), 2.5);
    EXPECT_TRUE(The<SettingsSections>().Templates.empty());
}

TEST(Gate, TheTermsHoldTheLoadersBackAndAreAcceptedOnce) {
    DevServer server;
    // Escape and four seconds of waiting must not get past the terms: the publisher is ready by
    // then, yet no loader has run. Loading goes on only after acceptButton.
    EXPECT_TRUE(PlayScript(R"(
        wait-for "OrrivantUI TosPopup"
        wait-for-journal "parent publisher: terms shown"
        tap 690 1031  # a link in the text
        wait-for-journal "open https://example.com/privacy"
        key Escape
        wait 4
        expect publisher.gate terms
        expect publisher.ready true
        expect loaders.order []
        tap acceptButton
        wait-for-journal "parent publisher: terms accepted"
        go-on
        expect publisher.gate done
        tap item any
        expect map.found 1
        wait-for-publisher)",
                           server.Player));
    std::vector<Json> events = server.Records("/v3/event");
    // Leaves just the status events, of which one play must send exactly one.
    std::erase_if(events, [](const Json& event) { return event["type"] != "pubsdk_status"; });
    ASSERT_EQ(events.size(), 1u);
    // The numbered fields are the slots of the event: value_string1 is its first text parameter,
    // value_int1 its first whole number.
    EXPECT_EQ(events[0]["value_string1"], "trovara-dev");
    // The second text has to match the user id that the same record carries in its own field.
    EXPECT_EQ(events[0]["value_string2"], events[0]["user_id"]);
    EXPECT_EQ(events[0]["value_int1"], 1);

    // Without a server, the stored response must not ask again either.
    constexpr std::string_view StartsByItself =
        "wait 2.4\nexpect publisher.gate loading\nwait 0.2\nexpect publisher.gate done";
    server.Stop();
    // The script brackets the moment of the start: the gate is still loading after 2.4 seconds and
    // done 0.2 seconds later, with no tap in between.
    EXPECT_TRUE(PlayScript(StartsByItself, server.Player));
    server.Start();
    EXPECT_TRUE(PlayScript(StartsByItself, server.Player));
    // Status 204 means an answer without content, so the server was asked again but sent no new
    // response, and the stored one was used.
    EXPECT_NE(JournalOf(server).find("publisher: /v3/open 204"), std::string::npos);
    // One acceptance over three plays shows that neither restart asked or queued it again.
    EXPECT_EQ(server.Records("/v3/tos/accept").size(), 1u);
}

TEST(Gate, TheNoticesComeInTheirOrderAndTheGameDoesNotWaitForTheAdsQuestion) {
    // The terms are required by default, so this player gets all three questions: terms, video
    // notice, then ads.
    const DevServer server(Answers(R"({"compliance": {"vppa": {"required": true}, "ccpa": {"required": true}}})"));
    EXPECT_TRUE(PlayScript(R"(
        tap "OrrivantUI TosPopup/acceptButton"
        wait-for "OrrivantUI VppaPopup"
        bridge UserConsentAction TOS_ACCEPT  # an answer that comes twice does not count for the next question
        wait 0.5
        expect publisher.gate notice
        tap acceptButton
        wait 4
        expect publisher.gate done
        key Escape
        tap consentCheckbox
        tap submitButton
        wait-for-journal "attribution: sharing is off"
        wait-for-publisher)",
                           server.Player));
    // The second TOS_ACCEPT arrives while the gate is at the notice. It must neither queue the
    // terms again nor answer the notice.
    EXPECT_EQ(server.Records("/v3/tos/accept").size(), 1u);
    EXPECT_EQ(server.Records("/v3/vppa/accept").size(), 1u);
    ASSERT_EQ(server.Records("/v3/ccpa/status").size(), 1u);
    // Tapping the checkbox before submitting turns the answer into a refusal. The settings popup
    // test submits without touching it and gets true.
    EXPECT_EQ(server.Records("/v3/ccpa/status")[0]["accepted"], false);
}

TEST(Gate, AQuestionReturnsAfterTheOfflineNotice) {
    // Each response makes a different question the first one. Setting "tos" to null takes the
    // terms away so that the video notice leads, and a minimum version of 9 is above the game's
    // own.
    const struct {
        const char *open, *popup;
    } cases[] = {
        {"{}", "TosPopup"},
        {R"({"compliance": {"tos": null, "vppa": {"required": true}}})", "VppaPopup"},
        {R"({"compliance": {"blocked": {"is_blocked": true}}})", "BlockedPopup"},
        {R"({"internal_config": {"min_app_version": "9"}})", "ForceUpdatePopup"},
    };
    for (const auto& c : cases) {
        // A new server for each case keeps the answers of one from reaching the next.
        const DevServer server(Answers(c.open));
        // The offline notice takes the place of the question, and once it is gone the same popup
        // must be on top again. This exercises the loop in Ask for each kind of question.
        const std::string script = fmt::format(R"(
            wait-for "OrrivantUI {0}"
            network none
            bridge UserConsentAction RETRY_CONNECTION
            wait 1
            expect views.open.0 "OrrivantUI NetworkOfflinePopup"
            network local
            tap retryButton
            wait 1
            expect views.open.0 "OrrivantUI {0}")",
                                               c.popup);
        EXPECT_TRUE(PlayScript(script, server.Player)) << c.popup;
    }
}

TEST(Gate, AnOldVersionNeverPasses) {
    // The minimum has to stay above the game's own version, or the popup would not appear. Support
    // is switched on because the script taps its button.
    const DevServer server(Answers(R"({"internal_config": {"min_app_version": "0.100", "support_enabled": true}})"));
    // Neither the two buttons, a stray TOS_ACCEPT nor time in the background may move the gate on,
    // and no loader may run.
    EXPECT_TRUE(PlayScript(R"(
        tap updateButton
        wait-for-journal "open market://details?id="
        tap supportButton
        wait-for-journal "support: "
        bridge UserConsentAction TOS_ACCEPT
        pause 5
        wait 5
        expect publisher.gate update
        expect views.open.0 "OrrivantUI ForceUpdatePopup"
        expect loaders.order [])",
                           server.Player));
}

TEST(Gate, TheBlockedPopupComesBackUntilTheServerLetsThePlayerIn) {
    DevServer server(Answers(R"({"compliance": {"blocked": {"is_blocked": true}}})"));
    TestGame game(server.Player);
    // The assertions leave only this lambda when they fail, not the test, so the checks after a
    // call still run.
    const auto tapAndWait = [&] {
        ASSERT_TRUE(game.RunUntil([] { return bool(The<Interface>().FindToTap("actionButton")); }));
        // Stands in for the native dialog's answer, which closes the popup and makes the game
        // request the user again.
        The<OrrivantAndroid>().Receive("UserConsentAction", "DELETE_REQUEST_CANCEL");
        // Waits for whichever popup comes next: the blocked one again, or the terms once the
        // player is let in.
        ASSERT_TRUE(game.RunUntil([] { return The<OrrivantPopupManager>().CurrentPopup() != nullptr; }));
    };

    tapAndWait();
    EXPECT_EQ(The<OrrivantUI>().Step(), GateStep::Blocked) << "still blocked";
    // With /v4/user failing, no new response arrives, so the game has to keep the one that blocks.
    server.ChangeAnswers(R"({"faults": {"/v4/user": {"status": 500}}})");
    tapAndWait();
    EXPECT_EQ(The<OrrivantUI>().Step(), GateStep::Blocked) << "the request failed";
    server.ChangeAnswers("{}");
    tapAndWait();
    // Once the block is lifted, the start goes on to the next question instead of straight into
    // the game.
    EXPECT_EQ(The<OrrivantUI>().Step(), GateStep::Terms);
    EXPECT_TRUE(The<OrrivantCore>().IsReady());
}

TEST(Consent, ARefusalHoldsOverARestartUntilThePlayerChangesIt) {
    // The country makes the consent popup appear, which the players in the other tests do not
    // meet.
    const DevServer server(Answers(R"({"user_country": "DE"})"));
    EXPECT_TRUE(PlayScript(R"(
        tap acceptButton
        wait-for ConsentPopup
        wait 4
        expect publisher.gate consent
        tap DenyAll
        go-on
        tap item any
        wait-for-publisher)",
                           server.Player));
    // The second play finds no popup to tap and still has all three purposes refused.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        expect publisher.consent.analytics false
        expect publisher.consent.crash false
        expect publisher.consent.attribution false
        tap item any
        wait-for-publisher)",
                           server.Player));
    // Nothing may have been written for analytics, although an item was tapped in both plays.
    EXPECT_EQ(JournalOf(server).find("analytics: "), std::string::npos);
    // The popup was dismissed in the first play and did not come back in the second.
    EXPECT_EQ(CountEvents(server, "cmp_popup_dismissed"), 1);
    EXPECT_EQ(ReadFile(server.Player / "files/ORRIVANT_TC_STRING"), "desk.000000000");

    // The player can change their mind in the settings: one switch turns analytics on and leaves
    // crash reports off. The tap on the sound button then has to reach analytics in the same run,
    // without a restart.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        open "Trovara SettingsScreen"
        tap GdprButton
        tap "Consent Settings"
        tap Switch
        tap Save
        wait 0.5
        expect publisher.consent.analytics true
        expect publisher.consent.crash false
        tap "OrrivantUI SettingsPopup/closeButton"
        tap SetSound
        wait-for-journal "analytics: gui_interaction gui_element=sound")",
                           server.Player));
}

// The game asks for neither, because only a phone with a tracking prompt of its own has a reason to.
TEST(Consent, ItCanBeDelayedAndDeniedWithoutAsking) {
    const TemporaryFolder data;
    TestGame game(data.Path);
    std::vector<std::pair<bool, bool>> results;
    // OnInitialize notes both of its arguments for each call, so the two starts can be compared as
    // a list.
    const ConsentStart start{
        .IsUcForced = true,
        .IsAutoDeny = true,
        .ShouldInitWithDelay = true,
        .OnInitialize = [&](bool isInitialized, bool asks) { results.emplace_back(isInitialized, asks); }};
    for (const std::int64_t millisecondsLate : {0, 1}) {
        // 24 * 3,600,000 milliseconds are one day after the install. At exactly that moment the
        // start is still delayed, and one millisecond later it goes ahead.
        const std::chrono::milliseconds now(The<OrrivantCore>().InstallTime() + 24 * 3'600'000 + millisecondsLate);
        The<Clock>().SetDeviceTime(DateTime(now));
        The<OrrivantConsentManager>().InitializeUc(start);
    }
    // The first pair is the delayed call, the second the one that initialised. Neither asks the
    // player.
    EXPECT_EQ(results, (std::vector<std::pair<bool, bool>>{{false, false}, {true, false}}));
    // A definite false, not an empty answer: the automatic refusal counts as the player's choice.
    EXPECT_EQ(The<TrackingConsent>().Answer(ConsentPurpose::Analytics), false);
}

TEST(PublisherSettingsPopup, ItsActionsRunAndAFailedRequestShowsAnError) {
    // The fault happens once, so the first tap on GdprButton shows the error popup and the second
    // opens the settings.
    const DevServer server(R"({"faults": {"/v3/settings": {"status": 500, "times": 1}}})");
    EXPECT_TRUE(PlayScript(R"(
        go-on
        open "Trovara SettingsScreen"
        tap GdprButton
        tap "OrrivantUI ErrorPopup/okButton"
        tap GdprButton
        tap "Privacy Policy"
        wait-for-journal "open https://example.com/privacy"
        tap orrivantIdButton
        wait-for-journal "copy '"
        tap "Request my data"
        tap "OrrivantUI PinPopup/backButton"
        tap GdprButton
        tap "Personalised ads"
        tap submitButton
        tap GdprButton
        wait-for "OrrivantUI SettingsPopup"
        key Escape
        wait 1
        expect views.open.0 "Trovara SettingsScreen"
        wait-for-publisher)",
                           server.Player));
    ASSERT_EQ(server.Records("/v3/ccpa/status").size(), 1u);
    // The popup was submitted unchanged, so its preset choice, acceptance, is what gets sent.
    EXPECT_EQ(server.Records("/v3/ccpa/status")[0]["accepted"], true);
}

TEST(PublisherServices, AFollowIsRewardedOnceAndAReviewRunsOneAtATime) {
    // The list mixes a name the game does not know, entries without a reward, and names in
    // different letter case.
    const char* const networks = R"({"buttons": [
        {"name": "Instagram", "url": "https://example.com/a", "active": true, "reward": 50},
        {"name": "unknown", "url": "https://example.com/b", "active": true},
        {"name": "facebook", "url": "https://example.com/c", "active": true},
        {"name": "reddit", "url": "https://example.com/d", "active": true, "reward": 100}]})";
    // The list is passed as a text, so it sits as a string within the remote values and is parsed
    // separately from them.
    const DevServer server(Answers("{}", {{"tembla_social_popup_config", networks}}));
    EXPECT_TRUE(PlayScript(R"(
        go-on
        cheat Publisher "Follow us"
        pause 5
        tap Reddit
        wait-for-journal "open https://example.com/d"
        pause 5
        tap Reddit
        pause 5
        cheat Publisher "Ask for review"
        cheat Publisher "Ask for review"
        wait-for-journal "review: the prompt is shown"
        answer store no
        cheat Publisher "Ask for review"
        wait 1
        wait-for-publisher)",
                           server.Player));
    // Both taps count as clicks, but the reward for the same network is granted only the first
    // time.
    EXPECT_EQ(CountEvents(server, "tembla_socials_button_click"), 2);
    EXPECT_EQ(CountEvents(server, "tembla_socials_reward_grant"), 1);
    // Three requests for a review are made, the second right after the first, and just one prompt
    // is counted as shown.
    EXPECT_EQ(CountEvents(server, "RateUs_Shown"), 1);
    EXPECT_EQ(CountEvents(server, "RateUs_NotShown"), 2);
}
