#include "ui/modals/go_back.h"

#include "engine/input/input.h"

GoBackEntry::GoBackEntry(std::function<void()> run) : run(std::move(run)) {
    AppContext& app = The<AppContext>();
    if (!app.Has<GoBackActions>()) app.Add(GoBackActions{});
    app.Get<GoBackActions>().Value.push_back(this);
}

GoBackEntry::~GoBackEntry() {
    // The app's state may end before its last views.
    if (AppContext* app = Maybe<AppContext>()) std::erase(app->Get<GoBackActions>().Value, this);
}

void GoBackSystem::Execute(AppContext& app, Input& input) {
    if (!input.WentDown("Escape")) return;
    const GoBackActions* actions = app.Find<GoBackActions>();
    if (actions && !actions->Value.empty()) actions->Value.back()->Run();
}
