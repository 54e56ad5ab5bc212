/*
 * Declares how the duel registers itself and checks its config.
 */
#pragma once

#include <string>

class Problems;
class Registry;

void RegisterPvp(Registry& registry);
void CheckPvpConfig(const std::string& file, Problems& problems);
