// The duel weekend: each match won in a weekly window adds a trophy, and enough trophies open a chest.
#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "base/core/clock.h"
#include "base/tasks/task.h"
#include "ecs/reactive.h"
#include "game/level/flow/map_popup.h"

struct ProductReward;

// Days count from 1, Monday, to 7. All times are local.
struct PvpWeekendEventData {
    int StartDayOfWeek = 0, StartHourOfDay = 0;
    int EndDayOfWeek = 0, EndHourOfDay = 0;  // the hour is excluded; 24 is the end of the day
    int RequiredItemsCollected = 0;

    static std::optional<PvpWeekendEventData> Parse(std::string_view window, int requiredItems);
    bool Contains(DateTime time) const;
    TimeSpan TimeLeft(DateTime now) const;  // never negative

    friend bool operator==(const PvpWeekendEventData&, const PvpWeekendEventData&) = default;
};

namespace PvpService {

std::optional<PvpWeekendEventData> GetPvpWeekendEventData();
bool CanEnablePvpWeekendEvent();
TimeSpan GetPvpWeekendEndTs();
TimeSpan TimeUntilPvpWeekendFreeEntry();  // zero once the entry is free

int GetPvpWeekendTotalTrophiesCollected();
void OnPvpWeekendTrophyCollected();

std::vector<ProductReward> GetPvpWeekendRewards();
bool IsPvpWeekendChestCollected();
bool IsPvpWeekendChestReady();
void CollectPvpWeekendChestReward(std::function<void()> onClosed = [] {});

void ShowPvpWeekendEventEnabledPopup();

}  // namespace PvpService

// Decides whether the weekend runs, after each find and on each new map.
class EnablePvpWeekendSystem : public Reactive {
public:
    EnablePvpWeekendSystem();
    void Initialise();
};

class PvpWeekendEnabledPopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnOpened() override;
    void SetTexts();
    void ShowChestRewards();
    void PlayButtonClicked();

    Value<std::string> TimeLeft, Cups, Progress, NotNow;
    Value<bool> IsFreeEntry, IsChestCollected;
    Widget ProgressFill, ChestImage, PlayButton;
};

// The weekend's button on the HUD.
class PvpWeekendEventWidgetView : public UiView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;

    Value<std::string> TimeLeft;
};
