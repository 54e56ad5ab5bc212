// Shows the items that features have added to a slot (model/menus/ui_slots.h).
#pragma once

#include <vector>

#include "base/tasks/task.h"
#include "game/model/menus/ui_slots.h"
#include "ui/views/ui_view.h"

class Registry;

class UiSlotView : public UiView {
public:
    void Refresh();
    void OnRebuilt() override;

protected:
    void OnLinked() override;
    virtual void OnItemShown(GameEntity, Widget) {}

private:
    struct Item {
        GameEntity Entity;
        Widget Root;
    };
    UiSlot slot = {};
    std::vector<Item> items;
};

// Slides each banner in, waits, and slides it out to make room for the next.
class HudBannerSlotView : public UiSlotView {
private:
    void OnLinked() override;
    void OnItemShown(GameEntity banner, Widget root) override;
    Task<> Present(Scope& scope, GameEntity banner, Widget root);

    Scope presenting{"banner"};
};

void AddUiSlotViews(Registry& registry);
