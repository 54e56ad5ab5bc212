/*
 * Declares how the race joins the registry at startup and has its content checked.
 */
#pragma once

#include <filesystem>

class Problems;
class Registry;
class Texts;

void RegisterHuntRace(Registry& registry);
void AddLeagueViews(Registry& registry);  // a part of RegisterHuntRace

void CheckHuntRace(const std::filesystem::path& content, const Texts& texts, Problems& problems);
