// Shares the loop's counters through LtvService while its game runs.
#pragma once

#include "base/tasks/scope.h"

class LevelLifetimeValuesSystem {
public:
    void Initialise();
    void TearDown() { life.End(); }

private:
    Scope life{"level lifetime values"};
};
