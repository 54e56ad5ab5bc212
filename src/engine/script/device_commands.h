#pragma once

class Engine;
class ScriptPlayer;

// What happens outside the game: the player leaves and comes back, others answer, the network goes. And the journal.
void AddDeviceCommands(ScriptPlayer& player, Engine& engine);
