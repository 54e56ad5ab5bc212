/*
 * Shows a running match and its results. The bottom bar has a card for each player still in the
 * match, made when a stage is about to start and kept current by listening to that player's count.
 * After an elimination or the end of the match, the result popup lists the standings and either
 * counts down to the next map or offers the ways out. What is shown comes from PvpService, and the
 * popup also settles the prize that is owed to a winner.
 */
#include "game/modes/pvp/pvp_match_views.h"

#include "base/containers/lists.h"
#include "base/records/fields.h"
#include "engine/canvas/canvas.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/level/flow/confetti.h"
#include "game/level/hud/booster_button.h"
#include "game/level/hud/items_list.h"
#include "game/map/camera/camera_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/modes/pvp/pvp_service.h"
#include "game/modes/pvp/pvp_weekend.h"
#include "services/ads/ad_service.h"
#include "services/ads/paid_video.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

using namespace PvpService;

namespace {

constexpr Color DefaultColor{140 / 255.0f, 167 / 255.0f, 194 / 255.0f, 1};
constexpr Color PlayerColor{99 / 255.0f, 218 / 255.0f, 112 / 255.0f, 1};

Color ColorOf(GameEntity player) { return player.Has<PvpPlayerAI>() ? DefaultColor : PlayerColor; }

// For example "3/10" for three finds in a stage that asks for ten.
std::string ProgressionText(int found) {
    return FormatText("{0}/{1}", {found, Stage().TargetItemCollectCountToCompleteStage});
}

// An empty entity means the popup has already gone, and then nothing more is requested. A full
// weekend chest is collected first and is given ReturnFromMatch as its next step, so the player
// goes home after it.
void CloseAndGoHome(GameEntity popup) {
    if (!popup) return;
    popup.Set<Destroyed>(true);
    if (IsPvpWeekendChestReady()) return CollectPvpWeekendChestReward(ReturnFromMatch);
    ReturnFromMatch();
}

}  // namespace

void PvpStageStartPopup::OnLinked() {
    // The member Stage hides the function of that name, hence the qualified call. It is set before
    // the base class links, so the number is there when that runs.
    Stage = PvpService::Stage().StageIndex;
    StageStartPopup::OnLinked();
}

// --- the bar

void PlayerProfileUIViewPvpBottomBar::Follow(GameEntity player) {
    Setup(player.Get<PvpPlayerProfileData>().Value, player.Has<PvpPlayerAI>());
    SetOutlineColor(ColorOf(player));
    (*this)["NamePanelBackground"].SetTint(ColorOf(player));
    Progression = ProgressionText(FoundBy(player));
    scores.On<SelfAdded<PvpCollectedItemCountInStage>>(player, [this, player] { OnCountChanged(player); });
}

void PlayerProfileUIViewPvpBottomBar::OnCountChanged(GameEntity player) {
    const int found = FoundBy(player);
    // A count of zero is no find, so it causes neither a sound nor an animation.
    if (found == 0) return;
    const bool isSeen = Game().Has<BottomPanelActive>();
    if (isSeen && player.Has<PvpPlayerAI>()) CreateGameAudio("rival-finds");
    // Finishes the delayed text of the previous find. Without this, two finds within 0.4 seconds
    // could leave the older number to arrive later.
    counting.Complete();
    // Only an opponent can give this warning. With a target of 10 it shows at 9 finds, and is
    // taken back by the next count.
    IsAboutToWin = isSeen && player.Has<PvpPlayerAI>() && found == Stage().TargetItemCollectCountToCompleteStage - 1;
    // When the bar is hidden or the warning is on, the number changes at once. Otherwise it waits
    // 0.4 seconds for the animation, with the text fixed now and not read again later.
    if (!isSeen || IsAboutToWin) {
        Progression = ProgressionText(found);
        return;
    }
    PlayAnimation("Score");
    if (HasReachedTarget(player)) PlayAnimation("Win");
    counting = The<Tweens>().After(Life, 0.4, [this, text = ProgressionText(found)] { Progression = text; });
    counting.On(Time::Real);
}

void BottomBarPvp::Describe(Names& names) {
    BaseBottomBarView::Describe(names);
    names("HasCompass", HasCompass)("PvpPlayersContainer", PvpPlayersContainer)("UIBackground", UIBackground);
}

void BottomBarPvp::OnLinked() {
    BaseBottomBarView::OnLinked();
    Listeners.On<Added<PvpActiveGameState>>(LinkedEntity(), [this] { OnStateChanged(); });
}

// The HUD keeps the bar from one stage to the next.
void BottomBarPvp::SetupMap(const MapData& map) {
    BaseBottomBarView::SetupMap(map);
    HasCompass = Settings().PvpIsCompassActive;
    UIBackground.Hide();
    ClearCards();
}

void BottomBarPvp::SetupItemsList() { Part<ItemsListView>()->Setup(); }

void BottomBarPvp::Refresh() {
    for (BoosterButton* button : BoosterButtons()) button->RefreshVisibility();
    // Reads the setting again, so a change made since SetupMap takes effect.
    HasCompass = Settings().PvpIsCompassActive;
}

// New cards are made before each stage, and the cover is shown when a stage has a result. Other
// states leave the bar as it is.
void BottomBarPvp::OnStateChanged() {
    LogPvp(fmt::format("OnAnyPvpActiveGameState : {}", NameOf(State())));
    if (State() == PvpGameState::WaitForStageStart) CreateOpponentsUI();
    if (State() != PvpGameState::Elimination && State() != PvpGameState::LevelEnd) return;
    UIBackground.Show();
    PlayAnimation("Cover");
}

// Players who were eliminated in earlier stages get no card: if one of four is out, the next stage
// shows three.
void BottomBarPvp::CreateOpponentsUI() {
    ClearCards();
    for (const GameEntity player : GetAllPvpPlayers()) {
        if (player.Has<PvpPlayerEliminatedAtStage>()) continue;
        auto& card =
            OwnCanvas().Make<PlayerProfileUIViewPvpBottomBar>("PlayerProfileUIViewPvpBottomBar", PvpPlayersContainer);
        card.Follow(player);
        cards.push_back(card.Root());
    }
}

void BottomBarPvp::ClearCards() {
    // The list is emptied before the cards are ended, so it holds no card that is on its way out.
    // A card that has already gone is skipped.
    for (const Widget card : std::exchange(cards, {})) {
        if (card) OwnCanvas().End(*card.Owner());
    }
}

// --- the result

void PlayerProfileUIViewPvpRoundResult::SetupWithEntity(GameEntity player) {
    StandingsRow& row = *Part<StandingsRow>();
    row.Setup(player.Get<PvpPlayerProfileData>().Value, player.Has<PvpPlayerAI>());
    row.SetOutlineColor(ColorOf(player));
    const auto* eliminated = player.Find<PvpPlayerEliminatedAtStage>();
    IsEliminated = eliminated != nullptr;
    if (eliminated && eliminated->Value < Stage().StageIndex) return;
    if (eliminated) PlayAnimation("Eliminate");
    row.SetRank(GetPlayerScoreboardPlacementInStage(player) + 1, State() == PvpGameState::LevelEnd);
    row.SetScore(ProgressionText(FoundBy(player)));
}

void PvpStageCompletedPopupView::Describe(Names& names) {
    names("Title", Title)("SecondsLeft", SecondsLeft)("Players", Players);
    names("IsMatchOver", IsMatchOver)("HasWon", HasWon)("IsLeaving", IsLeaving);
    names("ClaimPrize", &PvpStageCompletedPopupView::ClaimPrize)("NotNow", &PvpStageCompletedPopupView::NotNow);
    names("PlayAgain", &PvpStageCompletedPopupView::PlayAgain);
}

// The popup opens after a delay, so it closes again if the match has meanwhile left the two states
// that have a result. IsMatchOver and HasWon are set first because the title and the cards depend
// on them. The losing sound is kept for a lost match; getting through a stage sounds like a win.
void PvpStageCompletedPopupView::OnOpened() {
    if (State() != PvpGameState::Elimination && State() != PvpGameState::LevelEnd) return Close();
    IsMatchOver = State() == PvpGameState::LevelEnd;
    HasWon = IsMatchOver && HasPlayerWon();
    IsLeaving = false;
    SetTitle();
    SetPlayerUIs();
    CreateAppAudio(IsMatchOver && !*HasWon ? "stage-lost" : "stage-won");
    if (!*IsMatchOver) CountDown(WhileLinked).Forget();
    if (!*HasWon) return;
    reward = PrizeOnOffer();
    Part<BoosterItem>()->Setup(reward);
    PlayAnimation("Reward");
    ThrowConfetti();
}

// A placement of 0 gives "Pvp.First". Places beyond the fourth have no word, and the text is then
// filled with an empty one.
void PvpStageCompletedPopupView::SetTitle() {
    static constexpr const char* Places[] = {"Pvp.First", "Pvp.Second", "Pvp.Third", "Pvp.Fourth"};
    const auto* place = At(Places, GetPlayerScoreboardPlacementInStage(GetPlayerEntity()));
    const std::string word = place ? Localized(*place) : "";
    Title = IsMatchOver ? FormatText(Localized("Pvp.Place"), {word})
                        : FormatText(Localized("Pvp.RoundFinished"), {Stage().StageIndex});
}

void PvpStageCompletedPopupView::SetPlayerUIs() {
    for (const GameEntity player : GetPlayersInScoreboardOrderForStageResult()) {
        auto& card = OwnCanvas().Make<PlayerProfileUIViewPvpRoundResult>("PlayerProfileUIViewPvpRoundResult", Players);
        card.SetupWithEntity(player);
        if (HasWon && !player.Has<PvpPlayerAI>()) card.ShowCup();
    }
}

// A setting of 3 shows 3, 2 and 1 for a second each, in real time, and then loads the next map.
Task<> PvpStageCompletedPopupView::CountDown(Scope&) {
    for (int left = Settings().CountdownTimeBetweenStages; left > 0; --left) {
        SecondsLeft = left;
        co_await Seconds(1, Time::Real);
    }
    if (!LinkedEntity()) co_return;  // the player has left, and the popup is fading away
    Close();
    LoadNextPvpMap();
}

// Going back means the same as declining, but it does nothing once a way out has been chosen, so
// the player cannot leave twice.
void PvpStageCompletedPopupView::GoBack() {
    if (!*IsLeaving) NotNow();
}

// The prize and the button's position are copied into the callback, so paying needs nothing from
// the popup. ForgetPrizeOwed follows the payment, or the prize would be paid again when the match
// is cleaned up.
void PvpStageCompletedPopupView::ClaimPrize() {
    IsLeaving = true;
    const Vec2 from = OwnCanvas().ToScreen((*this)["ClaimPrizeButton"].Centre());
    const auto pay = [prize = reward, from] {
        AddToInventory(prize, "pvp_reward_claim", 1, FlyingCurrencyOrigin{from});
        ForgetPrizeOwed();
        SpawnFlyingElementsFromCenter({&prize, 1});
    };
    PayForVideo(*this, GetAdCallParameters("pvp", "pvp_reward_claim", "pvp_reward_claim"), {}, pay,
                [](PvpStageCompletedPopupView& popup, bool) {
                    const auto leave = [&popup] { CloseAndGoHome(popup.LinkedEntity()); };
                    // The short wait is tied to the popup's own scope, so the reference to the
                    // popup is not used after it has gone.
                    The<Tweens>().After(popup.WhileLinked, 0.1, leave).On(Time::Real);
                });
}

// Both ways out give up the prize, and it is forgotten before the ad so that cleaning up the match
// does not pay it after all. The popup may vanish during the ad; CloseAndGoHome then gets an empty
// entity and does nothing, and no lobby is opened.
Task<> PvpStageCompletedPopupView::ShowAdAndLeave(Scope& scope, bool playsAgain) {
    IsLeaving = true;
    ForgetPrizeOwed();
    const char* location = playsAgain ? "pvp_play_again_button" : "pvp_not_now_button";
    co_await The<AdService>().ShowInterstitial(scope, GetAdCallParameters("pvp", location, "pvp_completed_popup"));
    if (!playsAgain || !LinkedEntity()) co_return CloseAndGoHome(LinkedEntity());
    Close();
    OpenLobbyScreen(true);
}
