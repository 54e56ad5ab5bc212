#pragma once

#include <string>
#include <vector>

class AssetFiles;
class Problems;
class Registry;
struct CheckedLanguage;

void RegisterJumble(Registry& registry);
// Checks the configuration in `file`, and the tags and pictures of the board's items.
void CheckJumble(const AssetFiles& assets, const std::string& file, const std::vector<CheckedLanguage>& languages,
                 Problems& problems);
