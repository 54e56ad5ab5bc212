// Command-line tools that inspect the content instead of playing. Each returns the process's exit status.
#pragma once

#include <string_view>

struct Folders;

int CheckContent(const Folders& folders);
int PrintConfigs(const Folders& folders, std::string_view name);  // "all" prints every one
