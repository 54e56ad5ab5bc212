// Makes up what an area hides, in place of a drawn design: for modes that are new each time.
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
