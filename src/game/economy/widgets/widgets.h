// Small views that screens and popups of several features are made of.
#pragma once

class Interface;

void AddWidgets(Interface& interface);
