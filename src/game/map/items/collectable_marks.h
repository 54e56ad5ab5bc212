// What boosters, hints, tutorials and modes show on an item or round it, as flags on its entity ask for it.
#pragma once

#include <map>
#include <string>

#include "engine/tween/tween.h"
#include "ui/views/world_view.h"

class CollectableView;

class CollectableMarks : public WorldView {
public:
    void OnLinked() override;

private:
    template <class Flag>
    void ShowFor(const std::string& mark);
    void Show(const std::string& mark);
    void Hide(const std::string& mark);

    void ColorHintCircle();
    void SetWhite(float value);
    void Shine();
    void Throb();
    Tween Pulse(float scale);
    void Select();
    void Deselect();
    void SetOutline(float width);
    CollectableView& Item() const;

    std::map<std::string, ObjectRef> marks;  // by their templates
    Tween shine, pulse;
};
