#pragma once

#include <string_view>

namespace VersionCheckUtils {

// -1, 0 or 1 as `a` is older than, equal to or newer than `b`; 0 if either is empty. A part that is missing or no
// number counts as 0, so the server's text can never make this fail. (IsOlderVersion reads our own configuration, and
// fails for a wrong one.)
int CompareVersions(std::string_view a, std::string_view b);

}  // namespace VersionCheckUtils
