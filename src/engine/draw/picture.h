// Pictures by name, from sets of atlas pages: 'interface', 'interface-Dark', one for each world.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/math/math.h"
#include "engine/draw/quad.h"

class CachedPage;
class PageCache;
class Pages;

struct Sides {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    friend constexpr bool operator==(const Sides&, const Sides&) = default;
};

// A rectangle on an atlas page, in vertex UV units; V runs downwards.
struct PageRect {
    CachedPage* Page = nullptr;  // null for the built-in pictures, which lie on Layer
    std::uint16_t U0 = 0, V0 = 0, U1 = 0, V1 = 0;
    std::uint8_t Layer = 0;

    // The layer and the UVs for a quad. Asking for them loads the page; they are valid until Pictures::Version changes.
    PageRect Use() const;
};

// A unit is one unit of the canvas and a hundredth of a world unit, so a picture has its natural size in both.
struct Picture {
    struct Piece {
        PageRect Area;
        Rect Part;  // in units, from the picture's lower left corner
    };

    std::string Name;
    Vec2 Size;   // in units, including the margin
    Vec2 Pivot;  // the anchor point, in units from the lower left corner
    PageRect Area;
    std::vector<Piece> Pieces;  // filled instead of Area where it is larger than a page, as grounds are
    Sides Slice;                // the nine-slice borders
    Sides Margin;               // how far it extends beyond the widget, as for shadows; may be negative
    Sides Inset;                // the padding from the widget's rectangle to its text
    float PixelsPerUnit = 1;
    bool Stretches = false;  // uses Slice; without top and bottom borders, in width only
    bool Missing = false;    // no set has it, and a placeholder is shown

    // Begins to load it for quads that will soon be made.
    void Prefetch() const;

    // The size without the margin.
    Vec2 WidgetSize() const { return Size - Vec2{Margin.Left + Margin.Right, Margin.Top + Margin.Bottom}; }
};

class Pictures {
public:
    // `folder` holds the sets' files (see atlas_format.h). A set in another folder is named by its full path.
    Pictures(Pages& pages, std::filesystem::path folder);
    ~Pictures();
    Pictures(const Pictures&) = delete;
    Pictures& operator=(const Pictures&) = delete;

    // The groups of a set whose pages are wanted, besides the pages without a group. Empty means all.
    using Groups = std::span<const std::string>;

    // A set that is opened shows its pictures by their names, instead of those of sets that were opened before. Each
    // call that returns true needs an Unload of its own. A broken set is reported and changes nothing. While nothing is
    // drawn, only sizes and places are read.
    bool Open(const std::string& set);  // each page is loaded when a quad first needs it (see page_cache.h)
    bool Load(const std::string& set);  // all pages, before it returns
    bool LoadAhead(const std::string& set,
                   Groups groups = {});  // all pages, in the background; the names can be found at once
    void Unload(const std::string& set);

    // Only loads the pages, in the background, or keeps those that are loaded. Nothing is reported. What returns true
    // needs an EndPrefetch.
    bool Prefetch(const std::string& set, Groups groups = {});
    void EndPrefetch(const std::string& set);

    bool HasSet(const std::string& set) const;           // whether its files exist
    float LoadedFraction(const std::string& set) const;  // of the pages that were asked for ahead

    // In the next frame, releases the pages of opened sets that nothing shows any more.
    void ReleaseUnused();
    std::size_t TextureBytes() const;  // allocated for all pictures and letters
    int PagesOnDemand() const;         // of opened sets, in memory now

    // The engine calls these in each frame, in this order. FinishLoadingAhead takes the place of Upload under a script.
    void BeginFrame();
    void Upload(double milliseconds = 8);
    void FinishLoadingAhead();  // waits for all pages that were asked for ahead
    void PrepareToDraw();       // waits for the pages that this frame's quads need

    void FinishLoading();  // waits for all pages

    // Never returns null, and the pointer stays valid as long as this object. When another set brings a picture of the
    // same name (the dark theme, the next world), the same Picture is updated to show it. An unknown name is logged
    // once and gives a bright placeholder.
    const Picture* Find(std::string_view name);
    bool Has(std::string_view name) const;
    const Picture* White() const { return white.get(); }  // for plain boxes

    // Increases when pictures that were already found have changed. Cached quads must then be rebuilt.
    int Version() const { return version; }

private:
    struct Set;
    struct Entry;
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
    };

    Set* FindSet(const std::string& name) const;
    Set& Acquire(const std::string& name);
    void Release(Set& set);
    void Show(Entry& entry);

    Pages& pages;
    const std::unique_ptr<PageCache> cache;
    std::filesystem::path folder;
    std::unordered_map<std::string, std::unique_ptr<Entry>, Hash, std::equal_to<>> entries;
    std::vector<std::unique_ptr<Set>> sets;
    std::unique_ptr<Picture> white, missing;
    int ownLayer = 0, version = 0;
};

// Adds the quads of a picture for a widget's rectangle. The margin extends beyond it, and nine-slice borders keep their
// size.
void AddPicture(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, Tint tint = {});

// The same with round corners, for photos, avatars and, with Pictures::White, plain boxes and discs.
void AddRounded(std::vector<Quad>& quads, const Picture& picture, const Rect& box, float radius, Tint tint = {});

// A radial fill: shows the fraction `filled`, clockwise from the top.
void AddRadial(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, float filled, Tint tint = {});
