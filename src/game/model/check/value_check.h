// The content check's rules for the values of all records, whatever their class.
#pragma once

class AssetFiles;
class Problems;
class Texts;

// Reports prices and amounts below zero, and keys of texts that do not exist.
void CheckValues(const AssetFiles& assets, const Texts& texts, Problems& problems);
