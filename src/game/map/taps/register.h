/*
 * Declares the startup hook for tap settings and command.
 */
#pragma once

class Registry;

void RegisterTaps(Registry& registry);
