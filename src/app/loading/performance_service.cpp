/*
 * Measures named steps and frame times against one steady clock and turns them into a report.
 * StartWatch keeps the values at the beginning of a step in running, StopWatch moves the
 * differences to the snapshot, and EndLoading serializes that and logs it. A step that has not
 * been stopped by then is missing from the report.
 */
#include "app/loading/performance_service.h"

#include <algorithm>
#include <cmath>

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/records/fields.h"
#include "base/records/json.h"
#include "engine/frame/allocations.h"
#include "engine/network/encoding.h"

static Logger logger{"PerformanceService"};

PerformanceService::PerformanceService() { logger.Debug("Performance Service Start"); }

double PerformanceService::Now() const {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

void PerformanceService::StartWatch(std::string_view step) {
    const ProfilingSnapshotItem item{.Garbage = HeapInUse(), .Started = Now(), .Name = std::string(step)};
    // Entries stay in the map after StopWatch, so a name is refused even when its first
    // measurement is over.
    if (!running.emplace(step, item).second) Fail<DuplicateKey>("'{}' is measured already", step);
}

void PerformanceService::StopWatch(std::string_view step) {
    const auto found = running.find(step);
    if (found == running.end()) Fail<KeyNotFound>("'{}' was not started", step);
    ProfilingSnapshotItem item = found->second;
    item.Duration = Now() - item.Started;
    // Until here Garbage held the heap size at the start of the step. The difference is negative
    // if the heap has shrunk.
    item.Garbage = HeapInUse() - item.Garbage;
    snapshot.Items.push_back(std::move(item));
}

void PerformanceService::SetFrame(int frame) { snapshot.Frames.push_back({frame, std::floor(Now())}); }

void PerformanceService::EndLoading() {
    snapshot.Duration = std::floor(Now());
    diagram = WriteJson(snapshot);

    // The report is written as a whole and again in pieces, because some consoles cut long lines.
    constexpr std::size_t Longest = 1000;
    const std::string report = Base64(GZip(diagram));
    logger.Debug("Performance Service End:");
    logger.Debug("{}", report);
    // A report of 2500 characters gives pieces of 1000, 1000 and 500, which join up to the whole
    // again.
    for (std::size_t at = 0; at < report.size(); at += Longest) logger.Debug("{}", report.substr(at, Longest));
}
