// Font faces, and the atlas pages that hold their glyphs as distance fields.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/math/math.h"
#include "engine/draw/atlas_format.h"

class Pages;
struct hb_font_t;

// A glyph's rectangle in the atlas and its offset. All values are in field pixels; FieldSize of them make one em.
struct Glyph {
    std::int16_t Layer = -1;  // -1 for an invisible glyph, such as a space
    std::uint16_t X = 0, Y = 0, Width = 0, Height = 0;
    float Left = 0, Top = 0;  // the field's upper left corner relative to the pen position, y up
};

// The pixels per em of a distance field, and the range of its distances in pixels.
constexpr float FieldSize = 48, FieldSpread = 8;

class FontFace {
public:
    // A file may hold several faces. Throws if the file is not a font.
    explicit FontFace(const std::filesystem::path& file, int index = 0);
    static int CountIn(const std::filesystem::path& file);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    const std::string& Family() const { return family; }
    int Weight() const { return weight; }
    bool Has(char32_t letter) const { return GlyphOf(letter) != 0; }
    std::uint32_t GlyphOf(char32_t letter) const;  // when it stands alone; 0 if the font lacks it

    hb_font_t* Shaper() const { return shaper; }
    float UnitsPerEm() const { return unitsPerEm; }

private:
    friend class GlyphPages;
    struct Outline;

    std::string family;
    int weight = 400;
    float unitsPerEm = 1000;
    hb_font_t* shaper = nullptr;
    std::unique_ptr<Outline> outline;
    std::unordered_map<std::uint32_t, Glyph> glyphs;
};

class GlyphPages {
public:
    explicit GlyphPages(Pages& pages);
    ~GlyphPages();
    GlyphPages(const GlyphPages&) = delete;
    GlyphPages& operator=(const GlyphPages&) = delete;

    // Rasterizes the glyph at its first use.
    const Glyph& Find(FontFace& face, std::uint32_t index);
    // A solid patch of the atlas, for underlines.
    const Glyph& Full() const { return full; }

    // Whether the newest page has space for another row, so that new glyphs take no memory.
    bool HasRoom() const { return open.back().Y + open.back().RowHeight + 2 * FieldSize <= PageSize; }

    // Increases whenever an old page is evicted to make room for new glyphs.
    int Version() const { return version; }

private:
    struct Page {
        int Layer = 0, X = 0, Y = 0, RowHeight = 0;
    };
    static constexpr std::size_t MostPages = 6;

    Glyph Reserve(int width, int height);
    void ClearOldest();
    void Draw(FontFace& face, std::uint32_t index, const Glyph& glyph);
    void Upload(const Glyph& glyph, const std::vector<std::uint8_t>& field);

    Pages& pages;
    std::vector<Page> open;  // the newest last
    std::vector<FontFace*> faces;
    Glyph full;
    int version = 0;
};
