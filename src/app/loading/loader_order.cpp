/*
 * Turns the Before and After lists of the loaders into indices: whom each one waits for, one order
 * that respects this, and which loaders to prefer. The constructor numbers the ids, gathers the
 * waits and then sorts, because Sorting reads the complete WaitsFor while it fills Sorted. Input
 * that cannot be ordered ends in Fail on the way, so a finished LoaderOrder has neither circles
 * nor unknown ids.
 */
#include "app/loading/loader_order.h"

#include <algorithm>
#include <unordered_map>

#include "base/core/error.h"

namespace {

using Places = std::unordered_map<std::string_view, int>;

bool Holds(const std::vector<int>& list, int value) { return std::ranges::find(list, value) != list.end(); }

int Find(const Places& places, std::string_view id, std::string_view wantedBy) {
    const auto found = places.find(id);
    if (found == places.end()) Fail<KeyNotFound>("loader '{}' needs '{}', which is not in the list", wantedBy, id);
    return found->second;
}

void CheckForTwins(const std::vector<std::string_view>& ids, std::string_view owner) {
    for (auto id = ids.begin(); id != ids.end(); ++id) {
        // Searches just the ids in front of this one. In the list a, a the second finds the first.
        if (std::find(ids.begin(), id, *id) != id) Fail<DuplicateKey>("{} has repeated dependencies", owner);
    }
}

// A depth-first topological sort, which puts each loader right before its first dependent.
class Sorting {
public:
    Sorting(std::span<const Loader> loaders, LoaderOrder& order) : loaders(loaders), order(order) {}

    void Run() {
        for (int i = 0; i < static_cast<int>(loaders.size()); ++i) Visit(i);
    }

private:
    void Visit(int loader) {
        // The path holds the loaders whose dependencies are still being visited. Meeting one of
        // them again means that it waits for itself, and without this check the recursion would
        // not end.
        if (Holds(path, loader)) FailForCircle(loader);
        if (Holds(order.Sorted, loader)) return;
        path.push_back(loader);
        for (const int other : order.WaitsFor[loader]) Visit(other);
        path.pop_back();
        order.Sorted.push_back(loader);
    }

    [[noreturn]] void FailForCircle(int loader) const {
        const std::string_view id = loaders[loader].Id;
        std::string stack;
        for (std::size_t i = 0; i < path.size(); ++i) {
            // Goes from the newest entry back to the oldest, indenting each by one more space. If
            // a and b wait for each other, this lists b, then a with the mark.
            const int entry = path[path.size() - 1 - i];
            stack += fmt::format("\n{:{}} ↳ {}{}", "", i, loaders[entry].Id, entry == loader ? " <<<" : "");
        }
        Fail("Dependency Recursion found: {} \n\nStack:\n{} <<< {}", id, id, stack);
    }

    const std::span<const Loader> loaders;
    LoaderOrder& order;
    std::vector<int> path;
};

}  // namespace

LoaderOrder::LoaderOrder(std::span<const Loader> loaders, std::string_view priority) : WaitsFor(loaders.size()) {
    Places places;
    for (const Loader& loader : loaders) {
        if (!places.emplace(loader.Id, places.size()).second) {
            Fail<DuplicateKey>("loader '{}' is in the list twice", loader.Id);
        }
    }

    const auto wait = [this](int loader, int forOther) {
        // If b names a in After and a names b in Before, both mean the same wait, which is kept
        // once.
        if (!Holds(WaitsFor[loader], forOther)) WaitsFor[loader].push_back(forOther);
    };
    for (int i = 0; i < static_cast<int>(loaders.size()); ++i) {
        const Loader& loader = loaders[i];
        CheckForTwins(loader.Before, loader.Id);
        CheckForTwins(loader.After, loader.Id);
        for (const std::string_view id : loader.Before) wait(Find(places, id, loader.Id), i);
        for (const std::string_view id : loader.After) wait(i, Find(places, id, loader.Id));
    }

    Sorting(loaders, *this).Run();

    Preferred.push_back(Find(places, priority, "the start"));
    // The list grows while it is read, which is how indirect dependencies get in. An index
    // survives the push_back, where an iterator might not. Loaders that are waited for because of
    // their own Before are not added.
    for (std::size_t i = 0; i < Preferred.size(); ++i) {
        for (const std::string_view id : loaders[Preferred[i]].After) {
            const int place = places.at(id);
            if (!Holds(Preferred, place)) Preferred.push_back(place);
        }
    }
}
