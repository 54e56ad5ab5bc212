/*
 * Opens font faces for FreeType and HarfBuzz and packs their glyphs into atlas pages as distance
 * fields. FontFace keeps one handle for outlines, one for shaping and a map of the glyphs made so
 * far. GlyphPages::Find fills that map on demand: it measures the outline, reserves a cell, draws
 * the outline, converts it and uploads it with its mipmaps. When the pages run out, an old one is
 * given back, its glyphs leave the maps of the faces, and the version goes up.
 */
#include "engine/text/glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>

#include <algorithm>
#include <cmath>

#include "base/core/error.h"
#include "engine/draw/pages.h"
#include "engine/text/distance.h"

namespace {

constexpr int DrawnSize = 2 * static_cast<int>(FieldSize);  // letters are drawn twice as large as their field

// FreeType starts at the first call and ends with the program's static objects. Faces must be
// closed before that.
FT_Library Library() {
    struct Owner {
        FT_Library Library = nullptr;
        Owner() {
            if (FT_Init_FreeType(&Library)) Fail("FreeType does not start");
        }
        ~Owner() { FT_Done_FreeType(Library); }
    };
    static const Owner owner;
    return owner.Library;
}

}  // namespace

// The destructor also runs with a null face after FT_New_Face has failed; FT_Done_Face then just
// returns an error.
struct FontFace::Outline {
    FT_Face Face = nullptr;
    ~Outline() { FT_Done_Face(Face); }

    // The outline lies in the face's glyph slot, so the next Load on this face replaces it. Null
    // if the glyph cannot be loaded.
    FT_Outline* Load(std::uint32_t index) const {
        return FT_Load_Glyph(Face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ? nullptr : &Face->glyph->outline;
    }
};

int FontFace::CountIn(const std::filesystem::path& file) {
    Outline probe;
    // With index -1 FreeType opens the file just far enough to tell how many faces it has.
    if (FT_New_Face(Library(), file.c_str(), -1, &probe.Face)) Fail("{} is no font", file.string());
    return static_cast<int>(probe.Face->num_faces);
}

FontFace::FontFace(const std::filesystem::path& file, int index) : outline(std::make_unique<Outline>()) {
    if (FT_New_Face(Library(), file.c_str(), index, &outline->Face)) Fail("{} is no font", file.string());
    const FT_Face face = outline->Face;
    // A width of 0 means the same as the height. Outlines loaded from now on are in 1/64 of a
    // pixel at this size.
    FT_Set_Pixel_Sizes(face, 0, DrawnSize);
    family = face->family_name ? face->family_name : file.stem().string();
    if (const auto* facts = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2)))
        weight = facts->usWeightClass;

    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* shaped = hb_face_create(blob, static_cast<unsigned>(index));
    unitsPerEm = static_cast<float>(hb_face_get_upem(shaped));
    shaper = hb_font_create(shaped);
    // This drops just the local references: the font keeps its face alive, and the face keeps the
    // blob.
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
}

FontFace::~FontFace() { hb_font_destroy(shaper); }

std::uint32_t FontFace::GlyphOf(char32_t letter) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(shaper, letter, &glyph) ? glyph : 0;
}

GlyphPages::GlyphPages(Pages& pages) : pages(pages) {
    // Its empty border keeps the solid patch out of the glyph beside it where letters are small.
    constexpr int Solid = 8, Whole = Solid + 4;
    // The first reservation opens page 0, so open is not empty afterwards, which HasRoom relies
    // on, and the patch lies on the page that ClearOldest spares.
    full = Reserve(Whole, Whole);
    if (!pages.Store()) return;
    std::vector<std::uint8_t> field(Whole * Whole);
    for (std::size_t y = 0; y < Solid; ++y) std::fill_n(&field[y * Whole], Solid, 255);
    Upload(full, field);
}

GlyphPages::~GlyphPages() {
    for (const Page& page : open) pages.GiveBack(page.Layer);
}

const Glyph& GlyphPages::Find(FontFace& face, std::uint32_t index) {
    // The new entry starts with Layer -1. A glyph that has no outline or cannot be loaded stays
    // that way and is not loaded again.
    const auto [at, isNew] = face.glyphs.try_emplace(index);
    if (!isNew) return at->second;
    // ClearOldest goes through these faces to forget evicted glyphs, so a face must outlive its
    // use here.
    if (std::find(faces.begin(), faces.end(), &face) == faces.end()) faces.push_back(&face);

    FT_Outline* outline = face.outline->Load(index);
    if (!outline || outline->n_points == 0) return at->second;
    // The box comes from the outline, not from a bitmap, so that the layout is the same without rendering.
    FT_BBox box;
    FT_Outline_Get_CBox(outline, &box);
    // From 1/64 of a drawn pixel to field pixels: 128 is 2 drawn pixels and 1 field pixel.
    const auto field = [](FT_Pos place) { return static_cast<float>(place) / 64 / 2; };
    const float left = std::floor(field(box.xMin)) - FieldSpread, top = std::ceil(field(box.yMax)) + FieldSpread;
    // The box is widened to whole pixels plus the spread on each side. An outline from 1 to 20
    // field pixels gives left = 1 - 8 = -7 and a width of 20 + 8 + 7 = 35.
    const int width = static_cast<int>(std::ceil(field(box.xMax)) + FieldSpread - left);
    const int height = static_cast<int>(top - std::floor(field(box.yMin)) + FieldSpread);
    Glyph glyph = Reserve(width, height);  // may evict other glyphs, but moves none
    glyph.Left = left;
    glyph.Top = top;
    if (pages.Store()) Draw(face, index, glyph);
    return face.glyphs[index] = glyph;
}

// Fills the newest page in rows from left to right. Space left on older pages is not used again.
Glyph GlyphPages::Reserve(int width, int height) {
    // Rounds up to a multiple of 4: 35 becomes 36.
    const auto even = [](int length) { return (length + 3) / 4 * 4; };  // keeps glyphs apart in the mipmaps
    if (width > PageSize || height > PageSize) Fail("a letter of {} x {} pixels is too large", width, height);

    Page* page = open.empty() ? nullptr : &open.back();
    if (page && page->X + width > PageSize) {
        page->X = 0;
        page->Y += page->RowHeight;
        page->RowHeight = 0;
    }
    if (!page || page->Y + height > PageSize) {
        if (open.size() == MostPages) ClearOldest();
        // page is set anew, because ClearOldest and emplace_back may move the elements of open.
        page = &open.emplace_back(Page{.Layer = pages.Take()});
    }
    Glyph glyph{.Layer = static_cast<std::int16_t>(page->Layer),
                .X = static_cast<std::uint16_t>(page->X),
                .Y = static_cast<std::uint16_t>(page->Y),
                .Width = static_cast<std::uint16_t>(width),
                .Height = static_cast<std::uint16_t>(height)};
    page->X += even(width);
    page->RowHeight = std::max(page->RowHeight, even(height));
    return glyph;
}

void GlyphPages::ClearOldest() {
    // Keep the first page: it holds the solid patch and the glyphs of the first screens.
    const Page old = open[1];
    open.erase(open.begin() + 1);
    for (FontFace* face : faces) {
        // The glyph that is just being added still has Layer -1, so its entry survives.
        std::erase_if(face->glyphs, [&](const auto& known) { return known.second.Layer == old.Layer; });
    }
    pages.GiveBack(old.Layer);
    // Texts laid out before may still point at the layer that was given back; the new number shows
    // that they are out of date.
    ++version;
}

void GlyphPages::Draw(FontFace& face, std::uint32_t index, const Glyph& glyph) {
    const int width = glyph.Width * 2, height = glyph.Height * 2;
    std::vector<std::uint8_t> coverage(static_cast<std::size_t>(width * height)), field;
    FT_Outline* outline = face.outline->Load(index);
    // Moves the lower left corner of the cell to the origin, in 1/64 of a drawn pixel. Left = -7
    // shifts by 7 * 2 * 64 = 896, which is 14 drawn pixels to the right.
    FT_Outline_Translate(outline, static_cast<FT_Pos>(-glyph.Left * 2 * 64),
                         static_cast<FT_Pos>((static_cast<float>(glyph.Height) - glyph.Top) * 2 * 64));
    FT_Bitmap bitmap{};
    bitmap.rows = static_cast<unsigned>(height);
    bitmap.width = static_cast<unsigned>(width);
    // A positive pitch makes the first row the top one, the order in which the atlas cell is
    // filled.
    bitmap.pitch = width;
    bitmap.buffer = coverage.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    FT_Outline_Get_Bitmap(Library(), outline, &bitmap);
    DistanceField(coverage, width, height, FieldSpread, field);
    Upload(glyph, field);
}

void GlyphPages::Upload(const Glyph& glyph, const std::vector<std::uint8_t>& field) {
    // Upload the whole cell, so that no pixels of an evicted glyph remain.
    std::vector<std::uint8_t> pixels;
    for (int level = 0, step = 1; level < PageLevels; ++level, step *= 2) {
        // Rounds to the same multiple of 4 as Reserve. Cells start at multiples of 4, so steps of
        // 1, 2 and 4 divide them exactly.
        const int width = (glyph.Width + 3) / 4 * 4 / step, height = (glyph.Height + 3) / 4 * 4 / step;
        pixels.assign(static_cast<std::size_t>(width * height * 4), 0);
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                int sum = 0;
                for (int v = y * step; v < std::min((y + 1) * step, int{glyph.Height}); ++v) {
                    for (int u = x * step; u < std::min((x + 1) * step, int{glyph.Width}); ++u) {
                        sum += field[static_cast<std::size_t>(v * glyph.Width + u)];
                    }
                }
                // Places beyond the glyph's edge add nothing but still count in the divisor, so
                // they act as 0, which is far outside.
                const auto value = static_cast<std::uint8_t>(sum / (step * step));
                std::fill_n(&pixels[static_cast<std::size_t>(y * width + x) * 4], 4, value);
            }
        }
        pages.Store()->Fill(glyph.Layer, level, glyph.X / step, glyph.Y / step, width, height, pixels.data());
    }
}
