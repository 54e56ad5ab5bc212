// Reports performance to analytics: the average frame rate for each location, and every frame spike.
#pragma once

#include <string>

#include "base/core/the.h"
#include "ecs/feature.h"

struct PerformanceMonitoringConfig {
    int AverageFpsAutoSendIntervalSeconds = 0;
    int AverageFpsMinSendIntervalSeconds = 0;  // shorter periods are not reported
    int FrameSpikeThresholdMilliseconds = 0;   // a longer frame is reported as a spike
};

template <class F>
void Fields(F& f, PerformanceMonitoringConfig& c) {
    f("AverageFpsAutoSendIntervalSeconds", c.AverageFpsAutoSendIntervalSeconds).Under("FPS");
    f("AverageFpsMinSendIntervalSeconds", c.AverageFpsMinSendIntervalSeconds);
    f("FrameSpikeThresholdMilliseconds", c.FrameSpikeThresholdMilliseconds).Under("Frame Spikes");
}

class PerformanceMonitoringService {
public:
    // For example "main_menu". The measurement starts again, whether or not the last one is sent.
    void SetNewLocation(std::string name, bool sendLastLocationFps);
    // For example "playing". The details stay until they are set again.
    void SetLocationDetails(std::string details) { locationDetails = std::move(details); }
    std::string CurrentLocation() const;  // "main_menu_playing"

    void AddFrame(float seconds);

private:
    void SendAverage();

    std::string location, locationDetails;
    float time = 0;
    int frames = 0;
};

class PerformanceMonitoringFeature : public Feature {
public:
    PerformanceMonitoringFeature();

private:
    Provided<PerformanceMonitoringService> service;
};
