/*
 * Declares the profile's registration and a content check that reports into Problems.
 */
#pragma once

#include <filesystem>

class Problems;
class Registry;

void RegisterProfile(Registry& registry);
void CheckProfileContent(const std::filesystem::path& content, Problems& problems);
