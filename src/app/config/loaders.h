// The start-up's steps for all that is authored.
#pragma once

class AssetFiles;
class Configs;
class Loading;
class Problems;
struct Folders;

// Content with mistakes is used as far as it can be.
void ReadThings(const Folders& folders, Problems& problems);  // of the world; their component classes are known
void ReadContent(const Folders& folders, AssetFiles& assets, Configs& configs, Problems& problems);

void LoadRemoteValues(Loading& loading);
