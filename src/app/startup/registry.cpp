/*
 * Hands script commands, prints and debug pages to their targets. The calls on ScriptPlayer need
 * its full class, which the header only declares.
 */
#include "app/startup/registry.h"

#include "engine/script/script_player.h"

void Registry::AddCommand(std::string name, std::function<bool(ScriptCall&)> run) {
    if (targets.Script) targets.Script->AddCommand(std::move(name), std::move(run));
}

void Registry::AddPrint(std::string name, std::function<std::string()> print) {
    if (targets.Script) targets.Script->AddPrint(std::move(name), std::move(print));
}

void Registry::AddDebugPage(DebugPage (*make)()) {
    if (targets.DebugPages) targets.DebugPages->push_back(make);
}
