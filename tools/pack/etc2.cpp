// The encoder does not search. It derives a few candidates for each mode from the block's averages and keeps the best.
// The bit layouts are those of OpenGL ES 3.0, appendix C.1.
#include "etc2.h"

#include <algorithm>
#include <array>
#include <climits>

namespace {

using Bits = std::uint64_t;
using Rgb = std::array<int, 3>;
using Block = std::array<Rgb, 16>;  // column by column
using Palette = std::array<Rgb, 4>;
using PixelMask = unsigned;  // one bit for each pixel of a block

// Individual and Differential give each half of the block one colour in four brightnesses. T and H give the whole block
// two colours, for edges. Planar is a gradient.
enum class Mode { Individual, Differential, T, H, Planar };

constexpr int Modifiers[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
constexpr int Distances[8] = {3, 6, 11, 16, 23, 32, 41, 64};
constexpr int PlanarDepths[3] = {6, 7, 6};
constexpr Bits FlipBit = Bits{1} << 32, DifferentialBit = Bits{1} << 33;
// Pixel i is in column i / 4 and row i % 4, so the low eight bits are the two left columns, and
// 0x3333 takes rows 0 and 1 of each column.
constexpr PixelMask AllPixels = 0xFFFF, LeftHalf = 0x00FF, UpperHalf = 0x3333;

// A block with less error than this is not worth trying further modes.
constexpr int InvisibleError = 16 * 12;

int Field(Bits bits, int lowest, int count) { return static_cast<int>(bits >> lowest & ((1u << count) - 1)); }
// Cuts off higher bits, which callers count on: At(right[0], 32, 1) stores just the lowest bit,
// and a step of -1 in three bits becomes 7.
Bits At(int value, int lowest, int count) { return static_cast<Bits>(value & ((1 << count) - 1)) << lowest; }

// Rounds to the nearest step: 128 at depth 4 becomes 8, which Expanded turns into 136. The clamp
// matters to EncodePlanar, whose planes can run outside 0 to 255.
int Quantized(int value, int depth) { return (std::clamp(value, 0, 255) * ((1 << depth) - 1) + 127) / 255; }
// Repeats the highest bits at the bottom, so that the largest value becomes 255: 31 at depth 5
// gives 248 | 7. Depths below 4 would make the second shift negative.
int Expanded(int value, int depth) { return value << (8 - depth) | value >> (2 * depth - 8); }
Rgb Quantized(const Rgb& c, int depth) {
    return {Quantized(c[0], depth), Quantized(c[1], depth), Quantized(c[2], depth)};
}
Rgb Expanded(const Rgb& c, int depth) { return {Expanded(c[0], depth), Expanded(c[1], depth), Expanded(c[2], depth)}; }

Rgb Brighter(const Rgb& c, int by) {
    return {std::clamp(c[0] + by, 0, 255), std::clamp(c[1] + by, 0, 255), std::clamp(c[2] + by, 0, 255)};
}

// Weighted by how much each channel adds to brightness.
int Difference(const Rgb& a, const Rgb& b) {
    const int red = a[0] - b[0], green = a[1] - b[1], blue = a[2] - b[2];
    return 2 * red * red + 4 * green * green + blue * blue;
}

// Decoding.

int SecondDifferential(Bits bits, int channel) {
    // The second colour is the first plus a signed three-bit step. Flipping bit 2 and subtracting
    // 4 extends the sign: 3 stays 3, 4 becomes -4, 7 becomes -1. The sum runs from -4 to 34, and
    // ModeOf uses the values outside 0 to 31.
    return Field(bits, 59 - 8 * channel, 5) + (Field(bits, 56 - 8 * channel, 3) ^ 4) - 4;
}

// The modes that ETC2 adds to ETC1 are marked by a differential colour that overflows in red, green or blue.
Mode ModeOf(Bits bits) {
    if (!(bits & DifferentialBit)) return Mode::Individual;
    constexpr Mode ByOverflow[] = {Mode::T, Mode::H, Mode::Planar};
    for (int channel = 0; channel < 3; channel++) {
        // True for negative sums as well as for those above 31. Red is looked at first, so H needs
        // a red in range, and Planar a red and a green in range.
        if (SecondDifferential(bits, channel) & ~31) return ByOverflow[channel];
    }
    return Mode::Differential;
}

Palette HalfPalette(const Rgb& base, int table) {
    const auto [small, large] = Modifiers[table];
    return {Brighter(base, small), Brighter(base, large), Brighter(base, -small), Brighter(base, -large)};
}

Palette TPalette(const Rgb& single, const Rgb& spread, int distance) {
    const Rgb middle = Expanded(spread, 4);
    return {Expanded(single, 4), Brighter(middle, Distances[distance]), middle, Brighter(middle, -Distances[distance])};
}

Palette HPalette(const Rgb& first, const Rgb& second, int distance) {
    const Rgb a = Expanded(first, 4), b = Expanded(second, 4);
    const int by = Distances[distance];
    return {Brighter(a, by), Brighter(a, -by), Brighter(b, by), Brighter(b, -by)};
}

Rgb Rgb444(Bits bits, int lowest) {
    return {Field(bits, lowest + 8, 4), Field(bits, lowest + 4, 4), Field(bits, lowest, 4)};
}

Palette PaletteOf(Bits bits, Mode mode, int half) {
    const auto field = [bits](int lowest, int count) { return Field(bits, lowest, count); };
    if (mode == Mode::T) {
        // The red bits lie in two pairs round bit 58, which together with bits 61 to 63 is left
        // for MarkedAs. The distance below skips bit 33, as that is DifferentialBit.
        const Rgb single{field(59, 2) << 2 | field(56, 2), field(52, 4), field(48, 4)};
        return TPalette(single, Rgb444(bits, 36), field(34, 2) << 1 | field(32, 1));
    }
    if (mode == Mode::H) {
        const Rgb first{field(59, 4), field(56, 3) << 1 | field(52, 1), field(51, 1) << 3 | field(47, 3)};
        const Rgb second = Rgb444(bits, 35);
        // The comparison is on the 4-bit channels, red first, and must stay the same as the one in
        // TryH.
        return HPalette(first, second, field(34, 1) << 2 | field(32, 1) << 1 | (first >= second));
    }
    Rgb base;
    for (int c = 0; c < 3; c++) {
        base[c] = mode == Mode::Individual ? Expanded(field(60 - 8 * c - 4 * half, 4), 4)
                                           : Expanded(half ? SecondDifferential(bits, c) : field(59 - 8 * c, 5), 5);
    }
    return HalfPalette(base, field(37 - 3 * half, 3));
}

Block DecodePlanar(Bits bits) {
    const auto field = [bits](int lowest, int count) { return Field(bits, lowest, count); };
    const Rgb origin{field(57, 6), field(56, 1) << 6 | field(49, 6),
                     field(48, 1) << 5 | field(43, 2) << 3 | field(39, 3)};
    const Rgb right{field(34, 5) << 1 | field(32, 1), field(25, 7), field(19, 6)};
    const Rgb below{field(13, 6), field(6, 7), field(0, 6)};
    Block block;
    for (int c = 0; c < 3; c++) {
        // The three colours belong to the places (0, 0), (4, 0) and (0, 4), the last two being one
        // step past the block. With 100 at the start and 120 on the right, column 3 of the top row
        // gets (3 * 20 + 400 + 2) >> 2 = 115.
        const int start = Expanded(origin[c], PlanarDepths[c]);
        const int across = Expanded(right[c], PlanarDepths[c]) - start;
        const int down = Expanded(below[c], PlanarDepths[c]) - start;
        for (int i = 0; i < 16; i++)
            block[i][c] = std::clamp((i / 4 * across + i % 4 * down + 4 * start + 2) >> 2, 0, 255);
    }
    return block;
}

Block Decode(Bits bits) {
    const Mode mode = ModeOf(bits);
    if (mode == Mode::Planar) return DecodePlanar(bits);
    const Palette palettes[] = {PaletteOf(bits, mode, 0), PaletteOf(bits, mode, 1)};
    const PixelMask firstHalf = bits & FlipBit ? UpperHalf : LeftHalf;
    Block block;
    for (int i = 0; i < 16; i++)
        block[i] = palettes[~firstHalf >> i & 1][Field(bits, 16 + i, 1) << 1 | Field(bits, i, 1)];
    return block;
}

// Encoding.

struct Candidate {
    Bits Code = 0;
    int Error = INT_MAX;

    void KeepBetter(const Candidate& other) {
        if (other.Error < Error) *this = other;
    }
};

// Sets the bits that a mode leaves unused so that the right channel overflows.
Bits MarkedAs(Mode mode, Bits bits) {
    const Bits unused = Bits{mode == Mode::T ? 0xE40000u : mode == Mode::H ? 0x80E400u : 0x8080E4u} << 40;
    // Walks through the subsets of the unused bits, from all of them downwards, until ModeOf reads
    // the right mode. For T, with a and b as the two pairs of red bits, the sum is 28 + a + b with
    // bits 61 to 63 set, and a + b - 4 with just bit 58 set. The first overflows from a + b = 4
    // on, the second below that, so a match exists. In H and Planar, the free top bit of an
    // earlier channel keeps that channel in range.
    Bits marks = unused;
    while (ModeOf(bits | DifferentialBit | marks) != mode) marks = (marks - 1) & unused;
    return bits | DifferentialBit | marks;
}

Rgb Average(const Block& block, PixelMask pixels) {
    Rgb sum{};
    int count = 0;
    for (int i = 0; i < 16; i++) {
        if (!(pixels >> i & 1)) continue;
        for (int c = 0; c < 3; c++) sum[c] += block[i][c];
        count++;
    }
    // An empty mask gives black instead of a division by zero.
    for (int& channel : sum) channel = (channel + count / 2) / std::max(count, 1);
    return sum;
}

// Gives each pixel the index of its nearest colour. Gives up as soon as the error reaches the limit.
Candidate Indexed(const Block& block, PixelMask pixels, const Palette& palette, Bits header, int limit) {
    Candidate result{header, 0};
    for (int i = 0; i < 16 && result.Error < limit; i++) {
        if (!(pixels >> i & 1)) continue;
        int nearest = INT_MAX;  // the error, with the index in its lowest two bits
        for (int index = 0; index < 4; index++)
            nearest = std::min(nearest, Difference(block[i], palette[index]) << 2 | index);
        result.Code |= At(nearest >> 1, 16 + i, 1) | At(nearest, i, 1);
        result.Error += nearest >> 2;
    }
    // After an early stop the code lacks indices, but its error is at least the limit, so callers
    // that compare with the limit drop it.
    return result;
}

// A plane through each channel, by least squares.
Candidate EncodePlanar(const Block& block) {
    Rgb origin, right, below;
    for (int c = 0; c < 3; c++) {
        int sum = 0, across = 0, down = 0;
        for (int i = 0; i < 16; i++) {
            sum += block[i][c];
            across += (i / 4 * 2 - 3) * block[i][c];
            down += (i % 4 * 2 - 3) * block[i][c];
        }
        const auto at = [&](int x, int y) {
            // The squares of the weights -3, -1, 1 and 3 add up to 80 over the block, hence the
            // common divisor; 40 rounds. Columns of 10, 20, 30 and 40 give a sum of 400 and an
            // across of 400, so 10 at x = 0 and 50 at x = 4.
            return Quantized((5 * sum + (2 * x - 3) * across + (2 * y - 3) * down + 40) / 80, PlanarDepths[c]);
        };
        origin[c] = at(0, 0);
        right[c] = at(4, 0);
        below[c] = at(0, 4);
    }
    const Bits bits = At(origin[0], 57, 6) | At(origin[1] >> 6, 56, 1) | At(origin[1], 49, 6) |
                      At(origin[2] >> 5, 48, 1) | At(origin[2] >> 3, 43, 2) | At(origin[2], 39, 3) |
                      At(right[0] >> 1, 34, 5) | At(right[0], 32, 1) | At(right[1], 25, 7) | At(right[2], 19, 6) |
                      At(below[0], 13, 6) | At(below[1], 6, 7) | At(below[2], 0, 6);
    Candidate result{MarkedAs(Mode::Planar, bits), 0};
    const Block decoded = DecodePlanar(bits);
    for (int i = 0; i < 16; i++) result.Error += Difference(block[i], decoded[i]);
    return result;
}

// Indices also holds the table number, at the place that tableAt names, but not the base.
// EncodeHalves adds the colours once it knows both halves.
struct Half {
    Rgb Base{};  // quantized
    Candidate Indices;
};

// Tries the average colour as the base, and the middle between the darkest and the brightest pixel.
Half EncodeHalf(const Block& block, PixelMask pixels, int depth, int tableAt) {
    const Rgb average = Average(block, pixels);
    int darkest = 0, brightest = 0;
    for (int i = 0; i < 16; i++) {
        if (!(pixels >> i & 1)) continue;
        const int offset =
            (2 * (block[i][0] - average[0]) + 4 * (block[i][1] - average[1]) + block[i][2] - average[2]) / 7;
        darkest = std::min(darkest, offset);
        brightest = std::max(brightest, offset);
    }
    const int middle = (darkest + brightest) / 2;
    Half best;
    for (const int shift : {0, middle, middle - 4, middle + 4}) {
        const Rgb base = Quantized(Brighter(average, shift), depth);
        // Nearby shifts often quantize to the same base. The first round must not be skipped:
        // best.Base starts as black, so a black half would keep the error INT_MAX, and the sum in
        // EncodeHalves would overflow.
        if (shift != 0 && base == best.Base) continue;
        for (int table = 0; table < 8; table++) {
            const Palette palette = HalfPalette(Expanded(base, depth), table);
            const Candidate tried = Indexed(block, pixels, palette, At(table, tableAt, 3), best.Indices.Error);
            if (tried.Error < best.Indices.Error) best = {base, tried};
            // Larger tables would overshoot the pixels further. With a spread of 10, the tables
            // with the small modifiers 2, 5, 9 and 13 are tried, and 13 is the last.
            if (Modifiers[table][0] > brightest - darkest) break;
        }
    }
    return best;
}

Candidate EncodeHalves(const Block& block, bool isFlipped) {
    const PixelMask firstHalf = isFlipped ? UpperHalf : LeftHalf;
    Half first = EncodeHalf(block, firstHalf, 5, 37), second = EncodeHalf(block, ~firstHalf, 5, 34);
    Bits colors = DifferentialBit;
    bool isNear = true;
    for (int c = 0; c < 3; c++) {
        const int step = second.Base[c] - first.Base[c];
        // A step from -4 to 3 fits in three bits: red 10 and 13 can share a block this way, 10 and
        // 14 cannot. Both bases lie within 0 to 31, so no channel overflows and ModeOf reads
        // Differential.
        isNear = isNear && step >= -4 && step <= 3;
        colors |= At(first.Base[c], 59 - 8 * c, 5) | At(step, 56 - 8 * c, 3);
    }
    // Otherwise the halves are encoded anew with 4 bits for a channel. Leaving out DifferentialBit
    // marks the block as Individual.
    if (!isNear) {
        first = EncodeHalf(block, firstHalf, 4, 37);
        second = EncodeHalf(block, ~firstHalf, 4, 34);
        colors = 0;
        for (int c = 0; c < 3; c++) colors |= At(first.Base[c], 60 - 8 * c, 4) | At(second.Base[c], 56 - 8 * c, 4);
    }
    return {colors | (isFlipped ? FlipBit : 0) | first.Indices.Code | second.Indices.Code,
            first.Indices.Error + second.Indices.Error};
}

Bits At444(const Rgb& color, int lowest) { return At(color[0] << 8 | color[1] << 4 | color[2], lowest, 12); }

void TryT(const Block& block, const Rgb& single, const Rgb& spread, Candidate& best) {
    const Bits colors = MarkedAs(Mode::T, At(single[0] >> 2, 59, 2) | At(single[0], 56, 2) | At(single[1], 52, 4) |
                                              At(single[2], 48, 4) | At444(spread, 36));
    for (int distance = 0; distance < 8; distance++) {
        // These bits lie outside the marks and the colour fields, so colors can be worked out once
        // for the eight distances.
        const Bits header = colors | At(distance >> 1, 34, 2) | At(distance, 32, 1);
        best.KeepBetter(Indexed(block, AllPixels, TPalette(single, spread, distance), header, best.Error));
    }
}

// The order of the two colours holds the lowest bit of the distance, so each order has four distances.
void TryH(const Block& block, const Rgb& first, const Rgb& second, Candidate& best) {
    const Bits colors = MarkedAs(Mode::H, At(first[0], 59, 4) | At(first[1] >> 1, 56, 3) | At(first[1], 52, 1) |
                                              At(first[2] >> 3, 51, 1) | At(first[2], 47, 3) | At444(second, 35));
    // For distance 5, the order gives the 1, bit 34 the 4, and bit 32 is 0.
    for (int distance = first >= second; distance < 8; distance += 2) {
        const Bits header = colors | At(distance >> 2, 34, 1) | At(distance >> 1, 32, 1);
        best.KeepBetter(Indexed(block, AllPixels, HPalette(first, second, distance), header, best.Error));
    }
}

// Splits the pixels into two clusters, at three places between the two most different ones.
void TryTwoColors(const Block& block, Candidate& best) {
    const auto farthestFrom = [&](const Rgb& color) {
        return std::ranges::max(block, {}, [&](const Rgb& pixel) { return Difference(pixel, color); });
    };
    const Rgb one = farthestFrom(Average(block, AllPixels)), other = farthestFrom(one);
    PixelMask tried = 0;
    // Difference is a square, so a weight of 9 means three times the distance. On a line between
    // the two colours, the border lies at a quarter, a half and three quarters of the way from one
    // to other.
    for (const auto& [oneWeight, otherWeight] : {std::pair(9, 1), std::pair(1, 1), std::pair(1, 9)}) {
        PixelMask cluster = 0;
        for (int i = 0; i < 16; i++) {
            if (oneWeight * Difference(block[i], one) < otherWeight * Difference(block[i], other)) cluster |= 1u << i;
        }
        // tried starts as zero, which also skips the empty cluster of a block with a single
        // colour.
        if (cluster == tried) continue;
        tried = cluster;
        const Rgb a = Quantized(Average(block, cluster), 4), b = Quantized(Average(block, ~cluster), 4);
        TryT(block, a, b, best);
        TryT(block, b, a, best);
        TryH(block, a, b, best);
        TryH(block, b, a, best);
    }
}

Bits Encode(const Block& block) {
    Candidate best = EncodePlanar(block);
    // A block that a plane already fits skips the rest, and the second split is left out when the
    // first is good enough. Two colours are tried only above an error of 768.
    for (const bool isFlipped : {false, true}) {
        if (best.Error > InvisibleError) best.KeepBetter(EncodeHalves(block, isFlipped));
    }
    if (best.Error > 4 * InvisibleError) TryTwoColors(block, best);
    return best.Code;
}

}  // namespace

std::vector<std::uint8_t> EncodeEtc2(const Image& image) {
    std::vector<std::uint8_t> blocks;
    blocks.reserve(image.Pixels.size() / 8);
    Block previous{};
    // previous starts as black, so its code must be ready in case the first block is black. Later,
    // a run of equal blocks is encoded once.
    Bits code = Encode(previous);
    for (int y = 0; y < image.Height; y += 4) {
        for (int x = 0; x < image.Width; x += 4) {
            Block block;
            for (int i = 0; i < 16; i++) std::copy_n(image.At(x + i / 4, y + i % 4), 3, block[i].begin());
            if (block != previous) code = Encode(block);
            previous = block;
            // The highest byte goes first, and DecodeEtc2 puts the bytes together in the same
            // order.
            for (int lowest = 56; lowest >= 0; lowest -= 8) blocks.push_back(static_cast<std::uint8_t>(code >> lowest));
        }
    }
    return blocks;
}

// Needs width * height / 2 bytes, in the order that EncodeEtc2 writes: blocks from left to right,
// then downwards. Alpha comes back as 255.
Image DecodeEtc2(std::span<const std::uint8_t> blocks, int width, int height) {
    Image image(width, height);
    std::size_t next = 0;
    for (int y = 0; y < height; y += 4) {
        for (int x = 0; x < width; x += 4) {
            Bits code = 0;
            for (int i = 0; i < 8; i++) code = code << 8 | blocks[next++];
            const Block block = Decode(code);
            for (int i = 0; i < 16; i++) {
                std::uint8_t* pixel = image.At(x + i / 4, y + i % 4);
                for (int c = 0; c < 3; c++) pixel[c] = static_cast<std::uint8_t>(block[i][c]);
                pixel[3] = 255;
            }
        }
    }
    return image;
}
