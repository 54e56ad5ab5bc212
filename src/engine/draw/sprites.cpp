#include "engine/draw/sprites.h"

#include <algorithm>

#include "base/error.h"
#include "engine/draw/picture.h"

namespace {

// Pictures are measured in hundredths of a world unit.
constexpr float WorldUnit = 0.01f;

// Layer, order, depth and birth in one number, so that one comparison sorts by all of them.
constexpr int BirthBits = 16, DepthBits = 28, OrderBits = 16;
constexpr std::uint32_t MostBirths = 1u << BirthBits;
constexpr double FarthestDepth = 1000, DepthSteps = (1 << DepthBits) / (2 * FarthestDepth + 1);

std::uint64_t KeyOf(const Sprite& sprite, std::uint32_t birth) {
    const auto layer = static_cast<std::uint64_t>(DepthOf(sprite.Layer));
    const auto order = static_cast<std::uint64_t>(std::clamp(sprite.Order, -32768, 32767) + 32768);
    const double depth = std::clamp(static_cast<double>(sprite.Depth), -FarthestDepth, FarthestDepth);
    return layer << (OrderBits + DepthBits + BirthBits) | order << (DepthBits + BirthBits) |
           static_cast<std::uint64_t>((depth + FarthestDepth) * DepthSteps) << BirthBits | birth;
}

constexpr std::uint64_t Gone = ~std::uint64_t{0};

std::size_t LayerOf(std::uint64_t key) { return key >> (OrderBits + DepthBits + BirthBits); }

void WriteQuad(Quad& quad, const Rect& part, const PageRect& on, const Affine& toWorld, const Sprite& sprite) {
    const std::uint8_t grey = Tint::Byte(sprite.Grey), white = Tint::Byte(sprite.White);
    const Tint tint = sprite.Tint;
    const auto vertex = [&](float x, float y, std::uint16_t u, std::uint16_t v) {
        return Vertex{toWorld * Vec2{x, y}, u, v, on.Layer, grey, white, Look::Picture, tint};
    };
    quad = {vertex(part.Min.X, part.Min.Y, on.U0, on.V1), vertex(part.Max.X, part.Min.Y, on.U1, on.V1),
            vertex(part.Max.X, part.Max.Y, on.U1, on.V0), vertex(part.Min.X, part.Max.Y, on.U0, on.V0)};
}

}  // namespace

SpriteId SpriteList::Add(const Sprite& sprite) {
    std::uint32_t slot;
    if (free.empty()) {
        slot = static_cast<std::uint32_t>(sprites.size());
        sprites.emplace_back(), quads.emplace_back(), bounds.emplace_back(), traits.emplace_back();
        keys.emplace_back(), births.emplace_back(), seen.emplace_back();
    } else {
        slot = free.back();
        free.pop_back();
    }
    if (nextBirth == MostBirths) NumberBirths();
    births[slot] = nextBirth++;
    seen[slot] = 0;
    sprites[slot] = sprite;
    Write(slot);
    WriteKey(slot);
    order.push_back({keys[slot], slot});
    ++added;
    return static_cast<SpriteId>(slot);
}

void SpriteList::Change(SpriteId id, const Sprite& sprite) {
    const auto slot = static_cast<std::uint32_t>(id);
    sprites[slot] = sprite;
    Write(slot);
    WriteKey(slot);
}

void SpriteList::Place(SpriteId id, const Affine& placement) {
    const auto slot = static_cast<std::uint32_t>(id);
    sprites[slot].Placement = placement;
    Write(slot);
}

void SpriteList::Paint(SpriteId id, const Color& tint, float grey, float white) {
    const auto slot = static_cast<std::uint32_t>(id);
    Sprite& sprite = sprites[slot];
    sprite.Tint = tint, sprite.Grey = grey, sprite.White = white;
    Write(slot);
}

void SpriteList::Remove(SpriteId id) {
    const auto slot = static_cast<std::uint32_t>(id);
    if (keys[slot] == Gone) Fail("sprite {} was removed before", slot);
    sprites[slot] = {};
    many.erase(slot);
    traits[slot] = {};
    keys[slot] = Gone;
    seen[slot] = 0;
    unsorted = true;
    leaving.push_back(slot);
}

void SpriteList::SetQuads(SpriteId id, std::span<const Quad> shown) {
    const auto slot = static_cast<std::uint32_t>(id);
    many[slot].assign(shown.begin(), shown.end());
    traits[slot].Many = true;
    bounds[slot] = BoundsOf(shown);
}

void SpriteList::Refresh() {
    for (const Ranked& ranked : order) {
        if (sprites[ranked.Slot].Picture) Write(ranked.Slot);
    }
}

void SpriteList::Write(std::uint32_t slot) {
    const Sprite& sprite = sprites[slot];
    Traits& trait = traits[slot];
    trait.ObjectLayer = sprite.ObjectLayer & 31;
    trait.Masking = static_cast<std::uint8_t>(sprite.Masking) & 3;
    if (!sprite.Picture) return;  // its quads are set from outside

    const Picture& picture = *sprite.Picture;
    const Affine& p = sprite.Placement;
    const float right = sprite.FlipX ? -WorldUnit : WorldUnit, up = sprite.FlipY ? -WorldUnit : WorldUnit;
    Affine toWorld{p.A * right, p.B * right, p.C * up, p.D * up, p.X, p.Y};

    const bool stretched = picture.Stretches && sprite.Size != Vec2{};
    if (stretched || !picture.Pieces.empty()) {
        WriteMany(slot, toWorld);
        return;
    }
    if (trait.Many) many.erase(slot), trait.Many = false;
    Quad& quad = quads[slot];
    WriteQuad(quad, {-picture.Pivot, picture.Size - picture.Pivot}, picture.On, toWorld, sprite);
    const auto& [a, b, c, d] = quad.Corners;
    bounds[slot] = {{std::min({a.Place.X, b.Place.X, c.Place.X, d.Place.X}),
                     std::min({a.Place.Y, b.Place.Y, c.Place.Y, d.Place.Y})},
                    {std::max({a.Place.X, b.Place.X, c.Place.X, d.Place.X}),
                     std::max({a.Place.Y, b.Place.Y, c.Place.Y, d.Place.Y})}};
}

void SpriteList::WriteMany(std::uint32_t slot, const Affine& toWorld) {
    const Sprite& sprite = sprites[slot];
    const Picture& picture = *sprite.Picture;
    std::vector<Quad>& all = many[slot];
    all.clear();
    if (picture.Pieces.empty()) {
        AddPicture(all, picture, Rect::Around({}, sprite.Size / WorldUnit), sprite.Tint);
        ::Place(all, toWorld);
        for (Quad& quad : all) {
            for (Vertex& v : quad.Corners) v.First = Tint::Byte(sprite.Grey), v.Second = Tint::Byte(sprite.White);
        }
    } else {
        for (const Picture::Piece& piece : picture.Pieces) {
            const Rect part{piece.Part.Min - picture.Pivot, piece.Part.Max - picture.Pivot};
            WriteQuad(all.emplace_back(), part, piece.On, toWorld, sprite);
        }
    }
    traits[slot].Many = true;
    bounds[slot] = BoundsOf(all);
}

void SpriteList::WriteKey(std::uint32_t slot) {
    const std::uint64_t key = KeyOf(sprites[slot], births[slot]);
    if (keys[slot] == key) return;
    keys[slot] = key;
    unsorted = true;
}

void SpriteList::NumberBirths() {
    Sort();
    if (order.size() >= MostBirths) Fail("more than {} sprites", MostBirths);
    std::vector<std::uint32_t> slots;
    for (const Ranked& ranked : order) slots.push_back(ranked.Slot);
    std::sort(slots.begin(), slots.end(), [&](auto a, auto b) { return births[a] < births[b]; });
    nextBirth = 0;
    for (const std::uint32_t slot : slots) {
        births[slot] = nextBirth++;
        WriteKey(slot);
    }
}

void SpriteList::Sort() {
    if (!unsorted) return;
    unsorted = false;
    for (Ranked& ranked : order) ranked.Key = keys[ranked.Slot];

    const auto behind = [](const Ranked& a, const Ranked& b) { return a.Key < b.Key; };
    if (added > 64) {
        std::sort(order.begin(), order.end(), behind);
    } else {
        // Nearly in order: what moved goes a few places.
        for (std::size_t i = 1; i < order.size(); ++i) {
            if (!behind(order[i], order[i - 1])) continue;
            const Ranked moved = order[i];
            std::size_t to = i;
            for (; to > 0 && behind(moved, order[to - 1]); --to) order[to] = order[to - 1];
            order[to] = moved;
        }
    }
    added = 0;
    while (!order.empty() && order.back().Key == Gone) order.pop_back();
    free.insert(free.end(), leaving.begin(), leaving.end());
    leaving.clear();
}

void SpriteList::StartCulling() {
    ++frame;
    Sort();
}

void SpriteList::Cull(const Rect& view, std::uint32_t objectLayers, VisibleSprites& into) {
    Sort();
    into.runs.clear();
    into.masks.clear();
    into.ends = {};
    if (into.quads.size() < order.size()) into.quads.resize(order.size() + order.size() / 4);

    std::size_t count = 0;
    const auto add = [&](const Quad* from, std::size_t number) {
        if (into.quads.size() < count + number) into.quads.resize((count + number) * 2);
        std::copy_n(from, number, into.quads.data() + count);
        count += number;
    };
    for (const Ranked& ranked : order) {
        const Rect& box = bounds[ranked.Slot];
        if (!box.Overlaps(view)) continue;
        const Traits trait = traits[ranked.Slot];
        if (!(objectLayers >> trait.ObjectLayer & 1)) continue;
        seen[ranked.Slot] = frame;

        const std::vector<Quad>* several = trait.Many ? &many[ranked.Slot] : nullptr;
        const Quad* from = several ? several->data() : &quads[ranked.Slot];
        const std::size_t number = several ? several->size() : 1;
        const auto masking = static_cast<Masking>(trait.Masking);
        if (masking == Masking::Mask) {
            into.masks.insert(into.masks.end(), from, from + number);
            continue;
        }
        const auto first = static_cast<std::uint32_t>(count);
        add(from, number);
        into.ends[LayerOf(ranked.Key)] = static_cast<std::uint32_t>(count);
        if (into.runs.empty() || into.runs.back().Masking != masking) into.runs.push_back({first, 0, masking});
        into.runs.back().Count += static_cast<std::uint32_t>(number);
    }
    for (std::size_t i = 1; i < into.ends.size(); ++i) into.ends[i] = std::max(into.ends[i], into.ends[i - 1]);
    into.count = count;
}
