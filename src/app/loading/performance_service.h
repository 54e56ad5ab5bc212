// Profiles the start-up and writes a report to the log when it ends. A script shows it with "print start-up".
#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The report is a ProfilingSnapshot, serialized as JSON, compressed with gzip and encoded as Base64.
struct ProfilingSnapshotItem {
    std::int64_t Garbage = 0;  // growth of the heap during the step, in bytes
    double Started = 0, Duration = 0;
    std::string Name;
};
struct ProfilingFrameData {
    int Id = 0;
    double Time = 0;
};
struct ProfilingSnapshot {
    double Duration = 0;  // all times in milliseconds since the start
    std::vector<ProfilingSnapshotItem> Items;
    std::vector<ProfilingFrameData> Frames;
};

template <class F>
void Fields(F& f, ProfilingSnapshotItem& i) {
    f("Garbage", i.Garbage);
    f("Started", i.Started);
    f("Duration", i.Duration);
    f("Name", i.Name);
}
template <class F>
void Fields(F& f, ProfilingFrameData& d) {
    f("Id", d.Id);
    f("Time", d.Time);
}
template <class F>
void Fields(F& f, ProfilingSnapshot& s) {
    f("Duration", s.Duration);
    f("Items", s.Items);
    f("Frames", s.Frames);
}

class PerformanceService {
public:
    PerformanceService();

    // Each step may be measured only once.
    void StartWatch(std::string_view step);
    void StopWatch(std::string_view step);
    void SetFrame(int frame);

    // Writes the report.
    void EndLoading();
    const std::string& Diagram() const { return diagram; }  // the report as JSON, empty until loading has ended

private:
    double Now() const;  // milliseconds

    const std::chrono::steady_clock::time_point begin = std::chrono::steady_clock::now();
    std::map<std::string, ProfilingSnapshotItem, std::less<>> running;
    ProfilingSnapshot snapshot;
    std::string diagram;
};
