// A card of the items list: what is to be found, and how much of it was. It belongs to an entity of its own, which says
// which group it shows, and keeps itself up to date.
#pragma once

#include <string>

#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"

// On the entity of a card that stands for one item instead of a group. The name tells it from others of its kind.
struct SingleItemCard {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SingleItemCard"};
    std::string Id;
    bool IsFound = false;
};

struct GameModeData;

// Whether each item has a card of its own.
bool ShowsSingleItems(const GameModeData& mode);

struct GroupProgress {
    int Found = 0, Total = 0;
};
GroupProgress ProgressOfGroup(const std::string& itemId);

class CollectableGroupProgressView : public UiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

    const std::string& ItemGroupId() const;
    Widget GroupImage() const { return image; }
    bool IsComplete() const { return isComplete; }
    void SetProgressComplete(bool value);

    void PlayBumpAnim();
    void PlayMoveToLastSiblingAnim();

private:
    void OnLinked() override;
    bool IsMine(GameEntity entity) const;
    void UpdateProgress();
    void Appear();
    void RevealIcon();
    void Glow();
    void ShowState();
    void Select();

    Value<std::string> Picture, Look{"plain"};
    Value<int> Found, Total;
    Value<bool> Complete;
    Widget image, counter;
    Tween bump, glow;
    bool isComplete = false, isStale = false, hasLanded = false;
};
