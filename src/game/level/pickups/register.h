/*
 * Lets startup code register the pickup views and their printout.
 */
#pragma once

class Registry;

void RegisterPickupViews(Registry& registry);
