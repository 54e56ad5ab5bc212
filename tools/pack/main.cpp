// pack <folder> <atlas>                    packs the pictures that <folder>/pictures.json lists, an AtlasIndex
//                                          without places, into <atlas>.json and <atlas>.pages
// pack --show <atlas> <picture> [page]     one page, or all of them small, as a PNG to look at
// pack --check <file>...                   names what is wrong in JSON files
#include "atlas.h"
#include "parallel.h"

#include "base/core/error.h"
#include "base/records/json.h"

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace {

std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) Fail("{} cannot be read", path.string());
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
}

// Writes atomically, so that a running game never reads half a file.
void WriteFile(const std::filesystem::path& path, const std::string& text) {
    // The new file is in the folder of the old one, because a rename is atomic just within one
    // file system.
    const std::filesystem::path unfinished = path.string() + ".new";
    std::ofstream file(unfinished, std::ios::binary);
    file << text;
    // Closing flushes what is still buffered, so the test below also catches a disk that filled up
    // at the end.
    file.close();
    if (!file) Fail("{} could not be written", path.string());
    std::filesystem::rename(unfinished, path);
}

AtlasIndex ReadIndex(const std::string& file) {
    AtlasIndex index;
    Problems problems;
    if (!ReadJson(ReadFile(file), index, problems, {.File = file, .ReportUnknown = true})) Fail("{}", problems.Text());
    return index;
}

void PackFolder(const std::filesystem::path& folder, const std::filesystem::path& path) {
    AtlasIndex listed = ReadIndex(folder / "pictures.json");
    std::vector<Image> images(listed.Pictures.size());
    // A task writes to its own element of a vector that already has its final size, so no lock is
    // needed, and images[i] stays with picture i as Pack expects.
    InParallel(images.size(), [&](std::size_t i) { images[i] = ReadPng(folder / (listed.Pictures[i].Name + ".png")); });
    const Atlas atlas = Pack(std::move(listed.Pictures), std::move(images), listed.IsLoose);
    std::filesystem::create_directories(path.parent_path());
    // The pages go first, so that a new index does not appear before the pages it describes.
    WriteFile(path.string() + ".pages", atlas.Pages);
    WriteFile(path.string() + ".json", WriteJson(atlas.Index));
    fmt::print("{} pages, {:.1f} MB\n", atlas.Index.Pages.size(), static_cast<double>(atlas.Pages.size()) / 1e6);
}

// Collects the problems of the files before printing, so one run names them together. A file that
// cannot be opened ends the run through Fail.
bool CheckFiles(const std::vector<std::string>& files) {
    Problems problems;
    for (const std::string& file : files) CheckJson(ReadFile(file), file, problems);
    for (const std::string& problem : problems.Lines()) fmt::print(stderr, "{}\n", problem);
    return !problems.Any();
}

// Composites the image onto a colour, so that white icons and soft shadows are visible.
void LayOnColour(Image& image) {
    constexpr int Colour[] = {126, 148, 190, 255};
    // The image is premultiplied, so adding the background's share is enough. Where alpha is 0 the
    // colour itself appears, where it is 255 nothing is added. As long as no channel exceeds its
    // alpha, the sum stays within 255, and alpha ends up as 255.
    for (std::size_t i = 0; i < image.Pixels.size(); i += 4) {
        const int behind = 255 - image.Pixels[i + 3];
        for (int c = 0; c < 4; c++) image.Pixels[i + c] += static_cast<std::uint8_t>(Colour[c] * behind / 255);
    }
}

void Show(const std::string& path, const std::filesystem::path& picture, const char* page) {
    const Atlas atlas{.Index = ReadIndex(path + ".json"), .Pages = ReadFile(path + ".pages")};
    Image seen;
    if (page) {
        seen = PageOf(atlas, std::strtoul(page, nullptr, 10), 0);
    } else {
        // The last mipmap level keeps the picture small. The grid is about square: 7 pages give 3
        // columns, as the root of 7 is rounded up, and (7 + 2) / 3 = 3 rows.
        constexpr int Smallest = PageLevels - 1, Size = PageSize >> Smallest;
        const int count = static_cast<int>(atlas.Index.Pages.size());
        const int columns = static_cast<int>(std::ceil(std::sqrt(count))), rows = (count + columns - 1) / columns;
        seen = Image(columns * Size, rows * Size);
        for (int i = 0; i < count; i++) {
            const Image small = PageOf(atlas, i, Smallest);
            Copy(small, 0, 0, small.Width, small.Height, seen, i % columns * Size, i / columns * Size);
        }
    }
    LayOnColour(seen);
    WritePng(seen, picture);
}

}  // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const std::string task = words.empty() ? "" : words[0];
    // A first word that is no option is taken as the folder, so packing needs two words. Without
    // words, task is empty and the usage appears.
    const bool isComplete = task == "--show"    ? words.size() == 3 || words.size() == 4
                            : task == "--check" ? words.size() > 1
                                                : words.size() == 2;
    if (!isComplete) {
        fmt::print(stderr,
                   "usage: pack <folder> <atlas>\n       pack --show <atlas> <picture> [page]\n"
                   "       pack --check <file>...\n");
        return 2;
    }
    try {
        // Exit code 1 stands for problems in a checked file as well as for an exception; 2 is kept
        // for wrong arguments.
        if (task == "--check") return CheckFiles({words.begin() + 1, words.end()}) ? 0 : 1;
        if (task == "--show")
            Show(words[1], words[2], words.size() == 4 ? words[3].c_str() : nullptr);
        else
            PackFolder(words[0], words[1]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "pack: {}\n", error.what());
        return 1;
    }
}
