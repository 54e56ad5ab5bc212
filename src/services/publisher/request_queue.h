// The records on their way to the publisher. Each is posted until the server answers 200, and a file keeps all that
// wait or are under way, so that they survive a kill. Too many failures drop records, but never a player's answer to a
// legal question.
#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <string>
#include <vector>

#include "base/tasks/task.h"
#include "services/publisher/endpoints.h"

struct PublisherResponse;

struct OrrivantRequest {
    std::string Url;
    std::string Data;  // the JSON of the record, as it was when it was queued
    int TryCount = 0;
    std::int64_t LastTryTs = 0;
    bool IsOffline = false;  // how the last attempt failed
    int StatusCode = 0;

    // Not saved, but found again in Url and Data.
    Endpoint Target = Endpoint::Event;
    std::string EventType;
};
template <class F>
void Fields(F& f, OrrivantRequest& r) {
    f("url", r.Url);
    f("data", r.Data);
    f("tryCount", r.TryCount);
    f("lastTryTS", r.LastTryTs);
    f("isOffline", r.IsOffline);
    f("statusCode", r.StatusCode);
}

class RequestQueue {
public:
    static constexpr std::size_t MaxFailedCount = 250;  // another record that fails is dropped

    using Sender = std::function<Task<PublisherResponse>(Scope&, const OrrivantRequest&)>;
    explicit RequestQueue(Sender send) : send(std::move(send)) {}

    void AddToQueue(OrrivantRequest request);

    // Retries the failed records that are due, at most 10 in 3 seconds if `inBatches`, and then posts all new ones.
    void ProcessQueues(bool inBatches);

    void RebuildQueue();  // at the start: the saved records become failed ones that have not been tried
    void ResetTries();    // on return to the game
    void SaveQueues();
    void SaveIfDue();  // every frame: keeps the file less than a second behind

    std::size_t Waiting() const { return queue.size() + underWay.size() + failedQueue.size(); }

    // While it is on, failed records are dropped when their batch comes.
    bool CircuitBreakerEnabled = false;

private:
    // A list, because a record moves between the three and stays at its address while it is posted.
    using Requests = std::list<OrrivantRequest>;

    void RetryDue(std::size_t newest, bool obeysBreaker);
    Task<> Post(Scope& scope, Requests& from, Requests::iterator request);

    const Sender send;
    Requests queue, underWay, failedQueue;
    double nextBatchTime = 0, nextSaveTime = 0;
    bool hasUnsavedChanges = false;
    Scope life{"publisher queue"};
};
