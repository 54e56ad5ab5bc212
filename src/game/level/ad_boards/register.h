/*
 * Declares the call that registers the ad boards' config, views and debug page.
 */
#pragma once

class Registry;

void RegisterAdBoards(Registry& registry);
