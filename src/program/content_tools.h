// What the program does with its content instead of playing. Each gives the status with which it ends.
#pragma once

#include <string_view>

struct Folders;

int CheckContent(const Folders& folders);
int PrintConfigs(const Folders& folders, std::string_view name);  // "all" prints every one
