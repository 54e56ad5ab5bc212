// All configurations of the game.
#pragma once

class Configs;

void AddConfigs(Configs& configs);
