// Keeps automatic popups from piling up. content/config/PopupQueue.json lists them, the most urgent first. A popup
// that opens while a more urgent one is open or queued must wait. Whenever a listed popup has closed, the most urgent
// of those that wait opens, whatever else is open. A popup that is not listed never waits.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "ecs/feature.h"
#include "ui/views/modal_records.h"

class View;

struct PopupQueueConfig {
    bool Enabled = false;
    bool ForceEnqueueWhenAnotherPopupIsOpen = false;  // wait for any listed popup, even a less urgent one
    std::vector<AssetRef<View>> Queue;
};
template <class F>
void Fields(F& f, PopupQueueConfig& c) {
    f("Enabled", c.Enabled);
    f("ForceEnqueueWhenAnotherPopupIsOpen", c.ForceEnqueueWhenAnotherPopupIsOpen);
    f("Queue", c.Queue);
}

// The popup's index in PopupQueueConfig::Queue.
struct PopupPriority {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PopupPriority"};
    int Value = 0;
};

// A popup waiting in the queue. It gets its modal records and its view only when its turn comes.
struct QueuedPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "QueuedPopup"};
    std::string Asset;
    ModalCategory Category = {};
};

// Must run after the systems that open popups.
class PopupQueueFeature : public Feature {
public:
    PopupQueueFeature();
};
