/*
 * Packs PNG files into texture pages in memory, then puts these pages into texture layers. Pack
 * decodes a file, cuts it into pieces that fit a page, has Shelves find their places and copies
 * them there with padding. Once all files are in, MakeLevels adds the smaller levels. FilePictures
 * takes one layer per page, fills it and turns the pieces into drawable ones; its destructor gives
 * the layers back.
 */
#include "engine/draw/file_pictures.h"

#include <png.h>

#include <algorithm>
#include <optional>

#include "engine/draw/pages.h"

namespace {

constexpr png_uint_32 LongestSide = 4096;
constexpr std::size_t MostPages = 16;
constexpr int Padding = 4;  // one pixel of the smallest level
// 1016 pixels, so that a piece with its padding just fills a page.
constexpr int LongestPiece = PageSize - 2 * Padding;

class PngFile {
public:
    explicit PngFile(const std::filesystem::path& file) {
        png.version = PNG_IMAGE_VERSION;
        // This reads only the header, so a picture that is too large is refused before memory is
        // taken for its pixels.
        isUsable = png_image_begin_read_from_file(&png, file.c_str()) && std::max(png.width, png.height) <= LongestSide;
    }
    ~PngFile() { png_image_free(&png); }
    // A copy would free the same libpng state twice.
    PngFile(const PngFile&) = delete;
    PngFile& operator=(const PngFile&) = delete;

    bool IsUsable() const { return isUsable; }
    int Width() const { return static_cast<int>(png.width); }
    int Height() const { return static_cast<int>(png.height); }

    bool Decode() {
        if (!isUsable) return false;
        // Set before the read is finished, so that libpng converts each kind of PNG to four bytes
        // per pixel.
        png.format = PNG_FORMAT_RGBA;
        pixels.resize(PixelBytes(Width(), Height(), PageFormat::Rgba));
        return png_image_finish_read(&png, nullptr, pixels.data(), 0, nullptr);
    }

    // Outside the picture its border pixels repeat.
    const std::uint8_t* Pixel(int x, int y) const {
        return pixels.data() + (std::clamp(y, 0, Height() - 1) * Width() + std::clamp(x, 0, Width() - 1)) * 4;
    }

private:
    png_image png{};
    bool isUsable = false;
    std::vector<std::uint8_t> pixels;
};

// Fills pages row by row.
class Shelves {
public:
    // Sets the page and the position of the piece. Returns false if all pages are full.
    bool Place(AtlasPiece& piece) {
        const int width = RoomFor(piece.Width), height = RoomFor(piece.Height);
        // The row is full: the next one starts below the tallest piece so far.
        if (x + width > PageSize) {
            x = 0;
            y = bottom;
        }
        // Earlier pages are never revisited, so the current page is always the last one.
        if (y + height > PageSize) {
            ++page;
            x = y = bottom = 0;
        }
        piece.Page = page;
        piece.X = x + Padding;
        piece.Y = y + Padding;
        x += width;
        bottom = std::max(bottom, y + height);
        // Once this is false it stays false, so the files that follow are left empty too.
        return static_cast<std::size_t>(page) < MostPages;
    }

private:
    // Rounds up to a multiple of 4 and adds padding on both sides: 5 becomes 8 + 8 = 16, and 1016
    // becomes 1024.
    static int RoomFor(int length) { return (length + 3) / 4 * 4 + 2 * Padding; }

    int page = 0, x = 0, y = 0, bottom = 0;
};

// The padding is read from the picture around the piece, so at a cut it holds the neighbour's
// pixels, and at the picture's border the repeated ones. Colours are multiplied by alpha: 200 at
// alpha 128 becomes 100.
void CopyPremultiplied(const PngFile& png, const AtlasPiece& piece, std::uint8_t* page) {
    for (int y = -Padding; y < piece.Height + Padding; ++y) {
        std::uint8_t* to = page + ((piece.Y + y) * PageSize + piece.X - Padding) * 4;
        for (int x = -Padding; x < piece.Width + Padding; ++x) {
            const std::uint8_t* const from = png.Pixel(piece.Left + x, piece.Top + y);
            for (int colour = 0; colour < 3; ++colour) *to++ = static_cast<std::uint8_t>(from[colour] * from[3] / 255);
            *to++ = from[3];
        }
    }
}

AtlasPicture Pack(const std::filesystem::path& file, Shelves& shelves, PackedPictures& packed) {
    PngFile png(file);
    if (!png.Decode()) return {};
    AtlasPicture picture{.Width = png.Width(), .Height = png.Height()};
    for (int top = 0; top < png.Height(); top += LongestPiece) {
        for (int left = 0; left < png.Width(); left += LongestPiece) {
            // A width of 2000 gives pieces of 1016 and 984.
            AtlasPiece piece{.Width = std::min(png.Width() - left, LongestPiece),
                             .Height = std::min(png.Height() - top, LongestPiece),
                             .Left = left,
                             .Top = top};
            if (!shelves.Place(piece)) return {};
            // Place moves on by at most one page, so a new page is always the next index, and
            // back() below is the page of this piece. It starts out transparent.
            if (static_cast<std::size_t>(piece.Page) == packed.Pages.size())
                packed.Pages.emplace_back(PageBytesWithLevels);
            CopyPremultiplied(png, piece, packed.Pages.back().data());
            picture.Pieces.push_back(piece);
        }
    }
    return picture;
}

// Each pixel is the average of four in the level before, so the levels must be made in order and
// after all pieces are copied.
void MakeLevels(std::uint8_t* page) {
    for (int level = 1; level < PageLevels; ++level) {
        // rowBytes is a row of the larger level: twice as many pixels, four bytes each.
        const int size = PageSize >> level, rowBytes = size * 8;
        const std::uint8_t* const larger = page + LevelStart(level - 1, PageFormat::Rgba);
        std::uint8_t* to = page + LevelStart(level, PageFormat::Rgba);
        for (int y = 0; y < size; ++y) {
            for (int byte = 0; byte < size * 4; ++byte) {
                // Steps over two pixels but keeps the channel: byte 5, the green of pixel 1, reads
                // from offset 9, the green of pixel 2.
                const std::uint8_t* const from = larger + 2 * y * rowBytes + byte / 4 * 8 + byte % 4;
                *to++ = static_cast<std::uint8_t>((from[0] + from[4] + from[rowBytes] + from[rowBytes + 4] + 2) / 4);
            }
        }
    }
}

Vec2 ToVec2(int x, int y) { return {static_cast<float>(x), static_cast<float>(y)}; }

Picture::Piece PieceOf(const AtlasPiece& piece, int pictureHeight, int firstLayer) {
    const auto steps = [](int pixels) { return static_cast<std::uint16_t>(pixels * UvSteps); };
    // Top counts from the upper edge, but Part from the lower one. In a picture 2000 high, the
    // piece at Top 0 with height 1016 starts at 984, and the one below it at 0.
    const Vec2 corner = ToVec2(piece.Left, pictureHeight - piece.Top - piece.Height);
    return {.Area = {.U0 = steps(piece.X),
                     .V0 = steps(piece.Y),
                     .U1 = steps(piece.X + piece.Width),
                     .V1 = steps(piece.Y + piece.Height),
                     .Layer = static_cast<std::uint8_t>(firstLayer + piece.Page)},
            .Part = {corner, corner + ToVec2(piece.Width, piece.Height)}};
}

}  // namespace

bool IsUsablePng(const std::filesystem::path& file) { return PngFile(file).IsUsable(); }

PackedPictures PackPngFiles(const std::vector<std::filesystem::path>& files) {
    PackedPictures packed;
    Shelves shelves;
    for (const std::filesystem::path& file : files) packed.Pictures.push_back(Pack(file, shelves, packed));
    for (std::vector<std::uint8_t>& page : packed.Pages) MakeLevels(page.data());
    return packed;
}

FilePictures::FilePictures(Pages& pages, const PackedPictures& packed)
    : pages(pages), layers(static_cast<int>(packed.Pages.size())) {
    // Without pages no bank is taken, and the destructor's loop does not run.
    if (layers > 0) firstLayer = pages.TakeBank(layers, PageFormat::Rgba);
    // Without a store the pixels are skipped, but the pictures still get their sizes and pieces.
    if (PageStore* const store = pages.Store()) {
        int layer = firstLayer;
        for (const std::vector<std::uint8_t>& page : packed.Pages) {
            for (int level = 0; level < PageLevels; ++level) {
                const int size = PageSize >> level;
                store->Fill(layer, level, 0, 0, size, size, page.data() + LevelStart(level, PageFormat::Rgba));
            }
            ++layer;
        }
    }
    // Unusable files get an entry too, so that the indices match the list of files.
    for (const AtlasPicture& from : packed.Pictures) {
        Picture& picture = pictures.emplace_back();
        picture.Size = ToVec2(from.Width, from.Height);
        picture.Pivot = picture.Size * 0.5f;
        for (const AtlasPiece& piece : from.Pieces) picture.Pieces.push_back(PieceOf(piece, from.Height, firstLayer));
    }
}

FilePictures::~FilePictures() {
    for (int layer = firstLayer; layer < firstLayer + layers; ++layer) pages.GiveBack(layer);
}
