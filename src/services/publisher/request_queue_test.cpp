/*
 * Drives the request queue with a fake sender and a clock that moves by hand. Each test queues
 * records, lets Run play some seconds in small turns, and compares the noted attempts or the
 * number of waiting records. `status` sets the sender's answer and `hangs` holds it back. Restart
 * replaces the queue by one that knows only the file in the temporary folder.
 */
#include "services/publisher/request_queue.h"

#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "services/publisher/transport.h"

namespace {

class RequestQueueTest : public testing::Test {
protected:
    struct Attempt {
        std::string Data;
        int Second;
        bool operator==(const Attempt&) const = default;
    };

    RequestQueueTest() {
        clock.SetDeviceTime(FromUnixSeconds(1'800'000'000));
        Restart();
    }

    // As after a kill: only the file is left.
    void Restart() {
        queue.emplace([this](Scope& scope, const OrrivantRequest& request) { return Send(scope, request); });
        queue->RebuildQueue();
        attempts.clear();
    }

    // The attempt is noted before the wait, so a hanging record counts as tried. `status` is read
    // after the wait, so a test can still change the answer.
    Task<PublisherResponse> Send(Scope&, const OrrivantRequest& request) {
        attempts.push_back({request.Data, static_cast<int>(clock.UnscaledTime())});
        co_await Until([this] { return !hangs; });
        co_return PublisherResponse{.ResponseCode = status};
    }

    static std::string Numbered(int number) { return fmt::format(R"({{"n":{}}})", number); }
    void Add(int count, Endpoint to = Endpoint::Event) {
        for (int i = 0; i < count; ++i) {
            queue->AddToQueue({.Url = fmt::format("http://host{}", RowOf(to).Path), .Data = Numbered(i), .Target = to});
        }
    }

    void Run(double seconds, bool inBatches = true) {
        // 1/64 is exact in binary, so the sum does not drift: 1 second takes 64 turns, and 0.1
        // second takes 7.
        constexpr double Step = 1.0 / 64;
        for (double passed = 0; passed < seconds; passed += Step) {
            clock.Advance(Step);
            tasks.RunTurn();
            queue->ProcessQueues(inBatches);
            queue->SaveIfDue();
        }
    }

    TemporaryFolder folder;
    Provided<Clock> clock;
    Provided<Tasks> tasks{clock};
    Provided<Store> store{folder.Path.string()};
    std::vector<Attempt> attempts;
    int status = 500;
    bool hangs = false;
    // Declared last, so that it is destroyed first, while the members its sender uses still exist.
    std::optional<RequestQueue> queue;
};

}  // namespace

// The waits are 2, 4, 8, 16 and 32 seconds, then 1 and 2 again: 30 + 32 = 62, 62 + 1 = 63, 63 + 2
// = 65.
TEST_F(RequestQueueTest, WaitsDoubleAndBeginAgainAtTheSixthTry) {
    Add(1);
    Run(66, false);
    std::vector<int> seconds;
    for (const Attempt& attempt : attempts) seconds.push_back(attempt.Second);
    EXPECT_EQ(seconds, (std::vector{0, 2, 6, 14, 30, 62, 63, 65}));
}

// The failed records are due at second 2, but the next batch comes at 3. Records 24 to 15 go then,
// 14 to 5 at 6, and 4 to 0 at 9.
TEST_F(RequestQueueTest, RetriesTenInThreeSecondsNewestFirst) {
    Add(25);
    Run(1);
    attempts.clear();
    status = 200;
    Run(12);
    std::vector<Attempt> expected;
    for (int i = 0; i < 25; ++i) expected.push_back({Numbered(24 - i), 3 + i / 10 * 3});
    EXPECT_EQ(attempts, expected);
    EXPECT_EQ(queue->Waiting(), 0u);
}

// Of the 253 failures 250 fill the limit, the two answers stay beyond it, and one event is
// dropped.
TEST_F(RequestQueueTest, Keeps250FailedRecordsAndEachOfThePlayersAnswers) {
    Add(250);
    Add(2, Endpoint::TosAccept);
    Add(1);
    Run(0.1);
    EXPECT_EQ(queue->Waiting(), 252u);
}

TEST_F(RequestQueueTest, TheBreakerDropsRetriesButDelaysThePlayersAnswers) {
    Add(3);
    Add(1, Endpoint::TosAccept);
    queue->CircuitBreakerEnabled = true;
    Run(10);
    EXPECT_EQ(attempts.size(), 4u) << "only the first tries";
    EXPECT_EQ(queue->Waiting(), 1u);

    status = 200;
    queue->CircuitBreakerEnabled = false;
    Run(4);
    EXPECT_EQ(attempts.size(), 5u);
    EXPECT_EQ(queue->Waiting(), 0u);
}

TEST_F(RequestQueueTest, TheFileHoldsExactlyWhatWaitsOrIsUnderWay) {
    status = 200;
    Add(5);
    Run(0.1);
    hangs = true;
    Add(2);
    Run(1);

    clock.SetDeviceTime(clock.UtcNow() - std::chrono::hours(1));
    // No turn runs between this and Restart, so the old posts do not finish. The clock set back
    // must not delay the saved records.
    hangs = false;
    Restart();
    Run(0.1);
    EXPECT_EQ(attempts, (std::vector<Attempt>{{Numbered(1), 1}, {Numbered(0), 1}}));

    Restart();
    EXPECT_EQ(queue->Waiting(), 0u);
}

TEST_F(RequestQueueTest, ADamagedFileCountsAsAbsent) {
    for (const char* const text : {"", "[1]", R"({"queue": [{"url": "http://host/v3/event", "data": "{}"})",
                                   R"({"queue": [{"url": "http://elsewhere/other", "data": "{}"}]})"}) {
        store.WriteFile("ORRIVANT_DATA_QUEUE_", text);
        Restart();
        EXPECT_EQ(queue->Waiting(), 0u) << text;
    }
}
