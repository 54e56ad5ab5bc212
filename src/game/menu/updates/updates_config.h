// When the player is told of a newer version. A section of content/config/Trovara.json.
#pragma once

struct UpdatesConfig {
    int ForceUpdatePopupShowAfterItemsCollected = 0;  // 0 or less means never
    int ForceUpdatePopupSessionsToReappear = 0;
};

template <class F>
void Fields(F& f, UpdatesConfig& c) {
    f("ForceUpdatePopupShowAfterItemsCollected", c.ForceUpdatePopupShowAfterItemsCollected)
        .Under("Force Update Popup")
        .Remote();
    f("ForceUpdatePopupSessionsToReappear", c.ForceUpdatePopupSessionsToReappear).Remote();
}
