/*
 * Keeps Level one above the completed count, read once on linking and again on each addition.
 */
#include "level_loop/current_level_view.h"

#include "level_loop/level_records.h"

void CurrentLevelView::OnLinked() {
    const auto show = [this](const CompletedLevels& completed) { Level = completed.Value + 1; };
    Listeners.On<Added<CompletedLevels>>(LinkedEntity(), show);
    if (const auto* completed = Game().Find<CompletedLevels>()) show(*completed);
}
