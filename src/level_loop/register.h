#pragma once

class Registry;
struct DebugPage;

void RegisterLevelLoop(Registry& registry);

// The debug page "Levels", for a game that wants it. It is hidden while the loop does not run.
DebugPage LevelCheats();
