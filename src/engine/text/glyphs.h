// Font files, and the pages that hold their letters as distance fields.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/math/math.h"

class Pages;
struct hb_font_t;

// Where a letter's field lies on its page, and round it. All in pixels of the field, of which FieldSize make one em.
struct Glyph {
    std::int16_t Layer = -1;  // none: nothing to see, as for a space
    std::uint16_t X = 0, Y = 0, Width = 0, Height = 0;
    float Left = 0, Top = 0;  // of the field's upper left corner, from the letter's place on its line, y upwards
};

// How many pixels of a field make one em, and how many its distances reach.
constexpr float FieldSize = 48, FieldSpread = 8;

class FontFace {
public:
    // A file may hold several faces. Throws when it is no font.
    explicit FontFace(const std::filesystem::path& file, int index = 0);
    static int CountIn(const std::filesystem::path& file);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    const std::string& Family() const { return family; }
    int Weight() const { return weight; }
    bool Has(char32_t letter) const;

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

    // Makes the letter's field when it is needed for the first time.
    const Glyph& Find(FontFace& face, std::uint32_t index);
    // A spot that is full everywhere, for lines under text.
    const Glyph& Full() const { return full; }

    // Counts up when an old page was cleared for new letters.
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
