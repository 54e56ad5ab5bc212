// The sorting layers of the world. Level designs store these numbers, so never change them. The draw order is
// SortingLayerOrder.
#pragma once

#include <cstdint>

enum class SortingLayer : std::uint8_t {
    Default = 0,
    AboveDefault = 1,
    BelowProps = 2,
    Props = 3,
    AboveProps = 4,
    Flying = 5,
    AboveAll = 6,
    Ui = 7,  // the game canvas
    AboveUi = 8,
    Lights = 9,  // its sprites are not seen themselves: they brighten the graded picture of the layers behind
};

constexpr int SortingLayerCount = 10;

// From back to front.
constexpr SortingLayer SortingLayerOrder[SortingLayerCount] = {
    SortingLayer::BelowProps,   SortingLayer::Props,   SortingLayer::AboveProps, SortingLayer::Default,
    SortingLayer::AboveDefault, SortingLayer::Flying,  SortingLayer::AboveAll,   SortingLayer::Lights,
    SortingLayer::Ui,           SortingLayer::AboveUi,
};

constexpr int DepthOf(SortingLayer layer) {
    for (int i = 0; i < SortingLayerCount; ++i) {
        if (SortingLayerOrder[i] == layer) return i;
    }
    return 0;
}
