/*
 * Declares the hook through which start-up adds the purchase commands.
 */
#pragma once

class Registry;

void RegisterPurchases(Registry& registry);
