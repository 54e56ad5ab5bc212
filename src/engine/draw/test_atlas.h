// Writes small picture sets for tests: coloured rectangles on one page, in a temporary folder.
#pragma once

#include <unistd.h>
#include <zstd.h>

#include <filesystem>
#include <fstream>

#include "base/math/math.h"
#include "base/records/json.h"
#include "engine/draw/atlas_format.h"

// The folder exists as long as the object does. Its name holds the process id, so test programs
// running side by side do not meet, but two objects in one process share a folder, and the first
// to go removes it for both.
class TestAtlas {
public:
    TestAtlas() { std::filesystem::create_directories(Folder); }
    ~TestAtlas() { std::filesystem::remove_all(Folder); }
    TestAtlas(const TestAtlas&) = delete;
    TestAtlas& operator=(const TestAtlas&) = delete;

    // Fills pictures[i] with colors[i].
    void Write(const std::string& set, std::vector<AtlasPicture> pictures, const std::vector<Color>& colors) const {
        // Holds the levels one after another, largest first. Pixels outside the pictures stay
        // zero, which is transparent.
        std::string page(PageBytesWithLevels, '\0');
        for (std::size_t i = 0; i < pictures.size(); ++i) {
            const AtlasPicture& p = pictures[i];
            std::size_t start = 0;
            for (int level = 0; level < PageLevels; start += PageBytes(level++)) {
                // Edges are halved per level: a picture at X 8 with width 8 fills pixels 2 and 3
                // on level 2.
                for (int y = p.Y >> level; y < (p.Y + p.Height) >> level; ++y) {
                    for (int x = p.X >> level; x < (p.X + p.Width) >> level; ++x) {
                        char* pixel = &page[start + static_cast<std::size_t>(y * (PageSize >> level) + x) * 4];
                        const Color& c = colors[i];
                        // Colours are stored multiplied by their alpha: red 1 at alpha 0.5 becomes
                        // 128.
                        const float parts[] = {c.R * c.A, c.G * c.A, c.B * c.A, c.A};
                        for (int part = 0; part < 4; ++part)
                            pixel[part] = static_cast<char>(std::lround(parts[part] * 255));
                    }
                }
            }
        }
        // The bound is the largest size zstd can need; the string is then cut to the size really
        // used.
        std::string packed(ZSTD_compressBound(page.size()), '\0');
        packed.resize(ZSTD_compress(packed.data(), packed.size(), page.data(), page.size(), 1));
        const AtlasIndex index{{{0, static_cast<std::int64_t>(packed.size())}}, std::move(pictures)};
        std::ofstream(Folder / (set + ".json")) << WriteJson(index);
        std::ofstream(Folder / (set + ".pages"), std::ios::binary) << packed;
    }

    const std::filesystem::path Folder =
        std::filesystem::temp_directory_path() / ("trovara-atlas-" + std::to_string(getpid()));
};
