#pragma once

class ScriptPlayer;

// Adds the script commands "print loaders", "print systems" and "fail-loader ID". The last makes the first attempt of a
// loader fail, if it has not started yet.
void AddStartCommands(ScriptPlayer& player);
