// The state of the download that the player is waiting for.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/math/numbers.h"
#include "ecs/row.h"

struct DownloadData {
    std::string KeyedLabel, TrackingLocation;
    // Sums over a package, in 64 bits because the Size of a single file may already take up 32.
    std::int64_t DownloadedBytes = 0, TotalBytes = 0;
    bool IsSucceeded = false;

    float ProgressPercent() const { return Ratio(DownloadedBytes, TotalBytes); }  // from 0 to 1
};

// It has no fields: its presence on an entity is the whole state.
struct ContentDownloading {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "ContentDownloading",
                                  .Unique = true,
                                  .Events = {{On::Added, 41}, {On::Removed, 42}}};
};

// These two records are events that last one frame.
struct ContentDownloadProgress {
    // The cleanup ends the whole entity, so the record belongs on an entity of its own.
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "ContentDownloadProgress",
                                  .Events = {{On::Added, 43}},
                                  .Cleanup = {Ends::Entity, 44}};
    // Readers share one object that they cannot change through this pointer. Whoever needs it
    // after this frame can keep a copy of the pointer, which outlives the entity.
    std::shared_ptr<const DownloadData> Value;
};
struct ContentDownloadComplete {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "ContentDownloadComplete",
                                  .Events = {{On::Added, 40}},
                                  .Cleanup = {Ends::Entity, 51}};
    std::shared_ptr<const DownloadData> Value;
};
