// The ways in which a world can be played, each a medal that is won by completing it.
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
    Value<bool> HasSeveral;  // one alone says nothing
};
