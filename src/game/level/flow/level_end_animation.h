// The victory animation after the last find. The completion popup waits for it, for the sum of the times that the
// template states in seconds: AnimDelay, MoveDelay, MoveDuration and EndFxDuration. A widget named Crown flies into the
// bar after MoveDelay, where the animation EndFx plays. The template also calls Fanfare, for the sound and the
// confetti.
#pragma once

#include "game/level/hud/hud_records.h"
#include "ui/views/ui_view.h"

class LevelEndAnimation : public UiView {
public:
    void Describe(Names& names) override;

protected:
    void OnLinked() override;
    // It must complete the entity's TaskCompletionSource and close the view.
    virtual Task<> Play(Scope& whileLinked);

private:
    void Fanfare();
    float Duration(std::string_view name) const;
};
