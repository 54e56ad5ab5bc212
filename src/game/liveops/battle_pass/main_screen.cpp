/*
 * Shows the reward track of a pass: a row for each level with a free and a premium tile, the
 * progress, the offers and the booster panel. BuildRows creates the rows once the pass is bound
 * and again after a rebuild, and Refresh then rewrites their state from the pass's records
 * whenever a listener reports a change. A tap travels from the tile through the callback given by
 * BuildRows to Claim, which collects the reward, plays a video first or explains why it can't be
 * had. Nothing is updated by the claim itself: the changed reward state comes back through the
 * listeners. Scrolls run in a scope of their own, so that a newer one can end them.
 */
#include "game/liveops/battle_pass/main_screen.h"

#include <algorithm>

#include "app/startup/registry.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/picture.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_screens.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_widgets.h"
#include "services/ads/ad_service.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

using namespace BattlePassService;

namespace {

// Used for gifts that don't name a content template of their own.
constexpr std::string_view DefaultContentTemplate = "BattlePassRewardContentView";

// The picture of a gift, and its amount or name.
class BattlePassRewardContentView : public View {
public:
    void Describe(Names& names) override {
        names("Icon", Icon)("RewardLabel", RewardLabel)("HasBackground", HasBackground);
    }

    void Refresh(const InitializeBattlePassRewardData& data) {
        Icon = data.Sprite;
        // A gift with a count shows its quantity, such as "×3", and one without shows its name.
        RewardLabel = data.HideRewardLabel     ? ""
                      : data.CountText.empty() ? data.NameText
                                               : fmt::format("×{}", data.Quantity);
        HasBackground = data.BackgroundDisplayMode == RewardBackgroundDisplayMode::Show;
    }

private:
    Value<std::string> Icon, RewardLabel;
    Value<bool> HasBackground{false};
};

// The tile of one reward.
class BattlePassRewardButtonView : public View {
public:
    void Describe(Names& names) override {
        names("Look", Look)("IsClaimable", IsClaimable)("IsClaimed", IsClaimed)("HasLock", HasLock)("HasAd", HasAd);
        names("HasFinger", HasFinger)("Content", Content)("Claim", &BattlePassRewardButtonView::Claim);
    }

    // Binds the tile to its reward. An empty reward only hides the tile and leaves `reward` null,
    // which turns Refresh and Claim into no-ops. The listeners are added without ending earlier
    // ones, so a tile is set up once, right after its row is made.
    void Setup(BattlePassEntity shown, std::function<void(BattlePassEntity, Widget)> tapped) {
        Root().Show(!IsEmptyReward(shown));
        if (IsEmptyReward(shown)) return;
        reward = shown;
        onTapped = std::move(tapped);
        listeners.On<SelfAdded<BattlePassTutorialTarget>>(reward, [this] { RefreshFinger(); });
        listeners.On<SelfRemoved<BattlePassTutorialTarget>>(reward, [this] { RefreshFinger(); });
        RefreshFinger();
    }

    void Refresh() {
        if (!reward) return;
        const bool isPremium = IsPremiumReward(reward);
        const BattlePassEntity pass = GetBattlePassFromRewardEntity(reward);
        IsClaimable = HasState(reward, RewardState::Claimable);
        IsClaimed = IsRewardClaimed(reward);
        // The order matters: a claimed or claimable premium reward shows that state, and gold is
        // left for the premium ones that can't be taken yet.
        Look = IsClaimed ? "done" : IsClaimable ? "now" : isPremium ? "gold" : "plain";
        const bool isGolden = isPremium && IsGoldenTicketFeatureEnabled(pass);
        // A free tile never shows a lock. With the golden ticket feature the lock stands for the
        // missing ticket and goes away with the purchase, even if the level isn't reached; without
        // the feature it stays until the reward is no longer locked.
        HasLock = HasState(reward, RewardState::Locked) && (isGolden ? !IsGoldenTicketPurchased(pass) : isPremium);
        // This is the same condition under which Claim asks for a video, so the two must change
        // together.
        HasAd = IsClaimable && isPremium && !IsGoldenTicketPurchased(pass);
        ShowContent(GetInitializeRewardData(reward));
    }

private:
    // Keeps the content view while the template stays the same, and replaces it when the gift asks
    // for another one.
    void ShowContent(const InitializeBattlePassRewardData& data) {
        if (!data.RewardData) return;
        const AssetRef<View>& custom = data.RewardData->CustomContentViewTemplate;
        const std::string_view wanted = custom ? std::string_view(custom.Key) : DefaultContentTemplate;
        if (content && content->TemplateName() != wanted) {
            content->Root().Hide();
            // The member is cleared in the same step as the old view is ended, so it doesn't point
            // to a dead view.
            OwnCanvas().End(*std::exchange(content, nullptr));
        }
        if (!content) content = &OwnCanvas().Make<BattlePassRewardContentView>(wanted, Content);
        content->Refresh(data);
    }

    // Starts from no finger each time, so it can be called both when the tutorial target is set
    // and when it is removed.
    void RefreshFinger() {
        HasFinger = false;
        fingerDelay.Kill();
        // The finger points at free rewards only.
        if (IsPremiumReward(reward) || !reward.Has<BattlePassTutorialTarget>()) return;
        float seconds = 0;
        if (const auto* delay = reward.Find<BattlePassTutorialTargetDelay>()) {
            seconds = delay->Value;
            // The delay is used up by the first tile that reads it. When the screen is rebuilt,
            // the finger comes back without waiting again.
            reward.Remove<BattlePassTutorialTargetDelay>();
        }
        // Even without a delay the finger goes through the timer, with 0 seconds, so killing
        // `fingerDelay` is enough to cancel it.
        fingerDelay = The<Tweens>().After(Life, seconds, [this] { HasFinger = true; });
    }

    void Claim() {
        if (reward) onTapped(reward, Root());
    }

    Value<std::string> Look{"plain"};
    Value<bool> IsClaimable{false}, IsClaimed{false}, HasLock{false}, HasAd{false}, HasFinger{false};
    Widget Content;

    BattlePassEntity reward;  // null for an empty one
    std::function<void(BattlePassEntity, Widget)> onTapped;
    // Owned by the canvas, which also ends it; null until the first gift with data is shown.
    BattlePassRewardContentView* content = nullptr;
    Tween fingerDelay;
    Subscriptions listeners;
};

}  // namespace

// One level: its disc, its tokens, the line that leads to it, and its two tiles.
class BattlePassRewardsRowView : public View {
public:
    void Describe(Names& names) override {
        names("DisplayedLevel", DisplayedLevel)("Disc", Disc)("LevelInk", LevelInk)("AmountLabel", AmountLabel);
        names("IsLocked", IsLocked)("HasLineBelow", HasLineBelow)("HasFree", HasFree)("HasPremium", HasPremium);
        names("FilledProgression", FilledProgression);
    }

    void Setup(BattlePassEntity free, BattlePassEntity premium,
               const std::function<void(BattlePassEntity, Widget)>& tapped) {
        freeReward = free;
        premiumReward = premium;
        // Levels are shown from 1, while the index of a reward starts at 0. Refresh compares this
        // number with LevelOf directly.
        DisplayedLevel = LevelIndexOf(free) + 1;
        // The first level has no row beneath it to be joined to.
        HasLineBelow = LevelIndexOf(free) > 0;
        HasFree = !IsEmptyReward(free);
        HasPremium = !IsEmptyReward(premium);
        Tile(BattlePassRewardTrackType::Free).Setup(free, tapped);
        Tile(BattlePassRewardTrackType::Premium).Setup(premium, tapped);
    }

    // With the pass at level 3, rows 1 to 3 are unlocked, row 4 is the next one and rows from 5 on
    // are later ones. The disc, the ink and the line follow from these three cases.
    void Refresh(BattlePassEntity pass) {
        const int level = LevelOf(pass);
        const bool isNext = DisplayedLevel == level + 1;
        IsLocked = level < DisplayedLevel;
        Disc = !IsLocked ? "step-past" : isNext ? "step-next" : "step-later";
        LevelInk = !IsLocked ? "white" : isNext ? "inkDeep" : "offInk";
        // The line is full below a reached level, empty below a later one, and partly filled below
        // the next one: at half the tokens it is 130 of 260 long.
        FilledProgression.SetSize({LineWidth, LineLength * (!IsLocked ? 1
                                                            : isNext  ? GetCurrentLevelProgressPercent(pass)
                                                                      : 0)});

        const bool isDone = IsSettled(freeReward) && IsSettled(premiumReward);
        // The tokens are shown for the next level and for reached levels that still have something
        // to collect. The level a pass starts at costs nothing to reach, so it shows none.
        const bool showsTokens =
            (IsLocked ? isNext : !isDone) && DisplayedLevel != ConfigOf(pass).InitialBattlePassLevel;
        const int needed = GetAccumulatedTokensCostToLevel(pass, DisplayedLevel);
        // The amount is capped at the need: with 120 tokens in total, a level that needs 100 shows
        // "100/100" and one that needs 150 shows "120/150".
        AmountLabel = showsTokens ? fmt::format("{}/{}", std::min(GetTotalTokensAmount(pass), needed), needed) : "";

        Tile(BattlePassRewardTrackType::Free).Refresh();
        Tile(BattlePassRewardTrackType::Premium).Refresh();
    }

    // The template has the free tile first.
    BattlePassRewardButtonView& Tile(BattlePassRewardTrackType track) const {
        // The value of the track is the position of the tile in the template. Swapping the tiles
        // there, or changing the enum, would mix up the tracks; a part of another type makes the
        // cast throw.
        return dynamic_cast<BattlePassRewardButtonView&>(*Parts().at(static_cast<std::size_t>(track)));
    }

private:
    static constexpr float LineWidth = 28, LineLength = 260;  // from disc to disc, as in the template

    // An empty reward counts as settled, or a level with one gift could never be done.
    static bool IsSettled(BattlePassEntity reward) { return IsEmptyReward(reward) || IsRewardClaimed(reward); }

    Value<int> DisplayedLevel{0};
    Value<std::string> Disc, LevelInk{"white"}, AmountLabel;
    Value<bool> IsLocked{true}, HasLineBelow{false}, HasFree{true}, HasPremium{true};
    Widget FilledProgression;
    BattlePassEntity freeReward, premiumReward;
};

void BattlePassMainScreenView::Describe(Names& names) {
    using Self = BattlePassMainScreenView;
    names("TokenIcon", TokenIcon)("LevelLabel", LevelLabel)("ProgressLabel", ProgressLabel)("Progress", Progress);
    names("ProgressColor", ProgressColor)("AllRewardCollected", AllRewardCollected)("OffersAllRewards",
                                                                                    OffersAllRewards);
    names("HasFooter", HasFooter);
    names("OffersGoldenTicket", OffersGoldenTicket)("HasGoldenTicket", HasGoldenTicket);
    names("HasBoosterPanel", HasBoosterPanel)("IsBoosterActive", IsBoosterActive)("BoosterTooltip", BoosterTooltip);
    names("ToastText", ToastText)("ToastCountsTokens", ToastCountsTokens)("SmallTokenIcon", SmallTokenIcon);
    names("Scroll", Scroll)("Rows", Rows)("Toast", Toast)("Tooltip", Tooltip);
    names("ShowInstructions", &Self::ShowInstructions)("OfferAllRewards", &Self::OfferAllRewards);
    names("OfferGoldenTicket", &Self::OfferGoldenTicket)("TapBooster", &Self::TapBooster);
}

void BattlePassMainScreenView::OnBound() {
    const auto refresh = [this](BattlePassEntity changed) {
        // The change may come from a reward and not from the pass. Both carry the pass's id, so
        // the ids are compared and not the entities.
        if (pass && IdOf(changed) == IdOf(pass)) Refresh();
    };
    Listeners.On<Added<BattlePassRewardState>>(pass, refresh);
    Listeners.On<Added<BattlePassTokenAmount>>(pass, refresh);
    Listeners.On<Added<BattlePassAllRewardsClaimed>>(pass, refresh);
    Listeners.On<Added<BattlePassGoldenTicketIapPurchased>>(pass, refresh);
    Listeners.On<Removed<BattlePassTokensBooster>>(pass, refresh);
    Listeners.On<Added<BattlePassLevel>>(pass, [this](BattlePassEntity changed) {
        if (changed != pass) return;
        Refresh();
        // Reopening ends a scroll that is still under way, which would otherwise pull the track
        // back to the old level.
        scrolling.Reopen(WhileLinked);
        ScrollToCurrentLevel(scrolling, false).Forget();
    });
    Listeners.On<Added<BattlePassTokensBooster>>(pass, [this](BattlePassEntity changed) {
        if (changed != pass) return;
        // The panel comes first, because it sets IsBoosterActive, on which the tooltip depends.
        RefreshBoosterPanel();
        Tooltip.Show(IsBoosterActive);
    });
    Listeners.On<Added<BattlePassMainScreenForceHide>>(pass, [this] { Close(); });
    BuildRows();
}

void BattlePassMainScreenView::OnRebuilt() {
    BattlePassModalView::OnRebuilt();
    if (pass) BuildRows();
}

// Its pictures are large, and nothing else shows them.
void BattlePassMainScreenView::OnDestroyed() {
    // Pictures may already be gone when the program shuts down. Without rows the screen has loaded
    // none of the large pictures.
    if (Pictures* pictures = Maybe<Pictures>(); pictures && !rows.empty()) pictures->ReleaseUnused();
}

// Needs a bound pass, since the countdowns, the theme and the rewards are all read from it. It
// ends with Refresh, as new rows have no state yet.
void BattlePassMainScreenView::BuildRows() {
    for (View* part : Parts()) {
        auto* countdown = dynamic_cast<BattlePassCountdownView*>(part);
        if (!countdown) continue;
        if (part->TemplateName() == "BattlePassTokensBoosterCountdown") {
            countdown->SetupForBooster(pass);
        } else {
            countdown->Setup(pass);
        }
    }
    // The template must contain a booster tag, because the part is used without a check.
    Part<BattlePassTokensBoosterTag>()->Setup(pass);

    const BattlePassThemeConfiguration& theme = ThemeOf(pass);
    const std::vector<BattlePassEntity> free = GetFreeRewards(IdOf(pass)), premium = GetPremiumRewards(IdOf(pass));
    // Indexed by level, so rows[0] is the first level whatever the order on the screen. The free
    // and premium lists must run in step, as the same index is used for both.
    rows.assign(free.size(), nullptr);
    // The rows are made from the highest level down, so that the highest one comes first in the
    // list and stands at the top.
    for (std::size_t index = rows.size(); index-- > 0;) {
        // The highest level gets a template of its own if the theme asks for it.
        const bool isLast = index + 1 == rows.size() && theme.OverrideLastRewardRowView;
        rows[index] = &OwnCanvas().Make<BattlePassRewardsRowView>(
            (isLast ? theme.LastRewardRowViewTemplate : theme.RewardsRowViewTemplate).Key, Rows);
        rows[index]->Setup(free[index], premium[index],
                           [this](BattlePassEntity reward, Widget button) { Claim(reward, button); });
    }
    Refresh();
}

void BattlePassMainScreenView::Show(std::function<void()> done) {
    BattlePassModalView::Show(std::move(done));
    if (!pass) return;
    scrolling.Reopen(WhileLinked);
    // The seen mark is read here and set on the next line. In the other order the first visit
    // would never be animated.
    ScrollToCurrentLevel(scrolling, !pass.Has<BattlePassScreenSeen>()).Forget();
    pass.Set<BattlePassScreenSeen>(true);
}

// On the first visit the track runs down from its top, to show all that can be won.
Task<> BattlePassMainScreenView::ScrollToCurrentLevel(Scope& scope, bool isAnimated) {
    co_await NextFrame();  // the rows have no places before the layout
    // The pass or the rows may have gone during the frame that was waited for.
    if (!pass || rows.empty()) co_return;
    // The row of the level reached last is at LevelOf - 1: level 3 is rows[2]. Level 0 is clamped
    // to the first row, and a level beyond the track to the last.
    const int index = std::clamp(LevelOf(pass) - 1, 0, static_cast<int>(rows.size()) - 1);
    const Vec2 target = Scroll.ScrollFor(rows[index]->Root());
    if (!isAnimated) co_return Scroll.SetScroll(target);
    // The tween belongs to the scope, so ending or reopening `scrolling` stops it on its way.
    The<Tweens>().To<WidgetScroll>({scope, Scroll}, target, 1).Delay(0.25).Curve(ease::InOutCubic);
}

// Brings a tile into view at once and returns it, so that a caller can point at it. The result is
// null for a level beyond the track or a tile hidden because its reward is empty.
Widget BattlePassMainScreenView::Reveal(BattlePassRewardTrackType track, int levelIndex) {
    if (levelIndex >= static_cast<int>(rows.size())) return {};
    const Widget button = rows[levelIndex]->Tile(track).Root();
    if (!button.IsShown()) return {};
    // A scroll that is still running would move the tile away again after it was placed.
    scrolling.End();
    Scroll.SetScroll(Scroll.ScrollFor(button));
    return button;
}

void BattlePassMainScreenView::Refresh() {
    AllRewardCollected = AreAllRewardsClaimed(pass);
    OffersAllRewards = HasLockedRewards(pass);
    // The footer has two uses, the offer of the locked rewards and the message that everything is
    // collected.
    HasFooter = OffersAllRewards || AllRewardCollected;
    HasGoldenTicket = IsGoldenTicketPurchased(pass);
    // The ticket is offered while it can still bring something, so neither after its purchase nor
    // once all rewards are claimed.
    OffersGoldenTicket = IsGoldenTicketFeatureEnabled(pass) && !HasGoldenTicket && !AllRewardCollected;
    RefreshProgress();
    RefreshBoosterPanel();
    for (BattlePassRewardsRowView* row : rows) row->Refresh(pass);
}

void BattlePassMainScreenView::RefreshProgress() {
    const BattlePassThemeConfiguration& theme = ThemeOf(pass);
    TokenIcon = theme.TokensSprite.Key;
    SmallTokenIcon = theme.TokensSpriteAsset.Key;
    ProgressColor = ToText(theme.TokensLevelProgressColor);
    // Without rows there is no level whose cost could be shown, so the progress and its labels
    // stay as they are.
    if (rows.empty()) return;

    const bool isAtTop = IsLastLevelUnlocked(pass);
    // At the top there is no next level, so the index is held at the last one. With 30 levels and
    // the pass at level 30, it is 29.
    const int target = LevelUpCostOf(pass, std::min(LevelOf(pass), LevelCountOf(pass) - 1));
    // At the top the bar reads as full, such as "50/50", whatever tokens are left over.
    const int current = isAtTop ? target : pass.Get<BattlePassTokenAmount>().Value;
    Progress = GetCurrentLevelProgressPercent(pass);
    ProgressLabel = Localized("BattlePass.Progress", {{"current", ToText(current)}, {"max", ToText(target)}});
    // The label names the level being worked towards: a pass at level 3 shows 4.
    LevelLabel = isAtTop ? "@BattlePass.ProgressMaxLevel"
                         : Localized("BattlePass.Level", {{"current", ToText(LevelOf(pass) + 1)}});
}

void BattlePassMainScreenView::RefreshBoosterPanel() {
    constexpr double LeastSecondsToSell = 30 * 60;
    const auto* countdown = pass.Find<BattlePassCountdown>();
    // A booster is sold only while at least 30 minutes of the pass remain and there are levels
    // left to gain.
    const bool isWorthBuying = countdown && countdown->Value >= LeastSecondsToSell && !IsLastLevelUnlocked(pass);
    const bool isEnabled = ConfigOf(pass).TokensBoosterEnabled;
    IsBoosterActive = isEnabled && pass.Has<BattlePassTokensBooster>();
    // A running booster keeps the panel even when it would no longer be worth selling. Once all
    // rewards are claimed the panel goes in either case.
    HasBoosterPanel = isEnabled && (IsBoosterActive || isWorthBuying) && !AreAllRewardsClaimed(pass);
    BoosterTooltip = FormatText(Localized("BattlePass.Booster.Tooltip"), {std::int64_t{BoosterMultiplierOf(pass)}});
    // The tooltip explains the running booster, so it must not outlive it.
    if (!IsBoosterActive) Tooltip.Hide();
}

// Decides what a tap on a tile does. The state is checked first, so a reward that can't be claimed
// never leads to a video.
void BattlePassMainScreenView::Claim(BattlePassEntity reward, Widget button) {
    if (!pass) return;
    if (!HasState(reward, RewardState::Claimable)) return ExplainWhyNot(reward, button);
    // Without the golden ticket a claimable premium reward costs a rewarded video.
    if (IsPremiumReward(reward) && !IsGoldenTicketPurchased(pass))
        return ClaimAfterVideo(WhileLinked, reward, button).Forget();
    // The gift flies from the tile, and the flight expects screen coordinates, not those of the
    // canvas. The sound plays only if the reward was really collected.
    if (CollectReward(reward, {.From = OwnCanvas().ToScreen(button.Centre())})) CreateAppAudio("reward");
}

Task<> BattlePassMainScreenView::ClaimAfterVideo(Scope& scope, BattlePassEntity reward, Widget button) {
    // The placement names the level from 1, so the reward at index 4 is reported as "level_5".
    const AdCallParameters where{"battlepass", IdOf(reward) + "_premium",
                                 fmt::format("level_{}", LevelIndexOf(reward) + 1)};
    const bool isEarned = co_await The<AdService>().ShowRewardedVideo(scope, where);
    // The state may have changed while the video ran, for instance through a purchase that gave
    // the reward, so it is checked again before collecting.
    if (isEarned && pass && HasState(reward, RewardState::Claimable))
        CollectReward(reward, {.From = OwnCanvas().ToScreen(button.Centre())});
}

void BattlePassMainScreenView::ExplainWhyNot(BattlePassEntity reward, Widget button) {
    const BattlePassThemeConfiguration& theme = ThemeOf(pass);
    const bool isLocked = HasState(reward, RewardState::Locked);
    // A locked reward lacks either tokens or the ticket. Only the first case has a number to show,
    // so the flag also tells the template which kind of toast this is.
    ToastCountsTokens = isLocked && !NeedsGoldenTicket(reward);
    if (ToastCountsTokens) {
        // The function takes a level and not an index, so the reward at index 4 asks for the
        // tokens missing until level 5.
        const std::int64_t missing = GetRemainingTokensForLevelUp(pass, LevelIndexOf(reward) + 1);
        ToastText = FormatText(Localized(theme.EarnMoreTokensKey), {missing});
    } else {
        ToastText = "@" + (isLocked                  ? theme.GoldenTicketLockedRewardKey
                           : IsRewardClaimed(reward) ? theme.AlreadyClaimedKey
                                                     : theme.UnavailableKey);
    }

    // The toast lies above the scroll view, which would cut it off. It is centred on the track, at the height of the
    // tile.
    constexpr double FadeSeconds = 0.2, HoldSeconds = 2;
    Tweens& tweens = The<Tweens>();
    // A quick second tap would otherwise leave two sequences moving the same toast.
    toast.Kill();
    Toast.Show();
    const Vec2 start = Toast.ShiftTo({Scroll.Centre().X, button.Centre().Y + 70}), risen = start + Vec2{0, 55};
    Toast.SetShift(start);
    Toast.SetAlpha(0);
    // The toast fades in while it rises, stands for 2 seconds, and fades out while it sinks back,
    // 2.4 seconds in all. Join runs a tween together with the one appended before it.
    toast = tweens.Sequence(WhileLinked)
                .Append(tweens.To<WidgetAlpha>({WhileLinked, Toast}, 1, FadeSeconds))
                .Join(tweens.To<WidgetShift>({WhileLinked, Toast}, risen, FadeSeconds))
                .Interval(HoldSeconds)
                .Append(tweens.To<WidgetAlpha>({WhileLinked, Toast}, 0, FadeSeconds))
                .Join(tweens.To<WidgetShift>({WhileLinked, Toast}, start, FadeSeconds))
                .OnDone([this] { Toast.Hide(); });
}

void BattlePassMainScreenView::ShowInstructions() {
    if (pass) ShowInstructionPopup(pass);
}

void BattlePassMainScreenView::OfferAllRewards() {
    if (pass) ShowOfferPopup(pass);
}

void BattlePassMainScreenView::OfferGoldenTicket() {
    if (pass) ShowGoldenTicketPopup(pass);
}

void BattlePassMainScreenView::TapBooster() {
    // While a booster runs there is nothing to sell, so the tap opens or closes the tooltip
    // instead of the popup.
    if (IsBoosterActive) return Tooltip.Show(!Tooltip.IsShown());
    if (pass) ShowTokensBoosterPopup(pass);
}

void RegisterBattlePassMainScreen(Registry& registry) {
    // Tiles, rows and contents are registered with the screen because BuildRows and ShowContent
    // make them by template name while it is open.
    registry.AddView<BattlePassRewardContentView>();
    registry.AddView<BattlePassRewardButtonView>();
    registry.AddView<BattlePassRewardsRowView>();
    registry.AddView<BattlePassMainScreenView>("FarmPassMainScreen");
}
