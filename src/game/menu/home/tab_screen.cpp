/*
 * Fills the view that stands in for a closed page from a PageLock, or hides it when there is none.
 */
#include "game/menu/home/tab_screen.h"

#include <fmt/format.h>

#include "ui/texts/localization.h"

void PageLockView::Describe(Names& names) {
    names("IsLocked", IsLocked)("Title", Title)("Instruction", Instruction)("Progress", Progress)("Share", Share);
}

void PageLockView::Setup(const std::string& titleKey, const std::optional<PageLock>& lock) {
    IsLocked = lock.has_value();
    // The old texts may stay, as IsLocked is already false.
    if (!lock) return;
    Title = "@" + titleKey;
    Progress = fmt::format("{}/{}", lock->Done, lock->Needed);
    Share = Ratio(lock->Done, lock->Needed);
    // One needed world has its own text; a goal of finds uses a third key, whatever the number.
    const char* const worlds = lock->Needed == 1 ? "Home.Locked.FirstWorld" : "Home.Locked.Worlds";
    const char* const key = lock->Counts == PageLock::Goal::Finds ? "Home.Locked.Finds" : worlds;
    Instruction = Localized(key, {{"needed", std::to_string(lock->Needed)}});
}
