/*
 * Declares the hook through which start-up adds the reward kinds.
 */
#pragma once

class Registry;

void RegisterRewards(Registry& registry);
