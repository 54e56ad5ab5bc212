// Plays over the map when its last thing has been found; the popup that leads on waits for it. How long that waits is a
// fact of the template: Seconds=1.9
#pragma once

#include <memory>

#include "base/tasks/task.h"
#include "ui/views/ui_view.h"

// Whoever shows a view and waits for it asks here.
struct TaskCompletionSource {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TaskCompletionSource", .Events = {{On::SelfAdded, 244}}};
    std::shared_ptr<Answer<bool>> Value;
};

class LevelEndAnimation : public UiView {
private:
    void OnLinked() override;
    Task<> Play(Scope& whileLinked);
};
