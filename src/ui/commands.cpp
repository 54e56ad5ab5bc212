#include "ui/commands.h"

#include <algorithm>

#include "base/the.h"
#include "engine/frame/folders.h"
#include "engine/script/script_player.h"
#include "ui/texts/localization.h"
#include "ui/themes/themes.h"

// One step away among those that have texts, round and round.
static std::string OtherLanguage(std::ptrdiff_t step) {
    const std::vector<std::string> all = TextLanguages(The<const Folders>().Content);
    const auto now = std::ranges::find(all, The<LocalizationService>().Language());
    if (now == all.end()) return "base";
    const auto count = std::ssize(all);
    return all[static_cast<std::size_t>((now - all.begin() + step + count) % count)];
}

void AddInterfaceCommands(ScriptPlayer& player) {
    player.AddCommand("language", [](ScriptCall& call) {
        const std::string_view name = call.Word(0, "the language, next or previous");
        const bool isNext = name == "next";
        The<LocalizationService>().SetLanguage(isNext || name == "previous" ? OtherLanguage(isNext ? 1 : -1)
                                                                            : std::string(name));
        return true;
    });
    player.AddCommand("theme", [](ScriptCall& call) {
        ChooseTheme(call.Word(0, "the theme"));
        return true;
    });
}
