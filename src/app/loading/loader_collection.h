// Runs each loader as soon as its dependencies have finished. The priority loader and its dependencies go first.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "app/loading/loader_order.h"
#include "base/tasks/signal.h"

class PerformanceService;

class LoaderCollection {
public:
    LoaderCollection(Scope& app, std::vector<Loader> loaders, std::string_view priority, PerformanceService& profiler);
    ~LoaderCollection();
    LoaderCollection(const LoaderCollection&) = delete;
    LoaderCollection& operator=(const LoaderCollection&) = delete;

    // Completes when all loaders have finished.
    Task<> Load(Scope& app);
    void StopLoading();  // starts no further loaders; running ones continue

    // Called when an essential loader fails. The loader is retried when the returned task completes.
    std::function<Task<>(std::string_view id)> AskToRetry;
    Signal<> LoaderFinished;

    int Count() const { return static_cast<int>(loaders.size()); }
    std::vector<std::string_view> Started() const;       // in the order in which they started
    std::vector<std::string_view> StillLoading() const;  // those that the start waits for now
    const std::vector<std::string_view>& Failed() const { return failed; }

    // For tests: makes the first attempt of a loader fail. The loader must not have started yet.
    void FailNext(std::string_view id);

private:
    struct State {
        std::unique_ptr<::Loading> Loading;
        bool HasStarted = false, HasFinished = false, FailsNext = false;
    };

    void StartReady();
    Task<> Run(Scope& app, int loader);
    Task<bool> TryToLoad(Scope& app, int loader);
    int Find(std::string_view id) const;

    Scope& app;
    const std::vector<Loader> loaders;
    const LoaderOrder order;
    PerformanceService& profiler;

    std::vector<State> states;
    std::vector<int> started;
    std::vector<std::string_view> failed;
    int running = 0;
    bool isStopped = false;
    Answer<> allFinished{app};
};
