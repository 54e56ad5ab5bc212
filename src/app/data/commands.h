#pragma once

class ScriptPlayer;

// Adds the script commands "earn GC 50" and "print wallet".
void AddDataCommands(ScriptPlayer& player);
