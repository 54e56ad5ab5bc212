/*
 * Plays the rise of the player's row past its neighbours. OnLinked works out the starting rank and
 * the number of places, builds the rows and starts Climb, which awaits PassRows and then
 * DropIntoPlace; with nothing to climb it goes straight to Complete. The player's row stays put
 * while the opponents slide down past it, and a ClimbPlan says how many places each step passes
 * and how long it takes. shownRank holds the rank on display throughout.
 */
#include "game/liveops/hunt_race/rank_view.h"

#include <algorithm>

#include "base/math/random.h"
#include "ecs/value_of.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/tween/ease.h"
#include "engine/tween/tween.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "game/modes/profile/player_profile.h"
#include "game/modes/profile/profile_cards.h"
#include "ui/modals/tap_to_hurry.h"
#include "ui/sound/sounds.h"

namespace {

using namespace HuntRaceLeaderboardService;
using namespace LeaderboardService;

constexpr int RankElementCount = 7, LastElementCountToSlowdown = 5, MostFastSteps = 40;
constexpr float RowHeight = 104, RankElementSpacing = 15;
constexpr float LeaderboardRankMoveDuration = 2.25f, SlowdownDuration = 0.25f;

// Slots are counted in rows from the player's, downwards.
constexpr int LastSlot = GetPlayerIndex(RankElementCount), HiddenTopSlot = -LastSlot - 1;

PlayerProfile RandomOpponent() { return PlayerProfileService::GetRandomFakePlayerProfile(0.25f, 0.5f); }

// A row fades out as it leaves the window.
void PlaceRow(const View& row, float slot) {
    row.Root().SetShift({0, -slot * (RowHeight + RankElementSpacing)});
    // Opaque up to LastSlot on either side and gone a third of a row beyond it: at LastSlot + 0.2
    // the alpha is 0.4.
    row.Root().SetAlpha(std::clamp(1 - 3 * (std::abs(slot) - LastSlot), 0.0f, 1.0f));
}

// OnLinked adds the pending increase to the current rank, so an amount left here would start the
// next popup from a stale rank.
void ClearPendingPlaces() {
    Game().Replace(LeaderboardRankIncreaseAmount{0});
    Game().Replace(LeaderboardRankDecreaseAmount{0});
}

}  // namespace

// With 100 places and 2.25 seconds, 95 places are fast and take 40 steps. With 10 places, the
// floor of 25 gives 0.09 seconds a place, so a short climb ends sooner instead of crawling; it
// also avoids a zero divisor when all places are slow. The initialisers rely on the order in which
// the members are declared.
ClimbPlan::ClimbPlan(int places, float budgetSeconds)
    : slowSteps(std::min(places, LastElementCountToSlowdown)),
      fastPlaces(places - slowSteps),
      fastSteps(std::min(fastPlaces, MostFastSteps)),
      secondsPerPlace(budgetSeconds / static_cast<float>(std::max(fastPlaces, 25))) {}

// PassRows also asks for counts beyond the last step, which go on at one place each. Fast steps
// round down but lose nothing: 95 places in 40 steps give 2, 4, 7 and in the end 95.
int ClimbPlan::PlacesAfter(int steps) const {
    // Without fast steps this branch takes every count from 0, so the division below never meets a
    // zero divisor.
    if (IsSlow(steps)) return fastPlaces + steps - fastSteps;
    return static_cast<int>(std::int64_t{fastPlaces} * steps / fastSteps);
}

float ClimbPlan::SecondsOf(int step) const {
    if (!IsSlow(step)) return secondsPerPlace * static_cast<float>(fastPlaces) / static_cast<float>(fastSteps);
    // Matters only for a climb of a single place, where 1 / 5 gives 0.2 seconds instead of 0.25.
    const float firstSlowdown = static_cast<float>(slowSteps) / LastElementCountToSlowdown;
    return secondsPerPlace + (step == fastSteps ? std::min(firstSlowdown, SlowdownDuration) : SlowdownDuration);
}

// --- a row

void LeaderboardRankElementView::Describe(Names& names) {
    names("IsEditable", IsEditable)("EditProfile", [] { ShowLeaderboardProfilePopup(); });
}

void LeaderboardRankElementView::SetElement(int rank, const PlayerProfile& profile, bool isPlayer) {
    Part<StandingsRow>()->Show(profile, !isPlayer, rank, "");
}

void LeaderboardRankElementView::SetRank(int rank) { Part<StandingsRow>()->SetRank(rank); }

// --- the popup

void LeaderboardRankupPopupView::Describe(Names& names) {
    names("Cup", Cup)("League", League)("RibbonColor", RibbonColor)("Finds", Finds)("CanContinue", CanContinue);
}

void LeaderboardRankupPopupView::OnLinked() {
    isIntro = The<Interface>().Attribute(TemplateName(), "IsIntro") == "yes";
    isLeagueUp = LinkedEntity().Has<LeagueUpStep>();

    int places = ValueOf<LeaderboardRankIncreaseAmount>();
    // The current rank already includes the increase, so adding it back gives the rank to start
    // from: 40 after a gain of 12 starts at 52.
    shownRank = ValueOf<LeaderboardCurrentRank>() + places;
    if (isLeagueUp) {  // the climb ends somewhere inside the zone, rather than always on its edge
        // Aims at LeagueUpRank less the random amount; the maximum keeps the climb from falling
        // short of the recorded increase.
        places = std::max(places, shownRank + The<RandomServices>().Game.Int(75) - LeagueUpRank);
    }
    ShowHeader();
    MakeRows();
    Listeners.On<Added<LeaderboardCloseActivePanels>>(Game(), [this] { Close(); });
    // Has to follow MakeRows, which sets player. Passing shownRank keeps the displayed rank when
    // the profile changes in mid-climb.
    Listeners.On<Added<PlayerProfileRecord>>(
        Game(), [this](const PlayerProfileRecord& own) { player->SetElement(shownRank, own.Value, true); });

    CanContinue = false;
    if (places <= 0) return Complete();
    Climb(WhileLinked, places).Forget();
}

void LeaderboardRankupPopupView::ShowHeader() {
    Finds = ValueOf<LeaderboardTotalCollectedAmount>();
    if (isIntro) return;
    const LeaderboardLeagueSpesification& league = GetLeagueSpecification(CurrentLeague());
    Cup = league.CupSprite.Key;
    League = "@" + NameKey(league.LeagueType);
    RibbonColor = ToText(league.RibbonColor);
    // A member, because SetGradient gets its address and a local would be gone on return.
    headerGradient = {{{0, league.DarkerGradient}, {1, league.LighterGradient}}};
    Find("HeaderGradient").SetGradient(&headerGradient);
}

void LeaderboardRankupPopupView::MakeRows() {
    const auto makeRow = [this] {
        return &OwnCanvas().Make<LeaderboardRankElementView>("LeaderboardRankElementView",
                                                             Find("LeaderboardElementContainer"));
    };
    // Filled from top to bottom, as MoveRowsDown derives each slot from the position in the
    // vector.
    for (int slot = HiddenTopSlot; slot <= LastSlot; ++slot) {
        LeaderboardRankElementView* row = opponents.emplace_back(makeRow());
        row->SetElement(shownRank + slot, RandomOpponent());
        row->Root().Show(slot != 0);  // that place is the player's own
    }
    MoveRowsDown(0);
    player = makeRow();
    player->SetElement(shownRank, PlayerProfileService::OwnProfile(), true);
}

void LeaderboardRankupPopupView::MoveRowsDown(float part) {
    for (int slot = HiddenTopSlot; const View* row : opponents) PlaceRow(*row, static_cast<float>(slot++) + part);
}

Task<> LeaderboardRankupPopupView::Climb(Scope& scope, int places) {
    // Lives in the coroutine's frame, so it lasts until the climb is over.
    const TapToHurry hurry;
    co_await Seconds(0.25);
    CreateGameAudio("league-climb");
    The<Tweens>().Punch<WidgetScale>(Find("MoveCounterHolder"), {0.2f, 0.2f}, 0.2, 1);
    The<Tweens>().To<WidgetScale>(player->Root(), {1.15f, 1.15f}, 0.2);
    co_await PassRows(scope, ClimbPlan(places, LeaderboardRankMoveDuration * (isIntro ? 0.75f : 1)));
    co_await DropIntoPlace(scope);
    Complete();
}

// Time that is left over from one step goes into the next.
Task<> LeaderboardRankupPopupView::PassRows(Scope&, ClimbPlan plan) {
    const int startRank = shownRank;
    float elapsed = 0;
    for (int step = 0; step < plan.StepCount(); ++step) {
        shownRank = startRank - plan.PlacesAfter(step + 1);
        player->SetRank(shownRank);
        const float seconds = plan.SecondsOf(step);
        // After a long frame, elapsed may already cover the step, which then passes without a
        // frame of its own.
        while (elapsed < seconds) {
            MoveRowsDown(elapsed / seconds);
            co_await NextFrame();
            elapsed += The<Clock>().Delta();
        }
        elapsed -= seconds;

        // The row that has left at the bottom comes back at the top as somebody else, with the rank at which the
        // player will pass it.
        std::ranges::rotate(opponents, opponents.end() - 1);
        // The row needs -HiddenTopSlot more steps to reach the player. If that is 4, the row
        // placed after step 0 shows the rank reached after 5 steps.
        opponents.front()->SetElement(startRank - plan.PlacesAfter(step + 1 - HiddenTopSlot), RandomOpponent());
        // The row that was hidden in the player's slot comes round here too.
        opponents.front()->Root().Show();
    }
    // The last frame placed the rows before the rotation; this sets them on whole slots for
    // DropIntoPlace.
    MoveRowsDown(0);
}

// The player takes the place of the row in the middle, which moves down with all below it.
Task<> LeaderboardRankupPopupView::DropIntoPlace(Scope& scope) {
    for (int slot = 0; slot <= LastSlot; ++slot) {
        LeaderboardRankElementView* row = opponents[slot - HiddenTopSlot];
        // Fast steps leave gaps between the ranks; this makes them consecutive below the player.
        row->SetRank(shownRank + slot + 1);
        // After a short climb the row hidden by MakeRows has not come round yet and is still among
        // these.
        row->Root().Show();
        const auto from = static_cast<float>(slot);
        The<Tweens>()
            .Each(scope, from, from + 1, 0.15, [row](float place) { PlaceRow(*row, place); })
            .Curve(ease::OutQuint);
    }
    CreateGameAudio("item-lands");
    The<Tweens>().To<WidgetScale>(player->Root(), {1, 1}, 0.25).Curve(ease::OutBounce);
    co_await Seconds(0.25);
}

void LeaderboardRankupPopupView::Complete() {
    ClearPendingPlaces();
    if (isLeagueUp) return Later(WhileLinked, 0.5, [this] { Close(); });
    CanContinue = true;
    PlayAnimation("ShowContinue");
    if (!isIntro) player->SetEditButtonInteractable();
}

void LeaderboardRankupPopupView::Close() {
    // A late call, such as the delayed one from Complete, must do nothing once the popup is going
    // away.
    if (!LinkedEntity() || LinkedEntity().Has<Destroyed>()) return;
    // Needed here as well, since the listener can close the popup in mid-climb, before Complete
    // has run.
    ClearPendingPlaces();
    ModalStageView::Close();
    if (isIntro) {
        ShowLeaderboardProfilePopup();
    } else if (!isLeagueUp && ShouldShowProgressPopupOnAdBreak()) {
        ShowAdBreakFromLeaderboardProgressPopup();
    }
}
