// The file format of a picture set (a texture atlas), written by tools/pack and read by Pictures. The set 'park'
// consists of two files in content/atlas/:
//
// park.json    this AtlasIndex, by the names below
// park.pages   the pages one after the other, each compressed by zstd on its own, so that several threads can read them
//
// A page holds PageSize x PageSize pixels, then the same at half and at quarter size (PageLevels in all), rows from the
// top, four bytes each: red, green, blue, alpha, the colours multiplied by alpha before the levels are made.
// Compressed pictures, the grounds, lie on pages of their own, whose levels are ETC2 blocks and stay so on the device.
//
// In a loose set, such as the interface, each picture has a page of its own that is only as large as the picture. The
// game places such pages in its texture layers when it needs them (page_cache.h).
//
// Where pictures lie: at places and with room that are multiples of 4, so that the smallest level keeps them apart.
// Between two pictures stay at least 4 empty pixels. What reaches its own edge (faces that stretch, grounds) has its
// last pixels repeated there instead; at the edge of a page neither is needed. A page of full size takes a whole
// texture layer, so it is worth filling.
//
// A picture larger than a page, such as a ground, is split into pieces. Each piece is padded with the adjacent pixels
// of its neighbour instead of its own, so that no seam shows at any zoom.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

constexpr int PageSize = 1024, PageLevels = 3;
constexpr int PageGrid = 4 << (PageLevels - 1);  // pixels that become one ETC2 block in the smallest level

enum class PageFormat { Rgba, Etc2 };

constexpr std::size_t PixelBytes(int width, int height, PageFormat format) {
    const std::size_t pixels = static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
    return format == PageFormat::Etc2 ? pixels / 2 : pixels * 4;
}
constexpr std::size_t PageBytes(int level, PageFormat format = PageFormat::Rgba) {
    return PixelBytes(PageSize >> level, PageSize >> level, format);
}
// Where a level begins in a page of full size. For PageLevels, this is the size of the whole page.
constexpr std::size_t LevelStart(int level, PageFormat format) {
    return level == 0 ? 0 : LevelStart(level - 1, format) + PageBytes(level - 1, format);
}
constexpr std::size_t PageBytesWithLevels = LevelStart(PageLevels, PageFormat::Rgba);

struct AtlasPage {
    std::int64_t Offset = 0, Size = 0;  // of the page's zstd frame in the .pages file
    bool IsEtc2 = false;
    int Width = PageSize, Height = PageSize;  // multiples of PageGrid
    std::string Group = {};                   // of its pictures

    PageFormat Format() const { return IsEtc2 ? PageFormat::Etc2 : PageFormat::Rgba; }
    // Where a level begins. For PageLevels, this is the size of the whole page.
    std::size_t StartOf(int level) const {
        return level == 0 ? 0 : StartOf(level - 1) + PixelBytes(Width >> (level - 1), Height >> (level - 1), Format());
    }
};

struct AtlasPiece {
    int Page = 0, X = 0, Y = 0, Width = 0, Height = 0;  // on the page, from its upper left corner
    int Left = 0, Top = 0;                              // in the picture
};

// All lengths are pixels of the stored picture, and positions are from its upper left corner. Lists of four values are
// left, top, right, bottom; an empty list means not set.
struct AtlasPicture {
    std::string Name;
    std::string Group;  // it lies on pages of this group or on pages without one, so a group can be loaded alone
    int Page = 0, X = 0, Y = 0, Width = 0, Height = 0;
    // The resolution. A unit is one canvas unit, or a hundredth of a world unit.
    float PixelsPerUnit = 2;
    std::vector<float> Pivot;        // x, y of the anchor point; by default the centre of the area inside the margin
    std::vector<float> Slice;        // the nine-slice borders; with top and bottom 0 it stretches in width only
    std::vector<float> Margin;       // how far it extends beyond the widget, as for shadows; may be negative
    std::vector<float> Inset;        // the padding from the widget's rectangle to its text
    std::vector<AtlasPiece> Pieces;  // instead of Page, X and Y where the picture is larger than a page
    bool IsCompressed = false;       // stored as ETC2: an eighth of the memory, slightly lossy and without alpha
};

struct AtlasIndex {
    std::vector<AtlasPage> Pages;
    std::vector<AtlasPicture> Pictures;
    bool IsLoose = false;
};

template <class F>
void Fields(F& f, AtlasPage& a) {
    f("offset", a.Offset);
    f("size", a.Size);
    f("etc2", a.IsEtc2);
    f("width", a.Width);
    f("height", a.Height);
    f("group", a.Group).SkipEmpty();
}
template <class F>
void Fields(F& f, AtlasPiece& a) {
    f("page", a.Page);
    f("x", a.X);
    f("y", a.Y);
    f("width", a.Width);
    f("height", a.Height);
    f("left", a.Left);
    f("top", a.Top);
}
template <class F>
void Fields(F& f, AtlasPicture& a) {
    f("group", a.Group);
    f("name", a.Name);
    f("page", a.Page);
    f("x", a.X);
    f("y", a.Y);
    f("width", a.Width);
    f("height", a.Height);
    f("pixelsPerUnit", a.PixelsPerUnit);
    f("pivot", a.Pivot);
    f("slice", a.Slice);
    f("margin", a.Margin);
    f("inset", a.Inset);
    f("pieces", a.Pieces);
    f("compressed", a.IsCompressed);
}
template <class F>
void Fields(F& f, AtlasIndex& a) {
    f("pages", a.Pages);
    f("pictures", a.Pictures);
    f("loose", a.IsLoose);
}
