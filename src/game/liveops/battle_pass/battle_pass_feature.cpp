/*
 * Runs the passes: sets up their entities, turns received tokens into levels, follows their dates,
 * and keeps notifications and intro popups in step. Tokens arrive as TokensReceived records, which
 * are multiplied by the booster, summed into one grant for a pass, spent on levels, reported and
 * finally marked for destruction. The systems communicate only through components on entities, so
 * the order in which the features add them decides whether a request is finished within one frame.
 * Set-up has its own fixed order too: rewards, stored state, booster, season, then saving.
 */
#include "game/liveops/battle_pass/battle_pass_feature.h"

#include <algorithm>
#include <utility>

#include "app/debug/debug_page.h"
#include "app/device/notification_service.h"
#include "ecs/reactive.h"
#include "ecs/value_of.h"
#include "engine/device/notifications.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_products.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_saves.h"
#include "game/liveops/battle_pass/battle_pass_screens.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_tracking.h"
#include "game/map/device_time/device_time.h"
#include "level_loop/level_records.h"
#include "ui/modals/modal_service.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

using namespace BattlePassService;

namespace {

using Entities = std::span<const BattlePassEntity>;

// --- setting up

void CreateRewards(BattlePassEntity pass) {
    // Makes two reward entities for a level entry, one on each track, tied to the pass by its id.
    // They keep pointers into the configuration, which therefore has to outlive them. Both choices
    // are dereferenced, so a track with nothing to give needs an empty reward and not an unset
    // one.
    const std::string id = IdOf(pass);
    for (int index = 0;
         const auto& level : ConfigOf(pass).BattlePassSettingsConfiguration.BattlePassInstanceLevelConfigurations) {
        const auto create = [&](BattlePassRewardTrackType track, const IBattlePassRewardConfiguration& reward) {
            The<BattlePassContext>().Create(BattlePassId{id}, BattlePassRewardLevel{index}, BattlePassType{track},
                                            BattlePassRewardDataRecord{&reward});
        };
        create(BattlePassRewardTrackType::Free, *level.FreeBattlePassRewardConfiguration);
        create(BattlePassRewardTrackType::Premium, *level.PremiumBattlePassRewardConfiguration);
        ++index;
    }
}

void ResumeSeason(BattlePassEntity pass) {
    // Without an end date the pass has not been started, so there is nothing to resume.
    if (!pass.Has<BattlePassPlayerEndDate>()) return;
    // A season that has ended goes on if the clock had been ahead.
    if (!pass.Has<BattlePassActiveLastSession>() && SecondsUntilEndDate(pass) <= 0) return;
    MendEndDate(pass);
    // Setting the flag also wakes BattlePassNotificationsSystem, which is how a resumed season
    // gets to cancel reminders that have become pointless.
    pass.Set<BattlePassActive>(true);
}

struct BattlePassInitializeSystem {
    void Initialise() {
        CreateView("BattlePassTokenPopup", OnCanvas{CanvasType::Game});
        for (const BattlePassEntity pass : GetAllBattlePasses()) SetUpBattlePass(pass);
    }
};

// --- tokens and levels

// Calls `use` once for each pass that the records name, in the order of their first record.
template <class Record, class Use>
void SumByPass(Entities records, int Record::* amount, Use use) {
    // A vector with a linear search keeps the order of first appearance, which a map would lose.
    // Records of 5 for A, 3 for B and 2 for A give A 7, then B 3.
    std::vector<std::pair<BattlePassEntity, int>> sums;
    for (const BattlePassEntity record : records) {
        const BattlePassEntity pass = GetBattlePassById(IdOf(record));
        // A record whose id matches no pass is skipped, so its tokens are not counted anywhere.
        if (!pass) continue;
        auto sum = std::ranges::find(sums, pass, &std::pair<BattlePassEntity, int>::first);
        if (sum == sums.end()) sum = sums.insert(sum, {pass, 0});
        sum->second += record.Get<Record>().*amount;
    }
    for (const auto& [pass, sum] : sums) use(pass, sum);
}

// Multiplies the amount inside the record itself, so the later systems that read it, for the grant
// and for tracking, see the boosted number. With a multiplier of 2, a record of 50 becomes 100;
// without a booster the factor is 1. It has to run before the sums are taken.
struct BattlePassApplyBoosterToTokensReceivedSystem : Reactive {
    BattlePassApplyBoosterToTokensReceivedSystem()
        : Reactive(Added<TokensReceived>(), [](BattlePassEntity record) {
              record.Get<TokensReceived>().ReceivedTokens *= BoosterMultiplierOf(GetBattlePassById(IdOf(record)));
          }) {}
};

// Makes one grant for a pass out of the records collected together, so that several sources in a
// frame lead to a single award. The grant is a new entity, which BattlePassLevelUpSystem picks up
// further down the list.
struct BattlePassUpdateTokensAmountSystem : Reactive {
    BattlePassUpdateTokensAmountSystem()
        : Reactive(Added<TokensReceived>(), [](Entities records) {
              SumByPass(records, &TokensReceived::ReceivedTokens,
                        [](BattlePassEntity pass, int sum) { AddBattlePassTokens(std::string(IdOf(pass)), sum); });
          }) {}
};

struct BattlePassLevelUpSystem : Reactive {
    BattlePassLevelUpSystem()
        : Reactive(Added<BattlePassGrantTokens>(),
                   [](Entities requests) { SumByPass(requests, &BattlePassGrantTokens::Value, Award); }) {}

    // Spends the tokens level by level and notes the steps. With costs 10, 20 and 30, level 0 and
    // 5 tokens held, a total of 30 makes 35: level 0 takes 10, level 1 takes 20, and 5 remain at
    // level 2. The steps then fill from 5 to 10, from 0 to 20 and from 0 to 5.
    static void Award(BattlePassEntity pass, int total) {
        // A finished pass gets no award entity at all, and neither does a sum below 1.
        if (total < 1 || IsLastLevelUnlocked(pass)) return;
        const int levelCount = LevelCountOf(pass);
        int level = LevelOf(pass);
        // Only the first step starts from the earlier amount; later ones start from 0, because the
        // bar is empty after a level-up.
        int start = pass.Get<BattlePassPreviousTokenAmount>().Value;
        int amount = pass.Get<BattlePassTokenAmount>().Value + total;
        std::vector<BattlePassTokenAwardLevelStep> steps;
        for (; level < levelCount && amount >= LevelUpCostOf(pass, level); ++level) {
            const int cost = LevelUpCostOf(pass, level);
            // The pass still carries its old level here, so the level reached has to be handed
            // over as an argument.
            TrackRewardStageOnNewLevelUnlock(pass, level, false);
            steps.push_back({start, cost, level, levelCount, level + 1});
            start = 0;
            amount -= cost;
        }
        if (level < levelCount) {
            // The last step has equal levels before and after, which marks it as a partial fill.
            // It is added even when nothing is left over.
            steps.push_back({start, amount, level, levelCount, level});
        } else {
            amount = 0;  // tokens beyond the last level are dropped
        }

        The<BattlePassContext>().Create(BattlePassId{IdOf(pass)}, BattlePassTokensAwarded{std::move(steps), total});
        pass.Replace(BattlePassTokenAmount{amount});
        // Both amounts end up equal, so the next award starts its first step where this one
        // stopped.
        pass.Replace(BattlePassPreviousTokenAmount{amount});
        // Replaced only on a real change, so that the systems listening for BattlePassLevel do not
        // unlock rewards or go through notifications for nothing.
        if (level != LevelOf(pass)) pass.Replace(BattlePassLevel{level});
    }
};

// Stands after the level-up, because the event reports the level that the tokens have led to.
struct BattlePassCurrencyReceivedSystem : Reactive {
    BattlePassCurrencyReceivedSystem()
        : Reactive(Added<TokensReceived>(), [](BattlePassEntity record) {
              const TokensReceived& received = record.Get<TokensReceived>();
              const BattlePassEntity pass = GetBattlePassById(IdOf(record));
              if (pass) TrackBattlePassTokensReceived(pass, received.Source, received.ReceivedTokens);
          }) {}
};

// Marks the record and leaves the removal to others. It must stay behind the systems that still
// read TokensReceived.
struct BattlePassCleanupTokensReceivedSystem : Reactive {
    BattlePassCleanupTokensReceivedSystem()
        : Reactive(Added<TokensReceived>(), [](BattlePassEntity record) { record.Set<BattlePassDestroyed>(true); }) {}
};

// Free rewards follow the level alone. Premium rewards wait for the golden ticket while it is on
// sale; without that feature they unlock along with the free ones.
struct BattlePassRewardAvailableSystem : Reactive {
    BattlePassRewardAvailableSystem()
        : Reactive(Added<BattlePassLevel>(), [](BattlePassEntity pass) {
              UnlockFreeRewardsTrack(pass);
              if (IsGoldenTicketPurchased(pass) || !IsGoldenTicketFeatureEnabled(pass)) UnlockPremiumRewardsTrack(pass);
          }) {}
};

struct BattlePassRewardTutorialSystem : Reactive {
    BattlePassRewardTutorialSystem()
        : Reactive(Added<BattlePassRewardAvailable>() | Removed<BattlePassRewardAvailable>(), Update) {}

    // Points the tutorial at an available reward of the first level entry, on either track, and
    // takes the mark away once the reward is no longer available, for instance after a claim. It
    // listens for both changes for that reason.
    static void Update(BattlePassEntity reward) {
        constexpr float DelayOnFirstVisit = 1.6f;  // the track scrolls first
        // A removal may be reported for an entity that no longer exists.
        if (!reward) return;
        if (!reward.Has<BattlePassRewardAvailable>()) return reward.Set<BattlePassTutorialTarget>(false);
        const BattlePassEntity pass = GetBattlePassFromRewardEntity(reward);
        if (!pass || LevelIndexOf(reward) != 0 || !ThemeOf(pass).TutorialEnabled) return;
        // The delay goes on before the mark, so that it is already there for whoever reacts to the
        // mark.
        if (!pass.Has<BattlePassScreenSeen>()) reward.Replace(BattlePassTutorialTargetDelay{DelayOnFirstVisit});
        reward.Set<BattlePassTutorialTarget>(true);
    }
};

// --- time

struct BattlePassTokensBoosterCountdownSystem : Reactive {
    BattlePassTokensBoosterCountdownSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) {
              for (const BattlePassEntity pass : GetAllBattlePasses()) {
                  if (pass.Has<BattlePassTokensBoosterPurchaseDate>()) FollowBoosterDate(pass);
              }
          }) {}
};

struct BattlePassCountdownSystem : Reactive {
    BattlePassCountdownSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) {
              for (const BattlePassEntity pass : GetAllActiveBattlePasses()) {
                  // While the pause flag is set, the dates are not looked at, so a paused pass
                  // cannot end through this system.
                  if (!pass.Has<BattlePassCountdownPaused>()) FollowDates(pass);
              }
          }) {}
};

struct BattlePassTryStartSystem : Reactive {
    BattlePassTryStartSystem() : Reactive(Added<TryStartBattlePass, BattlePass>(), TryStart) {}
};

// More time makes a kept purchase useful too.
struct BattlePassKeptPurchasesSystem : Reactive {
    BattlePassKeptPurchasesSystem()
        : Reactive(Added<BattlePassFirstActivation>() | Added<BattlePassExtraDurationIapPurchased>(),
                   GrantKeptPurchases) {}
};

// --- notifications

using Hours = std::chrono::duration<double, std::ratio<3600>>;

// Most remind the player of gifts that can still be reached, those of the last chance also of gifts to buy.
bool IsStillTrue(BattlePassEntity pass, const BattlePassNotifications& record) {
    if (!record.CancelIfPlayerPurchasesInApp) return true;
    return HasLockedRewards(pass) && (record.IsRelatedToTheLastChance || !IsLastLevelUnlocked(pass));
}

// Works out the delay from now, either directly from the record or backwards from the end. With 24
// hours until the end and a delivery time of 3, it is 21 hours; a last chance of 2 hours makes it
// 23 for a record related to that. `secondsUntilEnd` matters only for the backward case.
void Schedule(BattlePassEntity pass, const BattlePassNotifications& record, double secondsUntilEnd) {
    if (!IsStillTrue(pass, record)) return;
    const IBattlePassConfig& config = ConfigOf(pass);
    if (record.IsRelatedToTheLastChance && !config.LastChanceEnabled) return;
    Hours delay{record.DeliveryTimeInHours};
    if (record.TimeIsCalculatedBySubtractingToTheEndDate) {
        const int lastChance = record.IsRelatedToTheLastChance ? config.LastChanceDurationSeconds : 0;
        delay = std::chrono::duration<double>(secondsUntilEnd + lastChance) - delay;
        // The moment has already passed, so a late reminder is dropped instead of being shown at
        // once.
        if (delay <= Hours{}) return;
    }
    The<Notifications>().Schedule(NotificationService::CreateNotification(
        IdOf(pass) + "_" + record.TrackingID,
        {.Id = record.ID,
         .Title = Localized(record.TitleKey),
         .Body = Localized(record.BodyKey),
         .DeliveryTime = The<Clock>().UtcNow() + std::chrono::round<TimeSpan>(delay)}));
}

struct BattlePassNotificationsSystem : Reactive {
    BattlePassNotificationsSystem() : Reactive(Added<BattlePassActive>(), OnActivated) {}

    // Runs on a fresh start and on a resumed season alike. Scheduling is limited to the first
    // activation, while the limit is checked both times: with a limit of 24, a player back 30
    // hours after the start loses the notification, and one back after 10 hours keeps it.
    static void OnActivated(BattlePassEntity pass) {
        const BattlePassThemeConfiguration& theme = ThemeOf(pass);
        if (!theme.NotificationsEnabled) return;
        const std::chrono::seconds start(ValueOf<BattlePassPlayerStartDate>(pass));
        const Hours elapsed = The<Clock>().UtcNow() - DateTime(start);
        for (const BattlePassNotifications& record : theme.NotificationsList) {
            // The full duration stands for the time until the end, as the season has only just
            // begun.
            if (pass.Has<BattlePassFirstActivation>()) Schedule(pass, record, ConfigOf(pass).DurationSeconds);
            const float limit = record.CancelIfPlayerOpensAppInHours;
            if (limit > 0 && elapsed.count() > limit) The<Notifications>().Cancel(record.ID);
        }
    }
};

// More days move the end, and with it the notifications that are timed by it.
struct BattlePassNotificationsFollowEndSystem : Reactive {
    BattlePassNotificationsFollowEndSystem()
        : Reactive(Added<BattlePassExtraDurationIapPurchased>(), [](BattlePassEntity pass) {
              const BattlePassThemeConfiguration& theme = ThemeOf(pass);
              if (!theme.NotificationsEnabled) return;
              for (const BattlePassNotifications& record : theme.NotificationsList) {
                  // Records counted from the start are left alone, since an extension does not
                  // move the start.
                  if (record.TimeIsCalculatedBySubtractingToTheEndDate)
                      Schedule(pass, record, SecondsUntilEndDate(pass));
              }
          }) {}
};

// Listens for the level as well as for purchases, because reaching the last level also makes an
// ordinary reminder untrue.
struct BattlePassNotificationsCancelOnIAPBuySystem : Reactive {
    BattlePassNotificationsCancelOnIAPBuySystem()
        : Reactive(Added<BattlePassGetAllRewardsIapPurchased>() | Added<BattlePassGoldenTicketIapPurchased>() |
                       Added<BattlePassLevel>(),
                   [](BattlePassEntity pass) {
                       for (const BattlePassNotifications& record : ThemeOf(pass).NotificationsList) {
                           if (!IsStillTrue(pass, record)) The<Notifications>().Cancel(record.ID);
                       }
                   }) {}
};

// --- the level module

int CompletedLevelCount() { return ValueOf<CompletedLevels>(); }

// Only requests a start; BattlePassTryStartSystem takes it from there. The constructor also
// registers a start condition, so a game that does not add this system does not get that threshold
// either.
struct TryStartBattlePassOnCompletedLevelsSystem : Reactive {
    TryStartBattlePassOnCompletedLevelsSystem()
        : Reactive(Added<CompletedLevels>(), [](GameEntity) {
              for (const BattlePassEntity pass : GetAllBattlePasses()) {
                  if (ConfigOf(pass).StartOnCompletedLevels) pass.Set<TryStartBattlePass>(true);
              }
          }) {
        AddBattlePassStartCondition({"StartBattlePassOnCurrentLevelCondition", [](BattlePassEntity pass) {
                                         // The threshold names the level about to be played: with
                                         // a start level of 5, 4 completed levels are enough. The
                                         // default of 0 lets a pass through at once.
                                         return CompletedLevelCount() >= ConfigOf(pass).BattlePassStartLevel - 1;
                                     }});
    }
};

struct BattlePassSetIntroPopupShowLevelSystem : Reactive {
    BattlePassSetIntroPopupShowLevelSystem()
        : Reactive(Added<BattlePass, BattlePassConfig>(), [](BattlePassEntity pass) {
              const IBattlePassConfig& config = ConfigOf(pass);
              if (pass.Has<BattlePassScreenSeen>() || !Game().Has<CompletedLevels>() || !config.StartOnCompletedLevels)
                  return;
              // The level about to be played plus the offset, but not before the start level. With
              // 7 completed and an offset of 2 this is 10; a start level of 15 would make it 15.
              const int afterOffset = CompletedLevelCount() + 1 + config.BattlePassIntroPopupShowLevelOffset;
              pass.Replace(BattlePassIntroPopupShowLevel{std::max(config.BattlePassStartLevel, afterOffset)});
          }) {}
};

struct BattlePassIntroPopupShowOnLevelStart : Reactive {
    BattlePassIntroPopupShowOnLevelStart() : Reactive(Added<StartLevel>(), ShowDueIntros) {}

    static void ShowDueIntros(std::span<const GameEntity>) {
        // An open modal puts the intros off until the next level start. The show level stays on
        // the pass, so none is lost.
        if (The<ModalService>().HasAnyModalUi()) return;
        for (const BattlePassEntity pass : GetAllActiveBattlePasses()) {
            const auto* showLevel = pass.Find<BattlePassIntroPopupShowLevel>();
            if (!showLevel || pass.Has<BattlePassScreenSeen>() || CompletedLevelCount() + 1 < showLevel->Value)
                continue;
            if (ThemeOf(pass).ShowIntroPopupOnFirstActive) ShowIntroPopup(pass);
            // Removed even if the theme shows no intro, so the question is settled once for this
            // pass.
            pass.Remove<BattlePassIntroPopupShowLevel>();
        }
    }
};

}  // namespace

void SetUpBattlePass(BattlePassEntity pass) {
    CreateRewards(pass);
    RestoreBattlePass(pass);  // all of it, because the end of a run asks for the purchases
    // The multiplier is rebuilt from the purchase date, so a booster bought in an earlier session
    // goes on only for the time it has left.
    if (pass.Has<BattlePassTokensBoosterPurchaseDate>()) FollowBoosterDate(pass);
    ResumeSeason(pass);
    SaveActivity(pass);  // not earlier: the store may be saved before the systems first run
}

// A request that is made early in a frame runs through the whole list in that frame.
BattlePassFeature::BattlePassFeature() : Feature("BattlePassFeature") {
    Add<BattlePassInitializeSystem>();
    // Has to come before the next system, which reads the amounts that this one multiplies.
    Add<BattlePassApplyBoosterToTokensReceivedSystem>();
    Add<BattlePassUpdateTokensAmountSystem>();
    Add<BattlePassTokensBoosterCountdownSystem>();
    Add<BattlePassLevelUpSystem>();
    Add<BattlePassCountdownSystem>();
    Add<BattlePassTryStartSystem>();
    Add<BattlePassKeptPurchasesSystem>();
    // Stands after the level-up so that a level gained in this frame unlocks its rewards in the
    // same frame.
    Add<BattlePassRewardAvailableSystem>();
    Add<BattlePassRewardTutorialSystem>();
    Add<BattlePassNotificationsSystem>();
    Add<BattlePassNotificationsFollowEndSystem>();
    Add<BattlePassNotificationsCancelOnIAPBuySystem>();
    Add<BattlePassCurrencyReceivedSystem>();
    Add<BattlePassCleanupTokensReceivedSystem>();
    Add<BattlePassUserDataFeature>();
}

BattlePassLevelFeature::BattlePassLevelFeature() : Feature("BattlePassLevelFeature") {
    Add<TryStartBattlePassOnCompletedLevelsSystem>();
    Add<BattlePassSetIntroPopupShowLevelSystem>();
    Add<BattlePassIntroPopupShowOnLevelStart>();
}

// The actions keep a copy of the id, not the entity, and look the pass up when used. Setting the
// amount bypasses the award: 50 tokens at a cost of 10 raise no level until the next grant,
// whereas the two adding buttons go through the level-up system.
DebugPage BattlePassCheats(BattlePassEntity pass) {
    const std::string id = IdOf(pass);
    return {
        "BattlePass." + id,
        {
            {.Name = id + " Tokens Amount",
             .Value = {[id] { return GetBattlePassTokenAmount(id); },
                       [id](int amount) { SetBattlePassTokenAmount(id, amount); }}},
            {.Name = id + " Level",
             .Value = {[id] { return GetBattlePassLevel(id); }, [id](int level) { SetBattlePassLevel(id, level); }}},
            {.Name = "Add100BattlePassTokens", .Run = [id] { AddBattlePassTokens(id, 100); }},
            {.Name = "Add10BattlePassTokens", .Run = [id] { AddBattlePassTokens(id, 10); }},
            {.Name = "ResetBattlePassTokens", .Run = [id] { ResetBattlePassTokens(id); }},
            {.Name = "SetBattlePassCountdownTo5Seconds", .Run = [id] { SetBattlePassCooldown(id, 5); }},
        }};
}
