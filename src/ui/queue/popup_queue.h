// Keeps automatic popups from piling up. content/config/PopupQueue.json lists them, the most urgent first. A popup
// that opens while a more urgent one is open or queued must wait. Whenever a listed popup has closed, the most urgent
// of those that wait opens, whatever else is open. A popup that is not listed never waits.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "ecs/feature.h"
#include "ui/views/modal_records.h"

class Problems;
class View;

struct PopupQueueConfig {
    bool Enabled = false;
    bool ForceEnqueueWhenAnotherPopupIsOpen = false;  // wait for any listed popup, even a less urgent one
    std::vector<AssetRef<View>> Queue;
    std::vector<AssetRef<View>> OnRequest;  // all other popups, which the player asks for or a feature waits for
};
template <class F>
void Fields(F& f, PopupQueueConfig& c) {
    f("Enabled", c.Enabled);
    f("ForceEnqueueWhenAnotherPopupIsOpen", c.ForceEnqueueWhenAnotherPopupIsOpen);
    f("Queue", c.Queue);
    f("OnRequest", c.OnRequest);
}

int PlaceInQueue(std::string_view popup);  // its index in PopupQueueConfig::Queue, -1 for one that is not listed

struct PopupPriority {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PopupPriority"};
    int Value = 0;  // see PlaceInQueue
};

// A popup waiting in the queue. It gets its modal records and its view only when its turn comes.
struct QueuedPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "QueuedPopup"};
    std::string Asset;
    ModalCategory Category = {};
};

// Reports the popups that are in neither list, so that none that opens by itself is forgotten.
void CheckPopupQueue(const std::string& file, Problems& problems);

// Must run after the systems that open popups.
class PopupQueueFeature : public Feature {
public:
    PopupQueueFeature();
};
