// Saves of older versions of the game: some values have moved to other keys since. Runs before anybody reads them.
#pragma once

#include <string_view>

class Store;

struct SaveConverterSystem {
    void Initialise(Store& store);
};

// 60 of "0.60.2", 1 of "1.4.0". Fails with what is no version.
int SaveVersionOf(std::string_view appVersion);
