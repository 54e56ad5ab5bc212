// The conditions of an event's stars. Their Description is the key of a text.
#pragma once

#include "game/model/products/conditional_rewards.h"

// The run's stopwatch has not passed this time.
class TimeLimitedEventTimeConditionData : public BaseConditionData {
public:
    int Seconds = 0;

    std::string FormattedDescription() const override;
    bool Evaluate() const override;
};

// The run has reached this level, counted from 1.
class TimeLimitedEventLevelConditionData : public BaseConditionData {
public:
    int Level = 0;

    std::string FormattedDescription() const override;
    bool Evaluate() const override;
};

template <class F>
void Fields(F& f, TimeLimitedEventTimeConditionData& c) {
    Fields(f, static_cast<BaseConditionData&>(c));
    f("Seconds", c.Seconds);
}
template <class F>
void Fields(F& f, TimeLimitedEventLevelConditionData& c) {
    Fields(f, static_cast<BaseConditionData&>(c));
    f("Level", c.Level);
}
