// The start-up's steps for what the phone offers.
#pragma once

#include "base/tasks/task.h"

class Loading;

void CreateLocaleService(Loading& loading);
void InitNotifications(Loading& loading);
Task<> CheckNotificationsPermissions(Loading& loading);
