/*
 * Holds callbacks while a blocker is closed and runs them once it opens. An event that waits for
 * several blockers gives each of them a callback on one shared counter.
 */
#include "services/analytics/event_blockers.h"

#include <memory>
#include <utility>

void TrackingEventBlocker::TrySendBlockableEvent(std::function<void()> onEventUnblocked) {
    if (!isBlocked) return onEventUnblocked();
    held.push_back(std::move(onEventUnblocked));
}

void TrackingEventBlocker::SetBlocked(bool blocked) {
    isBlocked = blocked;
    if (blocked) return;
    // The list is emptied first, so a callback may add to `held` without upsetting this loop.
    for (const auto& onEventUnblocked : std::exchange(held, {})) onEventUnblocked();
}

void SendWhenUnblocked(const EventBlockers& blockers, std::function<void()> send) {
    if (blockers.empty()) return send();
    struct BlockableEvent {
        std::size_t BlockersLeft;
        std::function<void()> Send;
    };
    const auto event = std::make_shared<BlockableEvent>(blockers.size(), std::move(send));
    for (TrackingEventBlocker* blocker : blockers) {
        blocker->TrySendBlockableEvent([event] {
            // With two blockers the count goes from 2 to 1 to 0, and the last one sends, whatever
            // their order.
            if (--event->BlockersLeft == 0) event->Send();
        });
    }
}
