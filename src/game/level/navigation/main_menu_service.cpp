/*
 * Switches the open home screen between tabs and keeps the stack of steps that lead back within a
 * tab. A move stores its destination in ActiveMainUiTab before it creates the entity that triggers
 * the switch, so the destination is in place when the trigger is handled. The steps are edited in
 * place, which is why each change is followed by Touch.
 */
#include "game/level/navigation/main_menu_service.h"

#include "base/core/enums.h"
#include "base/core/log.h"
#include "ecs/contexts.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_service.h"

static const Logger logger{"MainMenu"};

bool IsTabAvailable(UiTab tab) { return bool(Game().FindBy<MainMenuTab>(tab)); }

void MoveMainMenuActiveTabTo(UiTab tab, HomeTarget target) {
    if (IsPlayingMap()) {
        return logger.Error(
            "MoveMainMenuToTab is intended to be used on main menu only, from map please use MapService.GoBackHome");
    }
    if (!IsTabAvailable(tab)) return logger.Info("there is no page '{}'", NameOf(tab));
    GameContext& game = Game();
    game.Replace(ActiveMainUiTab{tab, std::move(target)});
    game.Create(ForceMoveToActiveMainMenuUiTab{});
}

void MoveMainMenuActiveTabToClassic() { MoveMainMenuActiveTabTo(UiTab::Home); }
void MoveMainMenuActiveTabToDailies() {
    MoveMainMenuActiveTabTo(IsTabAvailable(UiTab::Activities) ? UiTab::Activities : UiTab::Daily);
}

static std::vector<MainMenuNavigationStep>& Steps() { return Game().Get<MainMenuNavigationSteps>().Value; }

void AddNavigationStep(std::string id, std::function<void()> goBack) {
    Steps().push_back({std::move(id), std::move(goBack)});
    Game().Touch<MainMenuNavigationSteps>();
}

void RemoveNavigationSteps(std::string_view id) {
    std::erase_if(Steps(), [id](const MainMenuNavigationStep& step) { return step.Id == id; });
    Game().Touch<MainMenuNavigationSteps>();
}

void GoBackOneStep() {
    if (Steps().empty()) return;
    // The step is moved out and popped before its callback runs, because the callback may add or
    // remove steps itself and so invalidate a reference into the vector.
    const MainMenuNavigationStep last = std::move(Steps().back());
    Steps().pop_back();
    last.GoBack();
    Game().Touch<MainMenuNavigationSteps>();
}
