#include "app/data/commands.h"
#include "app/startup/commands.h"
#include "lists.h"

void AddAllCommands(ScriptPlayer& player) {
    AddStartCommands(player);
    AddDataCommands(player);
}
