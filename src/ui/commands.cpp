#include "ui/commands.h"

#include "base/the.h"
#include "engine/script/script_player.h"
#include "ui/texts/localization.h"
#include "ui/themes/themes.h"

void AddInterfaceCommands(ScriptPlayer& player) {
    player.AddCommand("language", [](ScriptCall& call) {
        The<LocalizationService>().SetLanguage(call.Word(0, "the language"));
        return true;
    });
    player.AddCommand("theme", [](ScriptCall& call) {
        ChooseTheme(call.Word(0, "the theme"));
        return true;
    });
}
