/*
 * Hands out one gift a day from weeks of cards and keeps the player's place in them. What is saved
 * is a count of claimed cards per week, the day and kind of the last claim, and the id of the
 * regular week. TryGetCurrentOrNextDailyBonusQuest turns that into the week to show, with a
 * sponsor's week ahead of the regular ones. MarkClaimed moves the place on and sets the next
 * reminder.
 */
#include "game/liveops/daily_bonus/daily_bonus.h"

#include <algorithm>

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/device/notification_service.h"
#include "base/core/log.h"
#include "engine/device/notifications.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_service.h"
#include "game/model/config/daily_config.h"
#include "game/model/menus/page_rules.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/worlds/sponsorship.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"DailyBonus"};

const Persistent<int> LastClaimDay{"Game.Trovara.DailyBonus.LastClaimDay"};
// Keeps the sponsor's week on show for the rest of the day on which one of its cards was claimed,
// even if that was its last card.
const Persistent<bool> WasLastClaimSponsored{"Game.Trovara.DailyBonus.LastClaimSponsored"};
// An id and not an index, so the place survives a new order of the list. Sponsored claims leave it
// alone.
const Persistent<std::string> RegularQuestId{"Game.Trovara.DailyBonus.Quest"};
const Persistent<int> ClaimedCards{"Game.Trovara.DailyBonus.{0}.Claimed"};  // the week's id

constexpr int NotificationId = 7100;

const std::vector<AssetRef<DailyBonusQuestData>>& Quests() { return Config<DailyBonusConfig>().Quests; }

// The saved count is clamped, since the week may have fewer cards by now: 7 claimed in a week of 5
// reads as 5, which is completed.
DailyBonusWeek WeekOf(const DailyBonusQuestData& quest) {
    return {&quest, std::clamp(ClaimedCards[quest.Id].Get(), 0, static_cast<int>(quest.Milestones.size()))};
}
bool IsCompleted(const DailyBonusWeek& week) { return week.Claimed == std::ssize(week.Quest->Milestones); }

const DailyBonusQuestData* SponsorQuest() {
    const std::string* key = SponsorshipService::GetActiveDailyBonusQuestData();
    return key ? Assets<DailyBonusQuestData>().Find(*key) : nullptr;
}

std::size_t RegularQuestIndex() {
    const std::string id = RegularQuestId.Get();
    const auto found = std::ranges::find_if(Quests(), [&](const auto& quest) { return quest->Id == id; });
    if (found != Quests().end()) return static_cast<std::size_t>(found - Quests().begin());
    // An empty id is normal before the first regular claim and stays silent. An unknown one is
    // deleted, so that the warning is not repeated at the next call.
    if (!id.empty()) {
        logger.Warn("there is no gift week '{}', so the first one follows", id);
        RegularQuestId.Delete();
    }
    return 0;
}

void ScheduleNotification() {
    const auto hour = std::chrono::hours(Config<DailyBonusConfig>().NotificationHour);
    // Midnight today plus a day and the hour, less the time now: at 21:00 with hour 18 the wait is
    // 21 hours. Adding the wait to the UTC time keeps the hour a local one.
    const TimeSpan wait = DeviceDay() + std::chrono::days(1) + hour - DeviceTime();
    The<Notifications>().Schedule(
        NotificationService::CreateNotification("daily_bonus", {.Id = NotificationId,
                                                                .Title = "Trovara",
                                                                .Body = Localized("DailyBonus.Reminder"),
                                                                .ShouldAutoCancel = true,
                                                                .DeliveryTime = DeviceTimeUtc() + wait}));
}

// The popup opens by itself once a day. If the player closes it, the gift waits on the Daily page.
class OfferDailyBonusSystem : public Reactive {
public:
    OfferDailyBonusSystem() : Reactive(Added<CurrentDay>(), [](GameEntity) { RefreshUiSlots(); }) {}

    void Initialise() {
        AddHomePopup(
            {.Template = "DailyBonusPopup",
             .IsDue = [this] { return offeredOnDay != CurrentDayNumber() && DailyBonusService::IsGiftReady(); },
             .Open = [this] { Offer(); }});
    }

private:
    void Offer() {
        offeredOnDay = CurrentDayNumber();
        DailyBonusService::OpenPopup();
    }

    // Not saved: after a restart, a gift that is still unclaimed is offered again.
    int offeredOnDay = 0;
};

Faults FaultsOf(const DailyBonusQuestData& quest) {
    Faults faults;
    if (quest.Id.empty() || quest.Milestones.empty()) faults.emplace_back("needs an Id and Milestones");
    for (const DailyBonusDailyMilestoneData& card : quest.Milestones) {
        CheckRewardLines(card.Reward.Rewards, faults);
        if (card.Type == DailyBonusMilestoneType::Chest) {
            if (!card.Reward.ChestDisplayData) faults.emplace_back("a chest has no ChestDisplayData");
        } else if (card.Reward.Rewards.size() > 1) {
            faults.emplace_back("a sticker shows only one line; make it a Chest");
        }
    }
    return faults;
}

}  // namespace

namespace DailyBonusService {

bool IsAvailable() {
    // An empty list counts as unavailable. Without that, the modulo in
    // TryGetCurrentOrNextDailyBonusQuest would divide by zero.
    return Config<DailyBonusConfig>().IsEnabled && !Quests().empty() &&
           !LockedUntilWorlds(Config<DailyConfig>().DailyUnlockMapsCountRequirement);
}

bool IsGiftReady() { return IsAvailable() && LastClaimDay.Get() != CurrentDayNumber(); }

std::optional<DailyBonusWeek> TryGetCurrentOrNextDailyBonusQuest() {
    if (!IsAvailable()) return std::nullopt;
    const bool isReady = IsGiftReady();
    if (const DailyBonusQuestData* sponsored = SponsorQuest()) {
        const DailyBonusWeek week = WeekOf(*sponsored);
        if (isReady ? !IsCompleted(week) : WasLastClaimSponsored.Get()) return week;
    }
    const std::size_t index = RegularQuestIndex();
    const DailyBonusWeek week = WeekOf(*Quests()[index]);
    if (!isReady || !IsCompleted(week)) return week;
    // Wraps round: with 3 weeks and index 2 completed, (2 + 1) % 3 gives 0, the first week. Its
    // count is given as 0, since the saved one may still be full from the last round.
    return DailyBonusWeek{Quests()[(index + 1) % Quests().size()].Get(), 0};
}

void MarkClaimed(const DailyBonusQuestData& quest) {
    const DailyBonusWeek week = WeekOf(quest);
    // The count is also the index of the next card: 2 claimed means card 2, saved and reported as
    // 3. A completed week starts again at card 0 and saves 1. The count must be read before Set
    // changes it.
    const int card = IsCompleted(week) ? 0 : week.Claimed;
    const bool isSponsored = &quest == SponsorQuest();
    ClaimedCards[quest.Id].Set(card + 1);
    LastClaimDay.Set(CurrentDayNumber());
    WasLastClaimSponsored.Set(isSponsored);
    if (!isSponsored) RegularQuestId.Set(quest.Id);

    const bool isChest = quest.Milestones[card].Type == DailyBonusMilestoneType::Chest;
    TrackTrovaraDailyBonusClaimedEvent(isChest ? "chest_calendar" : "sticker", card + 1,
                                       CurrentMap() ? CurrentMap()->Id : "");
    ScheduleNotification();
    RefreshUiSlots();
}

void OpenPopup() { CreateGamePopup("DailyBonusPopup"); }

}  // namespace DailyBonusService

DailyBonusFeature::DailyBonusFeature() : Feature("DailyBonusFeature") { Add<OfferDailyBonusSystem>(); }

void CheckDailyGifts(const AssetFiles& assets, const std::string& sponsorshipFile, Problems& problems) {
    CheckEach(assets, problems, FaultsOf);
    for (const std::string& key : Config<SponsorshipConfig>().SponsorshipQuestData) {
        // In play, such a key makes SponsorQuest return null and a regular week is shown with no
        // message, so it is reported here.
        if (!Assets<DailyBonusQuestData>().Find(key)) ReportFaults(sponsorshipFile, key, {"is no gift week"}, problems);
    }
}
