// A pickup on the map. When it is collected it pops up above the interface, turns upright and may fly to its counter.
// Its template may have an Animator with the trigger "Collect", and the children "Background" and "ConfettiFx".
#pragma once

#include <string>

#include "engine/tween/tween.h"
#include "game/map/items/collectable_view.h"

// Times are in seconds.
struct CollectableConsumableSettings {
    float DestroyAfterDelay = 0, AnimDelay = 0;
    bool SkipViewportRepositioning = false;

    bool ShowRotateAnim = false;
    float FullCircleRotateSeconds = 0;
    std::string RotationEase = "InQuad";

    bool FlyToUi = false;
    std::string FlyTargetUiElementId;
    float FlyDelay = 1.5f, FlyDuration = 1.5f, FlyEndScale = 0.5f;
    std::string FlyEase = "InQuad";
};

class CollectableConsumableView : public CollectableView {
public:
    explicit CollectableConsumableView(CollectableConsumableSettings settings) : settings(std::move(settings)) {}
    void OnLinked() override;

protected:
    void ShowFound() override;

private:
    void ShowBackground(bool isShown);
    void RiseAboveInterface();
    void TurnUpright();
    void PlayCollectAnim();
    void FlyToCounter();
    void DestroyAfter(double seconds);

    const CollectableConsumableSettings settings;
    Tween destruction;
};

template <class F>
void Fields(F& f, CollectableConsumableSettings& s) {
    f("DestroyAfterDelay", s.DestroyAfterDelay);
    f("AnimDelay", s.AnimDelay);
    f("SkipViewportRepositioning", s.SkipViewportRepositioning);
    f("ShowRotateAnim", s.ShowRotateAnim);
    f("FullCircleRotateSeconds", s.FullCircleRotateSeconds);
    f("RotationEase", s.RotationEase);
    f("FlyToUi", s.FlyToUi);
    f("FlyTargetUiElementId", s.FlyTargetUiElementId);
    f("FlyDelay", s.FlyDelay);
    f("FlyDuration", s.FlyDuration);
    f("FlyEndScale", s.FlyEndScale);
    f("FlyEase", s.FlyEase);
}
