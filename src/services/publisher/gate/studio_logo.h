// The screen behind the gate's popups: the studio's logo with its sound, and the publisher's above it.
#pragma once

#include <string>
#include <string_view>

#include "base/tasks/task.h"
#include "engine/canvas/view.h"

// Holds the logo settings, which start from the branding defaults, and declares the view that
// presents the logos. Each Fields function pairs a record's members with their JSON names, and the
// colour is nested as a record of its own inside the settings.
struct LogoColor {
    float R = 0, G = 0, B = 0, A = 1;
};
template <class F>
void Fields(F& f, LogoColor& r) {
    f("r", r.R);
    f("g", r.G);
    f("b", r.B);
    f("a", r.A);
}

namespace OrrivantBrandingDefaults {
constexpr bool TemblaLogoEnabledByDefault = true;
// In bytes this is 48, 24 and 103, as 48 / 255 = 0.1882353; the final 1 makes it opaque.
constexpr LogoColor TemblaBackgroundColor{0.1882353f, 0.0941176f, 0.4039216f, 1};
}  // namespace OrrivantBrandingDefaults

// content/publisher/LogoEditorSettings.json
struct LogoEditorSettingsModel {
    bool IsTemblaLogoEnabled = OrrivantBrandingDefaults::TemblaLogoEnabledByDefault;
    LogoColor BackgroundColor = OrrivantBrandingDefaults::TemblaBackgroundColor;  // without the publisher's logo
};
template <class F>
void Fields(F& f, LogoEditorSettingsModel& r) {
    // The JSON names are spelled out here, so renaming a member does not change the file's format.
    f("isTemblaLogoEnabled", r.IsTemblaLogoEnabled);
    f("backgroundColor", r.BackgroundColor);
}

class OrrivantStudioLogoHelper : public View {
public:
    static constexpr std::string_view Template = "OrrivantUI Loader";

    void Describe(Names& names) override;
    void OnEnabled() override;

private:
    void ApplyBrandingSettings();
    Task<> PlaySound();

    Value<std::string> Background, LogoPicture;
    Value<bool> HasLogo, HasPublisherLogo;
    Widget logoImage;
};
