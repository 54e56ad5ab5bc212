/*
 * Declares the function that adds the settings views to an Interface.
 */
#pragma once

class Interface;

void AddSettingsViews(Interface& interface);
