/*
 * Shows the week as a list of cards and lets the player take the one that is ready. A tap leads to
 * Claim, which either grants a sticker on the spot or opens the chest popup, whose OnClaimed then
 * records the claim. Both routes end in a DailyBonusRewardClaimAnimationEnd entity, which makes
 * the open week popup redraw and, if no gift is left, start its closing timer. The popup decides
 * nothing about progress itself: Refresh reads the week from DailyBonusService again.
 */
#include "game/liveops/daily_bonus/daily_bonus_popup.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "engine/tween/tween.h"
#include "game/economy/chests/chest_popup_view.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/widgets/tooltip_product_rewards_view.h"
#include "game/liveops/daily_bonus/daily_bonus.h"
#include "game/map/device_time/day_rule.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

namespace {

constexpr const char* Location = "daily_bonus";

void EndClaimAnimation() { Game().Create(DailyBonusRewardClaimAnimationEnd{}); }

// With Claimed at 2 and a gift ready, indexes 0 and 1 are taken, index 2 is today's and the rest
// are plain. When no gift is ready, no card is today's. The index must lie within Milestones.
DailyBonusCard CardOf(const DailyBonusWeek& week, int index, bool isReady) {
    const DailyBonusDailyMilestoneData& milestone = week.Quest->Milestones[index];
    DailyBonusCard card{.Day = index + 1,
                        .IsToday = isReady && index == week.Claimed,
                        .IsTaken = index < week.Claimed,
                        .IsChest = milestone.Type == DailyBonusMilestoneType::Chest};
    card.Look = card.IsTaken ? "done" : card.IsToday ? "now" : "plain";
    if (card.IsChest) {
        const ChestDisplayData& chest = *milestone.Reward.ChestDisplayData;
        card.Icon = (card.IsTaken ? chest.ChestOn : chest.ChestOff).Key;
    } else {
        // A sticker needs at least one reward line, since front() of an empty vector is undefined.
        const ProductReward& line = milestone.Reward.Rewards.front();
        card.Icon = line.RewardData->GetIcon();
        card.Amount = fmt::format("×{}", *line.Amount);
    }
    return card;
}

class DailyBonusPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("Title", Title)("Logo", Logo)("Cards", Cards)("IsReady", IsReady);
        names("Claim", &DailyBonusPopupView::Claim)("Choose", &DailyBonusPopupView::Choose);
    }

private:
    void OnLinked() override {
        const GameContext& game = Game();
        Listeners.On<Added<CurrentDay>>(game, [this] {
            // Drops a close still pending from the last claim, so that the popup stays open for
            // the new day's gift.
            closing.Reopen(WhileLinked);
            Refresh();
        });
        Listeners.On<Added<DailyBonusRewardClaimAnimationEnd>>(game, [this] {
            Refresh();
            closing.Reopen(WhileLinked);
            const float seconds = Config<DailyBonusConfig>().SecondsToCloseAfterClaim;
            // IsReady was renewed by Refresh above. A chest popup that closed without a claim
            // leaves it true, and the week stays open.
            if (!IsReady) The<Tweens>().After(closing, seconds, [this] { Close(); }).On(Time::Real);
        });
        Refresh();
    }

    void Refresh() {
        const std::optional<DailyBonusWeek> current = DailyBonusService::TryGetCurrentOrNextDailyBonusQuest();
        if (!current) return Close();
        week = *current;
        Title = "@" + week.Quest->Title;
        Logo = week.Quest->Logo.Key;
        IsReady = DailyBonusService::IsGiftReady();
        std::vector<DailyBonusCard> cards;
        for (int i = 0; i < std::ssize(week.Quest->Milestones); ++i) cards.push_back(CardOf(week, i, IsReady));
        Cards.Show(std::move(cards));
    }

    void Choose(const Act& act) {
        if (Cards[act.Row].IsToday) return Claim();
        if (Cards[act.Row].IsChest) ShowRewardTip(act.Widget, RowsOf(week.Quest->Milestones[act.Row].Reward.Rewards));
    }

    void Claim() {
        // IsReady is what the cards were drawn with, so the service is asked again at the moment
        // of the tap. The chestPopup test keeps a second tap from opening another chest.
        if (!IsReady || !DailyBonusService::IsGiftReady() || chestPopup) return;
        const DailyBonusDailyMilestoneData& milestone = week.Quest->Milestones[week.Claimed];
        if (milestone.Type == DailyBonusMilestoneType::Chest) {
            chestPopup = CreateGamePopup("DailyBonusChestPopup", DailyBonusPopup{week.Quest, &milestone});
            return;
        }
        // Fetched before Refresh, which moves week.Claimed on to the next card.
        const Widget card = Cards.Row(week.Claimed);
        GrantRewards(milestone.Reward.Rewards, Location, 1, OriginAt(card));
        DailyBonusService::MarkClaimed(*week.Quest);
        SpawnFlyingElementsFromCenter(milestone.Reward.Rewards);
        CreateAppAudio("gift");
        Refresh();

        // The end signal comes 1 second after the tap and only then starts the closing timer. With
        // SecondsToCloseAfterClaim at 2, the popup closes about 3 seconds after the tap.
        constexpr double BumpSeconds = 0.4, FlightSeconds = 1;
        card.SetScale(1.2f);
        The<Tweens>().To<WidgetScale>({WhileLinked, card}, {1, 1}, BumpSeconds).On(Time::Real);
        The<Tweens>().After(WhileLinked, FlightSeconds, EndClaimAnimation).On(Time::Real);
    }

    Value<std::string> Title, Logo;
    Value<bool> IsReady;
    List<DailyBonusCard> Cards;
    DailyBonusWeek week;
    GameEntity chestPopup;
    Scope closing{"closing after a claim"};
};

class DailyBonusChestPopupView : public ChestPopupView {
    void OnLinked() override {
        const DailyBonusPopup* given = LinkedEntity().Find<DailyBonusPopup>();
        if (!given || !DailyBonusService::IsGiftReady()) return ModalStageView::Close();
        quest = given->Quest;
        Setup(given->Milestone->Reward, false, Location, false);
    }
    void OnClaimed() override { DailyBonusService::MarkClaimed(*quest); }
    // Sent whether or not the chest was claimed; the week popup checks for itself if a gift is
    // left.
    void OnClosed() override { EndClaimAnimation(); }

    const DailyBonusQuestData* quest = nullptr;
};

std::string PrintGift() {
    const std::optional<DailyBonusWeek> week = DailyBonusService::TryGetCurrentOrNextDailyBonusQuest();
    // A claimed count of 0 stands both for a week not yet begun and for no week at all.
    return fmt::format(R"({{"ready":{},"claimed":{}}})", DailyBonusService::IsGiftReady(), week ? week->Claimed : 0);
}

}  // namespace

void RegisterDailyBonus(Registry& registry) {
    registry.AddConfig<DailyBonusConfig>("DailyBonus");
    registry.AddAsset<DailyBonusQuestData>("daily-gifts");
    registry.AddView<DailyBonusPopupView>("DailyBonusPopup");
    registry.AddView<DailyBonusChestPopupView>("DailyBonusChestPopup");
    registry.AddPrint("daily.gift", PrintGift);
}
