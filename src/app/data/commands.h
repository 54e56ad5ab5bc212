#pragma once

class ScriptPlayer;

// earn GC 50; print wallet.
void AddDataCommands(ScriptPlayer& player);
