// The debug options of attribution and crash reports.
#pragma once

#include "base/tasks/task.h"

class Registry;

// While it runs, it fails in its first frame and in every 121st after that.
class CrashTester {
public:
    void Start();
    void Stop() { life.End(); }

private:
    Scope life{"CrashTester"};
};

void RegisterTrackingPages(Registry& registry);
