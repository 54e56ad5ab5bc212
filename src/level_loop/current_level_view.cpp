#include "level_loop/current_level_view.h"

#include "level_loop/level_records.h"

void CurrentLevelView::OnLinked() {
    const auto show = [this](const CompletedLevels& completed) { Level = completed.Value + 1; };
    Heard.On<Added<CompletedLevels>>(LinkedEntity(), show);
    if (const auto* completed = The<GameContext>().Find<CompletedLevels>()) show(*completed);
}
