// How far the loading bar stands: by the loaders that have finished, and a little further while the next one runs.
#pragma once

#include "base/core/clock.h"

class LoadingProgress {
public:
    explicit LoadingProgress(const Clock& clock) : clock(clock) {}

    int TotalSteps = 0;

    void NextStep() { ChangeTo(currentStep + 1); }
    void LastStep() { ChangeTo(TotalSteps); }

    // 0 to 1, and beyond when more follows after the last step.
    float Value() const;

private:
    void ChangeTo(int step);

    const Clock& clock;
    int currentStep = 0;
    double lastChange = -1e9;  // long ago
};
