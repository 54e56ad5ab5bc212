// Keeps popups that open by themselves from piling up. content/config/PopupQueue.json lists them, the most urgent
// first: one waits while a more urgent one is open or waits too. A popup that is not listed never waits.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "ecs/feature.h"
#include "ui/modals/modal_records.h"

class View;

struct PopupQueueConfig {
    bool Enabled = false;
    bool ForceEnqueueWhenAnotherPopupIsOpen = false;  // any listed one, however urgent
    std::vector<AssetRef<View>> Queue;
};
template <class F>
void Fields(F& f, PopupQueueConfig& c) {
    f("Enabled", c.Enabled), f("ForceEnqueueWhenAnotherPopupIsOpen", c.ForceEnqueueWhenAnotherPopupIsOpen);
    f("Queue", c.Queue);
}

// Its place in the list.
struct PopupPriority {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PopupPriority"};
    int Value = 0;
};

// It waits. Meanwhile it lacks what would make it a popup.
struct QueuedPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "QueuedPopup"};
    std::string Asset;
    ModalCategory Category = {};
};

// Belongs behind the systems that open popups.
class PopupQueueFeature : public Feature {
public:
    PopupQueueFeature();
};
