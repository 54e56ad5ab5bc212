// The value of the loading bar. It follows the finished loaders and creeps forward while the next one runs.
#pragma once

#include "base/core/clock.h"

class LoadingProgress {
public:
    explicit LoadingProgress(const Clock& clock) : clock(clock) {}

    int TotalSteps = 0;

    void NextStep() { ChangeTo(currentStep + 1); }
    void LastStep() { ChangeTo(TotalSteps); }

    // From 0 to 1. It exceeds 1 if more steps follow the last one.
    float Value() const;

private:
    void ChangeTo(int step);

    const Clock& clock;
    int currentStep = 0;
    double lastChange = -1e9;  // long ago
};
