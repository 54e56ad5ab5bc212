#include "app/startup/start_screens.h"
#include "game/map/things.h"
#include "lists.h"
#include "ui/modals/modal_view.h"

void AddAllViews(Interface& interface) {
    UseModalViews(interface);
    AddStartScreens(interface);
}

void AddAllThings(Templates& templates) { AddMapThings(templates); }
