/*
 * Declares the function that registers mode data; Registry is needed by reference only.
 */
#pragma once

class Registry;

void RegisterModeData(Registry& registry);
