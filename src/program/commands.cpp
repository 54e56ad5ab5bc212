/*
 * Gives a script player the program's commands: six groups that are added directly, then those
 * that features register through a Registry that holds just this player.
 */
#include "app/data/commands.h"
#include "app/startup/commands.h"
#include "app/startup/registry.h"
#include "program/lists.h"
#include "program/random_player.h"
#include "ui/commands.h"
#include "ui/debug/debug_panel.h"
#include "ui/modals/commands.h"

void AddAllCommands(ScriptPlayer& player) {
    AddStartCommands(player);
    AddDataCommands(player);
    AddModalCommands(player);
    AddInterfaceCommands(player);
    AddDebugCommands(player);
    AddRandomPlayerCommand(player);

    Registry registry({.Script = &player});
    RegisterFeatures(registry);
}
