// Keeps fetched data for some seconds. At most one fetch is under way; callers who come meanwhile share its answer.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "base/core/clock.h"
#include "base/core/the.h"
#include "services/social/core/errors.h"

namespace social {

template <class T>
class GenericCachingSystem {
public:
    using Data = std::shared_ptr<T>;  // every caller gets the cached object itself
    // It calls one of its two callbacks, and neither once the cache is gone.
    using DataRequest = std::function<void(Callback<Data>, OnError)>;

    GenericCachingSystem(DataRequest request, int cachingIntervalSeconds, Data initValues = {})
        : dataRequestAction(std::move(request)), interval(cachingIntervalSeconds), cachedData(std::move(initValues)) {}

    void GetData(Callback<Data> response, OnError onError) {
        if (IsFresh()) return Notify(response, cachedData);
        waiting.push_back({std::move(response), std::move(onError)});
        if (std::exchange(requestInProgress, true)) return;
        dataRequestAction(
            [this](const Data& data) {
                cachedAt = The<Clock>().UtcNow();
                cachedData = data;
                for (const Caller& caller : EndRequest()) Notify(caller.Response, data);
            },
            [this](const std::string& error) {
                for (const Caller& caller : EndRequest()) Notify(caller.Failed, error);
            });
    }

    // Waiting callers are dropped without an answer.
    void ClearCache() {
        cachedData = {};
        EndRequest();
    }

private:
    struct Caller {
        Callback<Data> Response;
        OnError Failed;
    };

    // A clock that was set back makes the data stale.
    bool IsFresh() const {
        const TimeSpan elapsed = The<Clock>().UtcNow() - cachedAt;
        return cachedData && elapsed >= TimeSpan::zero() && elapsed <= interval;
    }

    std::vector<Caller> EndRequest() {
        requestInProgress = false;
        return std::exchange(waiting, {});
    }

    const DataRequest dataRequestAction;
    const std::chrono::seconds interval;
    Data cachedData;
    DateTime cachedAt = The<Clock>().UtcNow();
    std::vector<Caller> waiting;
    bool requestInProgress = false;
};

}  // namespace social
