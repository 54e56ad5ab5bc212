// A page of the gallery on which the jumble's packer can be tried with each of its heuristics.
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/view.h"
#include "game/modes/jumble/sprite_packer.h"

struct PackerSlot {
    std::string Picture;
    PackedRect Rect;
};

class Packer : public View {
public:
    void Describe(Names& names) override;
    void SetPictures(std::vector<std::string> names) { pictures = std::move(names); }

private:
    void PackWithNewSeed();
    void NextMethod();
    void Pack();
    void ReplaceSprites();
    void ReplaceOneRandomItem();
    void Replace(PackerSlot& slot) const;
    void ShowSlots();

    std::vector<std::string> pictures;
    std::vector<PackerSlot> slots;
    SpritePacker::FreeRectChoiceHeuristic method = SpritePacker::FreeRectChoiceHeuristic::RectBestAreaFit;
    int seed = 0;
    bool isSetOpen = false;
    std::vector<View*> shown;
    Widget bin;
    Value<std::string> Summary{"Nothing is packed yet"};
};
