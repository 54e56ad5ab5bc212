// The start-up loaders for the device's services.
#pragma once

#include "base/tasks/task.h"

class Loading;

void CreateLocaleService(Loading& loading);
void InitNotifications(Loading& loading);
Task<> CheckNotificationsPermissions(Loading& loading);
