// pack <folder> <atlas>: packs the pictures that <folder>/pictures.json lists into <atlas>.json and <atlas>.pages.
// The list is an AtlasIndex too, but knows no places yet.
#include "atlas.h"
#include "parallel.h"

#include "base/error.h"
#include "base/json.h"

#include <fstream>
#include <sstream>

namespace {

// Replaced at once, so that a running game never reads half a file.
void WriteFile(const std::filesystem::path& path, const std::string& text) {
    std::filesystem::path unfinished = path;
    unfinished += ".new";
    std::ofstream file(unfinished, std::ios::binary);
    file << text;
    file.close();
    if (!file) Fail("{} could not be written", path.string());
    std::filesystem::rename(unfinished, path);
}

void PackFolder(const std::filesystem::path& folder, const std::filesystem::path& atlasPath) {
    const std::filesystem::path list = folder / "pictures.json";
    std::ifstream file(list);
    std::stringstream text;
    text << file.rdbuf();
    AtlasIndex wanted;
    Problems problems;
    if (!file || !ReadJson(text.str(), wanted, problems, {.File = list.native(), .ReportUnknown = true}))
        Fail("{} could not be read. {}", list.string(), problems.Text());

    std::vector<Image> images(wanted.Pictures.size());
    InParallel(images.size(), [&](std::size_t i) { images[i] = ReadPng(folder / (wanted.Pictures[i].Name + ".png")); });

    Atlas atlas = Pack(std::move(wanted.Pictures), std::move(images));
    std::filesystem::create_directories(atlasPath.parent_path());
    WriteFile(atlasPath.string() + ".pages", atlas.Pages);
    WriteFile(atlasPath.string() + ".json", WriteJson(atlas.Index));
    fmt::print("{}: {} pictures on {} pages, {:.1f} MB\n", atlasPath.filename().string(), atlas.Index.Pictures.size(),
               atlas.Index.Pages.size(), static_cast<double>(atlas.Pages.size()) / 1e6);
}

}  // namespace

int main(int count, char** words) {
    if (count != 3) {
        fmt::print(stderr, "usage: pack <folder> <atlas>\n");
        return 2;
    }
    try {
        PackFolder(words[1], words[2]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "pack: {}\n", error.what());
        return 1;
    }
}
