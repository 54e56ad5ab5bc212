/*
 * Declares the one call that registers the update popup's config and view.
 */
#pragma once

class Registry;

void RegisterUpdates(Registry& registry);
