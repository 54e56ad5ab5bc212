// The popups that announce something new. They only show it: the feature that opens one does the unlocking.
#pragma once

#include <vector>

#include "engine/tween/tween.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/level/flow/map_popup.h"

class Registry;
struct BoosterData;
struct ConsumableData;
struct DailyEventMonthData;

// Asks the seasonal event to show that a free ticket was found.
struct SeasonalEventShowFreeTicketFoundUi {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "SeasonalEventShowFreeTicketFoundUi",
                                  .Events = {{On::Added, 233}},
                                  .Cleanup = {Ends::Entity, 50}};
};

// On the entity of the milestone popup.
struct DailyEventMilestoneMonthData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyEventMilestoneMonthData"};
    const DailyEventMonthData* Value = nullptr;
    std::string MilestonesPictureViewRef = {};  // a template whose view is linked to the entity; may be empty
    int MilestoneIndex = 0;
    std::vector<RewardRow> Rewards = {};  // they have been paid already
};

// The base of the announcements that have a single button. The back key presses it. They drop out on a completed map.
class AnnouncementPopup : public MapPopup {
public:
    void Close() final;

protected:
    virtual bool Setup() = 0;  // returns false if there is nothing to announce
    virtual void OnClaimButtonClicked() = 0;

private:
    void OnOpened() final;

    bool canClaim = false;
};

// Its template names the booster: Booster=Compass.
class BoosterUnlockedPopupView : public AnnouncementPopup {
public:
    void Describe(Names& names) override;

private:
    bool Setup() override;
    void OnClaimButtonClicked() override;

    Value<std::string> Icon, NameText, DescriptionText, InitialAmountText;
    const BoosterData* booster = nullptr;
};

// The currency is the ConsumableData record of its entity, or else the one that its template names: Currency=Key.
class CurrencyUnlockedPopupView : public AnnouncementPopup {
public:
    void Describe(Names& names) override { names("Icon", Icon); }

private:
    bool Setup() override;
    void OnClaimButtonClicked() override;

    Value<std::string> Icon;
    const ConsumableData* currency = nullptr;
};

struct AnnouncedMode {
    std::string Name, Color, Icon;
    bool IsOn = false;  // it is the page that the preview shows
};

class ChallengesUnlockedPopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnOpened() override;
    void ShowPage(std::size_t page);
    void Animate(std::size_t page);
    void OnPlayClicked();

    Value<std::string> Icon;
    Value<bool> CanPlay, CanWait;
    List<AnnouncedMode> Modes;
    std::vector<AnnouncedMode> modes;
};

class DailyMilestoneCompletedPopup : public ModalStageView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;

    Value<int> CompletedCount;
    Value<bool> Completed, HasPicture;
    Widget MilestoneViewContainer;
    View* milestoneView = nullptr;
};

void RegisterAnnouncements(Registry& registry);

template <class F>
void Fields(F& f, AnnouncedMode& m) {
    f("Name", m.Name);
    f("Color", m.Color);
    f("Icon", m.Icon);
    f("IsOn", m.IsOn);
}
