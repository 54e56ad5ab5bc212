#pragma once

class ScriptPlayer;

// language German, theme Dark; print settings.
void AddInterfaceCommands(ScriptPlayer& player);
