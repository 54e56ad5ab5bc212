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

class Pages;

struct Sides {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    friend constexpr bool operator==(const Sides&, const Sides&) = default;
};

// A rectangle on a page, in the steps of a vertex; V runs downwards.
struct PageRect {
    std::uint8_t Layer = 0;
    std::uint16_t U0 = 0, V0 = 0, U1 = 0, V1 = 0;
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

// Pictures that are being read by other threads.
class PictureLoad {
public:
    virtual ~PictureLoad() = default;
    virtual float Fraction() const = 0;
    bool Done() const { return Fraction() >= 1; }
};

class Pictures {
public:
    // The folder with the sets' files; atlas_format.h tells what they hold. A set that lies elsewhere is named by its
    // whole path.
    Pictures(Pages& pages, std::filesystem::path folder);
    ~Pictures();
    Pictures(const Pictures&) = delete;
    Pictures& operator=(const Pictures&) = delete;

    // A set that is loaded twice must be unloaded twice. A broken one is reported, and nothing changes; then false.
    // While nothing is drawn, only sizes and places are read.
    bool Load(const std::string& set);
    bool HasSet(const std::string& set) const;  // among the files
    void Unload(const std::string& set);

    // The same on other threads. Names can be found at once; the pixels come with Upload.
    std::shared_ptr<const PictureLoad> LoadAhead(const std::string& set);
    // Each frame: hands over what has been read, for about so long.
    void Upload(double milliseconds = 8);
    bool Loading() const;
    void FinishLoading();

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

    Set* Open(const std::string& name);
    void Show(Entry& entry);

    Pages& pages;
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
