/*
 * Declares the startup hook for sponsored scenery's configs and component.
 */
#pragma once

class Registry;

void RegisterSponsoredScenery(Registry& registry);
