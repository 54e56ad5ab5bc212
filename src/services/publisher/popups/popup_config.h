// The kinds of the publisher's popups, and what remote values may change about them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/containers/ordered_map.h"
#include "base/math/math.h"

class RemoteValues;

// The names are the keys of the remote styles.
enum class PopupType : std::uint8_t {
    ForceUpdate,
    Blocked,
    Ccpa,
    Gdpr,
    Vppa,
    Tos,
    Pin,
    Loading,
    Error,
    Settings,
    NetworkOffline,
    InGameSettings,
    Social,
    AgeBlocked,
    Collectibles,
    Alert,
    ReturningUser,
};

// For each type, whether the game's own popup is used in place of the phone's native dialog.
class PopupUIConfig {
public:
    explicit PopupUIConfig(const RemoteValues& remote);  // reads "popup_ui_config"
    bool UseNewPopupSystem(PopupType type) const;

private:
    std::optional<OrderedMap<std::string, std::optional<bool>>> switches;  // absent: all are on
};

// All colours are hexadecimal texts. An empty one leaves the theme's colour.
struct PopupStyleLayout {
    std::string Panel, ButtonSecondary, ToggleOnBackground, ToggleOffBackground;
};
template <class F>
void Fields(F& f, PopupStyleLayout& r) {
    f("panel", r.Panel);
    f("buttonSecondary", r.ButtonSecondary);
    f("toggleOnBackground", r.ToggleOnBackground);
    f("toggleOffBackground", r.ToggleOffBackground);
}

struct PopupStyleData {
    std::string Background, TitleBackground, Title, TitleOutline;
    std::optional<bool> TitleOutlineLinearCorrected;  // has no effect, because the game draws in gamma space
    std::string ButtonContainer, ButtonPrimary, Divider;
    PopupStyleLayout Layout;
};
template <class F>
void Fields(F& f, PopupStyleData& r) {
    f("background", r.Background);
    f("titleBackground", r.TitleBackground);
    f("title", r.Title);
    f("titleOutline", r.TitleOutline);
    f("titleOutlineLinearCorrected", r.TitleOutlineLinearCorrected);
    f("buttonContainer", r.ButtonContainer);
    f("buttonPrimary", r.ButtonPrimary);
    f("divider", r.Divider);
    f("layout", r.Layout);
}

class PopupUIStyleConfig {
public:
    static constexpr std::string_view RemoteConfigKey = "popup_ui_style_config";

    explicit PopupUIStyleConfig(const RemoteValues& remote);
    const PopupStyleData* GetStyle(PopupType type) const;  // null if the type has none

private:
    OrderedMap<std::string, PopupStyleData> styles;
};

// Reads RRGGBB or RRGGBBAA, with or without a "#".
std::optional<Color> ParseHexColor(std::string_view hex);
