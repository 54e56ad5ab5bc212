/*
 * Lets a caller register device time with just a forward-declared Registry.
 */
#pragma once

class Registry;

void RegisterDeviceTime(Registry& registry);
