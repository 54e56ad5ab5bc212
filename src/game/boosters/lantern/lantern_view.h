// The lantern on the screen: it swings above its pool of light, and dusk falls on the rest of the map. The view is
// switched off while the lantern does not burn.
#pragma once

#include "engine/tween/tween.h"
#include "ui/game_ui/game_ui_view.h"

struct LanternNormalizedRadius;

class LanternView : public GameUiView {
public:
    void Describe(Names& names) override;
    bool IsVisible() const override { return isOpen && GameUiView::IsVisible(); }
    void OnFrame() override;

private:
    void OnLinked() override;
    void PlayIntro();
    void PlayOutro();
    void Resize(const LanternNormalizedRadius& radius);

    Widget dusk, offsetParent, graphicsScalar, lantern, area;
    Tween appearing, shrinking;
    float size = 0;       // the light's diameter as a fraction of UprightWidth
    bool isOpen = false;  // also during the outro
};
