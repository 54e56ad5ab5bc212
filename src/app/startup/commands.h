#pragma once

class ScriptPlayer;

// print loaders; fail-loader ID: lets it fail the next time it runs.
void AddStartCommands(ScriptPlayer& player);
