/*
 * Packs a shuffled set of pictures into one bin and shows the result as widgets. Pack rebuilds the
 * slots from the seed and the method, while the replace commands keep the rectangles and change
 * only the pictures in them. Either way ShowSlots then rebuilds the widgets from the slots.
 */
#include "gallery/packer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

#include "base/core/enums.h"
#include "base/core/the.h"
#include "base/math/random.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/picture.h"

namespace {

constexpr int BinWidth = 1000, BinHeight = 1200;  // as in the template
constexpr float MaxRectWidth = 300, MaxRectHeight = 300;
constexpr float SizePrecisionInPercentage = 0.5f, AspectRatioPrecision = 0.06f;

Vec2 SizeOf(const std::string& picture) { return The<Pictures>().Find(picture)->Size; }
// Puts similar shapes under the same whole number: 200 by 100 gives 2 / 0.06, cut to 33.
int GetAspectRatioKey(Vec2 size) { return static_cast<int>(size.X / size.Y / AspectRatioPrecision); }

}  // namespace

void Packer::Describe(Names& names) {
    names("Bin", bin)("Summary", Summary);
    names("PackWithNewSeed", &Packer::PackWithNewSeed)("NextMethod", &Packer::NextMethod);
    names("ReplaceSprites", &Packer::ReplaceSprites)("ReplaceOneRandomItem", &Packer::ReplaceOneRandomItem);
}

void Packer::PackWithNewSeed() {
    ++seed;
    Pack();
}

void Packer::NextMethod() {
    const int count = static_cast<int>(ValuesOf<decltype(method)>().size());
    // Wraps to the first method after the last, which needs the enum's values to run from 0
    // without gaps.
    method = static_cast<decltype(method)>((static_cast<int>(method) + 1) % count);
    Pack();
}

void Packer::Pack() {
    if (!isSetOpen) isSetOpen = The<Pictures>().Open("jumble");
    std::vector<std::string> shuffled = pictures;
    // Seeded afresh each time, so NextMethod tries another method on the same order of pictures.
    RandomService random(seed);
    Shuffle(shuffled, random);
    SpritePacker packer(BinWidth, BinHeight, false);
    slots.clear();
    for (const std::string& picture : shuffled) {
        Vec2 size = SizeOf(picture);
        // Shrinks but never enlarges, keeping the shape: 600 by 200 becomes 300 by 100.
        size *= std::min({1.0f, MaxRectWidth / size.X, MaxRectHeight / size.Y});
        const PackedRect rect = packer.Insert(nullptr, static_cast<int>(size.X), static_cast<int>(size.Y), method).Rect;
        // A zero width means the picture found no room; it is left out and the rest are still
        // tried.
        if (rect.Width > 0) slots.push_back({picture, rect});
    }
    Summary = fmt::format("{}: {} pictures, {:.0f} %", NameOf(method), slots.size(), packer.Occupancy() * 100);
    ShowSlots();
}

void Packer::ReplaceSprites() {
    for (PackerSlot& slot : slots) Replace(slot);
    ShowSlots();
}

void Packer::ReplaceOneRandomItem() {
    if (slots.empty()) return;
    Replace(The<RandomServices>().Looks.Element(slots));
    ShowSlots();
}

// Takes another picture of a similar shape and width, if there is one.
void Packer::Replace(PackerSlot& slot) const {
    const int key = GetAspectRatioKey(SizeOf(slot.Picture));
    const float width = static_cast<float>(slot.Rect.Width), allowed = width * SizePrecisionInPercentage;
    std::vector<std::string> candidates = pictures;
    // For a slot 200 wide, allowed is 100, so pictures wider than 100 and narrower than 400
    // remain, if their shape key differs by at most 1.
    std::erase_if(candidates, [&](const std::string& picture) {
        const Vec2 size = SizeOf(picture);
        return picture == slot.Picture || std::abs(GetAspectRatioKey(size) - key) > 1 || size.X + allowed <= width ||
               size.X - 2 * allowed >= width;
    });
    if (!candidates.empty()) slot.Picture = The<RandomServices>().Looks.Element(candidates);
}

void Packer::ShowSlots() {
    // Ends the old widgets first, or they would stay beneath the new ones.
    for (View* view : std::exchange(shown, {})) OwnCanvas().End(*view);
    for (const auto& [name, rect] : slots) {
        const Widget picture = shown.emplace_back(&OwnCanvas().Make("PackerSlot", bin))->Root();
        picture.SetPicture(name);
        picture.SetSize({static_cast<float>(rect.Width), static_cast<float>(rect.Height)});
        picture.SetShift({static_cast<float>(rect.X), static_cast<float>(rect.Y)});
    }
}
