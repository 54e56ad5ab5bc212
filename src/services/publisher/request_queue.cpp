/*
 * Posts records to the server and keeps the undelivered ones for later runs. A record enters
 * `queue`, moves to `underWay` while it is posted, and is then erased on success or moved to
 * `failedQueue`, from which RetryDue posts it again. Records move between the lists by splicing,
 * so each sits in one list and its iterator outlives the move. SaveQueues writes all three lists
 * into one file, and RebuildQueue loads that file as failed records.
 */
#include "services/publisher/request_queue.h"

#include "engine/store/store.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/transport.h"

namespace {

constexpr std::string_view QueueDataFile = "ORRIVANT_DATA_QUEUE_";
constexpr std::string_view PostFilter = "POST WITH F&F";
constexpr std::size_t BatchSize = 10;
constexpr double SecondsBetweenBatches = 3, SecondsBetweenSaves = 0.5;

struct QueueData {
    std::vector<OrrivantRequest> Queue;
};
template <class F>
void Fields(F& f, QueueData& r) {
    f("queue", r.Queue);
}

// Picks the type out of a record's data. Reading it also shows whether the data is readable at
// all.
struct TypedRecord {
    std::string Type;
};
template <class F>
void Fields(F& f, TypedRecord& r) {
    f("type", r.Type);
}

// The waits are 2, 4, 8, 16, 32 and 1 seconds, and then the same again. A try in the future means that the clock was
// set back; waiting for it could take years.
bool IsDue(const OrrivantRequest& request, std::int64_t now) {
    // Post counts a try before sending, so the first failure has count 1 and waits 1000 << 1 =
    // 2000 ms. The sixth gives 6 % 6 = 0 and waits 1000 ms.
    const std::int64_t wait = std::int64_t{1000} << (request.TryCount % 6);
    return request.LastTryTs > now || request.LastTryTs < now - wait;
}

// Answers are spared twice: the breaker does not drop them, and they enter the failed list even
// when it is full.
bool IsAnswer(const OrrivantRequest& request) { return RowOf(request.Target).Delivery == Delivery::QueuedAnswer; }

}  // namespace

void RequestQueue::AddToQueue(OrrivantRequest request) {
    queue.push_back(std::move(request));
    hasUnsavedChanges = true;
}

void RequestQueue::ProcessQueues(bool inBatches) {
    if (!failedQueue.empty()) {
        const double time = The<Clock>().UnscaledTime();
        if (!inBatches) {
            // Outside batches the whole list is looked at and the breaker is ignored.
            RetryDue(failedQueue.size(), false);
        } else if (time >= nextBatchTime) {
            // Set even if no record turns out to be due, so the list is looked at once in three
            // seconds, not in each frame.
            nextBatchTime = time + SecondsBetweenBatches;
            RetryDue(BatchSize, true);
        }
    }
    while (!queue.empty()) Post(life, queue, queue.begin()).Forget();
}

void RequestQueue::RetryDue(std::size_t newest, bool obeysBreaker) {
    // Chosen first, because a post that fails at once returns to the end of the list.
    std::vector<Requests::iterator> due;
    const std::int64_t now = Timestamp();
    // `newest` counts the records looked at, not those sent. With 25 failed records and a limit of
    // 10, the last 10 are examined, and only the due ones among them are chosen.
    for (auto request = failedQueue.end(); request != failedQueue.begin() && newest > 0; --newest) {
        if (IsDue(*--request, now)) due.push_back(request);
    }
    for (const Requests::iterator request : due) {
        // While the breaker is on, a batch posts nothing: due records are dropped for good, and
        // due answers stay in the list.
        if (!obeysBreaker || !CircuitBreakerEnabled) {
            Post(life, failedQueue, request).Forget();
        } else if (!IsAnswer(*request)) {
            failedQueue.erase(request);
            hasUnsavedChanges = true;
        }
    }
}

Task<> RequestQueue::Post(Scope& scope, Requests& from, Requests::iterator request) {
    // Must come before the first wait: the loop in ProcessQueues ends only because each call takes
    // a record out of its list.
    underWay.splice(underWay.end(), from, request);
    OrrivantLog::Log(PostFilter, fmt::format("{} - {} -> {} : {}", request->TryCount, Timestamp() - request->LastTryTs,
                                             request->Url, request->Data));
    ++request->TryCount;
    request->LastTryTs = Timestamp();

    // The lists may change during this wait, but the iterator stays valid because the record keeps
    // its node. A save made meanwhile includes the record through `underWay`.
    const PublisherResponse response = co_await send(scope, *request);
    hasUnsavedChanges = true;
    // Only a 200 without an error counts as delivered. Another success code, such as 204, sends
    // the record to the failed list.
    if (response.ResponseCode == 200 && !response.IsError()) {
        OrrivantLog::Log(PostFilter, fmt::format("Status Code: {}", response.ResponseCode));
        underWay.erase(request);
        co_return;
    }

    OrrivantLog::Log(PostFilter,
                     fmt::format("Status Code: {} offline={} err={}", response.ResponseCode, response.IsNetworkError,
                                 response.IsError() ? response.ErrorMessage : response.Text));
    request->IsOffline = response.IsNetworkError;
    request->StatusCode = response.ResponseCode;
    // A full list turns away new failures except answers, so it can grow beyond MaxFailedCount.
    if (failedQueue.size() < MaxFailedCount || IsAnswer(*request)) {
        failedQueue.splice(failedQueue.end(), underWay, request);
    } else {
        OrrivantLog::LogError(PostFilter, fmt::format("Failed Queue size -> {}", failedQueue.size()));
        underWay.erase(request);
    }
}

void RequestQueue::RebuildQueue() {
    const std::optional<std::string> text = The<Store>().ReadFile(QueueDataFile);
    if (!text) return;
    OrrivantLog::Log("APP STATE", "QUEUE <- " + *text);

    QueueData saved;
    Problems problems;
    if (!ReadJson(*text, saved, problems)) return;
    for (OrrivantRequest& request : saved.Queue) {
        // Only the path counts: a record goes to the host of this run, and a file cannot send it anywhere else.
        const std::optional<Endpoint> to = QueuedEndpointOf(request.Url);
        TypedRecord record;
        // Skips a record with an unknown path or unreadable data, and still loads the rest.
        if (!to || !ReadJson(request.Data, record, problems)) continue;
        request.Target = *to;
        if (to == Endpoint::Event || to == Endpoint::AdEvent) request.EventType = std::move(record.Type);
        // A hugely negative time from the file could overflow the subtraction in Post's log line.
        request.LastTryTs = std::max<std::int64_t>(request.LastTryTs, 0);
        // Decided now, since the clock may pass that time before the record's batch comes.
        if (request.LastTryTs > Timestamp()) request.LastTryTs = 0;
        failedQueue.push_back(std::move(request));
    }
    ResetTries();
}

void RequestQueue::ResetTries() {
    // A count of 0 means a wait of one second, so a record that had reached 32 seconds is due
    // again soon.
    for (OrrivantRequest& request : failedQueue) request.TryCount = 0;
}

void RequestQueue::SaveQueues() {
    QueueData data;
    data.Queue.reserve(Waiting());
    // Failed records come first and new ones last. RebuildQueue keeps this order, and RetryDue
    // starts from the end. Records under way are included, so a kill during a post does not lose
    // them.
    for (const Requests* requests : {&failedQueue, &underWay, &queue}) {
        data.Queue.insert(data.Queue.end(), requests->begin(), requests->end());
    }
    The<Store>().WriteFile(QueueDataFile, WriteJson(data));
    OrrivantLog::Log("APP STATE", fmt::format("QUEUE -> {} records", data.Queue.size()));
    hasUnsavedChanges = false;
    // Spaces out the writes: while records wait, SaveIfDue gathers the changes of the next half
    // second into one save.
    nextSaveTime = The<Clock>().UnscaledTime() + SecondsBetweenSaves;
}

void RequestQueue::SaveIfDue() {
    // An empty queue is saved at once: that costs nothing, and a kill then repeats no delivered record.
    if (hasUnsavedChanges && (Waiting() == 0 || The<Clock>().UnscaledTime() >= nextSaveTime)) SaveQueues();
}
