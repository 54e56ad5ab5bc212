// The content check of the events and their schedule.
#pragma once

#include <string>

class AssetFiles;
class Problems;

void CheckEvents(const AssetFiles& assets, const std::string& scheduleFile, Problems& problems);
