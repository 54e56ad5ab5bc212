// What the maker of the phone's system offers to all games.
#pragma once

#include "base/tasks/task.h"

class Loading;
Task<> StartOnlineServices(Loading& loading);  // purchases go on without them
void StartCrashReports(Loading& loading);
