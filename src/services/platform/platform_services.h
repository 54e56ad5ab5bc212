// Start-up loaders for the services of the phone's platform.
#pragma once

#include "base/tasks/task.h"

class Loading;
Task<> StartOnlineServices(Loading& loading);  // purchases work even if this fails
void StartCrashReports(Loading& loading);
