// The buttons and animations of the HUD. A section of content/config/Trovara.json.
#pragma once

#include <string>

struct HudConfig {
    float FlyingItemAnimDuration = 0;
    std::string FlyingItemAnimEase;  // the name of an easing, such as OutQuad

    bool ShopIconOnRight = false;
    bool WiggleMagIcon = false;
    bool ConfettiOnCategoryComplete = false;

    float PopupAreaCompleteOpenDelay = 0;
};

template <class F>
void Fields(F& f, HudConfig& c) {
    f("FlyingItemAnimDuration", c.FlyingItemAnimDuration).Under("Flying animations");
    f("FlyingItemAnimEase", c.FlyingItemAnimEase);
    f("ShopIconOnRight", c.ShopIconOnRight).Under("Experiments").Remote();
    f("WiggleMagIcon", c.WiggleMagIcon).Remote();
    f("ConfettiOnCategoryComplete", c.ConfettiOnCategoryComplete).Remote();
    f("PopupAreaCompleteOpenDelay", c.PopupAreaCompleteOpenDelay).Under("Popups");
}
