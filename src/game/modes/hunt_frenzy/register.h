/*
 * Declares the calls that register the hunt frenzy and check its configuration.
 */
#pragma once

#include <string>

class Problems;
class Registry;

void RegisterHuntFrenzy(Registry& registry);
void AddHuntFrenzyViews(Registry& registry);  // a part of RegisterHuntFrenzy

void CheckHuntFrenzy(const std::string& configFile, Problems& problems);
