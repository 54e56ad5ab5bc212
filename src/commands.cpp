/*
 * Registers the startup, data, modal and game commands with one script player.
 */
#include "app/data/commands.h"
#include "app/startup/commands.h"
#include "game/commands.h"
#include "lists.h"
#include "ui/modals/commands.h"

void AddAllCommands(ScriptPlayer& player) {
    AddStartCommands(player);
    AddDataCommands(player);
    AddModalCommands(player);
    AddGameCommands(player);
}
