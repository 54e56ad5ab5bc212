// The layers of 1024 x 1024 pixels that hold every picture and every letter, so that nothing breaks a batch. Layers are
// handed out also when nothing is drawn: a run without a window makes the same quads.
#pragma once

#include <cstdint>
#include <vector>

// Where pixels go; the renderer.
class PageStore {
public:
    virtual ~PageStore() = default;
    // Rows from the top, four premultiplied bytes a pixel; places and sizes are those of the level.
    virtual void Fill(int layer, int level, int x, int y, int width, int height, const void* pixels) = 0;
};

class Pages {
public:
    static constexpr int Most = 256;  // a vertex names its layer in one byte

    int Take();  // the lowest free layer
    void GiveBack(int layer);
    int Taken() const;

    // Null when nothing is drawn: then making the pixels is not worth the time.
    PageStore* Store() const { return store; }
    void Connect(PageStore* to) { store = to; }

private:
    std::vector<bool> taken;
    PageStore* store = nullptr;
};
