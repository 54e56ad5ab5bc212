// The files of one set of pictures, as tools/pack writes and Pictures reads them. In content/atlas/ lie, for a set
// 'park':
//
// park.json    this AtlasIndex, by the names below
// park.pages   the pages one after the other, each compressed by zstd on its own, so that several threads can read them
//
// A page holds PageSize x PageSize pixels, then the same at half and at quarter size (PageLevels in all), rows from the
// top, four bytes each: red, green, blue, alpha, the colours multiplied by alpha before the levels are made.
// Compressed pictures, the grounds, lie on pages of their own, whose levels are ETC2 blocks and stay so on the device.
//
// Where pictures lie: at places and with room that are multiples of 4, so that the smallest level keeps them apart.
// Between two pictures stay at least 4 empty pixels. What reaches its own edge (faces that stretch, grounds) has its
// last pixels repeated there instead; at the edge of a page neither is needed. A page takes a whole texture layer, so
// it is worth filling.
//
// A picture larger than a page, such as a ground, lies in pieces. Each piece has beside it the pixels that go on in its
// neighbour, not its own repeated: then no seam shows at any zoom.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

constexpr int PageSize = 1024, PageLevels = 3;

enum class PageFormat { Rgba, Etc2 };

constexpr std::size_t PixelBytes(int width, int height, PageFormat format) {
    const std::size_t pixels = static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
    return format == PageFormat::Etc2 ? pixels / 2 : pixels * 4;
}
constexpr std::size_t PageBytes(int level, PageFormat format = PageFormat::Rgba) {
    return PixelBytes(PageSize >> level, PageSize >> level, format);
}
// Where a level begins in a page. For PageLevels, this is the size of the whole page.
constexpr std::size_t LevelStart(int level, PageFormat format) {
    return level == 0 ? 0 : LevelStart(level - 1, format) + PageBytes(level - 1, format);
}
constexpr std::size_t PageBytesWithLevels = LevelStart(PageLevels, PageFormat::Rgba);

struct AtlasPage {
    std::int64_t Offset = 0, Size = 0;  // of the page's zstd frame in the .pages file
    bool IsEtc2 = false;

    PageFormat Format() const { return IsEtc2 ? PageFormat::Etc2 : PageFormat::Rgba; }
};

struct AtlasPiece {
    int Page = 0, X = 0, Y = 0, Width = 0, Height = 0;  // on the page, from its upper left corner
    int Left = 0, Top = 0;                              // in the picture
};

// All lengths in pixels of the picture as it is stored, places from its upper left corner. Lists of four go left, top,
// right, bottom; an absent one is empty.
struct AtlasPicture {
    std::string Name;
    std::string Group;  // only pictures of one group share a page, because pages are loaded on demand
    int Page = 0, X = 0, Y = 0, Width = 0, Height = 0;
    // How many pixels lie on one unit of the drawing: one canvas unit, a hundredth of a world unit.
    float PixelsPerUnit = 2;
    std::vector<float> Pivot;  // x, y: what lies at its place; without it, the middle of what the margin leaves
    std::vector<float>
        Slice;  // keeps its size when the picture is stretched; top and bottom 0: stretched in width only
    std::vector<float> Margin;       // outside the widget's own rectangle: shadows, lips; below 0: room inside it
    std::vector<float> Inset;        // from that rectangle to where words may stand
    std::vector<AtlasPiece> Pieces;  // instead of Page, X and Y where the picture is larger than a page
    bool IsCompressed = false;       // stored as ETC2: an eighth of the memory, slightly lossy and without alpha
};

struct AtlasIndex {
    std::vector<AtlasPage> Pages;
    std::vector<AtlasPicture> Pictures;
};

template <class F>
void Fields(F& f, AtlasPage& a) {
    f("offset", a.Offset), f("size", a.Size);
    f("etc2", a.IsEtc2);
}
template <class F>
void Fields(F& f, AtlasPiece& a) {
    f("page", a.Page), f("x", a.X), f("y", a.Y), f("width", a.Width), f("height", a.Height);
    f("left", a.Left), f("top", a.Top);
}
template <class F>
void Fields(F& f, AtlasPicture& a) {
    f("group", a.Group);
    f("name", a.Name), f("page", a.Page), f("x", a.X), f("y", a.Y), f("width", a.Width), f("height", a.Height);
    f("pixelsPerUnit", a.PixelsPerUnit), f("pivot", a.Pivot), f("slice", a.Slice), f("margin", a.Margin);
    f("inset", a.Inset), f("pieces", a.Pieces);
    f("compressed", a.IsCompressed);
}
template <class F>
void Fields(F& f, AtlasIndex& a) {
    f("pages", a.Pages), f("pictures", a.Pictures);
}
