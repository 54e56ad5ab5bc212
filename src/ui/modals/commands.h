#pragma once

class ScriptPlayer;

// Adds two script commands:
//   open "Trovara SettingsScreen"   opens it as a link in a template would
//   close "Trovara SettingsScreen"  closes it even if it is covered
void AddModalCommands(ScriptPlayer& player);
