// The services over real HTTP, on an engine without the game.
#include <gtest/gtest.h>

#include "app/tracking/crash_reporter.h"
#include "base/files/temporary_folder.h"
#include "engine/device/journal.h"
#include "engine/frame/engine.h"
#include "engine/store/store.h"
#include "services/kits/kits_on_desk.h"
#include "services/publisher/adapters/lifetime_value_adapter.h"
#include "services/publisher/age_range/age_range.h"
#include "services/publisher/analytics_adapter.h"
#include "services/publisher/offers/offer_history.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/storage/player_save_data.h"
#include "services/publisher/storage/storage_manager.h"
#include "services/publisher/test_publisher.h"
#include "services/publisher/web_store/payments.h"

namespace {

using Json = TestPublisher::Json;

// Gives a test a server, a data folder and a model that outlast a restart. Start builds the
// engine, the core and the storage anew on the same folder, so a second Start plays a later run.
// Storage is built on the core and the core on the engine, so they are declared in that order and
// destroyed in reverse.
class PlayerServices : public testing::Test {
protected:
    PlayerServices() { server.WriteSettings(folder.Path); }

    // Ends the previous run, if there is one.
    void Start(const std::function<void()>& beforeTheAnswers = {}) {
        storage.reset();
        core.reset();
        Folders folders = FindFolders();
        folders.Data = folder.Path;
        engine.emplace(
            EngineOptions{.Folders = folders, .Output = EngineOptions::OutputKind::Nothing, .Scripted = true});
        storage.emplace(core.emplace(*engine));
        core->Init();
        if (beforeTheAnswers) beforeTheAnswers();
        Settle();
    }
    void Settle() {
        // One frame runs even if the core is idle already. The wait then ends once the core is
        // idle, at the latest after 1800 more frames. A failed assertion leaves just this method,
        // and the test goes on.
        engine->Frame();
        for (int frame = 0; frame < 1800 && !core->IsIdle(); ++frame) engine->Frame();
        ASSERT_TRUE(core->IsIdle());
    }

    const TemporaryFolder folder;
    TestPublisher server;
    PlayerSaveData model;
    std::optional<Engine> engine;
    std::optional<Provided<OrrivantCore>> core;
    std::optional<OrrivantStorageManager> storage;
};

}  // namespace

TEST_F(PlayerServices, OnlyANewerAndReadableSnapshotReplacesTheStoredOne) {
    const auto restore = [&](int version, const char* data) {
        server.Answer("/v3/storage/download", 200, Json{{"version", version}, {"storage_data", data}}.dump());
        Start();
        return storage->Snapshot().Version;
    };
    EXPECT_EQ(restore(3, R"({"Level": 9, "Stats": {"Mana": 1}, "Achievements": {"Won": {}}})"), 3);
    EXPECT_EQ(restore(2, R"({"Level": 2})"), 3);
    // Version 4 is newer, but its data is no JSON, so version 3 must stay.
    EXPECT_EQ(restore(4, "<html>"), 3);

    model.Name = "kept";
    model.Stats.Health = 5;
    storage->LoadStorage(model, false);
    // Members that the snapshot lacks keep the model's value, so Name stays. Stats is replaced as
    // a whole: expected never sets Health, so the 5 must be gone although the snapshot names just
    // Mana.
    PlayerSaveData expected;
    expected.Name = "kept";
    expected.Level = 9;
    expected.Stats.Mana = 1;
    expected.Achievements.Clear();
    expected.Achievements["Won"] = {};
    EXPECT_EQ(WriteJson(model), WriteJson(expected));
}

TEST_F(PlayerServices, OfTheSavesDuringAnUploadOnlyTheNewestIsSent) {
    Start();
    storage->LoadStorage(model, false);
    // The first save goes out as version 1. Level 3 waits as version 2, level 4 replaces it as
    // version 3, and the second save at level 4 changes nothing and takes no version.
    for (const int level : {2, 3, 4, 4}) {
        model.Level = level;
        storage->SaveStorage();
    }
    Settle();
    std::vector<int> versions;
    for (const auto& request : server.Received("/v3/storage/sync")) versions.push_back(request.Record()["version"]);
    EXPECT_EQ(versions, (std::vector{1, 3}));
}

TEST_F(PlayerServices, ANewerSnapshotThatComesLateReplacesTheModelToo) {
    server.Answer("/v3/storage/download", 200, R"({"version": 3, "storage_data": "{\"Level\": 9}"})");
    // LoadStorage runs while the download is still unanswered, so the manager has to keep hold of
    // the model and fill it when version 3 arrives.
    Start([this] { storage->LoadStorage(model, false); });
    EXPECT_EQ(model.Level, 9);
}

TEST_F(PlayerServices, ACollectibleWhoseClaimFailedIsClaimedAgainButNotGranted) {
    server.Answer("/api/v2/collectibles", 200, R"([{"id": 7, "payload": [{"key": "Level", "value": 5}]}])");
    server.Answer("/api/v2/collectibles/7/claim", 500);
    Start();
    storage->LoadStorage(model, false);
    storage->ClaimNextCollectible();
    Settle();
    // The server still lists collectible 7. The new run must repeat the claim by itself, as the
    // test does not ask for it again, and must not offer the collectible a second time.
    Start();
    EXPECT_EQ(server.Received("/api/v2/collectibles/7/claim").size(), 2u);
    EXPECT_FALSE(storage->HasPendingCollectibles());
}

TEST_F(PlayerServices, TheUserStateKeepsItsLimitsAndTravelsWithEventsAfterARestart) {
    Start();
    // A key of 41 letters is refused. Keys 0 to 15 then fill sixteen places and 16 is refused,
    // while a key that is already there can still change, so 15 becomes -1. With 1 to 14 removed,
    // 0 and 15 are left.
    Orrivant::SetUserState(std::string(41, 'k'), 1);
    for (int key = 0; key <= 16; ++key) Orrivant::SetUserState(ToText(key), key);
    Orrivant::SetUserState("15", -1);
    for (int key = 1; key < 15; ++key) Orrivant::RemoveUserStateField(ToText(key));
    TemblaOrrivantManager().LogLtv(1.5f);

    Start();
    const Json event = server.Received("/v3/event").back().Record();
    EXPECT_EQ(event["user_state"], R"({"0":0,"15":-1})");
    EXPECT_EQ(event["ltv"], 1.5);
}

TEST_F(PlayerServices, TheOfferHistoryKeepsTenOffersAndEachFirstTime) {
    Start();
    Orrivant::OfferHistory history;
    for (int time = 1; time <= 11; ++time) {
        const Orrivant::Offer offer{.OfferName = "kit", .Timestamp = time};
        history.AddOffer(offer);
        history.AddFirstOffer(offer, time < 5 ? "home" : "shop");
    }
    // A new history reads what the first one stored. Of the times 1 to 11 the oldest is dropped,
    // which leaves 2 to 11, while the count still says 11.
    const Orrivant::OfferHistory stored;
    ASSERT_EQ(stored.GetOfferList().size(), 10u);
    EXPECT_EQ(stored.GetOfferList().front().Timestamp, 2);
    EXPECT_TRUE(stored.GetSessionOfferList().empty());
    EXPECT_EQ(WriteJson(stored.GetOfferCounts()), R"([{"key":"kit","count":11}])");
    EXPECT_EQ(The<Store>().GetText("orrivant_first_offer_timestamps"),
              R"({"list":[{"key":"kit_home","timestamp":1},{"key":"kit_shop","timestamp":5}]})");
}

TEST_F(PlayerServices, APaymentIsHandedOverOncePerRunUntilItIsConfirmed) {
    server.Answer("/v3/direct_store/list_ds_payments", 200,
                  R"([{"transaction_id": "t1", "purchased_product": {"product_id": "coins", "price": 2}}])");
    server.Answer("/v3/direct_store/mark_ds_payment_processed", 500);
    int handedOver = 0, refused = 0;
    double revenue = 0;
    // The local payments object ends before the next Start destroys the core it was built on.
    const auto run = [&](bool confirms) {
        Start();
        OrrivantPayments payments(*core);
        payments.OnRevenue.Connect(payments.Life, [&](double price) { revenue += price; });
        payments.Initialize({.OnPaymentPending =
                                 [&](const OrrivantPayment& payment) {
                                     ++handedOver;
                                     // The second confirmation must neither count the revenue
                                     // again nor be refused.
                                     for (int time = 0; confirms && time < 2; ++time) payments.ConfirmPurchase(payment);
                                 },
                             .OnError =
                                 [&](const OrrivantPaymentsError& error) {
                                     refused +=
                                         error.Type == OrrivantPaymentErrorType::ConfirmPurchaseInvalidTransaction;
                                 }});
        Settle();
        // No payment with this identifier was handed over, so it is refused once in each of the
        // three runs and its price never reaches the revenue.
        payments.ConfirmPurchase({.PurchasedProduct = {.Price = 100}, .TransactionId = "forged"});
        payments.CheckForPendingPurchases();
        Settle();
    };
    // The first run leaves t1 unconfirmed, so the second gets it again and confirms it. The server
    // answers 500 and the confirmation stays in the stored queue. The third run sends it again and
    // gets 200. That makes two handovers, two requests and a revenue of 2.
    run(false);
    run(true);
    server.Answer("/v3/direct_store/mark_ds_payment_processed", 200);
    run(true);

    EXPECT_EQ(handedOver, 2);
    EXPECT_EQ(refused, 3);
    EXPECT_EQ(revenue, 2);
    EXPECT_EQ(server.Received("/v3/direct_store/mark_ds_payment_processed").size(), 2u);
    EXPECT_EQ(The<Store>().GetText("ORRIVANT_CONFIRM_QUEUE"), "[]");
}

TEST_F(PlayerServices, ADamagedConfirmationQueueIsReportedOnce) {
    Start();
    // A lone brace is no complete JSON. The first instance has to report it and the second must
    // stay quiet.
    The<Store>().SetText("ORRIVANT_CONFIRM_QUEUE", "{");
    int errors = 0;
    for (int run = 0; run < 2; ++run) {
        OrrivantPayments payments(*core);
        payments.Initialize({.OnError = [&](const OrrivantPaymentsError&) { ++errors; }});
    }
    EXPECT_EQ(errors, 1);
}

TEST_F(PlayerServices, AnUnavailableAgeRangeStartsACooldownThatSurvivesARestart) {
    Start();
    {
        // The inner block ends this manager before Start takes down its run.
        AgeRangeManager ageRange(The<OrrivantAndroid>());
        The<OrrivantAndroid>().Receive("OniOSAgeRangeResult", R"({"error": "no", "errorType": "other"})");
        EXPECT_FALSE(ageRange.IsUnavailableCooldownActive());
        The<OrrivantAndroid>().Receive("OniOSAgeRangeResult", R"({"error": "no", "errorType": "notAvailable"})");
        Settle();
    }
    Start();
    AgeRangeManager ageRange(The<OrrivantAndroid>());
    EXPECT_TRUE(ageRange.IsUnavailableCooldownActive());
    ageRange.SendAgeRangeSkippedEvent();
    Settle();
    EXPECT_EQ(server.Received("/v3/event").back().Record()["value_int2"], 30);
    // The server outlives the restart, so it still has both errors of the first run. The skipped
    // event is not counted among them.
    EXPECT_EQ(std::ranges::count_if(server.Received("/v3/event"),
                                    [](const auto& event) { return event.Record()["type"] == "age_range_error"; }),
              2);
    // The length is looked up when the question is asked, so zero days end a cooldown that is
    // already running.
    The<RemoteValues>().Set("age_range_unavailable_cooldown_days", "0");
    EXPECT_FALSE(ageRange.IsUnavailableCooldownActive());
}

TEST_F(PlayerServices, CrashKeysWaitForTheReporterAndBreadcrumbsForAnError) {
    Start();
    const KitsOnDesk kits;
    The<CrashReporter>().SetCollectionEnabled(true);
    Provided<OrrivantAnalyticsManager> adapter;
    // Keys wait until the adapter is initialized, and the later value replaces the earlier one, so
    // "early" never gets to the journal.
    CrashContext::SetKey("level", "early");
    CrashContext::SetKey("level", "late");
    adapter.InitializeAnalytics();
    OrrivantLog::Log("TEST", "a breadcrumb");

    const auto isInJournal = [](std::string_view text) {
        return std::ranges::any_of(The<Journal>().Lines(),
                                   [&](const std::string& line) { return line.find(text) != line.npos; });
    };
    EXPECT_FALSE(isInJournal("a breadcrumb"));
    OrrivantLog::LogError("TEST", "broken", true);
    EXPECT_TRUE(isInJournal("INFO|TEST|a breadcrumb"));
    EXPECT_TRUE(isInJournal("[TEST] broken"));
    EXPECT_TRUE(isInJournal("late"));
    EXPECT_FALSE(isInJournal("early"));
}

TEST(AgeRange, TheBackendFormHasOnlyThePresentMembers) {
    // The response comes first although the input starts with the range, and the unknown member
    // "x" is left out.
    EXPECT_EQ(IosAgeRangeToBackendFormat(R"({"range": {"lowerBound": 13, "x": 1}, "response": "sharing"})").Text,
              R"({"response":"sharing","range":{"lower_bound":13}})");
    EXPECT_EQ(AndroidAgeRangeToBackendFormat(R"({"userStatus": "OK", "mostRecentApprovalDate": 5})").Text,
              R"({"user_status":"OK","most_recent_approval_date":5})");
    EXPECT_EQ(AndroidAgeRangeToBackendFormat(R"({"error": null})").Text, "");
}
