// A card of the items list shows an item and how many of it were found. Each card has its own entity, which names the
// group, and updates itself.
#pragma once

#include <string>

#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"

// On the entity of a card that shows one item instead of a group. `Id` distinguishes it from others of its kind.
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
