/*
 * Declares the startup hook that adds the session printout.
 */
#pragma once

class Registry;

void RegisterSessions(Registry& registry);
