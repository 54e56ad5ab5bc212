#pragma once

class ScriptPlayer;

// print loaders, print systems; fail-loader ID: lets one that has not started yet fail at first.
void AddStartCommands(ScriptPlayer& player);
