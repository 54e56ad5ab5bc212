/*
 * Offers the one call that makes the item components known.
 */
#pragma once

class Registry;

void RegisterItems(Registry& registry);
