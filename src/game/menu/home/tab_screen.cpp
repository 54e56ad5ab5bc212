#include "game/menu/home/tab_screen.h"

#include <fmt/format.h>

#include "ecs/contexts.h"
#include "ui/texts/localization.h"

void PageLockView::Describe(Names& names) {
    names("IsLocked", IsLocked)("Title", Title)("Instruction", Instruction)("Progress", Progress)("Share", Share);
}

void PageLockView::OnLinked() {
    Heard.On<Added<LocalizationRecord>>(The<AppContext>(), [this] { ShowInstruction(); });
}

void PageLockView::Setup(const std::string& titleKey, const std::optional<PageLock>& shown) {
    IsLocked = shown.has_value();
    if (!shown) return;
    lock = *shown;
    Title = "@" + titleKey;
    Progress = fmt::format("{}/{}", lock.Done, lock.Needed);
    Share = Ratio(lock.Done, lock.Needed);
    ShowInstruction();
}

void PageLockView::ShowInstruction() {
    const char* const worlds = lock.Needed == 1 ? "Home.Locked.FirstWorld" : "Home.Locked.Worlds";
    const char* const key = lock.Counts == PageLock::Goal::Finds ? "Home.Locked.Finds" : worlds;
    Instruction = Localized(key, {{"needed", std::to_string(lock.Needed)}});
}
