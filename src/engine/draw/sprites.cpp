/*
 * Turns sprites into world-space quads and gives each camera those near its view, back to front. A
 * changed sprite gets its stored quads, bounds or sort key rewritten at once and its slot noted in
 * `changes`, while sorting waits until culling or a renumbering of births asks for it. Cull first
 * lets Update patch the camera's kept result from the recent changes, and falls back to Collect,
 * which gathers it anew in draw order. The parallel arrays share one slot index, and `version`,
 * `culled` and `rearranged` decide whether a kept result can still be patched.
 */
#include "engine/draw/sprites.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "base/core/error.h"
#include "engine/draw/looks.h"
#include "engine/draw/picture.h"

namespace {

// Pictures are measured in hundredths of a world unit.
constexpr float WorldUnit = 0.01f;

// The sort key packs layer, order, depth and creation order into one integer.
constexpr int BirthBits = 16, DepthBits = 20, OrderBits = 24;
// Births run from 0 to 65,535, so they never spill into the depth bits. Add renumbers them when
// they run out.
constexpr std::uint32_t MostBirths = 1u << BirthBits;
// 8,388,607. Shifted up by itself, an order lies between 0 and 16,777,214, which fits 24 bits.
constexpr int FarthestOrder = (1 << (OrderBits - 1)) - 1;
// About 524 steps per unit. The extra 1 in the divisor keeps the farthest depth inside its bits:
// 2000 * 524.03 is about 1,048,052, below 2^20 = 1,048,576.
constexpr double FarthestDepth = 1000, DepthSteps = (1 << DepthBits) / (2 * FarthestDepth + 1);

// The larger key is drawn later. The layer takes the top 4 bits and the other fields follow by
// weight, so comparing two integers compares layer, order, depth and birth in turn.
std::uint64_t KeyOf(const Sprite& sprite, std::uint32_t birth) {
    const auto layer = static_cast<std::uint64_t>(DepthOf(sprite.Layer));
    const auto order =
        static_cast<std::uint64_t>(std::clamp(sprite.Order, -FarthestOrder, FarthestOrder) + FarthestOrder);
    const double depth = std::clamp(static_cast<double>(sprite.Depth), -FarthestDepth, FarthestDepth);
    return layer << (OrderBits + DepthBits + BirthBits) | order << (DepthBits + BirthBits) |
           static_cast<std::uint64_t>((depth + FarthestDepth) * DepthSteps) << BirthBits | birth;
}

// Its top bits read as layer 15, while real layers end at 9. Removed sprites therefore sort to the
// end of `order`, where Sort cuts them off.
constexpr std::uint64_t Gone = ~std::uint64_t{0};

std::size_t LayerOf(std::uint64_t key) { return key >> (OrderBits + DepthBits + BirthBits); }

// The position is in world units already, so just the axes are scaled.
Affine ToWorld(const Affine& p) {
    return {p.A * WorldUnit, p.B * WorldUnit, p.C * WorldUnit, p.D * WorldUnit, p.X, p.Y};
}

// A part of the sprite's picture around the pivot. Where the sprite is mirrored, the corners change sides.
Rect AroundPivot(const Rect& part, const Sprite& sprite) {
    // Corners keep their texture coordinates, so swapping sides is what mirrors the picture. A
    // part from 0 to 60 with the pivot at 10 gives -10 to 50, and mirrored 10 to -50, where Min is
    // greater than Max.
    const Vec2 way{sprite.FlipX ? -1.0f : 1.0f, sprite.FlipY ? -1.0f : 1.0f}, pivot = sprite.Picture->Pivot;
    return {(part.Min - pivot) * way, (part.Max - pivot) * way};
}

void WriteColors(Quad& quad, const Sprite& sprite) {
    const std::uint8_t grey = Tint::Byte(sprite.Grey), white = Tint::Byte(sprite.White);
    const Tint tint = sprite.Tint;
    for (Vertex& v : quad.Corners) {
        v.First = grey;
        v.Second = white;
        v.Tint = tint;
    }
}

void WriteLook(Quad& quad, const PageRect& part, const Sprite& sprite) {
    const PageRect on = part.Use();
    // Corners go around from the part's Min: (Min, Min), (Max, Min), (Max, Max), (Min, Max).
    // WritePlaces uses the same order and WriteDensity relies on it.
    const std::uint16_t us[] = {on.U0, on.U1, on.U1, on.U0}, vs[] = {on.V1, on.V1, on.V0, on.V0};
    for (int i = 0; i < 4; ++i) {
        Vertex& v = quad.Corners[i];
        v.U = us[i];
        v.V = vs[i];
        v.Layer = on.Layer;
    }
    WriteColors(quad, sprite);
}

// Returns what the quad covers.
Rect WritePlaces(Quad& quad, const Rect& part, const Affine& toWorld) {
    // An affine map turns a rectangle into a parallelogram, so the fourth corner follows from the
    // other three. The extremes are taken over all four, since turning or mirroring can make any
    // of them the outermost.
    const Vec2 a = toWorld * part.Min, c = toWorld * part.Max, b = toWorld * Vec2{part.Max.X, part.Min.Y},
               d = a + c - b;
    quad.Corners[0].Place = a;
    quad.Corners[1].Place = b;
    quad.Corners[2].Place = c;
    quad.Corners[3].Place = d;
    return {{std::min(std::min(a.X, b.X), std::min(c.X, d.X)), std::min(std::min(a.Y, b.Y), std::min(c.Y, d.Y))},
            {std::max(std::max(a.X, b.X), std::max(c.X, d.X)), std::max(std::max(a.Y, b.Y), std::max(c.Y, d.Y))}};
}

// Stores the texel density as log2 of texels per world unit, in sixteenths. The exponent and top mantissa bits of a
// float approximate that logarithm well enough.
void WriteDensity(Quad& quad) {
    auto& [a, b, c, d] = quad.Corners;
    // Squared lengths spare the square roots. The axis with the lower density counts.
    const float across = static_cast<float>(b.U - a.U) / UvSteps, up = static_cast<float>(a.V - d.V) / UvSteps;
    const float square =
        std::min(across * across / LengthSquared(b.Place - a.Place), up * up / LengthSquared(d.Place - a.Place));
    constexpr int StepBits = 20, One = 127 * 8;
    // What remains is the exponent and three mantissa bits: log2 of the square in eighths, which
    // is log2 of the density in sixteenths. For 100 texels per unit the square is 10,000 = 2^13 *
    // 1.22, giving 13 * 8 + 1 = 105, where 16 * log2(100) is 106.3. Densities below 1 become 0.
    const int steps = (std::bit_cast<int>(square) >> StepBits) - One;
    const auto density = static_cast<Shading>(std::clamp(steps, 0, 255));
    a.Shading = b.Shading = c.Shading = d.Shading = density;
}

bool HasOutline(const Sprite& sprite) { return sprite.Picture && sprite.Outline > 0; }

// How many quads are drawn for a sprite with this many of its own.
std::size_t DrawnCount(const Sprite& sprite, std::size_t own) {
    // Must match what WriteDrawn writes: Collect sizes its buffer by this count, and Update
    // compares with it.
    return HasOutline(sprite) ? own * (OutlineCopies + 1) : own;
}

// Writes the sprite's outline and then its own quads, and returns their end. The outline is made while culling and
// never stored, so a sprite that pulses writes it once per frame, and not at all while it is out of sight.
Quad* WriteDrawn(const Sprite& sprite, std::span<const Quad> own, Quad* next) {
    if (HasOutline(sprite)) {
        // The outline fades along with the sprite's own alpha.
        const Tint tint = Tint(sprite.OutlineTint).Faded(static_cast<float>(Tint::Byte(sprite.Tint.A)) / 255);
        std::ranges::copy(own, next);
        // The first copy becomes a flat silhouette, without grey and fully white. SpreadOutline
        // then gets the room for all copies with just this one filled in.
        for (Quad& silhouette : std::span(next, own.size())) {
            for (Vertex& v : silhouette.Corners) {
                v.First = 0;
                v.Second = 255;
                v.Tint = tint;
            }
        }
        const std::span outline(next, own.size() * OutlineCopies);
        SpreadOutline(outline, sprite.Outline);
        next += outline.size();
    }
    // Written last, the sprite's own quads lie in front of the outline.
    return std::ranges::copy(own, next).out;
}

}  // namespace

SpriteId SpriteList::Add(const Sprite& sprite) {
    std::uint32_t slot;
    if (free.empty()) {
        slot = static_cast<std::uint32_t>(sprites.size());
        sprites.emplace_back();
        quads.emplace_back();
        parts.emplace_back();
        keys.emplace_back();
        changedAt.emplace_back();
        births.emplace_back();
        bounds.emplace_back();
        objectLayers.emplace_back();
        addedIn.emplace_back();
        care.emplace_back();
    } else {
        slot = free.back();
        free.pop_back();
    }
    // This comes before the sprite takes a birth or enters `order`, so that it ends up younger
    // than all the others.
    if (nextBirth == MostBirths) NumberBirths();
    NoteChange(slot);
    births[slot] = nextBirth++;
    // Until the next StartCulling raises `frame`, IsVisible answers false for it.
    addedIn[slot] = frame;
    sprites[slot] = sprite;
    Write(slot);
    WriteKey(slot);
    order.push_back({keys[slot], slot});
    ++added;
    return static_cast<SpriteId>(slot);
}

// The birth stays, so the sprite keeps its rank among those of equal layer, order and depth.
void SpriteList::Change(SpriteId id, const Sprite& sprite) {
    const auto slot = static_cast<std::uint32_t>(id);
    NoteChange(slot);
    sprites[slot] = sprite;
    Write(slot);
    WriteKey(slot);
}

void SpriteList::Place(SpriteId id, const Affine& placement) {
    const auto slot = static_cast<std::uint32_t>(id);
    NoteChange(slot);
    Affine& before = sprites[slot].Placement;
    // Density depends on scale and not on position, so a pure move can skip WriteDensity.
    const bool onlyMoves =
        before.A == placement.A && before.B == placement.B && before.C == placement.C && before.D == placement.D;
    before = placement;
    // `quads` and `parts` are not kept up to date for sprites of several quads, so these are
    // rebuilt whole.
    if (!HasOneQuad(slot)) return Write(slot);
    PlaceQuad(slot);
    if (!onlyMoves) WriteDensity(quads[slot]);
}

// Quads hold no depth, so the key is all there is to rewrite. If the rank stays the same, kept
// camera results can still be patched.
void SpriteList::SetDepth(SpriteId id, float depth) {
    const auto slot = static_cast<std::uint32_t>(id);
    NoteChange(slot);
    sprites[slot].Depth = depth;
    WriteKey(slot);
}

void SpriteList::Paint(SpriteId id, const Color& tint, float grey, float white) {
    const auto slot = static_cast<std::uint32_t>(id);
    NoteChange(slot);
    Sprite& sprite = sprites[slot];
    sprite.Tint = tint;
    sprite.Grey = grey;
    sprite.White = white;
    if (!HasOneQuad(slot)) return Write(slot);
    // An outline needs no work here, since WriteDrawn takes its fade from the sprite while
    // culling.
    WriteColors(quads[slot], sprite);
}

void SpriteList::Remove(SpriteId id) {
    const auto slot = static_cast<std::uint32_t>(id);
    // The key marks a removed slot, which catches a second removal until Add reuses the slot.
    if (keys[slot] == Gone) Fail("sprite {} was removed before", slot);
    NoteChange(slot);
    sprites[slot] = {};
    many.erase(slot);
    care[slot] = Care::Gone;
    keys[slot] = Gone;
    unsorted = true;
    leaving.push_back(slot);
}

void SpriteList::SetQuads(SpriteId id, const Sprite& where, std::span<const Quad> shown) {
    const auto slot = static_cast<std::uint32_t>(id);
    // Must come first: it sets the key and the object layer, but also `care` and the bounds, which
    // the lines below replace.
    Change(id, where);
    std::vector<Quad>& all = many[slot];
    // These corners are used as they are: the placement in `where` is not applied to them.
    all.assign(shown.begin(), shown.end());
    for (Quad& quad : all) WriteDensity(quad);
    care[slot] = Care::Many;
    bounds[slot] = BoundsOf(all);
}

void SpriteList::Refresh() {
    // Every kept result is older than this version, so Update refuses it and Collect runs.
    rearranged = ++version;
    for (const Ranked& ranked : order) {
        // Without a picture there is nothing to rebuild from, and quads set from outside stay.
        if (sprites[ranked.Slot].Picture) Write(ranked.Slot);
    }
}

void SpriteList::Write(std::uint32_t slot) {
    const Sprite& sprite = sprites[slot];
    // The mask keeps the shift defined, as a shift by 32 or more would not be.
    objectLayers[slot] = 1u << (sprite.ObjectLayer & 31);
    if (!sprite.Picture) {
        // Old quads and bounds may remain in the arrays. `care` alone keeps them from being drawn.
        care[slot] = Care::Gone;
        return;
    }

    const Picture& picture = *sprite.Picture;
    const bool stretched = picture.Stretches && sprite.Size != Vec2{};
    if (stretched || !picture.Pieces.empty()) return WriteMany(slot);
    if (care[slot] == Care::Many) many.erase(slot);
    // Set before PlaceQuad, which reads it to choose the bounds.
    care[slot] = sprite.Masking == Masking::None && !HasOutline(sprite) ? Care::Plain : Care::Special;
    WriteLook(quads[slot], picture.Area, sprite);
    parts[slot] = AroundPivot({{}, picture.Size}, sprite);
    PlaceQuad(slot);
    // Comes last, as it needs both the texture coordinates and the places.
    WriteDensity(quads[slot]);
}

void SpriteList::PlaceQuad(std::uint32_t slot) {
    const Rect covered = WritePlaces(quads[slot], parts[slot], ToWorld(sprites[slot].Placement));
    // The outline reaches beyond the quad. Without this margin the sprite would vanish while its
    // outline is still in view.
    bounds[slot] = care[slot] == Care::Plain ? covered : covered.Grown(std::max(sprites[slot].Outline, 0.0f));
}

void SpriteList::WriteMany(std::uint32_t slot) {
    const Sprite& sprite = sprites[slot];
    const Picture& picture = *sprite.Picture;
    const Affine toWorld = ToWorld(sprite.Placement);
    std::vector<Quad>& all = many[slot];
    all.clear();
    const auto add = [&](const Rect& part, const PageRect& on) {
        Quad& quad = all.emplace_back();
        WriteLook(quad, on, sprite);
        WritePlaces(quad, AroundPivot(part, sprite), toWorld);
    };
    if (picture.Stretches && sprite.Size != Vec2{}) {
        // Built in picture units, because `toWorld` scales by 0.01: a width of 2 becomes 200 here
        // and 2 again at scale 1. The flips apply before the placement, so they mirror along the
        // sprite's own axes.
        AddPicture(all, picture, Rect::Around({}, sprite.Size / WorldUnit), sprite.Tint);
        ::Place(all, toWorld * Affine{.A = sprite.FlipX ? -1.0f : 1.0f, .D = sprite.FlipY ? -1.0f : 1.0f});
        for (Quad& quad : all) {
            for (Vertex& v : quad.Corners) {
                v.First = Tint::Byte(sprite.Grey);
                v.Second = Tint::Byte(sprite.White);
            }
        }
    }
    // Each piece is measured from the pivot of the whole picture, so the pieces stay aligned, also
    // when mirrored.
    for (const Picture::Piece& piece : picture.Pieces) add(piece.Part, piece.Area);
    care[slot] = Care::Many;
    bounds[slot] = BoundsOf(all).Grown(std::max(sprite.Outline, 0.0f));
    for (Quad& quad : all) WriteDensity(quad);
}

void SpriteList::WriteKey(std::uint32_t slot) {
    const std::uint64_t key = KeyOf(sprites[slot], births[slot]);
    // A change smaller than a depth step, about 0.002, can leave the key equal and then causes no
    // sort.
    if (keys[slot] == key) return;
    keys[slot] = key;
    unsorted = true;
}

void SpriteList::NumberBirths() {
    // Drops removed sprites from `order` first. Otherwise WriteKey below would give them a real
    // key again.
    Sort();
    if (order.size() >= MostBirths) Fail("more than {} sprites", MostBirths);
    std::vector<std::uint32_t> slots;
    for (const Ranked& ranked : order) slots.push_back(ranked.Slot);
    std::sort(slots.begin(), slots.end(), [&](auto a, auto b) { return births[a] < births[b]; });
    nextBirth = 0;
    // Births 5, 900 and 65,535 become 0, 1 and 2, so sprites that are otherwise equal keep their
    // order.
    for (const std::uint32_t slot : slots) {
        births[slot] = nextBirth++;
        WriteKey(slot);
    }
}

void SpriteList::Sort() {
    if (!unsorted) return;
    unsorted = false;
    bool hasMoved = added > 0 || !leaving.empty();
    for (Ranked& ranked : order) ranked.Key = keys[ranked.Slot];

    const auto behind = [](const Ranked& a, const Ranked& b) { return a.Key < b.Key; };
    // Real keys differ at least in their births, so both methods give the same order.
    if (added > 64) {
        std::sort(order.begin(), order.end(), behind);
    } else {
        // Insertion sort, since the list is almost sorted.
        for (std::size_t i = 1; i < order.size(); ++i) {
            if (!behind(order[i], order[i - 1])) continue;
            hasMoved = true;
            const Ranked moved = order[i];
            std::size_t to = i;
            for (; to > 0 && behind(moved, order[to - 1]); --to) order[to] = order[to - 1];
            order[to] = moved;
        }
    }
    added = 0;
    while (!order.empty() && order.back().Key == Gone) order.pop_back();
    // No entry of `order` names these slots any more. Reused earlier, a slot would stand there
    // twice.
    free.insert(free.end(), leaving.begin(), leaving.end());
    leaving.clear();
    for (std::size_t layer = 0; layer < layerEnds.size(); ++layer) {
        const auto above = [&](const Ranked& ranked) { return LayerOf(ranked.Key) <= layer; };
        const auto end = static_cast<std::size_t>(std::ranges::partition_point(order, above) - order.begin());
        // A lone sprite can change its layer and keep its rank. Then just the ends differ, but the
        // `ends` kept by cameras are out of date all the same.
        hasMoved |= std::exchange(layerEnds[layer], end) != end;
    }
    if (hasMoved) rearranged = version;
}

void SpriteList::StartCulling() {
    ++frame;
    culled = version;
    views.clear();
    Sort();
}

bool SpriteList::IsVisible(SpriteId id) const {
    const auto slot = static_cast<std::size_t>(id);
    return addedIn[slot] != frame && std::ranges::any_of(views, [&](const View& view) {
               return (objectLayers[slot] & view.ObjectLayers) != 0 && bounds[slot].Overlaps(view.Seen);
           });
}

void SpriteList::Cull(const Rect& view, std::uint32_t layers, VisibleSprites& into) {
    Sort();
    views.push_back({view, layers});
    // The kept area must hold the view without being far larger, or too many unseen sprites would
    // be drawn. An area 21.6 high is given up once the view is 10.8 high or less.
    const bool isWithin = into.area.Contains(view.Min) && into.area.Contains(view.Max) &&
                          into.area.Height() < 2 * view.Height();  // not far zoomed in since
    if (!isWithin || into.objectLayers != layers || !Update(into)) {
        into.area = view.Grown(view.Height() / 16);
        into.objectLayers = layers;
        Collect(into);
    }
    // Marks the changes so far as taken, so that NoteChange gives a sprite's next change a new
    // version.
    into.version = culled = version;
}

// Writes the sprites that have changed in their places. Returns false if that is not enough.
bool SpriteList::Update(VisibleSprites& from) const {
    // `changes` holds the last 1024 versions, and older ones are overwritten. Added sprites count
    // as a rearrangement, so past this line `parts` has an entry for the slot.
    if (from.version < rearranged || version - from.version > changes.size()) return false;
    for (std::uint64_t change = from.version + 1; change <= version; ++change) {
        const std::uint32_t slot = changes[change % changes.size()];
        const VisibleSprites::Part part = from.parts[slot];
        if (part.Count == 0 && !bounds[slot].Overlaps(from.area)) continue;
        const bool isShown = care[slot] != Care::Gone && (objectLayers[slot] & from.objectLayers) != 0;
        if (isShown && part.Count == 1 && care[slot] == Care::Plain) {
            from.quads[part.First] = quads[slot];
            continue;
        }
        const std::span<const Quad> own = isShown ? QuadsOf(slot) : std::span<const Quad>();
        const Sprite& sprite = sprites[slot];
        // Quads can be replaced in place while their number stays the same. A visible sprite that
        // has just entered the area has no room yet and fails here too. What was already written
        // does no harm, since Collect then rewrites everything.
        if (part.Count != DrawnCount(sprite, own.size()) || sprite.Masking != Masking::None) return false;
        WriteDrawn(sprite, own, from.quads.data() + part.First);
    }
    return true;
}

void SpriteList::Collect(VisibleSprites& into) {
    into.runs.clear();
    into.masks.clear();

    // First test all sprites in memory order and without branches, so that the loop is vectorized.
    const std::size_t all = sprites.size();
    const Rect area = into.area;
    const std::uint32_t layers = into.objectLayers;
    careSeen.resize(all);
    std::size_t special = 0;
    for (std::size_t i = 0; i < all; ++i) {
        const Rect& box = bounds[i];
        const bool in = (box.Min.X < area.Max.X) & (box.Max.X > area.Min.X) & (box.Min.Y < area.Max.Y) &
                        (box.Max.Y > area.Min.Y) & ((objectLayers[i] & layers) != 0);
        const std::uint32_t kept = in - 1u;  // all bits when it is not seen
        // Clearing the bits of an unseen sprite yields Care::Gone, which must therefore stay 0.
        careSeen[i] = static_cast<Care>(static_cast<std::uint32_t>(care[i]) & ~kept);
        special += careSeen[i] == Care::Special;
    }
    // An upper limit. The loop below writes through bare pointers, so the buffer must be large
    // enough beforehand and must not move. The spare quarter saves resizing as sprites are added.
    std::size_t most = order.size() + special * OutlineCopies;
    for (const auto& [slot, several] : many) most += DrawnCount(sprites[slot], several.size());
    if (into.quads.size() < most) into.quads.resize(most + most / 4);

    // Then collect the visible ones in draw order.
    into.parts.assign(all, {});
    Quad* const first = into.quads.data();
    Quad* next = first;
    VisibleSprites::Run run{};
    std::size_t place = 0;
    for (std::size_t layer = 0; layer < layerEnds.size(); ++layer) {
        for (; place < layerEnds[layer]; ++place) {
            const std::uint32_t slot = order[place].Slot;
            if (careSeen[slot] == Care::Gone) continue;
            const auto at = static_cast<std::uint32_t>(next - first);
            // While a masked run is open, plain sprites take this way too, because AddSpecial
            // closes that run.
            if (careSeen[slot] != Care::Plain || run.Masking != Masking::None) {
                next = AddSpecial(slot, next, run, into);
                const auto count = static_cast<std::uint32_t>(next - first) - at;
                into.parts[slot] = {at, sprites[slot].Masking == Masking::None ? count : VisibleSprites::Masked};
            } else {
                *next++ = quads[slot];
                into.parts[slot] = {at, 1};
            }
        }
        into.ends[layer] = static_cast<std::uint32_t>(next - first);
    }
    into.count = static_cast<std::size_t>(next - first);
    into.Close(run, next);
}

std::span<const Quad> SpriteList::QuadsOf(std::uint32_t slot) const {
    return care[slot] == Care::Many ? std::span<const Quad>(many.at(slot)) : std::span(&quads[slot], 1);
}

// Masks go to their own list and leave the open run alone. Three unmasked quads, two Inside and
// one unmasked give runs starting at 0, 3 and 5 with counts 3, 2 and 1.
Quad* SpriteList::AddSpecial(std::uint32_t slot, Quad* next, VisibleSprites::Run& run, VisibleSprites& into) const {
    const std::span<const Quad> shown = QuadsOf(slot);
    const Sprite& sprite = sprites[slot];
    const Masking masking = sprite.Masking;
    if (masking == Masking::Mask) {
        const std::size_t before = into.masks.size();
        into.masks.resize(before + DrawnCount(sprite, shown.size()));
        WriteDrawn(sprite, shown, into.masks.data() + before);
        return next;
    }
    if (masking != run.Masking) {
        into.Close(run, next);
        run = {static_cast<std::uint32_t>(next - into.quads.data()), 0, masking};
    }
    return WriteDrawn(sprite, shown, next);
}

void VisibleSprites::Close(Run run, const Quad* end) {
    run.Count = static_cast<std::uint32_t>(end - quads.data()) - run.First;
    // Drops empty runs, such as the opening one when the first sprite drawn is Inside.
    if (run.Count) runs.push_back(run);
}
