#include "ui/modals/go_back.h"

#include "engine/input/input.h"
#include "ui/loading/async_loading.h"

GoBackEntry::GoBackEntry(std::function<void()> run) : run(std::move(run)) {
    The<AppContext>().Get<GoBackActions>().Value.push_back(this);
}

GoBackEntry::~GoBackEntry() {
    // The app's state may end before its last views.
    if (AppContext* app = Maybe<AppContext>()) std::erase(app->Get<GoBackActions>().Value, this);
}

void GoBackSystem::Initialise(AppContext& app) { app.Replace(GoBackActions{}); }

void GoBackSystem::Execute(AppContext& app, Input& input) {
    const auto& actions = app.Get<GoBackActions>().Value;
    const bool isCovered = app.Has<AsyncLoading>();
    if (input.WentDown("Escape") && !isCovered && !actions.empty()) actions.back()->Run();
}
