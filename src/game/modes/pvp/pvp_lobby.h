// The views that lead into a match: the announcement, the card at home, and the lobby that searches for opponents.
#pragma once

#include <vector>

#include "game/economy/world_cards/level_grid_element.h"
#include "game/modes/openings/mode_openings.h"
#include "game/modes/profile/avatar_picker.h"
#include "game/modes/pvp/pvp_records.h"

class PvpSurfacingPopupView : public ModeSurfacingPopup {
    void OnPlayClicked() override;
};

class PvpLevelGridElement : public HomeLevelGridElement {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void LoadLevel() override;

    Value<std::string> Icon, TileColor, CupText;
};

// Confirming goes on to the lobby.
class PickYourAvatarUIHuntPvpPopup : public PickYourAvatarUIPopup {
    void OnConfirmButtonClicked() override;
};

// An opponent's card is unknown at first, then searched for, then revealed.
class PlayerProfileUIViewPvpLobby : public PlayerProfileUIViewBase {
public:
    void Describe(Names& names) override;

    void Setup(const PlayerProfile& profile, bool isAI) override;
    void StartSearching();
    void StopSearching();
    void SetUnknownPanelActive(bool isActive);

    Signal<> EditProfileButtonClicked;

private:
    void EditProfile() { EditProfileButtonClicked.Raise(); }

    Value<bool> IsAi, IsUnknown, IsSearching;
};

// Its entity has a PvpMatchmaking; open it with PvpService::OpenLobbyScreen or OpenLobbyFor.
class PvpLobbyScreen : public ModalStageView {
public:
    void Describe(Names& names) override;
    bool CanGoBack() const override { return CanLeave; }

private:
    void OnLinked() override;
    void StartMatchmaking();
    Task<> Search(Scope& scope);
    Task<> Reveal(Scope& scope, std::size_t card);
    void OnPlayerEditProfileButtonClicked();
    void OnClosed();

    Value<std::string> Title, Hint;
    Value<bool> CanLeave, IsReady;
    Widget PlayersContainer;
    PvpMatchmaking matchmaking;
    std::vector<PlayerProfileUIViewPvpLobby*> cards;  // the human's is the first
    Scope searching{"matchmaking"};
    bool hasStartedMap = false;
};
