// For the content checks of features whose records hold rewards.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "app/assets/asset_files.h"
#include "base/records/fields.h"

struct ProductReward;

using Faults = std::vector<std::string>;

// Adds a fault if there is no line, and one for each line that grants nothing.
void CheckRewardLines(std::span<const ProductReward> lines, Faults& faults);

// Reports the faults at the line where the file names `key`.
void ReportFaults(const std::string& file, std::string_view key, const Faults& faults, Problems& problems);

template <class T>
void CheckEach(const AssetFiles& assets, Problems& problems, Faults (*faultsOf)(const T&)) {
    assets.ForEach([&](const AssetFiles::Record& record) {
        if (&record.Type != &TypeOf<T>()) return;
        ReportFaults(record.File, record.Key, faultsOf(*static_cast<const T*>(record.Value)), problems);
    });
}
