// The card of a world or a challenge. On the home screen a tap plays it; in popups it is only a preview. A feature with
// a card of its own derives from this class and writes a template with the values and widgets that it needs.
#pragma once

#include "game/economy/world_cards/level_tab_data.h"
#include "ui/views/ui_view.h"

struct MapData;

struct CardMedal {
    std::string Icon;
};

class HomeLevelGridElement : public UiView {
public:
    enum class State { Locked, Open, Current, Completed };

    void Describe(Names& names) override;

    void Setup(const HomeLevelTabElementData& level, bool isCurrent);
    // A small card that plays this map.
    void Setup(const WorldData* world, const MapData* map, bool isComingSoon, CustomHomeLevelData custom = {});
    // Without a map the card shows the world itself.
    void SetupPreview(const WorldData& world, bool isLocked, const MapData* map, ProgressionType type);

    // Clouds cover a newly unlocked world until PartClouds reveals it.
    void CoverWithClouds() { IsClouded = true; }
    void PartClouds();

    const WorldData* World() const { return level.World; }
    const MapData* Map() const { return map; }
    ProgressionType Progression() const { return level.ProgressionType; }
    State CurrentState() const;

protected:
    // Each Setup calls these two in this order.
    virtual void PrepareCustomData(const WorldData&, const MapData*, CustomHomeLevelData&) {}
    virtual void RefreshLevelPanel(bool isUnlocked);

    virtual void LoadLevel();
    virtual void Refuse();  // a tap while it is locked
    void SetLevelPanelActive(bool isActive) { HasLevelPanel = isActive; }
    void Play();

    Widget TileBackground() const { return Find("TileBackground"); }        // the picture
    Widget PreviewLevelPanel() const { return Find("PreviewLevelPanel"); }  // the line with the name

    Value<bool> IsWide, IsCurrent, IsClouded, IsLocked, IsCompleted, HasNews, IsComingSoon, IsOnSale;
    Value<bool> HasLevelPanel{true};
    Value<std::string> Name, Picture;
    Value<std::string> ModeIcon;  // of a challenge
    Value<int> Found, Total;
    Value<int> Coins;  // that a challenge still pays
    Value<float> Share;

private:
    void Refresh(bool isUnlocked);
    void SetLocked(bool isLocked);
    void ShowWorld();
    void ShowMedals();
    void UnlockNow();

    HomeLevelTabElementData level;
    const MapData* map = nullptr;
    bool standsForWorld = false;  // rather than for one map
    List<CardMedal> Medals;
};
