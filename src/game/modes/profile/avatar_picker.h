// The popup in which players choose their avatar, name and country, and its parts.
#pragma once

#include <vector>

#include "game/modes/profile/player_profile.h"
#include "game/modes/profile/profile_cards.h"
#include "ui/modals/modal_stage_view.h"

// An avatar with its price. A tap buys it if need be, and wears it.
class PlayerProfileUIViewAvatar : public PlayerProfileUIViewBase {
public:
    void Describe(Names& names) override { names("IsActive", IsActive); }

    using PlayerProfileUIViewBase::Setup;
    void Setup(const AvatarData& shown);
    void Refresh() { Setup(*avatar); }

private:
    void OnLinked() override;
    void OnAvatarBoughtOrSelected();

    Value<bool> IsActive;
    const AvatarData* avatar = nullptr;
    bool wasLocked = false;  // at the last Setup; a purchase unlocks the avatar before the card hears of it
};

class PlayerProfileAvatarContainerUI : public UiView {
public:
    void Describe(Names& names) override { names("AvatarsContainer", AvatarsContainer); }
    void Setup(const PlayerProfile& profile);

private:
    void OnLinked() override;

    Widget AvatarsContainer;
    std::vector<PlayerProfileUIViewAvatar*> cards;
};

// The name field and the choice of country.
class PlayerProfileEditorUI : public UiView {
public:
    void Describe(Names& names) override { names("Name", Name); }

    void Setup(const PlayerProfile& profile);
    PlayerProfile GetPlayerEditorProfileWithNameAndCountry() const;  // an empty field gives the previous name
    void ApplyPlayerInfo() const;                                    // to the player's own profile

private:
    Value<std::string> Name;
    std::string previousName;
};

// An avatar applies at once; the name and the country apply when they are confirmed.
class PickYourAvatarUIPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("Confirm", &PickYourAvatarUIPopup::OnConfirmButtonClicked); }

protected:
    void OnLinked() override;
    virtual void OnConfirmButtonClicked();
};

// The player's avatar in the top bar at home.
class HomeAvatarButton : public PlayerProfileUIViewBase {
    void OnLinked() override;
};
