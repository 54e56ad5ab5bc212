#include "game/modes/jumble/level_generator_jumble.h"

#include <algorithm>
#include <cmath>

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "engine/draw/picture.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_config.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/sprite_packer.h"

namespace {

const Logger logger{"Jumble"};

Vec2 SizeOf(const ItemData& item) {
    constexpr float UnitsPerWorldUnit = 100;
    return The<Pictures>().Find(item.Icon.Key)->Size / UnitsPerWorldUnit;
}

// In packing pixels, with the padding. Only the width is limited; the height follows the picture's aspect ratio.
GridPoint PackedSize(const ItemData& item, const TrovaraJumbleConfig& config) {
    const Vec2 pixels = SizeOf(item) * static_cast<float>(config.JumblePixelSizeReference);
    const float width = std::trunc(pixels.X), height = std::trunc(pixels.Y);
    const auto limited = [&](float side) {
        return std::clamp(side, config.JumbleItemMinRectSize, config.JumbleItemMaxRectSize);
    };
    const bool isTooLarge = limited(width) < width || limited(height) < height;
    const bool isTooSmall = limited(width) > width && limited(height) > height;
    const float chosen = isTooLarge || isTooSmall ? limited(width) : width;
    const auto padded = [&](float side) {
        return static_cast<int>((side + static_cast<float>(config.JumbleItemPadding)) *
                                config.JumbleItemScaleMultiplier);
    };
    return {padded(chosen), padded(height * chosen / width)};
}

// The largest scale at which the hole has room for the item.
float ScaleToFit(const ItemData& item, const Rect& hole) {
    const Vec2 size = SizeOf(item);
    return std::min(hole.Width() / size.X, hole.Height() / size.Y);
}

CollectableItemInfo Placed(const ItemData& item, Vec2 centre, float scale) {
    return {.Id = item.Id, .Position = Vec3(centre), .SortingOrder = 0, .Scale = scale};
}

// Packs the items in random order into a bin whose lower left corner lies at `corner`. The padding stays as a strip on
// the right and on top of each picture.
std::vector<CollectableItemInfo> Pack(std::vector<const ItemData*>& items, GridPoint bin, Vec2 corner) {
    const TrovaraJumbleConfig& config = Config<TrovaraJumbleConfig>();
    Shuffle(items, The<RandomServices>().Game);
    SpritePacker packer(bin.X, bin.Y, false);
    for (const ItemData* item : items) {
        const GridPoint size = PackedSize(*item, config);
        packer.Insert(item, size.X, size.Y, SpritePacker::FreeRectChoiceHeuristic::RectBestAreaFit);
    }

    const auto inWorld = [&](int x, int y) {
        return Vec2{static_cast<float>(x), static_cast<float>(y)} / static_cast<float>(config.JumblePixelSizeReference);
    };
    std::vector<CollectableItemInfo> placements;
    for (const auto& [item, rect] : packer.UsedRects()) {
        const Vec2 room = inWorld(rect.Width - config.JumbleItemPadding, rect.Height - config.JumbleItemPadding);
        const Vec2 size = SizeOf(*item);
        const Vec2 centre = corner + inWorld(rect.X, rect.Y) + room / 2;
        placements.push_back(Placed(*item, centre, std::min(room.X / size.X, room.Y / size.Y)));
    }
    return placements;
}

}  // namespace

AreaContentData LevelGeneratorJumble::Generate(const AreaContentData&, const AreaData& area,
                                               const ItemListData& items) const {
    AreaContentData content;
    content.Id = area.Id;
    content.Batches.front().Collectables = PackBoard(AllItems(items));
    return content;
}

std::vector<CollectableItemInfo> LevelGeneratorJumble::PackBoard(std::vector<const ItemData*> items) const {
    const TrovaraJumbleConfig& config = Config<TrovaraJumbleConfig>();
    // The first half of the list takes part twice.
    for (std::size_t i = 0, half = items.size() / 2; i < half; ++i) items.push_back(items[i]);
    logger.Debug("[Jumble] Available items: {}", items.size());
    const Vec2 size = JumbleService::BoardSize(), bin = size * static_cast<float>(config.JumblePixelSizeReference);
    std::vector<CollectableItemInfo> placements =
        Pack(items, {static_cast<int>(bin.X), static_cast<int>(bin.Y)}, size / -2);
    logger.Debug("[Jumble] Level generated with item: {}", placements.size());
    return placements;
}

// The bin begins in the hole's corner, so the padding lies outside it. A centred bin would move each refill by half the
// padding, and after a few of them pictures would overlap.
std::vector<CollectableItemInfo> LevelGeneratorJumble::ReplaceItem(const Rect& hole, const ItemData& found,
                                                                   std::vector<const ItemData*> items) const {
    const TrovaraJumbleConfig& config = Config<TrovaraJumbleConfig>();
    const auto padded = [&](float side) {
        return config.JumbleItemPadding +
               static_cast<int>(std::lround(side * static_cast<float>(config.JumblePixelSizeReference)));
    };
    const GridPoint bin{padded(hole.Width()), padded(hole.Height())};
    std::erase(items, &found);
    std::vector<CollectableItemInfo> placements = Pack(items, bin, hole.Min);
    if (!placements.empty()) return placements;
    logger.Warn("[Jumble] Cannot find substitute for size ({}, {}) at position ({}, {})", bin.X, bin.Y, hole.Centre().X,
                hole.Centre().Y);

    // All others are too large, so one is made smaller. A finger can still hit it if it fills the hole's shorter side.
    const auto fillsShorterSide = [&](const ItemData* item) {
        const Vec2 size = SizeOf(*item) * ScaleToFit(*item, hole);
        return std::min(size.X, size.Y) > 0.99f * std::min(hole.Width(), hole.Height());
    };
    const auto other = std::ranges::find_if(items, fillsShorterSide);
    const ItemData& chosen = other == items.end() ? found : **other;
    return {Placed(chosen, hole.Centre(), ScaleToFit(chosen, hole))};
}

Rect JumbleItemBounds(const ItemData& item, Vec2 centre, float scale) {
    return Rect::Around(centre, SizeOf(item) * scale);
}
