// Push notifications: asks for the permission, registers the device with the push host, and reports opened messages.
#pragma once

#include <string>

#include "base/tasks/task.h"

class OrrivantAndroid;
class OrrivantCore;

class OrrivantPushOrrivantManager {
public:
    OrrivantPushOrrivantManager(OrrivantCore& core, OrrivantAndroid& bridge);

    // Asks only once the game has been installed for "push_delay_hour" hours, and never without a push host.
    void AskPushPermission();

    Scope Life{"push"};

private:
    Task<> SetDeviceToken(std::string token);

    OrrivantCore& core;
    OrrivantAndroid& bridge;
};
