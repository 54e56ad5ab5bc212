#pragma once

class Engine;
class ScriptPlayer;

// Adds the script commands that simulate outside events (leaving and returning, replies, network loss) and read the
// journal.
void AddDeviceCommands(ScriptPlayer& player, Engine& engine);
