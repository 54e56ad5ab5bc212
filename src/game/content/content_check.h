// What single records cannot tell: whether maps can be played to their end.
#pragma once

#include "engine/canvas/checker.h"

#include <functional>
#include <string_view>

class AssetFiles;
class Problems;
struct Folders;

// The content has been read.
void CheckMaps(const AssetFiles& assets, const Folders& folders, const std::vector<CheckedLanguage>& languages,
               const std::function<bool(std::string_view)>& hasPicture, Problems& problems);
