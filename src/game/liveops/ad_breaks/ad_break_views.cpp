// The bar that fills towards the next ad break, the two popups before its ad, and the feature's registration.
#include <nlohmann/json.hpp>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/math/random.h"
#include "ecs/value_of.h"
#include "engine/tween/tween.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/ad_boards/ambro_ads_board_view.h"
#include "game/level/flow/map_popup.h"
#include "game/liveops/ad_breaks/ad_break_records.h"
#include "game/liveops/ad_breaks/ad_break_service.h"
#include "game/liveops/ad_breaks/register.h"
#include "game/map/events/event_in_play.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "services/ads/ad_network_on_desk.h"
#include "services/ads/ad_service.h"
#include "services/ads/manager/ad_manager.h"
#include "services/lifetime_value/lifetime_value.h"
#include "ui/texts/localization.h"

namespace {

// Shows the state of the ad breaks, which it takes from game records. The bar follows the progress
// and level records while it is linked, and the popups read the level or the current goals each
// time they open. Data runs one way, from records to bound values, and no view here writes a
// record. Both popups share one path: the first tap on the button asks for the interstitial, and
// the popup closes when that call has ended. The registration at the end gives the views, the
// printed state and the debug page the names by which scripts reach them.
class AdBreakProgressView : public UiView {
public:
    void Describe(Names& names) override {
        names("Level", Level)("NextLevel", NextLevel)("HasLevels", HasLevels)("Progress", Progress);
        names("HasLongLevel", HasLongLevel);
    }

private:
    void OnLinked() override {
        HasLevels = Game().Get<AdBreakDataRecord>().Value.UseLevels;
        // Set directly, so a newly linked bar starts at the current progress. Only later changes
        // are animated.
        Progress = Game().Get<AdBreakProgress>().Value;
        UpdateLevel();
        Listeners.On<Added<AdBreakLevel>>(Game(), [this] { UpdateLevel(); });
        Listeners.On<Added<AdBreakProgress>>(Game(), [this] { UpdateAdBreakProgress(); });
    }

    void UpdateLevel() {
        Level = Game().Get<AdBreakLevel>().Value;
        NextLevel = *Level + 1;
        // At level 99 this is still false, although NextLevel already shows 100.
        HasLongLevel = *Level >= 100;
    }

    // The fill starts from the value on screen and not from the last target, so a change in
    // mid-run goes on from there without a jump.
    void UpdateAdBreakProgress() {
        const float seconds = Game().Get<AdBreakDataRecord>().Value.ProgressBarDuration;
        // A progress of 1.4 becomes exactly 1, which also lets it pass the check for the shine
        // below.
        const float target = std::clamp(Game().Get<AdBreakProgress>().Value, 0.0f, 1.0f);
        // The old run has to end first, or two tweens would write Progress in turn.
        fill.Kill();
        fill = The<Tweens>()
                   .Each(WhileLinked, *Progress, target, seconds, [this](float value) { Progress = value; })
                   .Curve([](float way) { return way; });
        // The shine waits for the end of the run, so it plays on a bar that looks full.
        if (target >= 1) fill.OnDone([this] { PlayAnimation("Shine"); });
    }

    Value<int> Level, NextLevel;
    Value<bool> HasLevels, HasLongLevel;
    Value<float> Progress;
    Tween fill;
};

// Its button shows the interstitial, and the popup closes whatever came of that.
class AdBreakPopupView : public MapPopup {
public:
    void Describe(Names& names) override { names("Continue", &AdBreakPopupView::OnContinueButtonClicked); }

protected:
    // The pointers are kept and the text is not copied, so pass string literals or text that
    // outlives the view.
    AdBreakPopupView(const char* flowName, const char* adLocation) : flowName(flowName), adLocation(adLocation) {}

    // Reset at each opening, so that a view that is opened again accepts its button again. An
    // override has to call this.
    void OnOpened() override { hasContinued = false; }

private:
    void OnContinueButtonClicked() {
        // The exchange sets the flag and returns its old value, so a second tap while the ad is on
        // its way does nothing.
        if (!std::exchange(hasContinued, true)) ShowAdAndClose(WhileLinked).Forget();
    }

    // The tap is tracked before the ad is asked for, so it counts even if no ad shows. The popup
    // stays open until the call returns.
    Task<> ShowAdAndClose(Scope& scope) {
        TrackTrovaraPopupFlow(flowName, "continue");
        co_await The<AdService>().ShowInterstitial(scope, GetAdCallParameters("AdBreak", adLocation));
        Close();
    }

    const char* const flowName;
    const char* const adLocation;
    bool hasContinued = false;
};

class AdBreakAmazingPopupView : public AdBreakPopupView {
public:
    AdBreakAmazingPopupView() : AdBreakPopupView("ad_break_amazing", "amazing_popup") {}

    void Describe(Names& names) override {
        // Without the base call the Continue button would have no handler.
        AdBreakPopupView::Describe(names);
        names("Title", Title)("Picture", Picture)("Message", Message);
    }

private:
    void OnOpened() override {
        // Each word is used twice, as the end of a title key and of a picture name. A new word
        // needs both, as in AdBreak.Title.party and break-party.
        constexpr std::string_view Praises[] = {"applause", "party", "medal"};
        AdBreakPopupView::OnOpened();
        const std::string_view praise = The<RandomServices>().Game.Element(Praises);
        Title = fmt::format("@AdBreak.Title.{}", praise);
        Picture = fmt::format("break-{}", praise);
        Message = ChooseMessage();
    }

    // A classic mode with nothing to count goes straight to the default message and never tries
    // the event texts. Without a current mode, the event branch is still tried.
    static std::string ChooseMessage() {
        const GameModeData* mode = GetCurrentMode();
        if (mode && IsModeOrEquivalent(mode->Type, GameMode::Classic)) {
            const bool hasLockedAreas =
                Game().Group(UnlockedAreaMatcher).Count() < Game().Group(PlayableAreaMatcher).Count();
            // With all areas open, this counts what is left on the map. With 3 of 4 open and a
            // next area to unlock, it counts what the current goal still needs. With locked areas
            // but no next one it is 0, which leads to the default message.
            const int itemsLeft = !hasLockedAreas ? ItemsLeftToFind() : NextAreaToUnlock() ? CurrentGoal().Left() : 0;
            if (itemsLeft > 0) {
                return Localized("Trovara.AdBreak.XItemsLeftArea",
                                 {{"itemsLeft", ToText(itemsLeft)}, {"zone", Localized("Trovara.AdBreak.Map")}});
            }
        } else if (ShouldUseOptimizations() && EventInPlay()) {
            const char* const key = IsOnLastLevelOfEvent() ? "AdBreak.EventLastStage" : "AdBreak.EventNotLastStage";
            return FormatText(Localized(key), {std::int64_t{ItemsLeftToFind()}});
        }
        // This returns a key with a leading @, while the branches above return finished text.
        return "@AdBreak.DefaultMessage";
    }

    Value<std::string> Title, Picture, Message;
};

class AdBreakLevelUpPopupView : public AdBreakPopupView {
public:
    AdBreakLevelUpPopupView() : AdBreakPopupView("ad_break_level", "level_up_popup") {}

    void Describe(Names& names) override {
        AdBreakPopupView::Describe(names);
        names("Level", Level);
    }

private:
    void OnOpened() override {
        AdBreakPopupView::OnOpened();
        // Read once per opening, so a level that changes while the popup is open is not shown.
        Level = Game().Get<AdBreakLevel>().Value;
    }

    Value<int> Level;
};

// Without the ad services this is an empty object, so the output stays valid JSON. The missing LTV
// service alone only gives an adLtv of 0.
std::string PrintAds() {
    const AdService* ads = Maybe<AdService>();
    const TBAdvertisementManager* manager = Maybe<TBAdvertisementManager>();
    if (!ads || !manager) return "{}";
    const AdNetworkOnDesk& network = The<AdNetworkOnDesk>();
    const nlohmann::ordered_json printed = {{"disabled", ads->AdsDisabled()},
                                            {"interstitials", ads->TotalInterstitials()},
                                            {"rewardedVideos", ads->TotalRewardedVideos()},
                                            {"interstitialReady", manager->HasLoaded(AdFormat::Interstitial)},
                                            {"videoReady", manager->HasLoaded(AdFormat::Rewarded)},
                                            {"showing", network.Showing()},
                                            {"banner", network.IsBannerVisible()},
                                            {"board", IsAmbroBoardVisible()},
                                            {"adLtv", Maybe<LtvService>() ? The<LtvService>().AdLtv() : 0},
                                            {"break",
                                             {{"seconds", ValueOf<NextAdBreakDelay>()},
                                              {"items", ValueOf<NextAdBreakRemainingCollectCount>()},
                                              {"level", ValueOf<AdBreakLevel>()},
                                              {"progress", ValueOf<AdBreakProgress>()}}}};
    return printed.dump();
}

DebugPage AdBreakCheats() {
    // Being forced, this break opens its popup without a loaded ad and without waiting for a calm
    // moment.
    const auto force = [] { AdBreakService::ShowAdBreakWhileStoppingGame("cheat", true); };
    return {"Ads", {{.Name = "Force ad break", .Run = force, .ClosesPanel = true}}};
}

}  // namespace

void RegisterAdBreaks(Registry& registry) {
    registry.AddAsset<AdBreakData>("ad-breaks");
    registry.AddView<AdBreakProgressView>();
    registry.AddView<AdBreakAmazingPopupView>("AdBreakAmazingPopup");
    registry.AddView<AdBreakLevelUpPopupView>("AdBreakLevelUpPopup");
    // Scripts read the printed values under this name, for example ads.break.items.
    registry.AddPrint("ads", PrintAds);
    registry.AddDebugPage(AdBreakCheats);
}
