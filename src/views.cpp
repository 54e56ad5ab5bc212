#include "app/startup/start_screens.h"
#include "game/map/things.h"
#include "lists.h"
#include "ui/effects/effect_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_view.h"

void AddAllViews(Interface& interface) {
    UseModalViews(interface);
    AddLoadingView(interface);
    AddStartScreens(interface);
}

void AddAllThings(Templates& templates) {
    AddEffects(templates);
    AddMapThings(templates);
}
