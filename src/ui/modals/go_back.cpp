#include "ui/modals/go_back.h"

#include <algorithm>

#include "engine/canvas/interface.h"
#include "engine/input/input.h"
#include "ui/loading/async_loading.h"

// The publisher's first popups open before the system begins, and their entries stay.
static std::vector<const GoBackEntry*>& Entries(AppContext& app) {
    if (!app.Has<GoBackActions>()) app.Add(GoBackActions{});
    return app.Get<GoBackActions>().Value;
}

GoBackEntry::GoBackEntry(const View& owner, std::function<void()> run) : Owner(&owner), Run(std::move(run)) {
    Entries(The<AppContext>()).push_back(this);
}

GoBackEntry::~GoBackEntry() {
    // The app's state may end before its last views.
    if (AppContext* app = Maybe<AppContext>()) std::erase(Entries(*app), this);
}

void GoBackSystem::Initialise(AppContext& app) { Entries(app); }

void GoBackSystem::Execute(AppContext& app, Input& input) {
    if (!input.WentDown("Escape") || app.Has<AsyncLoading>()) return;
    const auto& entries = app.Get<GoBackActions>().Value;
    for (const View* view : The<Interface>().OpenViews()) {
        if (view->CurrentPose() == Pose::Covered) continue;  // it still slides away
        const auto newest = std::ranges::find(entries.rbegin(), entries.rend(), view, &GoBackEntry::Owner);
        if (newest != entries.rend()) return (*newest)->Run();
    }
}
