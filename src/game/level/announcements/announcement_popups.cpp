/*
 * Runs the popups that tell of something new: boosters, currencies, challenge modes and daily
 * milestones. For boosters and currencies, Setup fills the popup or turns it down, and the claim
 * follows on closing, only if Setup agreed. The challenges popup turns its pages with timers
 * instead, and the milestone popup fills itself when it is linked.
 */
#include "game/level/announcements/announcement_popups.h"

#include "app/assets/assets.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "game/boosters/activation/booster_unlocks.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/hud/mode_colors.h"
#include "game/level/navigation/going_home.h"
#include "game/level/tutorial/tutorial_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/daily/daily_event_month_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"

namespace {

// The first two follow the template's animation.
constexpr double PlayAppearsAt = 1.25, LaterAppearsAt = 1.5, SecondsPerPage = 1.5;

}  // namespace

void AnnouncementPopup::OnOpened() {
    // On a finished map Setup is not even tried. A refusal leaves canClaim false, so the Close
    // below claims nothing.
    canClaim = !Game().Has<MapComplete>() && Setup();
    if (!canClaim) Close();
}

void AnnouncementPopup::Close() {
    // The claim hangs on closing, not just on the button. Clearing canClaim first keeps a second
    // Close from claiming again.
    if (std::exchange(canClaim, false) && LinkedEntity()) OnClaimButtonClicked();
    MapPopup::Close();
}

void BoosterUnlockedPopupView::Describe(Names& names) {
    names("Icon", Icon)("NameText", NameText)("DescriptionText", DescriptionText)("InitialAmountText",
                                                                                  InitialAmountText);
}

bool BoosterUnlockedPopupView::Setup() {
    ConsumableType type{};
    // The template's attribute names the booster, so one class serves several templates. Text that
    // is no ConsumableType gives no booster.
    booster = FromText(TypeOf<ConsumableType>(), &type, The<Interface>().Attribute(TemplateName(), "Booster"))
                  ? FindBooster(type)
                  : nullptr;
    // The popup may have waited in the queue while another map was loaded. It opens again on a map with the button.
    if (!booster || !HasButton(type)) return false;
    Icon = booster->Icon.Key;
    NameText = "@" + booster->Name;
    DescriptionText = GetFilledDescription(*booster);
    InitialAmountText = fmt::format("×{}", HeldAmount(type));
    return true;
}

void BoosterUnlockedPopupView::OnClaimButtonClicked() {
    TrackTrovaraPopupFlow("booster_unlocked", "claim");
    // The compass has a flag of its own, and TutorialData is looked at only for the others.
    // booster is not null here, as a claim needs a Setup that succeeded.
    if (booster->Type == ConsumableType::Compass) {
        Game().Set<CompassTutorialActive>(true);
    } else if (booster->TutorialData) {
        StartTutorial(*booster->TutorialData);
    }
}

bool CurrencyUnlockedPopupView::Setup() {
    const auto* record = LinkedEntity().Find<ConsumableDataRecord>();
    // A currency on the entity wins; the template's attribute is asked only without such a record.
    currency = record ? record->Value
                      : Assets<ConsumableCurrencyData>().Find(The<Interface>().Attribute(TemplateName(), "Currency"));
    if (currency) Icon = currency->Icon.Key;
    return currency != nullptr;
}

void CurrencyUnlockedPopupView::OnClaimButtonClicked() {
    if (!IsEventTicketType(currency->Type)) return;
    const auto show = [] { Game().Create().Set<SeasonalEventShowFreeTicketFoundUi>(true); };
    // Tied to the map's life, so leaving the map within this second drops the follow-up.
    The<Tweens>().After(MapLife(), 1, show).On(Time::Real);
}

void ChallengesUnlockedPopupView::Describe(Names& names) {
    names("Icon", Icon)("CanPlay", CanPlay)("CanWait", CanWait)("Modes", Modes);
    names("OpenChallenges", &ChallengesUnlockedPopupView::OnPlayClicked);
}

void ChallengesUnlockedPopupView::OnOpened() {
    modes.clear();
    // A mode without data is left out, so there may be fewer than three pages, or none.
    for (const GameMode type : {GameMode::SpecialCleanup, GameMode::SpecialThief, GameMode::SpecialBalloons}) {
        if (const GameModeData* mode = FindMode(type))
            modes.push_back({"@" + TextKey(*mode), FillOf(*mode), mode->Icon.Key});
    }
    Icon = "tab-challenges";
    // Puts the first mode's icon in place of the tab's, which stays only if there are no modes.
    ShowPage(0);
    CanPlay = false;
    CanWait = false;
    const auto showPlay = [this] {
        CanPlay = true;
        Animate(0);
    };
    // The pages start to turn only with this button, so the first turn comes after 1.25 + 1.5 =
    // 2.75 seconds.
    The<Tweens>().After(WhileLinked, PlayAppearsAt, showPlay).On(Time::Real);
    The<Tweens>().After(WhileLinked, LaterAppearsAt, [this] { CanWait = true; }).On(Time::Real);
}

void ChallengesUnlockedPopupView::ShowPage(std::size_t page) {
    for (std::size_t i = 0; i < modes.size(); ++i) modes[i].IsOn = i == page;
    Modes.Show(modes);
    if (page < modes.size()) Icon = modes[page].Icon;
}

void ChallengesUnlockedPopupView::Animate(std::size_t page) {
    // A single page has nothing to turn to, and with none the modulo below would divide by zero.
    if (modes.size() < 2) return;
    // Three modes go 0, 1, 2 and back to 0. Each turn schedules just the next one, and the chain
    // ends when the popup is unlinked.
    const auto turn = [this, next = (page + 1) % modes.size()] {
        ShowPage(next);
        PlayAnimation("Turn");
        Animate(next);
    };
    The<Tweens>().After(WhileLinked, SecondsPerPage, turn).On(Time::Real);
}

void ChallengesUnlockedPopupView::OnPlayClicked() {
    // Both flags are set before the way home begins, so the news is already marked when the home
    // screen comes.
    Game().Set<MainMenuNotificationEnabled>(true);
    Game().Set<ChallengesTabNotificationEnabled>(true);
    GoBackHome(UiTab::Challenges);
    Close();
}

void DailyMilestoneCompletedPopup::Describe(Names& names) {
    names("CompletedCount", CompletedCount)("Completed", Completed)("HasPicture", HasPicture);
    names("MilestoneViewContainer", MilestoneViewContainer);
}

void DailyMilestoneCompletedPopup::OnLinked() {
    const auto* record = LinkedEntity().Find<DailyEventMilestoneMonthData>();
    if (!record) return Close();
    const DailyEventMilestoneMonthData month = *record;
    CompletedCount = month.Value->GetCompletedCount();
    Completed = month.Value->IsCompleted();
    Part<RewardViews>()->Show(month.Rewards);

    // The popup is pooled, so it may still hold the picture of another month.
    if (View* previous = std::exchange(milestoneView, nullptr)) OwnCanvas().End(*previous);
    HasPicture = The<Interface>().HasTemplate(month.MilestonesPictureViewRef);
    // milestoneView is null by now, so the next link finds no old picture to end.
    if (!*HasPicture) return;
    milestoneView = &OwnCanvas().Make(month.MilestonesPictureViewRef, MilestoneViewContainer);
    // Only a UiView can be linked to the entity; another kind of view is shown as it was made.
    if (auto* linked = dynamic_cast<UiView*>(milestoneView)) linked->Link(LinkedEntity());
}

void RegisterAnnouncements(Registry& registry) {
    for (const char* name : {"CompassUnlockedPopup", "DartsUnlockedPopup", "LanternUnlockedPopup"}) {
        registry.AddView<BoosterUnlockedPopupView>(name);
    }
    registry.AddView<CurrencyUnlockedPopupView>();
    registry.AddView<ChallengesUnlockedPopupView>("ChallengesUnlockedPopup");
    registry.AddView<DailyMilestoneCompletedPopup>();
}
