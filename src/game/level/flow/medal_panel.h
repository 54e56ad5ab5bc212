// The medal of one mode of a world. It is won by completing the world in that mode.
#pragma once

#include "ui/views/ui_view.h"

struct MapData;

struct MedalRow {
    std::string Icon;
    bool IsWon = false;
};

class LevelMedalPanel : public UiView {
public:
    void Describe(Names& names) override { names("Medals", Medals)("HasSeveral", HasSeveral); }
    void Setup(const MapData& map);
    void Show(std::vector<MedalRow> medals);

private:
    List<MedalRow> Medals;
    Value<bool> HasSeveral;  // a single medal is not shown
};
