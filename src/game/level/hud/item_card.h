// A card of the items list shows an item and how many of it were found. Each card has its own entity, which names the
// group, and updates itself.
#pragma once

#include <string>
#include <string_view>

#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"

// On the entity of a card that shows one item instead of a group. `Id` distinguishes it from others of its kind.
struct SingleItemCard {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SingleItemCard"};
    std::string Id;
    bool IsFound = false;
};

// A feature sets this to put a card of its own before those of the map's items. That card never moves.
struct LeadingItemCard {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LeadingItemCard",
                                  .Unique = true,
                                  .Events = {{On::Added, 494}, {On::Removed, 495}}};
    std::string Template;
    bool (*JoinsIntro)() = nullptr;  // whether its icon flies in when the list is built
};

struct GameModeData;
struct ItemData;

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

    virtual const std::string& ItemGroupID() const;
    virtual const ItemData* Item() const;  // null if it is unknown
    virtual int TotalItemsInGroup() const;
    virtual int CollectedItemsInGroup() const;  // includes finds that are still flying
    virtual bool IsGroupCompleted() const { return CollectedItemsInGroup() == TotalItemsInGroup(); }
    virtual bool CheckId(std::string_view id) const { return id == ItemGroupID(); }
    bool HasAtLeastOneCollected() const { return CollectedItemsInGroup() > 0; }

    Widget GroupImage() const { return image; }
    bool IsComplete() const { return isComplete; }
    void SetProgressComplete(bool value);

    void PlayBumpAnim();
    void PlayMoveToLastSiblingAnim();
    void PlayMoveToFocusPositionAnim();  // to where video offers are shown
    // The other cards glide to make room. An index beyond the list means its end.
    void MoveToTargetIndex(int targetIndex, double delay);

protected:
    void OnLinked() override;  // overrides must call it
    virtual void SetupItemLayout();
    virtual void UpdateProgress();
    virtual void OnAnyCollected(GameEntity entity);
    virtual void OnAnyFlyingAnimationComplete(GameEntity flight);
    virtual void OnPointerClick();

    Value<std::string> Picture;

private:
    std::string_view LandingSound(bool completesNow) const;
    bool IsMine(GameEntity entity) const;
    void OnRvOfferRequested(GameEntity asking);
    void CreateRvOfferView();
    void Appear();
    void RevealIcon();
    void Glow();
    void ShowState();
    void GlideFrom(Vec2 place);

    Value<std::string> Look{"plain"};
    Value<int> Found, Total;
    Value<bool> Complete;
    Widget image, counter;
    Tween bump, glow, move, glide;
    bool isComplete = false, hasLanded = false;
};

// Lies on a card and offers to find the card's next item for a video.
class CollectableGroupRvOptionView : public UiView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnAnyCollected(GameEntity found);
    void Watch();
    void Hide(double delay);
    void Remove();

    Value<std::string> ItemName;
    Value<bool> IsBouncing;
    Widget button;
    std::string itemId;
    Scope moving{"video offer"};
    bool isHiding = false;
};
