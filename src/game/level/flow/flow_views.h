// The screens and popups between maps.
#pragma once

class Interface;

void AddFlowViews(Interface& interface);
