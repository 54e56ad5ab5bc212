// The popups around the leagues, and the small views that show the race elsewhere.
#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/math/random.h"
#include "base/text/utf8.h"
#include "ecs/value_of.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "game/economy/widgets/chest_view.h"
#include "game/economy/widgets/tooltip_product_rewards_view.h"
#include "game/level/flow/confetti.h"
#include "game/level/hud/timers.h"
#include "game/liveops/hunt_race/generators.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "game/liveops/hunt_race/rank_view.h"
#include "game/liveops/hunt_race/register.h"
#include "game/map/device_time/device_time.h"
#include "game/modes/profile/player_profile.h"
#include "game/modes/profile/profile_cards.h"
#include "ui/modals/tap_to_hurry.h"
#include "ui/sound/sounds.h"
#include "ui/texts/durations.h"
#include "ui/texts/localization.h"

namespace {

using namespace HuntRaceLeaderboardService;
using namespace LeaderboardService;

// Gives a key marked with "@" and not the translated text itself. LeaderboardLeagueRankUpPopupView
// calls Localized instead, because it needs the real letters to cut the name.
std::string CapitalNameOf(LeaderboardLeagueType league) { return "@" + NameKey(league) + ".Capitals"; }

// --- the leagues overview

class LeaderboardLeagueElementView : public View {
public:
    void Describe(Names& names) override {
        names("Cup", Cup)("League", League)("TextColor", TextColor)("IsLocked", IsLocked)("HasGift", HasGift);
        names("IsCurrent", IsCurrent)("Shines", Shines)("ShowRewards", &LeaderboardLeagueElementView::ShowRewards);
    }

    // Leagues compare by their enum numbers. For a player in Inspector (2), Officer and Detective
    // show neither lock nor gift, Inspector is current, and Sergeant, Chief and Sheriff are locked
    // with a gift. The league is kept so that ShowRewards can look up its rewards at the time of
    // the tap.
    void Initialize(const LeaderboardLeagueSpesification& shown, LeaderboardLeagueType playerLeague) {
        league = shown.LeagueType;
        Cup = shown.CupSprite.Key;
        League = CapitalNameOf(league);
        // Blended with the theme's ink, the colour can be read on light and on dark cards.
        const Color ink = The<Interface>().CurrentTheme().ColorOf("ink");
        // The blend goes 45% of the way to the ink: a channel of 1.0 against an ink of 0.0 becomes
        // 0.55.
        TextColor = ToText(Lerp(shown.LeaguePreviewTextColor, ink, 0.45f));
        IsLocked = playerLeague < league;
        HasGift = playerLeague < league;
        IsCurrent = playerLeague == league;
        Shines = false;
    }

    // The lock stays visible for the first 0.6 seconds of the animation. HasGift and IsCurrent
    // keep the values from Initialize, so the row still counts as not current after the climb.
    void Unlock() {
        PlayAnimation("Unlock");
        Later(Life, 0.6, [this] { IsLocked = false; });
    }

    void ActivateShine() { Shines = true; }

private:
    void ShowRewards(const Act& act) {
        // The scale is reset first, so that a second tap during the punch doesn't start from a
        // widget that is still enlarged.
        act.Widget.SetScale(1);
        The<Tweens>().Punch<WidgetScale>(act.Widget, {0.25f, 0.25f}, 0.15);
        ShowRewardTip(act.Widget, RowsOf(GetLeagueAttributes(league).GetRewards()));
    }

    LeaderboardLeagueType league = {};
    Value<std::string> Cup, League, TextColor;
    Value<bool> IsLocked, HasGift, IsCurrent, Shines;
};

// Has two modes, chosen by LeagueUpStep on the popup's entity. Without it the player browses the
// leagues and closes the popup; with it the popup plays the climb to the next league and closes by
// itself.
class LeaderboardLeaguesPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("Percentage", Percentage)("CanContinue", CanContinue)("PlayerPointer", pointer)("ProgressBar", bar);
        names("Scroller", scroller);
    }

    // A player who hasn't chosen an avatar is led on to the profile popup. CanContinue is still
    // false when MoveUp calls this at the end of the climb, so the profile doesn't interrupt the
    // league-up popups.
    void Close() override {
        ModalStageView::Close();
        if (CanContinue && !PlayerProfileUserDataService::HasSelectedAvatarOnFirstSession())
            ShowLeaderboardProfilePopup();
    }

private:
    static constexpr float RowPitch = 172, BarWidth = 24;  // as in the template
    static constexpr double LeagueUpDuration = 1;

    void OnLinked() override {
        const LeaderboardLeagueType current = CurrentLeague();
        // Points to the row that MoveUp will unlock. In the last league NextLeague returns the
        // same league, so this is then the player's own row.
        LeaderboardLeagueElementView* next = nullptr;
        for (const EnumValue& value : ValuesOf<LeaderboardLeagueType>()) {
            const auto league = static_cast<LeaderboardLeagueType>(value.Number);
            auto& row = OwnCanvas().Make<LeaderboardLeagueElementView>("LeaderboardLeagueElementView",
                                                                       Find("LeagueElementHolder"));
            row.Initialize(GetLeagueSpecification(league), current);
            // Rows are made from the lowest number to the highest and each is put in front of the
            // earlier ones. Sheriff, made last, ends on top, which matches PointAt, where a higher
            // number means a greater shift.
            row.Root().MoveTo(0);  // the best league is at the top
            if (league == NextLeague(current)) next = &row;
        }
        // The climb begins at the current league and ends one row higher, so it relies on the
        // player's league not having been moved yet when the popup is linked.
        PointAt(static_cast<float>(current));
        ScrollToPointer(WhileLinked).Forget();
        ShowPercentage();
        ShowProfile();
        Listeners.On<Added<PlayerProfileRecord>>(Game(), [this] { ShowProfile(); });
        Listeners.On<Added<LeaderboardCloseActivePanels>>(Game(), [this] { Close(); });
        Listeners.On<Added<DeviceTimeMinutes>>(Game(), [this] {
            // Calls the base class's Close directly, to skip the profile popup that this class's
            // Close may open. A running climb is left to finish, since CanContinue is false during
            // it.
            if (CanContinue && IsEnd()) ModalStageView::Close();  // the result of the week comes first
        });
        CanContinue = !LinkedEntity().Has<LeagueUpStep>();
        if (!CanContinue) MoveUp(WhileLinked, static_cast<float>(current), next).Forget();
    }

    void ShowProfile() { Part<PlayerProfileUIViewBase>()->Setup(PlayerProfileService::OwnProfile(), false); }

    // Takes a fraction too, so a tween can pass between rows. For league 2 the shift is 2 * 172 =
    // 344 and the bar is 24 + 344 = 368 long; for league 0 the bar is a square of 24.
    void PointAt(float league) {
        pointer.SetShift({0, league * RowPitch});
        bar.SetSize({BarWidth, BarWidth + league * RowPitch});
    }

    // On a low screen not all leagues are visible at once.
    Task<> ScrollToPointer(Scope&) {
        co_await NextFrame();  // where it lies is known once the popup has been laid out
        scroller.SetScroll(scroller.ScrollFor(pointer));
    }

    // The figure stays the same for as long as it fits the league.
    void ShowPercentage() {
        const auto [min, max] = GetLeagueAttributes(CurrentLeague()).MinMaxPlayerPercentage;
        const int stored = ValueOf<LeaderboardPlayerPercentage>();
        // The minimum belongs to the range and the maximum doesn't, as in the draw below. With a
        // range of 10 to 20, a stored 10 or 19 stays and 20 is drawn again. The record's default,
        // the largest int, lies outside such a range, so the first visit draws a figure. After a
        // league-up the old figure survives only if it also fits the new range.
        if (stored < min || stored >= max)
            Game().Replace(LeaderboardPlayerPercentage{The<RandomServices>().Game.Int(min, max)});
        Percentage = ValueOf<LeaderboardPlayerPercentage>();
    }

    // Unless hurried, this takes 0.25 + 1 + 1.5 = 2.75 seconds. The tween isn't awaited itself;
    // the wait of the same length after it lets the pointer arrive before the row unlocks. The
    // last wait must outlast the 0.6 seconds that Unlock needs to take the lock away.
    Task<> MoveUp(Scope& scope, float from, LeaderboardLeagueElementView* next) {
        const TapToHurry hurry;
        co_await Seconds(0.25);
        The<Tweens>().Each(scope, from, from + 1, LeagueUpDuration, [this](float league) { PointAt(league); });
        co_await Seconds(LeagueUpDuration);
        next->Unlock();
        next->ActivateShine();
        CreateGameAudio("star");
        co_await Seconds(1.5);
        Close();
    }

    Value<int> Percentage;
    Value<bool> CanContinue;
    Widget pointer, bar, scroller;
};

// --- the league-up and the end of the week

// The first letters of a text in UTF-8.
std::string LeadingPart(const std::string& text, float share) {
    // The share is taken of the bytes and then extended to the end of the letter it falls in, so
    // no letter is cut in half. For a 3-byte text that begins with a 2-byte letter, a share of 0.4
    // gives 1 byte, which grows to 2. A share of 0 gives an empty text and 1 the whole. The share
    // must not be negative.
    auto length = static_cast<std::size_t>(share * static_cast<float>(text.size()));
    while (length < text.size() && ContinuesLetter(text[length])) ++length;
    return text.substr(0, length);
}

// Its chest only presents the rewards, which were paid when the league-up zone was reached.
class LeaderboardLeagueRankUpPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("PrevCup", PrevCup)("NextCup", NextCup)("League", League)("RibbonImg", ribbon);
        names("HasChest", HasChest)("CanContinue", CanContinue)("IsChestOpen", IsChestOpen);
    }

    // The continue button first opens the chest.
    void Close() override {
        // Presses are ignored until Celebrate has finished.
        if (!CanContinue) return;
        if (IsChestOpen) return ModalStageView::Close();
        // Blocks further presses while the chest opens; otherwise a second one would open it
        // again. The callback sets IsChestOpen before the button works again, so the next press
        // closes the popup.
        CanContinue = false;
        Part<ChestView>()->Open([this] {
            ThrowConfetti();
            IsChestOpen = true;
            CanContinue = true;
        });
    }

private:
    static constexpr double AnimationDuration = 1, TransitionAnimationDuration = 1;

    void OnLinked() override {
        const auto* step = LinkedEntity().Find<LeagueUpStep>();
        // The step names the league being left, so the cups are right whatever the player's
        // current league is by now. Without a step, the current league is taken as the one being
        // left.
        const LeaderboardLeagueType from = step ? step->From : CurrentLeague();
        const LeaderboardLeagueSpesification& previous = GetLeagueSpecification(from);
        const LeaderboardLeagueSpesification& next = GetLeagueSpecification(NextLeague(from));
        PrevCup = previous.CupSprite.Key;
        NextCup = next.CupSprite.Key;
        League = Localized(NameKey(previous.LeagueType));
        ribbon.SetTint(previous.RibbonColor);
        HasChest = false;
        CanContinue = false;
        IsChestOpen = false;
        // The chest is filled here but stays hidden until Celebrate sets HasChest. It holds the
        // rewards of the league being entered, not of the one being left.
        Part<ChestView>()->Setup(RowsOf(GetLeagueAttributes(next.LeagueType).GetRewards()),
                                 *Config<LeaderboardConfig>().ChestDisplayData);
        Celebrate(WhileLinked, next).Forget();
    }

    // The template's animation swaps the cups meanwhile.
    Task<> Celebrate(Scope& scope, LeaderboardLeagueSpesification next) {
        // Unless hurried, it takes 0.25 + 1.25 + 1.75 + 1 + 1 = 5.25 seconds until the button
        // works. The specification is a parameter by value, so the coroutine keeps its own copy
        // across the waits.
        const TapToHurry hurry;
        co_await Seconds(0.25);
        CreateGameAudio("league-up");
        ThrowConfetti();
        co_await Seconds(AnimationDuration + 0.25);
        ThrowConfetti();
        The<Tweens>().To<WidgetTint>(ribbon, next.RibbonColor, TransitionAnimationDuration);
        const std::string name = Localized(NameKey(next.LeagueType));
        // The new name is spelled out while the ribbon changes colour; halfway, a name of 10 bytes
        // shows its first 5. Both take 1 second, so the wait of 1.75 leaves 0.75 to read the whole
        // name before the cups go.
        The<Tweens>().Each(scope, 0.0f, 1.0f, TransitionAnimationDuration,
                           [this, name](float share) { League = LeadingPart(name, share); });
        co_await Seconds(1.75);
        PlayAnimation("HideCups");
        co_await Seconds(TransitionAnimationDuration);
        HasChest = true;
        PlayAnimation("ShowChest");
        co_await Seconds(TransitionAnimationDuration);
        CanContinue = true;
    }

    Value<std::string> PrevCup, NextCup, League;
    Value<bool> HasChest, CanContinue, IsChestOpen;
    Widget ribbon;
};

// Shows the league reached in the week that has ended. The new week starts on closing and not on
// opening, so the cup read in OnLinked is still that of the old week.
class LeaderboardLeagueWeekEndPopupView : public ModalStageView {
public:
    void Describe(Names& names) override { names("Cup", Cup)("League", League)("RibbonColor", RibbonColor); }

    void Close() override {
        ModalStageView::Close();
        if (!IsEnd()) return;  // the new week has begun already, or the clock was set back
        // Must come before the leagues overview, which closes itself at the next minute's tick for
        // as long as IsEnd holds.
        StartNewWeeklyHuntRace();
        ShowLeaderboardLeaguesPopup();
    }

private:
    void OnLinked() override {
        const LeaderboardLeagueSpesification& league = GetLeagueSpecification(CurrentLeague());
        Cup = league.CupSprite.Key;
        League = CapitalNameOf(league.LeagueType);
        RibbonColor = ToText(league.RibbonColor);
    }

    Value<std::string> Cup, League, RibbonColor;
};

// --- widgets

// The class of both buttons: the one on the map and the one at home. Their slots decide when they are shown.
class LeaderboardEntryButtonView : public UiView {
public:
    void Describe(Names& names) override {
        names("Cup", Cup)("BadgeColor", BadgeColor)("Finds", Finds);
        // The result of the last week comes first, and then leads to the leagues.
        names("OpenLeagues", [] { IsEnd() ? ShowLeaderboardEndOfWeek() : ShowLeaderboardLeaguesPopup(); });
    }

private:
    void OnLinked() override {
        Listeners.On<Added<LeaderboardTotalCollectedAmount>>(Game(), [this] { Refresh(); });
        Listeners.On<Added<LeaderboardCurrentLeague>>(Game(), [this] { Refresh(); });
        // The listeners report later changes, so the first values have to be read here.
        Refresh();
    }

    void Refresh() {
        const LeaderboardLeagueSpesification& league = GetLeagueSpecification(CurrentLeague());
        Cup = league.CupSprite.Key;
        BadgeColor = ToText(league.RibbonColor);
        Finds = ValueOf<LeaderboardTotalCollectedAmount>();
    }

    Value<std::string> Cup, BadgeColor;
    Value<int> Finds;
};

// Starts on linking and again each time it is enabled, each time from the remaining time computed
// afresh. Enabling can come before linking; then there is no entity yet and OnLinked does the
// start.
class HuntRaceLeaderboardCountdownView : public UiView {
    void OnLinked() override { Start(); }
    void OnEnabled() override {
        if (LinkedEntity()) Start();
    }

    void Start() {
        const TimeSpan left = GetRemainingTimeForWeeklyLeaderboard();
        CountdownTimerView& timer = *Part<CountdownTimerView>();
        timer.Format.Days.Shown = DigitDisplayType::ShowIfAboveZero;
        timer.Format.MaxTimeUnitsDisplayed = 2;
        timer.Setup(left);
        // Part of a second is dropped: 90.9 seconds left start the countdown at 90.
        timer.StartCountdown(static_cast<int>(std::chrono::floor<std::chrono::seconds>(left).count()));
    }
};

// Fills the template's own children in the order of the configuration. Leagues beyond the number
// of children are left out, and surplus children keep their pictures. It asks whether the feature
// is enabled, not whether it is unlocked, so it also shows before the unlock.
class HuntRaceLeaderboardLeaguePreviewsView : public UiView {
    void OnLinked() override {
        Root().Show(IsFeatureEnabled());
        for (int index = 0;
             const LeaderboardLeagueSpesification& league : Config<LeaderboardConfig>().LeagueSpecifications) {
            if (index < Root().ChildCount()) Root().Child(index++).SetPicture(league.CupSprite.Key);
        }
    }
};

// Reads the remaining time anew each second instead of counting down, so a changed clock or a new
// week shows within about a second. The loop goes on after zero, which lets IsOver become false
// again.
class LeaderboardTimer : public UiView {
public:
    void Describe(Names& names) override { names("Timer", Timer)("IsOver", IsOver); }

private:
    void OnLinked() override { Count(WhileLinked).Forget(); }

    Task<> Count(Scope&) {
        for (;;) {
            const TimeSpan left = GetRemainingTimeForWeeklyLeaderboard();
            IsOver = left <= TimeSpan{};
            Timer = DurationText(left, DurationFormat::LeagueWeek);
            co_await Seconds(1);
        }
    }

    Value<std::string> Timer;
    Value<bool> IsOver;
};

// --- popups that no rule of the hunt race opens

// Asks for a name and proposes one, on a board with the player at rank 997.
class LeaderboardIntroPopupView : public ModalStageView {
public:
    void Describe(Names& names) override { names("Name", Name)("StoreName", &LeaderboardIntroPopupView::StoreName); }

    // Name starts with the proposal, so closing without typing stores the proposed name.
    void Close() override {
        StoreName();
        ModalStageView::Close();
    }

private:
    void OnLinked() override {
        // GetPlayerIndex(7) is (7 - 1) / 2 = 3, which puts the player in the middle, with three
        // rows above and three below.
        constexpr int OwnRank = 997, RowCount = 7;
        Name = Config<LeaderboardNameGenerator>().GetName(The<RandomServices>().Game);
        for (const int rank : GetRanks(OwnRank, RowCount)) {
            const PlayerProfile profile = rank == OwnRank
                                              ? PlayerProfileService::OwnProfile()
                                              : PlayerProfileService::GetRandomFakePlayerProfile(0.25f, 0.5f);
            OwnCanvas().Make<StandingsRow>("StandingsRow", Find("Players")).Show(profile, rank != OwnRank, rank, "");
        }
    }

    void StoreName() { Game().Replace(LeaderboardPlayerName{*Name}); }

    Value<std::string> Name;
};

class LeaderboardRewardIconView : public View {
public:
    void Describe(Names& names) override { names("Icon", Icon)("Amount", Amount)("Name", Name)("IsSkin", IsSkin); }

    // Currency shows a coin and its amount, such as "x50". None stands for a skin, whose Id is the
    // picture. Any other type, such as Puzzle, shows a gift without amount or name. IsSkin is set
    // first because the icon and the name read it.
    void Setup(const LeaderboardReward& reward) {
        const bool isCurrency = reward.RewardType == LeaderboardRewardType::Currency;
        IsSkin = reward.RewardType == LeaderboardRewardType::None;
        Icon = isCurrency ? "coin" : *IsSkin ? reward.Id : "gift";
        Amount = isCurrency ? fmt::format("x{}", reward.Amount) : "";
        Name = isCurrency ? "@Currency.Name" : *IsSkin ? "@BattlePass.Avatar.Name" : "";
        PlayAnimation();
    }

private:
    Value<std::string> Icon, Amount, Name;
    Value<bool> IsSkin{false};
};

// Presents the next league's coins and moves the player there. It records the claim, but pays nothing.
class LeaderboardRewardPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("CanContinue", CanContinue); }

    void Close() override {
        Game().Set<LeaderboardCloseActivePanels>(true);
        // The result may be absent, as when OnLinked closes the popup before SetupRewards has run.
        Game().RemoveIfPresent<LeaderboardRewardResult>();
        ModalStageView::Close();
    }

private:
    void OnLinked() override {
        constexpr double AnimationSeconds = 1.7;  // the length of the rewards' animation
        if (!IsFeatureEnabledAndUnlocked()) return Close();
        // Must run before the loop, which reads the LeaderboardRewardResult stored by it.
        SetupRewards();
        for (const LeaderboardReward& reward : Game().Get<LeaderboardRewardResult>().Value) {
            OwnCanvas().Make<LeaderboardRewardIconView>("LeaderboardRewardIconView", Find("Rewards")).Setup(reward);
        }
        // Reports the league that is being left, so it has to come before AfterAnimation moves the
        // player on.
        TrackLeaderboardLeagueUp();
        CanContinue = false;
        Later(WhileLinked, AnimationSeconds, [this] { AfterAnimation(); });
    }

    void SetupRewards() {
        const LeaderboardLeagueType next = NextLeague(CurrentLeague());
        const int coins = GetLeagueAttributes(next).CoinRewardAmount;
        const std::string location = "leaderboard_" + LowerCase(NameOf(CurrentLeague()));
        if (coins > 0) Game().Replace(LeaderboardRewardTracking{"leaderboard", location, location, "specific"});
        LeaderboardWeeklyClaimStatus status = Game().Get<LeaderboardWeeklyClaimStatus>();
        // Coins add up over the claims: 50 and then 100 give 150. With 0 coins the tracking record
        // is skipped, but the claim is still recorded and the icon reads "x0".
        status.ClaimedRewards.CoinAmount += coins;
        status.LastClaimedLeagueReward = static_cast<int>(next);
        Game().Replace(status);
        Game().Replace(LeaderboardRewardResult{{{LeaderboardRewardType::Currency, "", coins}}});
    }

    void AfterAnimation() {
        MoveToNextLeague();
        Later(WhileLinked, 0.2, [this] {
            CanContinue = true;
            PlayAnimation("ShowContinue");
        });
    }

    Value<bool> CanContinue;
};

}  // namespace

void AddLeagueViews(Registry& registry) {
    registry.AddView<LeaderboardRankElementView>();
    registry.AddView<LeaderboardRankupPopupView>();
    registry.AddView<LeaderboardLeagueElementView>();
    registry.AddView<LeaderboardLeaguesPopupView>();
    registry.AddView<PlayerProfileUIViewBase>("LeaguePlayerPointer");
    registry.AddView<LeaderboardLeagueRankUpPopupView>();
    registry.AddView<LeaderboardLeagueWeekEndPopupView>();
    registry.AddView<LeaderboardEntryButtonView>();
    // The same class under a second name, so that both buttons share one behaviour.
    registry.AddView<LeaderboardEntryButtonView>("HuntRaceLeaderboardInGameButton");
    registry.AddView<HuntRaceLeaderboardCountdownView>();
    registry.AddView<HuntRaceLeaderboardLeaguePreviewsView>();
    registry.AddView<LeaderboardTimer>();
    registry.AddView<LeaderboardIntroPopupView>();
    registry.AddView<LeaderboardRewardIconView>();
    registry.AddView<LeaderboardRewardPopup>();
}
