/*
 * Declares the call that registers the shared configuration types.
 */
#pragma once

class Registry;

void RegisterSharedConfigs(Registry& registry);
