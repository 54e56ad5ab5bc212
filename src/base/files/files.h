// Reading and writing whole files.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// Returns nullopt if the file cannot be read.
std::optional<std::string> ReadFile(const std::string& path);

// Writes atomically: after a crash or power loss the file holds either the old or the new text. On failure it returns
// false and the old text stays.
bool WriteFile(const std::string& path, std::string_view text);
