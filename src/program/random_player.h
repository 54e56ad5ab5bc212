// The script command `play-randomly SECONDS`, which looks for crashes, error lines and dead ends (docs/scripts.md).
#pragma once

class ScriptPlayer;

void AddRandomPlayerCommand(ScriptPlayer& player);
