/*
 * Fills the opening logo screen: picture, background colour, position and sound. OnEnabled looks
 * for the studio's picture, starts the sound only if there is one, and then applies the branding
 * read from a settings file. Nothing here stops the start of the game, as a missing picture or an
 * unreadable file only leads to a log line and defaults.
 */
#include "services/publisher/gate/studio_logo.h"

#include "app/config/remote_values.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/canvas/interface.h"
#include "engine/draw/picture.h"
#include "engine/frame/folders.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_log.h"

namespace {

constexpr const char* LogTag = "OrrivantStudioLogoHelper";
constexpr const char* StudioLogo = "publisher-studio-logo";
// Vertical shifts of the studio's logo, with and without the publisher's own logo on the screen.
constexpr float AnchoredYTemblaLogo = -60, AnchoredYCustomLogo = 0;

LogoEditorSettingsModel LoadLogoEditorSettings() {
    const std::string text = ReadFile(The<const Folders>().Content / "publisher/LogoEditorSettings.json").value_or("");
    LogoEditorSettingsModel settings;
    if (Trimmed(text).empty()) {
        OrrivantLog::Log(LogTag, "LogoEditorSettings is missing or empty. Using defaults.");
    } else if (Problems problems; !ReadJson(text, settings, problems)) {
        OrrivantLog::LogError(LogTag, "Failed to parse LogoEditorSettings: " + problems.Text());
        // A fresh object, so that values read before the parser failed do not mix with defaults.
        return {};
    }
    return settings;
}

}  // namespace

void OrrivantStudioLogoHelper::Describe(Names& names) {
    names("Background", Background)("LogoPicture", LogoPicture)("HasLogo", HasLogo)("HasPublisherLogo",
                                                                                    HasPublisherLogo);
    names("Logo", logoImage);
}

void OrrivantStudioLogoHelper::OnEnabled() {
    HasLogo = The<Pictures>().Has(StudioLogo);
    if (*HasLogo) {
        LogoPicture = StudioLogo;
        OrrivantLog::Log(LogTag, "StudioLogo loaded. Applying branding from LogoEditorSettings.");
        PlaySound().Forget();
    } else {
        OrrivantLog::Log(LogTag, fmt::format("StudioLogo not found at {} — hiding canvas.", StudioLogo));
    }
    // Runs without a studio picture too, because the background must still cover what lies below.
    ApplyBrandingSettings();
}

void OrrivantStudioLogoHelper::ApplyBrandingSettings() {
    const LogoEditorSettingsModel settings = LoadLogoEditorSettings();
    const bool isEnabled = settings.IsTemblaLogoEnabled;
    // With the publisher's logo on, its fixed colour wins over the one in the file, and the
    // studio's logo moves by -60; otherwise the file's colour applies with no shift.
    const LogoColor color = isEnabled ? OrrivantBrandingDefaults::TemblaBackgroundColor : settings.BackgroundColor;
    Background = ToText(Color{color.R, color.G, color.B, 1});  // opaque, because the game's start screens lie below
    logoImage.SetShift({0, isEnabled ? AnchoredYTemblaLogo : AnchoredYCustomLogo});
    HasPublisherLogo = isEnabled;
}

// In time with the logo's animation.
Task<> OrrivantStudioLogoHelper::PlaySound() {
    co_await Seconds(0.2);
    // Read after the pause, so the values at that moment decide. Either the remote switch or the
    // player's sound setting can silence it.
    const bool isWanted = The<RemoteValues>().Get("animation_sound_enabled", true) && Orrivant::IsInGameSoundEnabled();
    // The sound hook is optional; without one the logo stays silent.
    if (isWanted && The<Interface>().OnSound) The<Interface>().OnSound("studio-logo");
}
