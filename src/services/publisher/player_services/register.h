/*
 * Declares the function that adds the publisher's screen, print and debug pages.
 */
#pragma once

class Registry;

void RegisterPlayerServices(Registry& registry);
