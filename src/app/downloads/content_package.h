// What the maps of a world are made of: files of the made content. They came with the game, or CdnService brings them.
// The build lists them: tools/packages.js.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct PackageFile {
    std::string Path;  // in the folder of made content, of which the content host has a copy
    std::uint32_t Size = 0;
    std::string Sha256;  // in hex
};

struct ContentPackage {
    std::string Label;    // tracking names it
    std::string Version;  // changes with any of its files
    std::vector<PackageFile> Files;
};

template <class F>
void Fields(F& f, PackageFile& p) {
    f("Path", p.Path), f("Size", p.Size), f("Sha256", p.Sha256);
}
template <class F>
void Fields(F& f, ContentPackage& p) {
    f("Label", p.Label), f("Version", p.Version), f("Files", p.Files);
}
