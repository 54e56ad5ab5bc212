/*
 * Keeps one OpenGL array texture for each allocated bank and chooses which of them a draw call
 * samples. Layer numbers run across the banks, and Fill turns one into an index within its own
 * array. Allocate keeps the list sorted by first layer, so Bind can hand out texture units in
 * ascending order. A caller with more quads than one batch takes calls Bind again with the rest.
 */
#include "engine/draw/texture_arrays.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bitset>

#include "base/core/error.h"

TextureArrays::~TextureArrays() {
    for (const Array& array : arrays) glDeleteTextures(1, &array.Texture);
}

void TextureArrays::Allocate(const PageBank& bank) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    const GLenum format = bank.Format == PageFormat::Etc2 ? GL_COMPRESSED_RGB8_ETC2 : GL_RGBA8;
    // Reserves every level and layer at once; the pixels are undefined until Fill writes them.
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, PageLevels, format, PageSize, PageSize, bank.Layers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    arrays.push_back({bank, texture});
    std::ranges::sort(arrays, {}, [](const Array& array) { return array.Bank.FirstLayer; });
}

void TextureArrays::Free(const PageBank& bank) {
    // Only for a bank that was allocated. The texture's name is copied because the entry is about
    // to be erased.
    const GLuint texture = ArrayOf(bank.FirstLayer)->Texture;
    glDeleteTextures(1, &texture);
    std::erase_if(arrays, [texture](const Array& array) { return array.Texture == texture; });
}

void TextureArrays::Fill(int layer, int level, int x, int y, int width, int height, const void* pixels) {
    const Array* array = ArrayOf(layer);
    if (!array) Fail("texture layer {} is not allocated", layer);
    // In a bank that starts at layer 8, layer 10 is z 2.
    const int z = layer - array->Bank.FirstLayer;
    glBindTexture(GL_TEXTURE_2D_ARRAY, array->Texture);
    if (array->Bank.Format == PageFormat::Etc2) {
        const auto bytes = static_cast<GLsizei>(PixelBytes(width, height, PageFormat::Etc2));
        glCompressedTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, x, y, z, width, height, 1, GL_COMPRESSED_RGB8_ETC2, bytes,
                                  pixels);
    } else {
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, x, y, z, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    }
}

TextureArrays::Batch TextureArrays::Bind(std::span<const Quad> quads) const {
    Batch batch;
    std::bitset<Pages::Most> covered;
    // Stops at the first quad that would need one array too many. The break skips the increment,
    // so that quad is not counted and starts the next batch.
    for (int needed = 0; batch.Quads < quads.size(); ++batch.Quads) {
        const int layer = quads[batch.Quads].Corners[0].Layer;
        const Array* array = covered[layer] ? nullptr : ArrayOf(layer);
        if (!array) continue;
        if (++needed > MostPerBatch) break;
        // Marks the whole bank, so later quads on it need no search and the loop below can test
        // just its first layer.
        for (int each = array->Bank.FirstLayer; array->Bank.Holds(each); ++each) covered.set(each);
    }

    batch.FirstLayers.fill(Pages::Most);
    for (const Array& array : arrays) {
        if (!covered[array.Bank.FirstLayer]) continue;
        glActiveTexture(GL_TEXTURE0 + FirstUnit + batch.Arrays);
        glBindTexture(GL_TEXTURE_2D_ARRAY, array.Texture);
        batch.FirstLayers[batch.Arrays++] = static_cast<float>(array.Bank.FirstLayer);
    }
    // Leaves unit 0 active, so that later plain binds do not land on an array's unit.
    glActiveTexture(GL_TEXTURE0);
    return batch;
}

const TextureArrays::Array* TextureArrays::ArrayOf(int layer) const {
    const auto found = std::ranges::find_if(arrays, [layer](const Array& array) { return array.Bank.Holds(layer); });
    return found == arrays.end() ? nullptr : &*found;
}
