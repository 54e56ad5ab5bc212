#pragma once

#include <filesystem>

class Problems;
class Registry;

void RegisterHuntRace(Registry& registry);
void AddLeagueViews(Registry& registry);  // a part of RegisterHuntRace

void CheckHuntRace(const std::filesystem::path& content, Problems& problems);
