#pragma once

#include <span>
#include <string>
#include <vector>

#include "app/loading/loader.h"

// The order in which the loaders start. Loaders are identified by their index in the list.
struct LoaderOrder {
    // Fails if a loader depends on an unknown loader, on the same one twice, or on itself.
    LoaderOrder(std::span<const Loader> loaders, std::string_view priority);

    std::vector<std::vector<int>> WaitsFor;
    std::vector<int> Sorted;     // in topological order
    std::vector<int> Preferred;  // the priority loader and its transitive After dependencies
};
