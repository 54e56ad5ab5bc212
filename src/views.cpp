#include "app/startup/start_screens.h"
#include "lists.h"

void AddAllViews(Interface& interface) { AddStartScreens(interface); }
