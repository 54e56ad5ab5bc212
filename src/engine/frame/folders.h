// Where the game finds and keeps its files.
#pragma once

#include <filesystem>

struct Folders {
    std::filesystem::path Content;  // what is authored: worlds, templates, texts, themes
    std::filesystem::path Made;     // what the build makes of it: pictures, sounds, fonts
    std::filesystem::path Data;     // what the player owns
};

// Content is looked for from the running program upwards, so the game starts from any folder. Fails when it is not
// there.
Folders FindFolders();
