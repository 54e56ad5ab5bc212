/*
 * Gives each step an equal share of the bar and, while a step runs, covers half of what remains of
 * its share every half second.
 */
#include "app/loading/loading_progress.h"

#include <cmath>

void LoadingProgress::ChangeTo(int step) {
    currentStep = step;
    lastChange = clock.UnscaledTime();
}

float LoadingProgress::Value() const {
    constexpr float Speed = 2;
    const float share = 1 / static_cast<float>(TotalSteps);
    const float seconds = static_cast<float>(clock.UnscaledTime() - lastChange);
    return static_cast<float>(currentStep) * share + share * (1 - std::exp2(-Speed * seconds));
}
