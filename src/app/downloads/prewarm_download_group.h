// The generated files that the maps of a world need. They are bundled with the game or downloaded by CdnService.
// tools/packages.js lists them during the build.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct PackageFile {
    std::string Path;  // relative to the generated content, and to the content host
    std::uint32_t Size = 0;
    std::string Sha256;  // in hex
};

struct PreWarmDownloadGroup {
    std::string Label;    // the package's name in analytics
    std::string Version;  // changes with any of its files
    std::vector<PackageFile> Files;
};

template <class F>
void Fields(F& f, PackageFile& p) {
    f("Path", p.Path);
    f("Size", p.Size);
    f("Sha256", p.Sha256);
}
template <class F>
void Fields(F& f, PreWarmDownloadGroup& p) {
    f("Label", p.Label);
    f("Version", p.Version);
    f("Files", p.Files);
}
