// Hands out the texture layers of 1024 x 1024 pixels that hold every picture and every letter.
//
// Layers lie in banks, and each bank is one texture array. A bank is allocated when its first layer is taken; it never
// grows or moves. A shared bank is freed with its last layer. A bank of pages that come and go together becomes spare,
// so that the next world can take it over: allocating one of this size is slow. Layers are handed out also when nothing
// is drawn, so a run without a window makes the same quads and counts the same bytes.
#pragma once

#include <bitset>
#include <cstddef>
#include <functional>
#include <vector>

#include "engine/draw/atlas_format.h"

// A range of layer numbers that share one texture array.
struct PageBank {
    int FirstLayer = 0, Layers = 0;
    PageFormat Format = PageFormat::Rgba;

    bool Holds(int layer) const { return layer >= FirstLayer && layer < FirstLayer + Layers; }
};

// The texture memory behind the layers.
class PageStore {
public:
    virtual ~PageStore() = default;
    virtual void Allocate(const PageBank& bank) = 0;
    virtual void Free(const PageBank& bank) = 0;
    // Rows from the top, in the format of the layer's bank. Places and sizes are those of the level.
    virtual void Fill(int layer, int level, int x, int y, int width, int height, const void* pixels) = 0;
};

class Pages {
public:
    static constexpr int Most = 256;  // a vertex names its layer in one byte

    // The first shared bank holds what the usual screens need. Further ones are small: little is wasted, and the frame
    // that needs one does not wait long for the driver.
    static constexpr int FirstSharedLayers = 9, FurtherSharedLayers = 1, SharedEtc2Layers = 4;
    // A spare bank is taken over only if it leaves no more layers unused than this.
    static constexpr int MostUnusedLayers = 4;

    // Takes one layer of a shared bank, for letters or for pages that are loaded on demand.
    int Take(PageFormat format = PageFormat::Rgba);
    // Takes all layers of a new bank, for pages that come and go together. Returns the first of them.
    int TakeBank(int layers, PageFormat format);
    void GiveBack(int layer);
    void FreeSpareBanks();
    // Whether at least two layers could be freed if so many of the shared ones were given back and the others moved
    // together. For less it is not worth loading them again.
    bool CouldFreeSome(int layers) const;

    int Taken() const { return static_cast<int>(taken.count()); }
    std::size_t BytesAllocated() const;  // of all banks, with their free layers

    // Null when nothing is rendered; callers can then skip producing the pixels.
    PageStore* Store() const { return store; }
    void Connect(PageStore* to);

private:
    struct Bank : PageBank {
        bool IsShared = false;
    };

    int AddBank(int layers, PageFormat format, bool isShared);
    bool IsEmpty(const PageBank& bank) const;
    void FreeIf(const std::function<bool(const Bank&)>& isUnneeded);

    std::vector<Bank> banks;  // ordered by their layers
    std::bitset<Most> taken;
    PageStore* store = nullptr;
};
