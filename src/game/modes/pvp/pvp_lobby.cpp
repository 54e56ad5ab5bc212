/*
 * Leads from the announcement or the card at home, through the choice of an avatar if needed, to a
 * lobby that loads the map. The lobby takes its opponents from PvpMatchmaking before the search
 * begins, puts them on covered cards and uncovers these one after another, so the search is a
 * timed show. Its timers belong to the searching scope, which is reopened when the profile is
 * edited and ended when the lobby closes.
 */
#include "game/modes/pvp/pvp_lobby.h"

#include "base/math/random.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "game/map/map_records.h"
#include "game/modes/pvp/pvp_service.h"
#include "ui/modals/modal_queries.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

using namespace PvpService;

static constexpr double RevealSeconds = 0.5;

void PvpSurfacingPopupView::OnPlayClicked() { GoBackToPvpMode(); }

void PvpLevelGridElement::Describe(Names& names) {
    names("Icon", Icon)("TileColor", TileColor)("CupText", CupText)("Play", &PvpLevelGridElement::Play);
}

// Needs at least one map in the settings, since at(0) throws on an empty list. The cup text stays
// blank both without a count and with a count of zero.
void PvpLevelGridElement::OnLinked() {
    Setup(Settings().PvpWorldData.Get(), Settings().Levels->PvpMaps.at(0).LevelData.Map.Get(), false);
    IsLocked = false;
    Icon = Settings().MenuLevelIconRef.Key;
    TileColor = ToText(Settings().MenuTileColor);
    const auto* cups = Game().Find<PvpTotalEarnedCupsCount>();
    CupText = cups && cups->Value > 0 ? FormatText(Localized("Pvp.Cups"), {cups->Value}) : "";
}

void PvpLevelGridElement::LoadLevel() { OpenLobbyScreenOrAvatarSelectionOnFirstSession(); }

// The popup can also be opened from the lobby to edit the profile. The lobby is then still there
// and must not be opened a second time.
void PickYourAvatarUIHuntPvpPopup::OnConfirmButtonClicked() {
    PickYourAvatarUIPopup::OnConfirmButtonClicked();
    if (!IsModalShowed("PvpLobbyScreen")) OpenLobbyScreen(Game().Has<PvpWeekendEventEnabled>());
}

// --- a card of the lobby

void PlayerProfileUIViewPvpLobby::Describe(Names& names) {
    names("IsAi", IsAi)("IsUnknown", IsUnknown)("IsSearching", IsSearching);
    names("EditProfile", &PlayerProfileUIViewPvpLobby::EditProfile);
}

// The human's card is known from the start; an opponent's card stays covered until Reveal uncovers
// it.
void PlayerProfileUIViewPvpLobby::Setup(const PlayerProfile& profile, bool isAI) {
    PlayerProfileUIViewBase::Setup(profile, isAI);
    IsAi = isAI;
    SetUnknownPanelActive(isAI);
}

void PlayerProfileUIViewPvpLobby::StartSearching() {
    IsSearching = true;
    (*this)["SearchPlayerAnimator"].SetTurn(The<RandomServices>().Looks.Float(0, 360));
    PlayAnimation("Search");
}

void PlayerProfileUIViewPvpLobby::StopSearching() { PlayAnimation("Reveal"); }

// Covering and uncovering both end the search, so a card cannot be left in its searching look. The
// flag is hidden with the rest of an unknown profile.
void PlayerProfileUIViewPvpLobby::SetUnknownPanelActive(bool isActive) {
    IsUnknown = isActive;
    IsSearching = false;
    SetFlagActive(!isActive);
}

// --- the lobby

void PvpLobbyScreen::Describe(Names& names) {
    names("Title", Title)("Hint", Hint)("CanLeave", CanLeave)("IsReady", IsReady)("PlayersContainer", PlayersContainer);
}

// Without a PvpMatchmaking there is nothing to search for and the lobby closes. This comes before
// the listeners are set, so OnClosed does not run for such a lobby.
void PvpLobbyScreen::OnLinked() {
    const auto* given = LinkedEntity().Find<PvpMatchmaking>();
    if (!given) return Close();
    matchmaking = *given;
    Title = matchmaking.Title;
    Hint = matchmaking.Hint;
    CanLeave = matchmaking.CanGoBack;
    Listeners.On<SelfAdded<Destroyed>>(LinkedEntity(), [this] { OnClosed(); });
    // After a quick load the lobby would hide the start of the stage.
    Listeners.On<Added<MapDataRecord>>(Game(), [this] {
        if (LinkedEntity()) Close();
    });
    StartMatchmaking();
}

// The search is ended first so that it cannot load a map after the lobby is gone. Closing counts
// as a cancel only if no map has been started.
void PvpLobbyScreen::OnClosed() {
    searching.End();
    // OnCancelled may request the home screen, and a request that is made while events are delivered ends with this
    // frame.
    if (!hasStartedMap && matchmaking.OnCancelled) Game().NextFrame(matchmaking.OnCancelled);
}

// Also called again after the profile was edited, so it ends the old cards and asks for opponents
// anew. The human goes in first, and the rest of the class relies on that: index 0 is never
// searched for.
void PvpLobbyScreen::StartMatchmaking() {
    std::vector<GameEntity> players = matchmaking.Opponents();
    players.insert(players.begin(), GetPlayerEntity());
    for (View* card : std::exchange(cards, {})) {
        card->SetShown(false);
        OwnCanvas().End(*card);
    }
    for (const GameEntity player : players) {
        auto& card = OwnCanvas().Make<PlayerProfileUIViewPvpLobby>("PlayerProfileUIViewPvpLobby", PlayersContainer);
        card.Setup(player.Get<PvpPlayerProfileData>().Value, player.Has<PvpPlayerAI>());
        card.EditProfileButtonClicked.Connect(WhileLinked, [this] { OnPlayerEditProfileButtonClicked(); });
        cards.push_back(&card);
    }
    IsReady = false;
    searching.Reopen(WhileLinked);
    Search(searching).Forget();
}

// Each opponent appears when its own duration is over. With 2 and 3 seconds, the first reveal
// starts at 1.5 and is complete at 2, and the second runs from 4.5 to 5. Taking RevealSeconds off
// the first wait alone shifts all later ones too.
Task<> PvpLobbyScreen::Search(Scope& scope) {
    if (cards.size() > 1) cards[1]->StartSearching();
    for (std::size_t card = 1; card < cards.size(); ++card) {
        co_await Seconds(matchmaking.FindPlayerDuration() - (card == 1 ? RevealSeconds : 0), Time::Real);
        Reveal(scope, card).Forget();
    }
    // Lets the last reveal finish before the lobby reports that it is ready.
    co_await Seconds(RevealSeconds, Time::Real);
    IsReady = true;
    co_await Seconds(1, Time::Real);
    // Set before LoadMap, because the loaded map closes the lobby, and OnClosed would otherwise
    // take that for a cancel.
    hasStartedMap = true;
    CanLeave = false;
    matchmaking.LoadMap();
    co_await Seconds(1, Time::Real);
    Close();
}

// Runs beside Search, which does not wait for it. The next card begins its search at 0.3 seconds,
// while this one is still turning, and this one is uncovered at 0.5.
Task<> PvpLobbyScreen::Reveal(Scope&, std::size_t card) {
    constexpr double NextSearchSeconds = 0.3;
    cards[card]->StopSearching();
    co_await Seconds(NextSearchSeconds, Time::Real);
    if (card + 1 < cards.size()) cards[card + 1]->StartSearching();
    co_await Seconds(RevealSeconds - NextSearchSeconds, Time::Real);
    cards[card]->SetUnknownPanelActive(false);
    CreateAppAudio("rival-found");
}

// Once the map has been started the profile can no longer be edited here. Reopening the scope
// stops the running search, which could otherwise load the map behind the popup. The human's card
// is skipped when the others are covered again.
void PvpLobbyScreen::OnPlayerEditProfileButtonClicked() {
    const GameEntity popup = hasStartedMap ? GameEntity() : OpenAvatarSelectionPopup(true);
    if (!popup) return;
    searching.Reopen(WhileLinked);
    IsReady = false;
    for (PlayerProfileUIViewPvpLobby* card : std::span(cards).subspan(1)) card->SetUnknownPanelActive(true);
    // The new search starts when the popup is gone, whether or not anything was changed in it.
    Listeners.On<Gone>(popup, [this] {
        // A frame later, the human's entity has the new profile.
        Later(searching, 0.05, [this] { StartMatchmaking(); });
    });
}
