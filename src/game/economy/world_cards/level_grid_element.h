// The card of a world. On the home screen a tap plays the world; in popups it is only a preview.
#pragma once

#include "game/economy/world_cards/level_tab_data.h"
#include "ui/views/ui_view.h"

struct MapData;

class HomeLevelGridElement : public UiView {
public:
    void Describe(Names& names) override;

    void Setup(const HomeLevelTabElementData& level, bool isCurrent);
    void SetupComingSoon();
    // Without a map the card shows the world itself.
    void SetupPreview(const WorldData& world, bool isLocked, const MapData* map, ProgressionType type);

    // Clouds cover a newly unlocked world until PartClouds reveals it.
    void CoverWithClouds() { IsClouded = true; }
    void PartClouds();

    const WorldData* World() const { return level.World; }

protected:
    virtual void LoadLevel();

private:
    void SetLocked(bool isLocked);
    void ShowWorld();
    void Play();
    void Refuse();
    void UnlockNow();

    HomeLevelTabElementData level;
    Value<bool> IsWide, IsCurrent, IsClouded, IsLocked, IsCompleted, HasNews, IsComingSoon, IsOnSale;
    Value<std::string> Name, Picture;
    Value<int> Found, Total;
    Value<float> Share;
    Widget Lock;
};
