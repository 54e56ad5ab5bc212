#pragma once

class ScriptPlayer;

// language German, theme Dark
void AddInterfaceCommands(ScriptPlayer& player);
