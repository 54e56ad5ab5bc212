// What scripts can do and print of the game.
#pragma once

class ScriptPlayer;

void AddGameCommands(ScriptPlayer& player);
