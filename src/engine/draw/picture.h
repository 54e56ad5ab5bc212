// Pictures by name, from sets of atlas pages: 'interface', 'interface-Dark', one for each world.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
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

// A rectangle on a page, in the steps of a vertex; V runs downwards.
struct PageRect {
    CachedPage* Page = nullptr;  // null for the built-in pictures, which lie on FixedLayer
    std::uint16_t U0 = 0, V0 = 0, U1 = 0, V1 = 0;
    std::uint8_t FixedLayer = 0;

    // The layer for a quad. Asking for it loads the page; it is valid until Pictures::Version changes.
    std::uint8_t UseLayer() const;
};

// A unit is one unit of the canvas and a hundredth of a world unit, so a picture has its natural size in both.
struct Picture {
    struct Piece {
        PageRect On;
        Rect Part;  // in units, from the picture's lower left corner
    };

    std::string Name;
    Vec2 Size;   // in units, with all that lies round the widget
    Vec2 Pivot;  // in units, from the lower left corner: what lies at the picture's place
    PageRect On;
    std::vector<Piece> Pieces;  // filled instead of On where it is larger than a page, as grounds are
    Sides Slice;                // keeps its size when the picture is stretched
    Sides Margin;               // lies round the widget's own rectangle: shadows, lips; below 0: room inside it
    Sides Inset;                // from that rectangle to where words may stand
    float PixelsPerUnit = 1;
    bool Stretches = false;  // a face: Slice holds; without top and bottom in width only
    bool Missing = false;    // nobody has it: a placeholder stands for it

    // Of the widget that it shows, without the margin.
    Vec2 WidgetSize() const { return Size - Vec2{Margin.Left + Margin.Right, Margin.Top + Margin.Bottom}; }
};

class Pictures {
public:
    // The folder with the sets' files; atlas_format.h tells what they hold. A set that lies elsewhere is named by its
    // whole path.
    Pictures(Pages& pages, std::filesystem::path folder);
    ~Pictures();
    Pictures(const Pictures&) = delete;
    Pictures& operator=(const Pictures&) = delete;

    // Four ways to use a set; each call that returns true needs an Unload of its own. A broken set is reported and
    // changes nothing. While nothing is drawn, only sizes and places are read.
    bool Open(const std::string& set);       // each page is loaded when a quad first needs it (see page_cache.h)
    bool Load(const std::string& set);       // all pages, before it returns
    bool LoadAhead(const std::string& set);  // all pages, in the background; the names can be found at once
    bool Prefetch(const std::string& set);   // the same, but the names stay unknown and nothing is reported
    void Unload(const std::string& set);
    bool HasSet(const std::string& set) const;  // among the files
    float LoadedFraction(const std::string& set) const;

    // In the next frame, releases the pages of opened sets that nothing shows any more.
    void ReleaseUnused();
    std::size_t TextureBytes() const;  // allocated for all pictures and letters
    int PagesOnDemand() const;         // of opened sets, in memory now

    // The engine calls these in each frame, in this order. FinishLoading takes the place of Upload under a script.
    void BeginFrame();
    void Upload(double milliseconds = 8);
    void FinishLoading();
    void PrepareToDraw();  // waits for the pages that this frame's quads need

    // Never null, and good for as long as this lives: when another set brings a picture of the same name (the dark
    // theme, the next world), the same Picture shows it from then on. One that nobody has is a bright placeholder, and
    // one line in the log.
    const Picture* Find(std::string_view name);
    bool Has(std::string_view name) const;
    const Picture* White() const { return white.get(); }  // for plain boxes

    // Counts up when pictures that were found before have changed: finished quads must be made anew.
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
    void Show(Entry& entry);

    Pages& pages;
    const std::unique_ptr<PageCache> cache;
    std::filesystem::path folder;
    std::unordered_map<std::string, std::unique_ptr<Entry>, Hash, std::equal_to<>> entries;
    std::vector<std::unique_ptr<Set>> sets;  // later ones cover earlier ones
    std::unique_ptr<Picture> white, missing;
    int ownLayer = 0, version = 0;
};

// Adds what shows the picture in a widget's rectangle: its margin goes beyond it, and a face keeps its corners.
void AddPicture(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, Tint tint = {});

// The same with round corners, for photos, avatars and, with Pictures::White, plain boxes and discs.
void AddRounded(std::vector<Quad>& quads, const Picture& picture, const Rect& box, float radius, Tint tint = {});

// Like the hand of a clock: from the top clockwise, so much of it.
void AddRadial(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, float filled, Tint tint = {});
