/*
 * Lets scripts set the language and the theme, and adds the dropdown command.
 */
#include "ui/commands.h"

#include "base/core/the.h"
#include "engine/script/script_player.h"
#include "ui/texts/localization.h"
#include "ui/themes/themes.h"
#include "ui/widgets/dropdown.h"

void AddInterfaceCommands(ScriptPlayer& player) {
    AddDropdownCommand(player);
    player.AddCommand("language", [](ScriptCall& call) {
        // LanguageBeside takes 1 for next and -1 for previous; any other word goes on to
        // SetLanguage as the name itself.
        const std::string_view name = call.Word(0, "the language, next or previous");
        const bool isNext = name == "next";
        The<LocalizationService>().SetLanguage(isNext || name == "previous" ? LanguageBeside(isNext ? 1 : -1)
                                                                            : std::string(name));
        return true;
    });
    player.AddCommand("theme", [](ScriptCall& call) {
        ChooseTheme(call.Word(0, "the theme"));
        return true;
    });
}
