// The button that offers to remove the ads, on the HUD and on the home screen.
#pragma once

#include "ui/views/ui_view.h"

// The names are reported as the entry point of the purchase.
enum class NoAdsButtonPlace { main_menu, game, start_screen };

bool IsNoAdsButtonInGameplay();

// It is hidden until the view that contains it calls Setup.
class NoAdsButton : public UiView {
public:
    void Describe(Names& names) override;

    void Setup(NoAdsButtonPlace where);
    void RefreshVisibility();

    bool ForceThisLookOfNoAdsButton = false;  // keeps the plain look even with BetterNoAdsButton

private:
    void OnLinked() override;
    void Buy();

    NoAdsButtonPlace place = NoAdsButtonPlace::main_menu;
    Value<bool> IsOffered;
    Widget image;
};
