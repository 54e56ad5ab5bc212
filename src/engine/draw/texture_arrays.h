// The OpenGL texture arrays behind the banks of pages.h. It needs a current context for as long as it lives.
#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <vector>

#include "engine/draw/pages.h"
#include "engine/draw/quad.h"

class TextureArrays final : public PageStore {
public:
    static constexpr int MostPerBatch = 4;  // arrays that one draw call can sample
    static constexpr int FirstUnit = 4;     // the texture units below are left to plain 2D textures

    // Quads that one call can draw.
    struct Batch {
        std::size_t Quads = 0;
        int Arrays = 0;
        std::array<float, MostPerBatch> FirstLayers{};  // of the array on each unit, ascending; Pages::Most if unused
    };

    TextureArrays() = default;
    ~TextureArrays() override;
    TextureArrays(const TextureArrays&) = delete;
    TextureArrays& operator=(const TextureArrays&) = delete;

    void Allocate(const PageBank& bank) override;
    void Free(const PageBank& bank) override;
    void Fill(int layer, int level, int x, int y, int width, int height, const void* pixels) override;

    // Binds the arrays for as many of the first quads as possible.
    Batch Bind(std::span<const Quad> quads) const;

private:
    struct Array {
        PageBank Bank;
        unsigned Texture = 0;
    };

    const Array* ArrayOf(int layer) const;

    std::vector<Array> arrays;  // ordered by their layers
};
