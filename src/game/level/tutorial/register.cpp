/*
 * Registers the tutorial assets and the two views that show them, the popup under an explicit
 * name.
 */
#include "game/level/tutorial/register.h"

#include "app/startup/registry.h"
#include "game/level/tutorial/tutorial_screen.h"
#include "game/model/tutorials/tutorial_data.h"

void RegisterTutorial(Registry& registry) {
    registry.AddAsset<TutorialData>("tutorials");
    registry.AddView<TutorialScreen>();
    registry.AddView<TutorialPopupView>("TutorialPopup");
}
