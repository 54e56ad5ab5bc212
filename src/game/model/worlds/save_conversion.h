// Migrates the saves of older versions, in which some values had other keys. It runs before they are read.
#pragma once

#include <string_view>

class Store;

struct SaveConverterSystem {
    void Initialise(Store& store);
};

// Returns 60 for "0.60.2" and 1 for "1.4.0". Fails if the text is not a version.
int SaveVersionOf(std::string_view appVersion);
