/*
 * Carries the Farm pass from one season to the next, asks it to start when enough has been found,
 * and shows it as a button, a banner and an intro popup. The stored season number ties the seasons
 * together: the clock and that number choose the season to create, an ended season is replaced by
 * the next number, and a clock that was set back can bring an earlier one back. Both replacements
 * destroy the old entity, so other code asks FarmPass() anew or listens for the destruction.
 * Components on the pass entity, such as the button blocker, carry state from the systems to the
 * views. The order in which the feature adds its systems matters.
 */
#include "game/liveops/farm_pass/farm_pass_feature.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/records/fields.h"
#include "base/text/text.h"
#include "ecs/reactive.h"
#include "engine/canvas/interface.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/flights/flying_records.h"
#include "game/liveops/battle_pass/battle_pass_feature.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_popups.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_saves.h"
#include "game/liveops/battle_pass/battle_pass_screens.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_widgets.h"
#include "game/liveops/farm_pass/farm_pass_config.h"
#include "game/liveops/farm_pass/map_tokens.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/menus/ui_slots.h"

using namespace BattlePassService;
using namespace TrovaraBattlePassService;

namespace {

const Logger logger{"BattlePass"};

// Counts from 1. The number becomes part of the pass id, such as FarmPass_2, under which the
// season's own progress is saved.
const Persistent<int> Season{"Game.Trovara.BattlePass.Season", 1};

// On the entity of the banner, which may have to wait for its turn.
struct BattlePassBannerText {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BattlePassBannerText"};
    // Held by value, because the banner may still be waiting when the entity that brought the
    // notification is gone.
    BattlePassCollectionNotification Value;
};

// --- seasons

// The latest season in whose dates the clock stands, else `latest`. An earlier one has ended early, because the clock
// was ahead for a moment, and goes on with all that was bought.
int SeasonByClock(int latest) {
    // The cast drops the fraction of a second, so that the clock compares with the dates in whole
    // seconds.
    const auto now = static_cast<std::int64_t>(UnixSeconds(The<Clock>().UtcNow()));
    // Walks down from the latest, so that of two seasons whose dates both contain now the later
    // one wins. If season 3 starts tomorrow and season 2 runs today, the answer for 3 is 2.
    for (int season = latest; season > 0; --season) {
        const auto dates = DatesOfBattlePass(IdOfSeason(Config<AuthoredFarmBattlePassConfig>(), season));
        // The end itself no longer belongs to the season: with an end of 1000, second 999 is
        // inside and second 1000 is not.
        if (dates && dates->Start <= now && now < dates->End) return season;
        // The latest season may lack dates because it has not started, so the search goes on past
        // it. An earlier season without dates ends the search.
        if (!dates && season != latest) break;
    }
    return latest;
}

BattlePassEntity CreateFarmPass() {
    // Bounds a damaged number, so that adding 1 for the next season stays far from the limit of
    // int.
    constexpr int MostSeasons = 1'000'000;
    const int stored = Season.GetAndStore(), latest = std::clamp(stored, 1, MostSeasons);
    if (latest != stored) logger.Warn("the stored season {} is out of range; {} is used", stored, latest);
    const int season = SeasonByClock(latest);
    // Saves a changed number, whether the clamp or the clock changed it. A stored 0 becomes 1, and
    // a return from season 3 to season 2 stores 2, from which the next search starts.
    if (season != stored) Season.Set(season);
    return CreateBattlePassEntity(Config<AuthoredFarmBattlePassConfig>(), season);
}

// The order counts. The old pass goes first, because both answer to the same event id and
// FarmPass() looks it up by that. The number is stored before CreateFarmPass, which reads it back.
// It is an upper bound: the clock may still choose an earlier season.
void ReplaceFarmPass(int latestSeason) {
    DestroyBattlePass(FarmPass());
    Season.Set(latestSeason);
    SetUpBattlePass(CreateFarmPass());
}

struct FarmBattlePassInitializeSystem {
    void Initialise() { CreateFarmPass(); }
};

// Stands before the engine, which has saved and reported the end in the frame before.
struct NextFarmPassSeasonSystem {
    // A pass that is inactive and has an end date may be over, but the filter alone does not
    // decide that; HasEnded does.
    static constexpr auto While = All<BattlePassPlayerEndDate>().None<BattlePassActive>();

    void Execute() {
        const BattlePassEntity pass = FarmPass();
        if (HasEnded(pass)) ReplaceFarmPass(pass.Get<BattlePassSeason>().Value + 1);
    }
};

// The tick also comes when the clock is set back.
struct ReturnToEarlierSeasonSystem : Reactive {
    ReturnToEarlierSeasonSystem()
        : Reactive(Added<DeviceTimeMinutes>(), [](GameEntity) {
              const int season = FarmPass().Get<BattlePassSeason>().Value;
              // The first season has no earlier one to return to. ReplaceFarmPass gets the present
              // number, and CreateFarmPass repeats the search from there. In season 2, with the
              // clock back inside the dates of season 1, the pass is built again as season 1.
              if (season > 1 && SeasonByClock(season) != season) ReplaceFarmPass(season);
          }) {}
};

// The constructor also registers a start condition that checks the finds. The reaction itself only
// marks a pass with a request to start.
struct TryStartBattlePassOnItemsCollectedSystem : Reactive {
    TryStartBattlePassOnItemsCollectedSystem() : Reactive(Added<Collected>(), IsNewFind, RequestStart) {
        AddBattlePassStartCondition({"StartBattlePassOnCollectedItemsCondition", [](BattlePassEntity pass) {
                                         return TokenRulesOf(pass) &&
                                                TotalFinds() >= ConfigOf(pass).BattlePassStartLevel;
                                     }});
    }

    static void RequestStart(std::span<const GameEntity>) {
        // The finds that woke the system are not looked at, since the total decides. Passes
        // without token rules give null and are passed over.
        for (const BattlePassEntity pass : GetAllBattlePasses()) {
            const ITrovaraBattlePassConfig* rules = TokenRulesOf(pass);
            if (rules && rules->StartOnCollectedItems && TotalFinds() >= rules->CollectedItemsUnlock)
                pass.Set<TryStartBattlePass>(true);
        }
    }
};

// --- the button and the banner

void UpdateButtonBlockers() {
    // The home screen opens before the map has gone.
    const GameModeData* mode = Game().Has<HomeVisit>() ? nullptr : GetCurrentMode();
    // Without a mode, at home or with no map, nothing is blocked. On a map the blocker is set just
    // for passes that do not support its mode, and is taken away again when the mode does.
    for (const BattlePassEntity pass : GetAllBattlePasses())
        pass.Set<BattlePassButtonBlocker>(mode && !IsBattlePassEnabledInMode(pass, *mode));
    // Comes last, because the slots ask IsFarmPassButtonShown, which reads the blockers set above.
    RefreshUiSlots();
}

struct HandleBattlePassButtonBlockerSystem : Reactive {
    HandleBattlePassButtonBlockerSystem()
        : Reactive(Added<MapDataRecord>() | Removed<MapDataRecord>() | Added<HomeVisit>() | Removed<HomeVisit>(),
                   Always, [](std::span<const GameEntity>) { UpdateButtonBlockers(); }) {}
};

struct ShowBattlePassButtonSystem : Reactive {
    ShowBattlePassButtonSystem()
        : Reactive(Added<BattlePassActive>() | Removed<BattlePassActive>() | Added<BattlePassLastChance>(),
                   [](std::span<const BattlePassEntity>) { UpdateButtonBlockers(); }) {}

    // The same button stands in the HUD of a map and on the home screen, under one rule for
    // showing it. The two home popups belong to the last chance: one hands over reached gifts, the
    // other offers more days.
    void Initialise() {
        AddToSlot(
            {.Slot = UiSlot::HudLeft, .Template = "FarmPassButton", .Order = 30, .IsShown = IsFarmPassButtonShown});
        AddToSlot(
            {.Slot = UiSlot::HomeButtons, .Template = "FarmPassButton", .Order = 10, .IsShown = IsFarmPassButtonShown});
        // Looks the pass up at each question instead of keeping the entity, which is destroyed
        // when the season is replaced.
        const auto isOver = [] { return FarmPass().Has<BattlePassLastChance>(); };
        AddHomePopup({.Template = "BattlePassReachedRewardsPopup",
                      .Kind = PopupKind::Result,
                      .IsDue = [isOver] { return isOver() && HasAnyAvailableRewards(FarmPass()); },
                      .Open = [] { GiveReachedRewards(FarmPass()); }});
        AddHomePopup({.Template = "FarmPassExtraDurationPopup",
                      .Kind = PopupKind::Offer,
                      .IsDue = [isOver] { return isOver() && CanShowExtraDurationOfferPopup(FarmPass()); },
                      .Open = [] { ShowExtraDurationPopup(FarmPass()); }});
    }
};

struct ForceHideBattlePassMainScreenSystem : Reactive {
    // The loader, which stands earlier, has taken the request by now.
    ForceHideBattlePassMainScreenSystem()
        : Reactive(Added<LoadMapRequest>(), Always, [](std::span<const GameEntity>) {
              The<BattlePassContext>().Set<BattlePassMainScreenForceHide>(true);
          }) {}
};

struct ShowBattlePassBannerSystem : Reactive {
    ShowBattlePassBannerSystem()
        : Reactive(Added<BattlePassCollectionNotification>(), [](GameEntity holder) {
              SlideInBanner("BattlePassNotificationBanner")
                  .Add(BattlePassBannerText{holder.Get<BattlePassCollectionNotification>()});
          }) {}
};

class BattlePassNotificationBanner : public UiView {
public:
    void Describe(Names& names) override { names("MessageText", MessageText)("BannerBorder", BannerBorder); }

private:
    void OnLinked() override {
        const auto* text = LinkedEntity().Find<BattlePassBannerText>();
        // Without the component the view keeps its empty texts.
        if (!text) return;
        MessageText = text->Value.Message;
        BannerBorder = ToText(text->Value.BannerColor);
    }

    Value<std::string> MessageText, BannerBorder;
};

// Its template names the pass with BattlePassId=. The view exists only while a season runs.
class BattlePassButton : public UiView {
public:
    void Describe(Names& names) override {
        names("HasBooster", HasBooster)("HasNotification", HasNotification)("IsNew", IsNew);
        names("TokenAmountText", TokenAmountText)("TokenIcon", TokenIcon)("Tooltip", Tooltip);
        names("OpenBattlePass", &BattlePassButton::OpenBattlePass);
    }

private:
    void OnLinked() override {
        // The template's attribute holds the event id without a season number, so the same
        // template serves each season.
        pass = GetBattlePassByEventId(The<Interface>().Attribute(TemplateName(), "BattlePassId"));
        Root().Show(bool(pass));
        // The parts and listeners below need a pass. Without one the button stays hidden and
        // subscribes to nothing.
        if (!pass) return;
        Listeners.On<SelfAdded<BattlePassDestroyed>>(pass,
                                                     [this] { Link(LinkedEntity()); });  // to the season in its place
        Part<BattlePassCountdownView>()->Setup(pass);
        Part<BattlePassTokensBoosterTag>()->Setup(pass);
        // Each of these events can change one of the flags that Refresh works out. A new condition
        // in Refresh needs its events here, or the button shows the old state.
        RefreshOn<Added<BattlePassRewardAvailable>, Removed<BattlePassRewardAvailable>, Added<BattlePassScreenSeen>,
                  Removed<BattlePassScreenSeen>, Added<BattlePassLastChance>, Added<BattlePassLastChanceSeen>,
                  Removed<BattlePassLastChanceSeen>, Added<BattlePassExtraDurationIapPurchased>,
                  Added<BattlePassTokensBooster>, Removed<BattlePassTokensBooster>>();
        Listeners.On<Added<FlyingAnimationComplete>>(LinkedEntity(), [this](GameEntity flown) {
            // A flight that ends here may have carried something else or belong to another pass,
            // and then the tooltip stays as it is.
            if (pass && HasValidConsumableTokenForGivenBattlePassId(flown, IdOf(pass))) OnTokenLanded();
        });
        // The events report changes only, so the state at the time of linking has to be read once.
        Refresh();
    }

    template <class... Events>
    void RefreshOn() {
        (Listeners.On<Events>(pass, [this] { Refresh(); }), ...);
    }

    void Refresh() {
        IsNew = !pass.Has<BattlePassScreenSeen>();
        HasBooster = pass.Has<BattlePassTokensBooster>();
        // Uses IsNew from above, so that line must run first. In the last chance the mark stays
        // until that has been seen. Before it, a new pass shows IsNew alone, and a pass already
        // seen shows the mark when a gift can be claimed.
        HasNotification = pass.Has<BattlePassLastChance>() ? !pass.Has<BattlePassLastChanceSeen>()
                                                           : !IsNew && HasAnyAvailableRewards(pass);
    }

    void OnTokenLanded() {
        Tweens& tweens = The<Tweens>();
        // Finishes the punch of the token before, so that two punches do not pull at the scale
        // when tokens land close together.
        punch.Complete();
        punch = tweens.Punch<WidgetScale>({WhileLinked, Root()}, {0.21f, 0.21f}, 0.75, 1, 1);

        TokenAmountText = GetTotalTokensAmount(pass);
        TokenIcon = ThemeOf(pass).TokensSpriteAsset.Key;
        Tooltip.Show();
        // Stops the earlier fade, which would otherwise hide the tooltip in the middle of the new
        // one. A full run takes 0.5 + 1 + 0.5 = 2 seconds, and a token that lands meanwhile starts
        // it again.
        tooltipFade.Kill();
        tooltipFade = tweens.Sequence(WhileLinked)
                          .Append(tweens.To<WidgetAlpha>({WhileLinked, Tooltip}, 1, 0.5))
                          .Interval(1)
                          .Append(tweens.To<WidgetAlpha>({WhileLinked, Tooltip}, 0, 0.5))
                          .OnDone([this] { Tooltip.Hide(); });
    }

    void OpenBattlePass() {
        // The last chance is asked for before the seen flag, because a season can reach it without
        // its screen ever having been opened. Reached gifts then come before the offer.
        if (!pass.Has<BattlePassActive>()) return;
        if (pass.Has<BattlePassLastChance>()) {
            HasAnyAvailableRewards(pass) ? GiveReachedRewards(pass) : ShowOfferPopup(pass);
        } else if (pass.Has<BattlePassScreenSeen>()) {
            ShowMainScreen(pass, "open_button");
        } else {
            ShowIntroPopup(pass);
        }
    }

    Value<bool> HasBooster{false}, HasNotification{false}, IsNew{false};
    Value<int> TokenAmountText{0};
    Value<std::string> TokenIcon;
    Widget Tooltip;
    BattlePassEntity pass;
    Tween punch, tooltipFade;
};

class TrovaraBattlePassIntroPopup : public BattlePassIntroPopup {
public:
    void Describe(Names& names) override {
        // Keeps the names of the base, since this override replaces its Describe.
        BattlePassIntroPopup::Describe(names);
        names("TokensPerDay", TokensPerDay)("TokensPerWorld", TokensPerWorld);
    }

private:
    void OnBound() override {
        const ITrovaraBattlePassConfig* rules = TokenRulesOf(pass);
        // A pass without token rules leaves both numbers at their defaults.
        if (!rules) return;
        TokensPerDay = rules->MaxSpawnedTokensPerDay;
        TokensPerWorld = rules->MaxSpawnedTokensPerWorldPerDay;
    }

    Value<int> TokensPerDay, TokensPerWorld;
};

}  // namespace

TrovaraBattlePassFeature::TrovaraBattlePassFeature() : Feature("TrovaraBattlePassFeature") {
    // Stands first, because systems below ask for FarmPass(). The two season systems come before
    // BattlePassFeature, and the button's system after it, so it sees a start or an end from the
    // same frame.
    Add<FarmBattlePassInitializeSystem>();
    Add<NextFarmPassSeasonSystem>();
    Add<ReturnToEarlierSeasonSystem>();
    Add<TryStartBattlePassOnItemsCollectedSystem>();
    Add<BattlePassMapTokensFeature>();
    Add<ShowBattlePassBannerSystem>();
    Add<HandleBattlePassButtonBlockerSystem>();
    Add<ForceHideBattlePassMainScreenSystem>();
    Add<BattlePassFeature>();
    Add<ShowBattlePassButtonSystem>();  // in the frame of the end, so that no button outlasts its season
}

// Searches by the event id from the config, which is the same in each season, and not by the id
// with a number that IdOf gives.
BattlePassEntity FarmPass() {
    return GetBattlePassByEventId(Config<AuthoredFarmBattlePassConfig>().BattlePassSettingsConfiguration.EventId);
}

bool IsFarmPassButtonShown() {
    const BattlePassEntity pass = FarmPass();
    return pass.Has<BattlePassActive>() && !pass.Has<BattlePassButtonBlocker>();
}

void RegisterFarmPassViews(Registry& registry) {
    // The name is that of the template in both AddToSlot calls of ShowBattlePassButtonSystem.
    registry.AddView<BattlePassButton>("FarmPassButton");
    registry.AddView<BattlePassNotificationBanner>();
    registry.AddView<TrovaraBattlePassIntroPopup>("FarmPassIntroPopup");
}
