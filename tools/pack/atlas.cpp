#include "atlas.h"

#include "parallel.h"
#include "skyline.h"

#include "base/core/error.h"

#include <zstd.h>

#include <algorithm>
#include <memory>
#include <tuple>

namespace {

constexpr int Grid = 1 << (PageLevels - 1);  // pixels that become one in the smallest level
constexpr int Gap = Grid;                    // kept free below and to the right of each part
constexpr int LargestPiece = PageSize - 2 * Grid;
constexpr int StretchedMiddle = 4 * Grid;

// Reads as fast as the highest level, which makes files a sixth smaller but takes 17 times as long.
constexpr int Compression = 12;

int OnGrid(int pixels) { return (pixels + Grid - 1) / Grid; }

// A picture, or a piece of one, with the frame of pixels that goes on around it.
struct Part {
    std::size_t Picture = 0;
    AtlasPiece Place;
    int Frame = 0;
};

// The middle of a face looks the same all along: a few pixels of it do. Faces that stretch in width only keep theirs,
// for many are shown as they are.
void CutMiddle(const AtlasPicture& picture, Image& image) {
    const std::vector<float>& slice = picture.Slice;
    if (slice.empty() || slice[1] + slice[3] == 0) return;

    const auto cut = [](float before, float after, int length) {
        const int from = static_cast<int>(before), to = length - static_cast<int>(after);
        if (from < 0 || to > length || from > to)
            Fail("slices of {} and {} do not fit into {} pixels", before, after, length);
        const int without = std::max(0, to - from - StretchedMiddle);
        return std::pair(from + (to - from - without) / 2, from + (to - from + without) / 2);
    };
    const auto [left, right] = cut(slice[0], slice[2], image.Width);
    const auto [top, bottom] = cut(slice[1], slice[3], image.Height);
    image = WithoutMiddle(image, left, right, top, bottom);
}

std::vector<Part> PartsOf(std::size_t picture, const Image& image) {
    if (image.Width <= PageSize && image.Height <= PageSize && !ReachesEdge(image))
        return {{.Picture = picture, .Place = {.Width = image.Width, .Height = image.Height}}};

    std::vector<Part> parts;
    for (int top = 0; top < image.Height; top += LargestPiece)
        for (int left = 0; left < image.Width; left += LargestPiece)
            parts.push_back({.Picture = picture,
                             .Place = {.Width = std::min(LargestPiece, image.Width - left),
                                       .Height = std::min(LargestPiece, image.Height - top),
                                       .Left = left,
                                       .Top = top},
                             .Frame = Grid});
    return parts;
}

// Finds a place for every part and returns the number of pages.
int Arrange(std::vector<Part>& parts) {
    struct Room {
        int Height, Width;
        std::size_t Part;
    };
    std::vector<Room> rooms;
    for (std::size_t i = 0; i < parts.size(); i++) {
        const auto& [picture, place, frame] = parts[i];
        rooms.push_back({OnGrid(place.Height + 2 * frame + Gap), OnGrid(place.Width + 2 * frame + Gap), i});
    }
    std::sort(rooms.begin(), rooms.end(), [](const Room& a, const Room& b) {
        return std::tuple(-a.Height, -a.Width, a.Part) < std::tuple(-b.Height, -b.Width, b.Part);
    });

    Skyline pages((PageSize + Gap) / Grid);  // at the edge of a page, the gap may lie outside
    for (const Room& room : rooms) {
        const auto [page, x, y] = pages.Place(room.Width, room.Height);
        Part& part = parts[room.Part];
        part.Place.Page = page, part.Place.X = x * Grid + part.Frame, part.Place.Y = y * Grid + part.Frame;
    }
    return pages.Pages();
}

std::string Compress(const Image& page) {
    std::vector<std::uint8_t> levels = page.Pixels;
    Image level = page;
    for (int i = 1; i < PageLevels; i++) {
        level = Halved(level);
        levels.insert(levels.end(), level.Pixels.begin(), level.Pixels.end());
    }
    std::string packed(ZSTD_compressBound(levels.size()), '\0');
    thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(), &ZSTD_freeCCtx);
    const std::size_t size =
        ZSTD_compressCCtx(context.get(), packed.data(), packed.size(), levels.data(), levels.size(), Compression);
    if (ZSTD_isError(size)) Fail("a page could not be compressed: {}", ZSTD_getErrorName(size));
    packed.resize(size);
    return packed;
}

}  // namespace

Atlas Pack(std::vector<AtlasPicture> pictures, std::vector<Image> images) {
    std::vector<Part> parts;
    for (std::size_t i = 0; i < pictures.size(); i++) {
        CutMiddle(pictures[i], images[i]);
        pictures[i].Width = images[i].Width, pictures[i].Height = images[i].Height;
        const std::vector<Part> own = PartsOf(i, images[i]);
        parts.insert(parts.end(), own.begin(), own.end());
    }
    std::vector<std::string> pages(static_cast<std::size_t>(Arrange(parts)));

    InParallel(pages.size(), [&](std::size_t page) {
        Image pixels(PageSize, PageSize);
        for (const auto& [picture, place, frame] : parts)
            if (place.Page == static_cast<int>(page))
                Copy(images[picture], place.Left - frame, place.Top - frame, place.Width + 2 * frame,
                     place.Height + 2 * frame, pixels, place.X - frame, place.Y - frame);
        pages[page] = Compress(pixels);
    });

    for (const Part& part : parts) {
        AtlasPicture& picture = pictures[part.Picture];
        if (part.Place.Width == picture.Width && part.Place.Height == picture.Height)
            picture.Page = part.Place.Page, picture.X = part.Place.X, picture.Y = part.Place.Y;
        else
            picture.Pieces.push_back(part.Place);
    }

    Atlas atlas;
    for (const std::string& page : pages) {
        atlas.Index.Pages.push_back(
            {.Offset = static_cast<std::int64_t>(atlas.Pages.size()), .Size = static_cast<std::int64_t>(page.size())});
        atlas.Pages += page;
    }
    atlas.Index.Pictures = std::move(pictures);
    return atlas;
}

Image PageOf(const Atlas& atlas, std::size_t page, int level) {
    const auto [offset, size] = atlas.Index.Pages.at(page);
    std::vector<std::uint8_t> levels(PageBytesWithLevels);
    const std::size_t read = ZSTD_decompress(levels.data(), levels.size(), atlas.Pages.data() + offset, size);
    if (read != levels.size()) Fail("page {} cannot be read", page);

    Image image(PageSize >> level, PageSize >> level);
    std::size_t start = 0;
    for (int larger = 0; larger < level; larger++) start += PageBytes(larger);
    std::copy_n(levels.begin() + static_cast<std::ptrdiff_t>(start), image.Pixels.size(), image.Pixels.begin());
    return image;
}
