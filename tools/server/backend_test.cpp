/*
 * These tests hand requests straight to Backend::Handle, without a socket. The id and secret for
 * signing are read from the publisher.json that the backend itself wrote, so its settings are
 * tested along with it. Each test has a temporary folder with its own copy of the answers file,
 * and can rewrite that file or restart the backend without disturbing the others.
 */
#include "server/backend.h"

#include <gtest/gtest.h>

#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "engine/network/encoding.h"

namespace {

using Json = nlohmann::json;

class BackendTest : public testing::Test {
protected:
    BackendTest() {
        // The path is relative, so the tests must run from the folder that holds tools.
        std::filesystem::copy_file("tools/server/answers.json", answersFile);
        Restart();
        backend->WriteSettingsFor(folder.Path);
        settings = Json::parse(*ReadFile(folder.Path / "publisher.json"));
    }
    // The old backend is destroyed before the new one reads the same data folder, so only what was
    // saved survives. The settings stay valid because the id and secret are in the saved state.
    void Restart() { backend.emplace(folder.Path / "data", answersFile, "http://127.0.0.1:1"); }

    HttpRequest Signed(std::string path, const Json& record) const {
        // The record travels as text inside "data", the wrapping that Handle undoes, and the
        // signature is made over the finished body.
        const std::string body = Json{{"data", record.dump()}}.dump();
        return {.Target = std::move(path),
                .Headers = {{"gameid", settings["GameId"]},
                            {"authorization", Hex(HmacSha256(settings["GameSecret"].get<std::string>(), body))}},
                .Body = body};
    }
    int StatusOf(std::string path, const Json& record = Json::object()) {
        return backend->Handle(Signed(std::move(path), record)).Status;
    }
    // Parsing throws on a body that is empty or plain text, so such answers are tested with
    // StatusOf.
    Json Ask(std::string path, const Json& record = Json::object()) {
        return Json::parse(backend->Handle(Signed(std::move(path), record)).Body);
    }

    // Declared first because answersFile is built from its path, and thus removed last, after the
    // backend that keeps its files there.
    const TemporaryFolder folder;
    const std::filesystem::path answersFile = folder.Path / "answers.json";
    std::optional<Backend> backend;
    Json settings;
};

TEST_F(BackendTest, RefusesStrangersAndFilesOutsideItsFolder) {
    // The copy is taken before either is changed, so each request is wrong in one way only: one
    // has a body that no longer fits its signature, the other a foreign game id.
    HttpRequest changed = Signed("/v3/event", Json::object()), otherGame = changed;
    changed.Body += " ";
    otherGame.Headers["gameid"] = "other";
    EXPECT_EQ(backend->Handle(changed).Status, 401);
    EXPECT_EQ(backend->Handle(otherGame).Status, 401);

    // The folder must exist, and publisher.json does lie one level above it, so the 404 comes from
    // refusing the path and not from a missing file.
    std::filesystem::create_directory(folder.Path / "files");
    EXPECT_EQ(backend->Handle({.Method = "GET", .Target = "/files/../publisher.json"}).Status, 404);
    // Text where a number is expected raises a Json exception, which Handle turns into 400.
    EXPECT_EQ(StatusOf("/v3/storage/sync", {{"version", "x"}}), 400);
}

TEST_F(BackendTest, WithstandsRequestsThatTheGameNeverSends) {
    const auto nested = [](std::string_view open, std::string_view close) {
        std::string text;
        for (int i = 0; i < 100'000; ++i) text += open;
        text += "0";
        for (int i = 0; i < 100'000; ++i) text += close;
        return text;
    };
    // One body nests objects, the other arrays inside an object. Both go 100,000 levels deep, far
    // past the 200 that ObjectIn keeps, and logging them whole could exhaust the stack.
    for (const std::string& body : {nested("{\"a\":", "}"), "{\"a\":" + nested("[", "]") + "}"}) {
        EXPECT_EQ(backend->Handle({.Method = "POST", .Target = "/click/a", .Body = body}).Status, 200);
    }
    const Json user = {{"user_id", Ask("/v3/open")["user_id"]}};
    // The byte 0xff never occurs in UTF-8. Had it entered the saved state, writing that would fail
    // from then on, which the next request would show.
    EXPECT_EQ(StatusOf("/api/v2/collectibles/\xff/claim", user), 400);
    EXPECT_EQ(StatusOf("/v3/open", user), 200);
}

TEST_F(BackendTest, KeepsTermsStorageAndClaimsOverARestart) {
    const Json first = Ask("/v3/open");
    const Json user = {{"user_id", first["user_id"]}};
    EXPECT_EQ(first["compliance"]["tos"]["required"], true);
    // Without a user_id, each call opens a new user.
    EXPECT_NE(Ask("/v3/open")["user_id"], first["user_id"]);
    Ask("/v3/tos/accept", user);
    Ask("/v3/storage/sync", {{"user_id", first["user_id"]}, {"version", 3}, {"storage_data", "new"}});
    // The older version arrives last and must not replace version 3, as the download after the
    // restart shows.
    Ask("/v3/storage/sync", {{"user_id", first["user_id"]}, {"version", 2}, {"storage_data", "old"}});
    EXPECT_EQ(Ask("/api/v2/collectibles", user).size(), 1u);
    Ask("/api/v2/collectibles/1/claim", user);

    Restart();
    const Json second = Ask("/v3/open", user);
    EXPECT_EQ(second["compliance"]["tos"]["required"], false);
    // The hash from before the restart still earns a 204, although the terms were accepted in
    // between.
    EXPECT_EQ(StatusOf("/v3/open", {{"user_id", first["user_id"]}, {"hash", first["hash"]}}), 204);
    EXPECT_EQ(Ask("/v4/user", user)["user_id"], first["user_id"]);
    EXPECT_EQ(Ask("/v3/storage/download", user), (Json{{"version", 3}, {"storage_data", "new"}}));
    EXPECT_EQ(Ask("/api/v2/collectibles", user), Json::array());
}

TEST_F(BackendTest, ListsAPaymentOnlyToItsPayerAndUntilItIsProcessed) {
    const std::string list = "/v3/direct_store/list_ds_payments";
    const Json payer = {{"user_id", "a"}};
    const std::string code =
        Ask("/v3/direct_store/start_checkout", {{"user_id", "a"}, {"product_id", "coins_small"}})["escrow_code"];
    // A checkout that was started but not paid is not listed.
    EXPECT_EQ(Ask(list, payer), Json::array());

    const HttpRequest pay{.Target = "/checkout-v3/pay?code=" + EscapeUrl(code)};
    backend->Handle(pay);
    EXPECT_EQ(Ask(list, {{"user_id", "b"}}), Json::array());
    const Json payment = Ask(list, payer).at(0);
    EXPECT_EQ(payment["purchased_product"]["product_id"], "coins_small");

    Ask("/v3/direct_store/mark_ds_payment_processed",
        {{"user_id", "a"}, {"transaction_id", payment["transaction_id"]}});
    // Paying again with the same code must not bring back a payment that was already processed.
    backend->Handle(pay);
    EXPECT_EQ(Ask(list, payer), Json::array());
}

TEST_F(BackendTest, FollowsTheAnswersFileAsItChanges) {
    WriteFile(answersFile, R"({"answers": {"/health_check": {"retry_period": 5}},
                               "faults": {"/v3/event": {"status": 500, "times": 2}}})");
    // The file sets only retry_period, so the retry_count of 4 shows that the answer is merged
    // with the route's own.
    EXPECT_EQ(Ask("/health_check"), (Json{{"retry_period", 5}, {"retry_count", 4}}));
    for (const int status : {500, 500, 200}) EXPECT_EQ(StatusOf("/v3/event"), status);

    // Text that does not parse leaves the last good answers in force.
    WriteFile(answersFile, "{ half written");
    EXPECT_EQ(Ask("/health_check")["retry_period"], 5);
}

}  // namespace
