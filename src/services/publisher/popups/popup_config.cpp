/*
 * Answers, for a popup type, whether the game shows its own popup and which style texts apply to
 * it, from two remote JSON records that are each read once, at construction.
 */
#include "services/publisher/popups/popup_config.h"

#include "services/publisher/popups/remote_record.h"

PopupUIConfig::PopupUIConfig(const RemoteValues& remote)
    : switches(ReadRemoteRecord<decltype(switches)::value_type>(remote, "popup_ui_config", "PopupUIConfig")) {}

bool PopupUIConfig::UseNewPopupSystem(PopupType type) const {
    const bool hasSwitch =
        type != PopupType::InGameSettings && type != PopupType::Social && type != PopupType::AgeBlocked;
    if (!hasSwitch) return false;
    if (!switches) return true;
    // The key is the type's name in underscore case, so ForceUpdate is looked up as
    // "force_update". Once a record exists, a key that is left out or null counts as off.
    const std::optional<bool>* found = switches->Find(UnderscoreCase(NameOf(type)));
    return found && found->value_or(false);
}

PopupUIStyleConfig::PopupUIStyleConfig(const RemoteValues& remote) {
    if (auto read = ReadRemoteRecord<decltype(styles)>(remote, RemoteConfigKey, "PopupUIStyleConfig")) {
        styles = std::move(*read);
    }
}

const PopupStyleData* PopupUIStyleConfig::GetStyle(PopupType type) const {
    return styles.Find(std::string(NameOf(type)));
}

std::optional<Color> ParseHexColor(std::string_view hex) {
    std::string_view digits = Trimmed(hex);
    if (digits.starts_with('#')) digits.remove_prefix(1);
    // A wrong length, as in "#FFF", gives nothing without a log line; "#GG0000" passes this check,
    // fails in FromText and is logged.
    if (digits.size() != 6 && digits.size() != 8) return {};
    if (Color color; FromText(fmt::format("#{}", digits), color)) return color;
    OrrivantLog::LogError("PopupStyleApplier", fmt::format("Invalid color hex '{}': not a hexadecimal number", hex));
    return {};
}
