#include "atlas.h"

#include "etc2.h"
#include "parallel.h"

#include "base/core/error.h"
#include "base/geometry/skyline.h"

#include <zstd.h>

#include <algorithm>
#include <memory>
#include <set>
#include <tuple>

namespace {

constexpr int Grid = 1 << (PageLevels - 1);  // pixels that become one in the smallest level
constexpr int Gap = Grid;                    // kept free below and to the right of each part
constexpr int LargestPiece = PageSize - 2 * Grid;
constexpr int StretchedMiddle = 4 * Grid;

// Decodes as fast as the highest zstd level, which makes files a sixth smaller but compresses 17 times more slowly.
constexpr int Compression = 12;

int RoundedUp(int pixels, int step) { return (pixels + step - 1) / step * step; }

// A picture, or a piece of one, with its border of padding pixels.
struct Part {
    std::size_t Picture = 0;
    AtlasPiece Place;
    int Frame = 0;
    PageFormat Format = PageFormat::Rgba;
    std::string Group = {};

    // How many pixels are copied for a side of this length. A compressed part fills its last blocks, because an empty
    // pixel or a neighbour in the same block would spoil its colours.
    int Filled(int length) const { return RoundedUp(length + 2 * Frame, Format == PageFormat::Etc2 ? PageGrid : 1); }
};

// The middle of a nine-slice picture is uniform, so a few pixels of it are enough. Pictures that stretch only in width
// keep their middle, because many are shown unstretched.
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

std::vector<Part> PartsOf(std::size_t picture, const Image& image, PageFormat format) {
    if (format == PageFormat::Rgba && image.Width <= PageSize && image.Height <= PageSize && !ReachesEdge(image))
        return {{.Picture = picture, .Place = {.Width = image.Width, .Height = image.Height}}};

    std::vector<Part> parts;
    for (int top = 0; top < image.Height; top += LargestPiece)
        for (int left = 0; left < image.Width; left += LargestPiece)
            parts.push_back({.Picture = picture,
                             .Place = {.Width = std::min(LargestPiece, image.Width - left),
                                       .Height = std::min(LargestPiece, image.Height - top),
                                       .Left = left,
                                       .Top = top},
                             .Frame = Grid,
                             .Format = format});
    return parts;
}

// Adds the pages that hold every part of one format and group.
void Arrange(std::vector<Part>& parts, PageFormat format, const std::string& group, std::vector<AtlasPage>& all) {
    const int firstPage = static_cast<int>(all.size());
    const int gap = format == PageFormat::Etc2 ? 0 : Gap;
    struct Room {
        int Height, Width;
        std::size_t Part;
    };
    std::vector<Room> rooms;
    for (std::size_t i = 0; i < parts.size(); i++) {
        const Part& part = parts[i];
        const auto cells = [&](int length) { return RoundedUp(part.Filled(length) + gap, Grid) / Grid; };
        if (part.Format == format && part.Group == group)
            rooms.push_back({cells(part.Place.Height), cells(part.Place.Width), i});
    }
    std::sort(rooms.begin(), rooms.end(), [](const Room& a, const Room& b) {
        return std::tuple(-a.Height, -a.Width, a.Part) < std::tuple(-b.Height, -b.Width, b.Part);
    });

    Skyline pages((PageSize + gap) / Grid);  // at the edge of a page, the gap may lie outside
    for (const Room& room : rooms) {
        const auto [page, x, y] = pages.Place(room.Width, room.Height);
        Part& part = parts[room.Part];
        part.Place.Page = firstPage + page;
        part.Place.X = x * Grid + part.Frame;
        part.Place.Y = y * Grid + part.Frame;
    }
    all.insert(all.end(), static_cast<std::size_t>(pages.Pages()),
               {.IsEtc2 = format == PageFormat::Etc2, .Group = group});
}

// The last page of a group would be partly empty, so its parts join those without a group, which are always loaded.
void ArrangeInGroups(std::vector<Part>& parts, PageFormat format, std::vector<AtlasPage>& all) {
    std::set<std::string> groups;
    for (const Part& part : parts) {
        if (part.Format == format && !part.Group.empty()) groups.insert(part.Group);
    }
    for (const std::string& group : groups) {
        Arrange(parts, format, group, all);
        all.pop_back();
        for (Part& part : parts) {
            if (part.Format == format && part.Group == group && part.Place.Page == std::ssize(all)) part.Group.clear();
        }
    }
    Arrange(parts, format, "", all);
}

// Adds a page for each part. What will lie beside it is not known, so a part without a frame gets a gap on all sides.
void ArrangeLoosely(std::vector<Part>& parts, std::vector<AtlasPage>& all) {
    for (Part& part : parts) {
        const auto fit = [&part](int length, int& start) {
            const int gap = part.Frame == 0 ? Gap : 0, needed = part.Filled(length) + 2 * gap;
            start = needed <= PageSize ? gap + part.Frame : part.Frame;
            return std::min(RoundedUp(needed, PageGrid), PageSize);
        };
        part.Place.Page = static_cast<int>(all.size());
        all.push_back({.IsEtc2 = part.Format == PageFormat::Etc2,
                       .Width = fit(part.Place.Width, part.Place.X),
                       .Height = fit(part.Place.Height, part.Place.Y)});
    }
}

std::string Compress(Image level, PageFormat format) {
    std::vector<std::uint8_t> levels;
    for (int i = 0; i < PageLevels; i++) {
        if (i > 0) level = Halved(level);
        const std::vector<std::uint8_t> bytes = format == PageFormat::Etc2 ? EncodeEtc2(level) : level.Pixels;
        levels.insert(levels.end(), bytes.begin(), bytes.end());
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

Atlas Pack(std::vector<AtlasPicture> pictures, std::vector<Image> images, bool isLoose) {
    std::vector<Part> parts;
    for (std::size_t i = 0; i < pictures.size(); i++) {
        CutMiddle(pictures[i], images[i]);
        pictures[i].Width = images[i].Width, pictures[i].Height = images[i].Height;
        std::vector<Part> own = PartsOf(i, images[i], pictures[i].IsCompressed ? PageFormat::Etc2 : PageFormat::Rgba);
        for (Part& part : own) part.Group = pictures[i].Group;
        parts.insert(parts.end(), own.begin(), own.end());
    }
    Atlas atlas{.Index = {.IsLoose = isLoose}};
    std::vector<AtlasPage>& places = atlas.Index.Pages;
    if (isLoose) {
        ArrangeLoosely(parts, places);
    } else {
        ArrangeInGroups(parts, PageFormat::Rgba, places);
        ArrangeInGroups(parts, PageFormat::Etc2, places);
    }

    std::vector<std::string> pages(places.size());
    InParallel(pages.size(), [&](std::size_t page) {
        Image pixels(places[page].Width, places[page].Height);
        for (const Part& part : parts) {
            const AtlasPiece& place = part.Place;
            if (place.Page != static_cast<int>(page)) continue;
            Copy(images[part.Picture], place.Left - part.Frame, place.Top - part.Frame, part.Filled(place.Width),
                 part.Filled(place.Height), pixels, place.X - part.Frame, place.Y - part.Frame);
        }
        pages[page] = Compress(std::move(pixels), places[page].Format());
    });

    for (const Part& part : parts) {
        AtlasPicture& picture = pictures[part.Picture];
        if (part.Place.Width == picture.Width && part.Place.Height == picture.Height) {
            picture.Page = part.Place.Page;
            picture.X = part.Place.X;
            picture.Y = part.Place.Y;
        } else
            picture.Pieces.push_back(part.Place);
    }

    for (std::size_t page = 0; page < pages.size(); page++) {
        places[page].Offset = std::ssize(atlas.Pages);
        places[page].Size = std::ssize(pages[page]);
        atlas.Pages += pages[page];
    }
    atlas.Index.Pictures = std::move(pictures);
    return atlas;
}

Image PageOf(const Atlas& atlas, std::size_t page, int level) {
    const AtlasPage& stored = atlas.Index.Pages.at(page);
    std::vector<std::uint8_t> levels(stored.StartOf(PageLevels));
    const std::size_t read =
        ZSTD_decompress(levels.data(), levels.size(), atlas.Pages.data() + stored.Offset, stored.Size);
    if (read != levels.size()) Fail("page {} cannot be read", page);

    const int width = stored.Width >> level, height = stored.Height >> level;
    const auto bytes = std::span(levels).subspan(stored.StartOf(level), PixelBytes(width, height, stored.Format()));
    if (stored.IsEtc2) return DecodeEtc2(bytes, width, height);
    Image image(width, height);
    std::ranges::copy(bytes, image.Pixels.begin());
    return image;
}
