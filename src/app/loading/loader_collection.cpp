/*
 * Starts loaders as their dependencies allow and keeps what they made until the collection is
 * destroyed. Load starts the first batch through StartReady; from then on each Run calls
 * StartReady again once its loader has finished, so the loaders drive the start themselves. The
 * flags in states decide what is ready, started records the order for the destructor, and running
 * tells when nothing is left to wait for, which completes Load.
 */
#include "app/loading/loader_collection.h"

#include <algorithm>
#include <iterator>

#include "app/loading/performance_service.h"
#include "base/core/error.h"
#include "base/core/log.h"

static Logger logger{"LoaderCollection"};

LoaderCollection::LoaderCollection(Scope& app, std::vector<Loader> given, std::string_view priority,
                                   PerformanceService& profiler)
    : app(app), loaders(std::move(given)), order(loaders, priority), profiler(profiler), states(loaders.size()) {}

LoaderCollection::~LoaderCollection() {
    // In reverse order, because a service may use those of earlier loaders until it is destroyed.
    while (!started.empty()) {
        states[started.back()].Loading.reset();
        started.pop_back();
    }
}

Task<> LoaderCollection::Load(Scope&) {
    co_await Turn();
    StartReady();
    co_await allFinished.Asked();
}

void LoaderCollection::StopLoading() { isStopped = true; }

void LoaderCollection::StartReady() {
    const auto hasFinished = [this](int loader) { return states[loader].HasFinished; };
    const auto isReady = [&](int loader) {
        return !states[loader].HasStarted && std::ranges::all_of(order.WaitsFor[loader], hasFinished);
    };
    const auto isPreferred = [this](int loader) {
        return std::ranges::find(order.Preferred, loader) != order.Preferred.end();
    };
    std::vector<int> ready;
    if (!isStopped) std::ranges::copy_if(order.Sorted, std::back_inserter(ready), isReady);
    // Two passes over one list keep the topological order within each group. If a, c and needed
    // are ready and c is not preferred, they start as a, needed, c.
    for (const bool preferred : {true, false}) {
        for (const int loader : ready) {
            if (isPreferred(loader) == preferred) Run(app, loader).Forget();
        }
    }
    // As the order has no circles, nothing running at this point means that no loader is left or
    // that StopLoading holds the rest back. Load completes in both cases.
    if (running == 0) allFinished.Give();
}

Task<> LoaderCollection::Run(Scope& scope, int loader) {
    const std::string_view id = loaders[loader].Id, name = loaders[loader].Name;
    states[loader].HasStarted = true;
    started.push_back(loader);
    ++running;

    // One watch spans failed attempts and the waits for a retry too, because the profiler refuses
    // to start the same name twice.
    profiler.StartWatch(name);
    while (!co_await TryToLoad(scope, loader)) {
        failed.push_back(id);
        if (!loaders[loader].IsEssential) break;
        co_await AskToRetry(id);
    }
    profiler.StopWatch(name);

    // Yields first: a loader that finishes synchronously must not start others while it is still being started.
    co_await Turn();
    states[loader].HasFinished = true;
    --running;
    LoaderFinished.Raise();
    StartReady();
}

Task<bool> LoaderCollection::TryToLoad(Scope&, int place) {
    const Loader& loader = loaders[place];
    // The reference outlives the co_await below, since states keeps the size that it gets in the
    // constructor.
    State& state = states[place];
    state.Loading = std::make_unique<::Loading>(loader.Id, app);
    try {
        if (std::exchange(state.FailsNext, false)) Fail("told to fail");
        if (const auto* atOnce = std::get_if<void (*)(Loading&)>(&loader.Load)) {
            (*atOnce)(*state.Loading);
        } else {
            co_await std::get<Task<> (*)(Loading&)>(loader.Load)(*state.Loading);
        }
        co_return true;
    } catch (const std::exception& error) {
        logger.Error("{}: {}", loader.Id, error.what());
    }
    // Destroys what the loader made before it failed, so that a retry does not find it still
    // there.
    state.Loading.reset();
    co_return false;
}

int LoaderCollection::Find(std::string_view id) const {
    const auto found = std::ranges::find(loaders, id, &Loader::Id);
    if (found == loaders.end()) Fail<KeyNotFound>("there is no loader '{}'", id);
    return static_cast<int>(found - loaders.begin());
}

void LoaderCollection::FailNext(std::string_view id) {
    State& state = states[Find(id)];
    if (state.HasStarted) Fail("loader '{}' has started already", id);
    state.FailsNext = true;
}

std::vector<std::string_view> LoaderCollection::Started() const {
    std::vector<std::string_view> ids;
    for (const int loader : started) ids.push_back(loaders[loader].Id);
    return ids;
}

std::vector<std::string_view> LoaderCollection::StillLoading() const {
    std::vector<std::string_view> ids;
    for (const int loader : started) {
        // Even a loader whose function returned at once is listed until Run resumes from its last
        // Turn.
        if (!states[loader].HasFinished) ids.push_back(loaders[loader].Id);
    }
    return ids;
}
