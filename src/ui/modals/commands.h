#pragma once

class ScriptPlayer;

// open "Trovara SettingsScreen"     as a link to it would
// close "Trovara SettingsScreen"    also when it is covered
void AddModalCommands(ScriptPlayer& player);
