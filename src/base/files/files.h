// Whole files at once.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// Nothing where it cannot be read.
std::optional<std::string> ReadFile(const std::string& path);

// The file holds either all of the new text or all of the old, whenever the program or the phone stops. False, and the
// old text stays, where it cannot be written.
bool WriteFile(const std::string& path, std::string_view text);
