// The victory animation after the last find. The completion popup waits for it, for as long as the template says:
// Seconds=1.9
#pragma once

#include <memory>

#include "base/tasks/task.h"
#include "ui/views/ui_view.h"

// Lets the code that shows a view await its completion.
struct TaskCompletionSource {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TaskCompletionSource", .Events = {{On::SelfAdded, 244}}};
    std::shared_ptr<Answer<bool>> Value;
};

class LevelEndAnimation : public UiView {
protected:
    void OnLinked() override;
    // It must complete the entity's TaskCompletionSource and close the view.
    virtual Task<> Play(Scope& whileLinked);
};
