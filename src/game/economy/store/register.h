/*
 * Declares the startup call that adds the store's content, views and commands.
 */
#pragma once

class Registry;

void RegisterStore(Registry& registry);
