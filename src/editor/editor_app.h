// The level editor as a program of its own. It stands in for the game's start-up and runs a short list of systems:
// nothing of it touches a player's progress or talks to a server.
#pragma once

#include <memory>

class AssetFiles;
class ConfigCatalog;
class Engine;
class Interface;
class Registry;
class ScriptPlayer;
class Templates;

// The program's lists (program/lists.h), since the editor reads all of the game's content.
struct ContentLists {
    void (*AddAssets)(AssetFiles&);
    void (*AddConfigs)(ConfigCatalog&);
    void (*AddViews)(Interface&);
    void (*AddThings)(Templates&);
};

class LevelEditorAppController {
public:
    // The engine must be a desktop tool. The map that was open last is open again when this returns, or else the
    // default map.
    LevelEditorAppController(Engine& engine, const ContentLists& lists);
    ~LevelEditorAppController();

private:
    struct State;
    std::unique_ptr<State> state;
};

void RegisterLevelEditor(Registry& registry);  // its configuration and views
void AddEditorCommands(ScriptPlayer& player);
