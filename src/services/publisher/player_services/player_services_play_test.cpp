// The whole game against the development server.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "base/files/files.h"
#include "engine/network/encoding.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"

namespace {

using Json = nlohmann::json;

// Plays the lines once the game has started, and quits when the publisher is idle.
testing::AssertionResult Play(const DevServer& server, const std::string& lines) {
    return PlayScript("wait-for \"Trovara TapToPlayMenu\"\n" + lines + "\nwait-for-publisher\nquit", server.Player);
}

std::string Answers(std::string_view more = "{}") {
    Json changes = Json::parse(R"({"answers": {"/v3/open": {"compliance": {"tos": {"required": false}}}}})");
    // The flag makes update merge nested objects. Without it, an "answers" object in `more` would
    // replace the whole default one, and the terms would be required again.
    changes.update(Json::parse(more), true);
    return changes.dump();
}

// Reads all that the server has recorded, so the counts cover every run against the same server,
// not just the last.
std::vector<Json> EventsOf(const DevServer& server, std::string_view type) {
    std::vector<Json> events = server.Records("/v3/event");
    std::erase_if(events, [&](const Json& event) { return event["type"].get<std::string>() != type; });
    return events;
}

}  // namespace

TEST(PublisherStorage, ACollectibleIsClaimedOnceAndTheModelComesBackFromTheServer) {
    DevServer server(Answers(R"({"answers": {"/api/v2/collectibles": [
        {"id": 1, "message": "Coins", "button_name": "First", "payload": [{"key": "Coins/Amount", "value": 50}]},
        {"id": 2, "message": "Nothing", "button_name": "Second", "payload": [{"key": "Gems", "value": 1}]}]}})"));
    ASSERT_TRUE(Play(server, R"(
cheat Publisher "Claim collectible"
expect storage.collectibles 2
cheat Publisher "Load storage"
tap First
tap Second
wait 1
expect storage.collectibles 0
expect storage.version 1
cheat Publisher "Add level"
cheat Publisher "Save storage"
)"));

    // With the database and SQLite's two side files gone, the second run can get the model only
    // from the server. A write-ahead log left behind could still hold local data.
    for (const char* file : {"player.db", "player.db-wal", "player.db-shm"}) remove(server.Player / file);
    // The first run reached version 1 with the claims, and its save makes it 2. The 1050 coins
    // contain the 50 of the first collectible once; a second claim would make them 1100.
    ASSERT_TRUE(Play(server, R"(
cheat Publisher "Load storage"
expect storage.collectibles 0
expect storage.version 2
expect storage.model.Level 2
expect storage.model.Coins.Amount 1050
)"));
    EXPECT_EQ(server.Records("/api/v2/collectibles/1/claim").size(), 1u);
    EXPECT_EQ(EventsOf(server, "storage_restored").size(), 1u);
}

TEST(PublisherWebStore, APurchaseIsPaidAndConfirmedOnce) {
    DevServer server(Answers());
    ASSERT_TRUE(Play(server, R"(
cheat Publisher "Buy on the web" coins_large
wait-for-journal "plugin: openURLInWebView"
wait-for-publisher  # a list request that is still under way would use up an attempt of the poll
bridge OnWebViewClosed user
wait 200
)"));
    // Nothing is paid yet at this point, so the poll that follows the closing of the web view runs
    // through all of its 8 attempts.
    EXPECT_EQ(server.Records("/v3/direct_store/list_ds_payments").size(), 1u + 8) << "at the start, and the poll";

    // The event carries the checkout address, which the test needs to pay in the player's place.
    const std::string url = EventsOf(server, "orrivant_ds_checkout_started").at(0)["value_string1"];
    EXPECT_TRUE(url.starts_with(server->Address() + "/checkout-v3?code="));
    EXPECT_TRUE(
        url.ends_with("&checkout_context=zeroshot_webview&checkout_var=default&client_id=3&auto_redirect=true"
                      "&success_path=/checkout-completed-successfully"));
    // Hands over the query from the question mark on, so that the payment belongs to the code of
    // this very checkout.
    ASSERT_EQ(server->Handle({.Method = "POST", .Target = "/checkout-v3/pay" + url.substr(url.find('?'))}).Status, 200);

    // The payment was made after the first run had quit, so a later start has to find it. The
    // second pass shows that it is not confirmed again: the counts below cover all three runs.
    for (int run = 0; run < 2; ++run) {
        ASSERT_TRUE(Play(server, "cheat Publisher \"Open web store\"\nwait-for-publisher\npause 5"));
    }
    EXPECT_EQ(EventsOf(server, "orrivant_ds_payment_pending").size(), 1u);
    EXPECT_EQ(server.Records("/v3/direct_store/mark_ds_payment_processed").size(), 1u);
    EXPECT_EQ(EventsOf(server, "orrivant_ds_payment_completed").at(0)["value_double1"], 4.99);
}

TEST(PublisherOffers, AnOfferIsClosedThenBoughtAndItsPicturesAreFetchedOnce) {
    DevServer server(Answers());
    const std::filesystem::path cache = server.Player / "OfferAssets";
    const std::filesystem::path panel = cache / Hex(Sha256(server->Address() + "/files/offer-panel.png"));
    create_directories(cache);
    WriteFile(cache / "outdated", "x");
    // Has the right name, the hash of the picture's address, but the wrong content. A cache that
    // checked only whether the file exists would keep it.
    WriteFile(panel, "damaged");

    const std::string ready = "wait-for-journal \"offer: ready\"\nwait 2\n";
    const std::string ask =
        "cheat Publisher \"Ask for offer\" home\n"
        "wait-for-journal \"offer: shown with 2 options\"\nwait 0.5\n";
    // Taps are screen positions, so they depend on the window's size and the offer's layout: the
    // first closes the offer, the second buys one of its options.
    ASSERT_TRUE(Play(server, ready + ask + "tap 968 450\nwait-for-journal \"offer: dismissed\"\n" + ask +
                                 "tap 750 1420\nwait-for-journal \"offer: bought kit_for_videos\""));
    ASSERT_TRUE(Play(server, ready + ask + "key Escape\nwait-for-journal \"offer: dismissed\""));

    EXPECT_FALSE(exists(cache / "outdated"));
    EXPECT_EQ(ReadFile(panel), ReadFile("tools/server/files/offer-panel.png"));
    // One fetch over both runs: the first replaces the damaged file, and the second uses the
    // cached one.
    EXPECT_EQ(server.Records("/files/offer-panel.png").size(), 1u);
    // The tap, the purchase and the Escape key each close an offer, so a purchase counts here too.
    EXPECT_EQ(EventsOf(server, "orrivant_offer_closed").size(), 3u);

    // The third request is the first of the second run. It shows what outlives a restart, two
    // showings and a purchase of explorers_kit, and what does not: the session's list of offers is
    // empty again.
    const Json request = server.Records("/api/v2/offers").at(2);
    EXPECT_EQ(request["offer_counts"], Json::parse(R"([{"key": "explorers_kit", "count": 2}])"));
    EXPECT_EQ(request["purchased_offers"], Json::array({"explorers_kit"}));
    EXPECT_TRUE(request["offers"].at(1)["template"].is_null());
    EXPECT_EQ(request["session_stats"]["list_of_offers"], Json::array());

    const std::string closed = "\nwait-for-journal \"offer: dismissed\"\n";
    // In a window of another shape the closing tap has to land elsewhere, so this passes only if
    // the layout follows the new size.
    EXPECT_TRUE(Play(server, ready + ask + "resize 1440 900\nwait 0.1\ntap 921 213" + closed));
}

TEST(PublisherOffers, AnOfferWithoutItsStorePriceIsNotShown) {
    DevServer server(Answers(R"({"answers": {"/api/v2/offers/assets": {
        "image_urls": [], "purchase_options": [{"name": "kit_for_coins", "type": "IAP", "value": "kit"}]}}})"));
    // The first request fails for want of a price. The price list then starts with an entry that
    // is too short, which must not keep the one for "kit" from being read, and the second request
    // succeeds. The fetched signals come before the first request and after the offer has
    // appeared; neither may add a showing or a failure to the counts below.
    ASSERT_TRUE(Play(server, R"(
wait-for-journal "offer: ready"
bridge TriggerOnOfferUIFetched early
cheat Publisher "Ask for offer" home
wait-for-publisher
bridge ReceiveLocalizedPrice "broken:1;kit:$4.99:4.99:USD;"
cheat Publisher "Ask for offer" home
wait-for "OrrivantUI DynamicCanvas"
bridge TriggerOnOfferUIFetched again
)"));
    const std::vector<Json> failures = EventsOf(server, "offerui_not_shown");
    ASSERT_EQ(failures.size(), 1u);
    EXPECT_EQ(EventsOf(server, "orrivant_offer_shown").size(), 1u);
    EXPECT_EQ(failures[0]["value_string1"], "kit_for_coins has no local pricing.");
}

TEST(WebRequests, AFailedOneIsTriedAgainUntilItSucceeds) {
    // The fault covers the first two requests only, so the third gets the normal answer.
    const DevServer server(Answers(R"({"faults": {"/samples/ok": {"status": 500, "times": 2}}})"));
    ASSERT_TRUE(Play(server, "cheat \"Web requests\" Succeeds\nwait 10"));
    std::vector<int> answers;
    for (const Json& request : server.Requests()) {
        if (request["path"] == "/samples/ok") answers.push_back(request["status"]);
    }
    // Comparing the whole list also proves that no further request follows the one that succeeded.
    EXPECT_EQ(answers, (std::vector{500, 500, 200}));
}
