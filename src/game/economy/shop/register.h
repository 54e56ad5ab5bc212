/*
 * Declares the startup call that adds the shop's configs and views.
 */
#pragma once

class Registry;

void RegisterShop(Registry& registry);
