/*
 * Orders listed popups by moving records through three reactive steps. A modal whose asset is
 * listed gets its place as priority, and that addition triggers the check whether it must wait.
 * One that must wait trades its modal records and asset for a QueuedPopup. The loss of a priority,
 * as when a popup is destroyed, then lets out the waiting popups with the lowest number. The
 * priority stays on while a popup waits, so a queued one still holds back less urgent ones.
 */
#include "ui/queue/popup_queue.h"

#include <algorithm>
#include <limits>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "base/files/files.h"
#include "base/records/problems.h"
#include "ecs/reactive.h"
#include "engine/canvas/interface.h"
#include "ui/views/view_records.h"

namespace {

const PopupQueueConfig& Rules() { return Config<PopupQueueConfig>(); }

struct AssignPrioritySystem : Reactive {
    AssignPrioritySystem()
        : Reactive(
              Added<ModalCategoryRecord>(),
              [](GameEntity entity) { return Rules().Enabled && entity.Has<Asset>() && !entity.Has<PopupPriority>(); },
              [](GameEntity entity) {
                  // Unlisted popups yield -1 and get no priority, so EnqueueSystem never picks
                  // them up.
                  const int place = PlaceInQueue(entity.Get<Asset>().Value);
                  if (place >= 0) entity.Add(PopupPriority{place});
              }) {}
};

bool MustWait(GameEntity popup) {
    const int own = popup.Get<PopupPriority>().Value;
    for (const GameEntity other : Game().Group(All<PopupPriority>())) {
        if (other == popup) continue;
        // A lower number is more urgent. The comparison is strict, so two popups of equal priority
        // do not hold each other back unless the forced rule below applies.
        if (other.Get<PopupPriority>().Value < own) return true;
        if (Rules().ForceEnqueueWhenAnotherPopupIsOpen && other.Has<ViewRecord>()) return true;
    }
    return false;
}

struct EnqueueSystem : Reactive {
    EnqueueSystem()
        : Reactive(
              Added<PopupPriority>(),
              [](GameEntity entity) {
                  return Rules().Enabled && entity.Has<PopupPriority>() && entity.Has<ModalCategoryRecord>() &&
                         !entity.Has<QueuedPopup>() && !entity.Has<ViewRecord>();
              },
              [](GameEntity entity) {
                  if (!MustWait(entity)) return;
                  // The asset and category must be saved before their records are removed, because
                  // LetOut restores both from here.
                  entity.Add(QueuedPopup{entity.Get<Asset>().Value, entity.Get<ModalCategoryRecord>().Value});
                  entity.Remove<ModalCategoryRecord>();
                  entity.Set<Modal>(false);
                  entity.Remove<Asset>();
              }) {}
};

// Whenever a listed popup has gone, the most urgent ones that wait are let out together.
struct DequeueSystem : Reactive {
    DequeueSystem()
        : Reactive(
              Removed<PopupPriority>(), [](GameEntity) { return Rules().Enabled; },
              [](std::span<const GameEntity>) {
                  // A waiting popup that is being destroyed is left out. If it counted, it could
                  // set the lowest number and keep those behind it from opening.
                  const std::vector<GameEntity> waiting = Game().Group(All<QueuedPopup>().None<Destroyed>()).Entities();
                  // If nothing waits, this stays at the maximum and nothing is let out.
                  int most = std::numeric_limits<int>::max();
                  for (const GameEntity popup : waiting) most = std::min(most, popup.Get<PopupPriority>().Value);
                  for (const GameEntity popup : waiting) {
                      if (popup.Get<PopupPriority>().Value == most) LetOut(popup);
                  }
              }) {}

    static void LetOut(GameEntity popup) {
        const QueuedPopup queued = popup.Get<QueuedPopup>();
        // This triggers AssignPrioritySystem again, but the popup still has its priority and is
        // filtered out. So no new priority is added, and it is not sent back to the queue.
        popup.Add(ModalCategoryRecord{queued.Category});
        popup.Set<Modal>(true);
        popup.Add(Asset{queued.Asset});
        popup.Remove<QueuedPopup>();
    }
};

}  // namespace

// For a popup that is listed twice, the later entry counts.
int PlaceInQueue(std::string_view popup) {
    const auto& queue = Rules().Queue;
    // The search runs backwards, so the distance to rend is the index plus one. With A, B, B in
    // the queue, B is found at distance 3 and gets 2; a popup that is not found has distance 0 and
    // gets -1.
    const auto found = std::ranges::find(queue.rbegin(), queue.rend(), popup, &AssetRef<View>::Key);
    return static_cast<int>(queue.rend() - found) - 1;
}

void CheckPopupQueue(const std::string& file, Problems& problems) {
    // A popup in neither list has no line of its own, so the report points to the OnRequest list.
    const int line = LineOf(ReadFile(file).value_or(""), {"OnRequest"});
    for (const std::string_view popup : The<Interface>().Popups()) {
        const auto isIn = [popup](const std::vector<AssetRef<View>>& list) {
            return std::ranges::find(list, popup, &AssetRef<View>::Key) != list.end();
        };
        if (isIn(Rules().Queue) || isIn(Rules().OnRequest)) continue;
        problems.Add(file, line, "the popup '{}' belongs in Queue if it opens by itself, or else in OnRequest", popup);
    }
}

PopupQueueFeature::PopupQueueFeature() : Feature("PopupQueue") {
    Add<AssignPrioritySystem>();
    Add<EnqueueSystem>();
    Add<DequeueSystem>();
}
