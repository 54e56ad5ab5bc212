/*
 * Declares the call that registers the product views and the grant command.
 */
#pragma once

class Registry;

void RegisterProductGrants(Registry& registry);
