// Lists of all that is authored as records: configurations, and classes of records that are named by keys.
#pragma once

class AssetFiles;
class Configs;

void AddConfigs(Configs& configs);
void AddAssets(AssetFiles& assets);
