#include "game/level/tutorial/register.h"

#include "app/startup/registry.h"
#include "game/level/tutorial/tutorial_data.h"
#include "game/level/tutorial/tutorial_screen.h"

void RegisterTutorial(Registry& registry) {
    registry.AddAsset<TutorialData>("tutorials");
    registry.AddView<TutorialScreen>();
    registry.AddView<TutorialPopupView>("TutorialPopup");
}
