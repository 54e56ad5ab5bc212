// In which order the loaders start.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "app/startup/loader.h"

// Loaders are named by their places in the list.
struct LoaderOrder {
    // Fails, before anything starts, where a loader waits for an unknown one, for the same one twice or for itself.
    LoaderOrder(std::span<const Loader> loaders, std::string_view priority);

    std::vector<std::vector<int>> WaitsFor;
    std::vector<int> Sorted;     // each behind all that it waits for
    std::vector<int> Preferred;  // the one with priority and all that it is After, directly or not
};
