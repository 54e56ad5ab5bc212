// Confetti that shoots up from the lower edge of the screen. The effect is a child of the camera.
#pragma once

#include "ui/effects/effect_view.h"

class LevelCompleteParticlesView : public EffectView {
public:
    struct Settings {
        float Duration = 1;
        std::string ConfettiLeft, ConfettiRight;  // the names of the two emitters
    };
    explicit LevelCompleteParticlesView(Settings given) : EffectView(given.Duration), settings(std::move(given)) {}

private:
    void OnLinked() override;

    const Settings settings;
};

template <class F>
void Fields(F& f, LevelCompleteParticlesView::Settings& s) {
    f("Duration", s.Duration);
    f("ConfettiLeft", s.ConfettiLeft);
    f("ConfettiRight", s.ConfettiRight);
}
