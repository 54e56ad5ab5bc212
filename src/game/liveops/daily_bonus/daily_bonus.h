// The daily gift: a week of cards, of which the player takes one on each new day. A missed day loses nothing.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ecs/feature.h"
#include "game/economy/chests/chest_reward_data.h"

class AssetFiles;
class Problems;

enum class DailyBonusMilestoneType { Sticker, Chest };

struct DailyBonusDailyMilestoneData {
    DailyBonusMilestoneType Type = DailyBonusMilestoneType::Sticker;
    ChestRewardData Reward;  // a sticker has one line and no chest
};

// One week.
struct DailyBonusQuestData {
    std::string Id;          // used in saved keys
    std::string Title;       // the key of a text
    AssetRef<Picture> Logo;  // a sponsor's; may be empty
    std::vector<DailyBonusDailyMilestoneData> Milestones;
};

struct DailyBonusConfig {
    bool IsEnabled = false;
    std::vector<AssetRef<DailyBonusQuestData>> Quests;  // they come in turn
    float SecondsToCloseAfterClaim = 0;
    int NotificationHour = 0;  // local time
};

// On the entity of the chest's popup.
struct DailyBonusPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyBonusPopup"};
    const DailyBonusQuestData* Quest = nullptr;
    const DailyBonusDailyMilestoneData* Milestone = nullptr;
};
// The claimed reward has been shown.
struct DailyBonusRewardClaimAnimationEnd {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "DailyBonusRewardClaimAnimationEnd",
                                  .Events = {{On::Added, 51}},
                                  .Cleanup = {Ends::Entity, 97}};
};

struct DailyBonusWeek {
    const DailyBonusQuestData* Quest = nullptr;
    int Claimed = 0;  // cards
};

namespace DailyBonusService {

bool IsAvailable();  // it is switched on and unlocked
bool IsGiftReady();

// While a gift is ready, the week that it belongs to; otherwise the week of today's claim. A sponsor's week comes
// before the regular ones until it is completed.
std::optional<DailyBonusWeek> TryGetCurrentOrNextDailyBonusQuest();

// Saves and reports that the week's next card was taken. Call it together with the grant, so that both are in one save.
void MarkClaimed(const DailyBonusQuestData& quest);

void OpenPopup();

}  // namespace DailyBonusService

class DailyBonusFeature : public Feature {
public:
    DailyBonusFeature();
};

void CheckDailyGifts(const AssetFiles& assets, const std::string& sponsorshipFile, Problems& problems);

template <class F>
void Fields(F& f, DailyBonusDailyMilestoneData& m) {
    f("Type", m.Type);
    f("Reward", m.Reward);
}
template <class F>
void Fields(F& f, DailyBonusQuestData& q) {
    f("Id", q.Id);
    f("Title", q.Title);
    f("Logo", q.Logo);
    f("Milestones", q.Milestones);
}
template <class F>
void Fields(F& f, DailyBonusConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
    f("Quests", c.Quests);
    f("SecondsToCloseAfterClaim", c.SecondsToCloseAfterClaim);
    f("NotificationHour", c.NotificationHour).Remote();
}
