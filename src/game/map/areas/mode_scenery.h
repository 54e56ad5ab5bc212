// Scenery that only some modes show, on maps that several share. Designers put these on a thing or on a prop of an
// area:
//
//     "Components": {"DisableForMode": {"Mode": "Pairs"}}
#pragma once

#include "engine/scene/object.h"
#include "game/model/modes/game_mode.h"

class Registry;

struct ForModeSettings {
    GameMode Mode = GameMode::Classic;
};

// Hides the object's and its descendants' sprites in this mode, but never an item to find.
class DisableForMode : public Component {
public:
    explicit DisableForMode(const ForModeSettings& settings) : mode(settings.Mode) {}
    void OnStart() override;

private:
    const GameMode mode;
};

// Activates the object's direct children in this mode, but not in the level editor. They are authored as inactive.
class EnableChildrenForGameMode : public Component {
public:
    explicit EnableChildrenForGameMode(const ForModeSettings& settings) : mode(settings.Mode) {}
    void OnStart() override;

private:
    const GameMode mode;
};

void AddModeScenery(Registry& registry);
