// Shows the publisher's popups, one at a time, on a canvas above everything else. It needs none of the app's systems,
// so it works before the loaders have run.
#pragma once

#include <optional>
#include <string_view>

#include "engine/canvas/canvas.h"
#include "engine/scene/lifecycle.h"
#include "services/publisher/popups/popup_config.h"

class OrrivantPopupManager {
public:
    static constexpr const char* LogTag = "OrrivantPopupManager";
    static constexpr int SortingOrder = 2001;
    static constexpr Scaler CanvasScaler{.Reference = {1170, 2532}, .Match = 0.5f};

    OrrivantPopupManager();

    // Closes the current popup first. Returns null if the template is missing or has another class.
    template <class Popup>
    Popup* ShowPopup(std::string_view templateName) {
        View* const view = Open(templateName);
        Popup* const popup = dynamic_cast<Popup*>(view);
        if (view && !popup) Refuse(*view, behaviour_detail::NameOf<Popup>());
        return popup;
    }
    void CloseCurrentPopup();
    View* CurrentPopup() const;  // null if none is open

    // Both remote configurations are read when they are first needed, and then kept.
    bool UseNewPopupSystem(PopupType type);
    const PopupUIStyleConfig& Styles();

private:
    View* Open(std::string_view templateName);
    void Refuse(View& view, std::string_view className);

    Canvas canvas;
    std::optional<PopupUIConfig> config;
    std::optional<PopupUIStyleConfig> styles;
};
