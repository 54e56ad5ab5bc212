/*
 * Makes debug pages for the language, screen recording, the theme and the settings. Each function
 * returns a new DebugPage whose options call the services when they are used, so building a page
 * changes nothing.
 */
#include "ui/debug/ui_pages.h"

#include "app/debug/debug_page.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "engine/device/device.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/texts/localization.h"
#include "ui/themes/themes.h"

static void Speak(std::string_view language) { The<LocalizationService>().SetLanguage(language); }

DebugPage LocalizationCheats() {
    // Language has just a reader, so the panel shows it as a fact; the buttons below change it,
    // and the panel then reads it again.
    return {"Localization",
            {
                {.Name = "Language", .Value = [] { return The<LocalizationService>().Language(); }},
                {.Name = "Next language", .Run = [] { Speak(LanguageBeside(1)); }},
                {.Name = "Previous language", .Run = [] { Speak(LanguageBeside(-1)); }},
                {.Name = "Base", .Run = [] { Speak("base"); }},
                {.Name = "Double length", .Run = [] { Speak("double-length"); }},
                {.Name = "Keys", .Run = [] { Speak("keys"); }},
            }};
}

// Opens the store page of an app that records the screen.
DebugPage RecordingCheats() {
    const auto record = [] { The<Device>().OpenLink("market://details?id=com.vantide.recorder"); };
    return {"Recording", {{.Name = "Record", .Run = record, .ClosesPanel = true}}};
}

DebugPage ThemePage() {
    DebugPage page{"Theme"};
    for (const std::string_view theme : The<Interface>().CurrentTheme().PaletteNames()) {
        // The button runs after the loop has ended, so it keeps its own copy of the name rather
        // than a view into the theme.
        const std::string id(theme);
        page.Options.push_back({.Name = id, .Run = [id] { ChooseTheme(id); }});
    }
    return page;
}

DebugPage UICheats() {
    return {"UI", {{.Name = "Open settings", .Run = [] { OpenModal("Trovara SettingsScreen"); }, .ClosesPanel = true}}};
}
