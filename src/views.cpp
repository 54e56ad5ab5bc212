#include "app/startup/start_screens.h"
#include "lists.h"
#include "ui/modals/modal_view.h"

void AddAllViews(Interface& interface) {
    UseModalViews(interface);
    AddStartScreens(interface);
}
