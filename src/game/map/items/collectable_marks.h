// Draws the marks that boosters, hints, tutorials and modes request with flags on the item's entity.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/tween/tween.h"
#include "ui/views/world_view.h"

class CollectableView;

// How a shining item looks.
struct ShineLook {
    Color Shine;
    float Peak = 0.55f;  // how far the item is blended towards that colour
    Color Outline;       // if it has the flag Outline
};

class CollectableMarks : public WorldView {
public:
    static inline const std::string Arrow = "CollectableTargetArrowView";

    void OnLinked() override;

    // For components of other features on the same object. A mark is named by its template; a find removes all marks.
    void Show(const std::string& mark);
    void Hide(const std::string& mark);
    // The item shines and pulses. The condition is checked after each pulse. An item that shines already keeps its
    // colour.
    void GlowWhile(std::function<bool()> condition, const ShineLook& look);

private:
    template <class Flag>
    void ShowFor(const std::string& mark);
    bool IsGlowing() const { return glowCondition && glowCondition(); }

    void ColorHintCircle();
    void Shine(const ShineLook& look);
    void Throb();
    Tween Pulse(float scale);
    void Select();
    void Deselect();
    void SetOutline(float width);
    CollectableView& Item() const;

    std::map<std::string, ObjectRef> marks;  // by template name
    Tween shine, pulse;
    Color outlineColor;
    std::function<bool()> glowCondition;
};
