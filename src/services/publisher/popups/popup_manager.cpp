/*
 * Keeps one popup at a time on a canvas of its own. Open closes the current popup, looks for the
 * template and turns each failure into log lines and a null; ShowPopup then checks the class of
 * the view and hands a mismatch to Refuse. Constructing the manager does not touch RemoteValues,
 * which is first needed when a switch or a style is asked for.
 */
#include "services/publisher/popups/popup_manager.h"

#include <fmt/core.h>

#include "app/config/remote_values.h"
#include "base/core/the.h"
#include "engine/canvas/interface.h"
#include "services/publisher/orrivant_log.h"

static constexpr const char* NotBlocked = "Canvas NOT activated - game flow not blocked";

OrrivantPopupManager::OrrivantPopupManager()
    : canvas(The<Interface>(), {.Name = "OrrivantPopupCanvas", .Order = SortingOrder, .Scale = CanvasScaler}) {
    OrrivantLog::Log(LogTag, "Created popup canvas");
}

View* OrrivantPopupManager::CurrentPopup() const {
    const std::vector<View*> open = canvas.OpenViews();
    return open.empty() ? nullptr : open.front();
}

void OrrivantPopupManager::CloseCurrentPopup() {
    if (View* const popup = CurrentPopup()) {
        OrrivantLog::Log(LogTag, "Closing popup");
        popup->View::Close();  // not the popup's own handler, which stands for the player's close button
    }
}

View* OrrivantPopupManager::Open(std::string_view templateName) {
    // This comes before the template check, so a call that fails has still closed the previous
    // popup.
    CloseCurrentPopup();
    if (!The<Interface>().HasTemplate(templateName)) {
        OrrivantLog::LogError(LogTag, fmt::format("There is no template '{}'", templateName));
        OrrivantLog::LogError(LogTag, "It is expected in content/interface/publisher.ui");
        OrrivantLog::LogError(LogTag, NotBlocked);
        return nullptr;
    }
    // An exception from building the view ends here, so callers have only a null to handle.
    try {
        View& view = canvas.Open(templateName);
        OrrivantLog::Log(LogTag, fmt::format("✓ Popup shown: {}", templateName));
        return &view;
    } catch (const std::exception& error) {
        OrrivantLog::LogError(LogTag, fmt::format("Exception creating popup: {}", error.what()));
        OrrivantLog::LogError(LogTag, NotBlocked);
        return nullptr;
    }
}

void OrrivantPopupManager::Refuse(View& view, std::string_view className) {
    OrrivantLog::LogError(LogTag, fmt::format("Template missing component {}", className));
    OrrivantLog::LogError(LogTag, NotBlocked);
    // The view is already open at this point; left there, it would stay on the canvas although the
    // caller got null.
    canvas.End(view);
}

bool OrrivantPopupManager::UseNewPopupSystem(PopupType type) {
    if (!config) config.emplace(The<RemoteValues>());
    return config->UseNewPopupSystem(type);
}

const PopupUIStyleConfig& OrrivantPopupManager::Styles() {
    if (!styles) styles.emplace(The<RemoteValues>());
    return *styles;
}
