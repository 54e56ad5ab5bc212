// Generates an area's items in place of the authored design, for modes that differ on every play.
#pragma once

struct AreaContentData;
struct AreaData;
struct ItemListData;

class LevelGenerator {
public:
    virtual ~LevelGenerator() = default;
    virtual AreaContentData Generate(const AreaContentData& drawn, const AreaData& area,
                                     const ItemListData& items) const = 0;
};
