/*
 * Declares the one call that registers the item content types.
 */
#pragma once

class Registry;

void RegisterItemData(Registry& registry);
