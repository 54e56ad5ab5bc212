// The start-up loaders for content and configurations.
#pragma once

class AssetFiles;
class ConfigCatalog;
class Loading;
class Problems;
struct Folders;

// Errors are added to `problems`, and the valid part of the content is still used.
void ReadThings(const Folders& folders, Problems& problems);  // component classes must be registered first
void ReadContent(const Folders& folders, AssetFiles& assets, ConfigCatalog& configs, Problems& problems);

void LoadRemoteValues(Loading& loading);  // applies them to the configurations
