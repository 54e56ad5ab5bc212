// Scenery that only some modes show, on maps that several share. Designers put these on a thing of the map:
//
//     "Components": {"DisableForMode": {"Mode": "Pairs"}}
#pragma once

#include "engine/scene/object.h"
#include "game/model/modes/game_mode.h"

class Registry;

struct ForModeSettings {
    GameMode Mode = GameMode::Classic;
};

// Hides all that is seen of it and below it, but never a hidden item.
class DisableForMode : public Component {
public:
    explicit DisableForMode(const ForModeSettings& settings) : mode(settings.Mode) {}
    void OnStart() override;

private:
    const GameMode mode;
};

// Switches on what lies directly below it; authored switched off.
class EnableChildrenForGameMode : public Component {
public:
    explicit EnableChildrenForGameMode(const ForModeSettings& settings) : mode(settings.Mode) {}
    void OnStart() override;

private:
    const GameMode mode;
};

void AddModeScenery(Registry& registry);
