/*
 * Declares the music registration; Registry is only forward-declared, which a reference parameter
 * allows.
 */
#pragma once

class Registry;

void RegisterMusic(Registry& registry);
