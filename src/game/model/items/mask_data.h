// A mask. Items can be set to show only inside or only outside it.
#pragma once

#include "base/records/asset_ref.h"

#include <string>
#include <vector>

class Object;
struct Picture;

struct MaskData {
    std::string Id;
    AssetRef<Picture> Icon;
    AssetRef<Object> ViewTemplate;
};

struct MaskListData {
    std::vector<AssetRef<MaskData>> Masks;
};

template <class F>
void Fields(F& f, MaskData& m) {
    f("Id", m.Id);
    f("Icon", m.Icon);
    f("ViewTemplate", m.ViewTemplate);
}
template <class F>
void Fields(F& f, MaskListData& l) {
    f("Masks", l.Masks);
}
