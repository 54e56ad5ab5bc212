#include "ui/commands.h"

#include "app/device/taptic_feedback.h"
#include "base/json.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/theme.h"
#include "engine/script/script_player.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"
#include "ui/themes/themes.h"

namespace {

struct PrintedSettings {
    bool Sound = false, Vibration = false;
    std::string Language, Theme;
};
template <class F>
void Fields(F& f, PrintedSettings& s) {
    f("sound", s.Sound), f("vibration", s.Vibration), f("language", s.Language), f("theme", s.Theme);
}

}  // namespace

void AddInterfaceCommands(ScriptPlayer& player) {
    player.AddCommand("language", [](ScriptCall& call) {
        The<LocalizationService>().SetLanguage(call.Word(0, "the language"));
        return true;
    });
    player.AddCommand("theme", [](ScriptCall& call) {
        ChooseTheme(call.Word(0, "the theme"));
        return true;
    });
    player.AddPrint("settings", [] {
        return WriteJson(PrintedSettings{.Sound = !The<AudioService>().IsMuted(),
                                         .Vibration = IsVibrationEnabled(),
                                         .Language = The<LocalizationService>().Language(),
                                         .Theme = The<Interface>().CurrentTheme().Palette()});
    });
}
