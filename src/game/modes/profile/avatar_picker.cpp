/*
 * Lets the player pick an avatar, a name and a country, on two different paths. A tap on an avatar
 * card goes through its BuyButton to SelectAvatar at once, and the container then refreshes its
 * cards. Name and country stay in the editor until Confirm, which merges them with the avatar worn
 * by then and replaces the profile record. That record is the shared state: the home button
 * listens to it and redraws itself.
 */
#include "game/modes/profile/avatar_picker.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "game/economy/widgets/buy_button.h"
#include "ui/widgets/dropdown.h"

using PlayerProfileService::OwnProfile;

static const TrovaraPlayerProfileConfig& Settings() { return Config<TrovaraPlayerProfileConfig>(); }

// The profile is missing until the user data has loaded.
static bool RequireOwnProfile() {
    static const Logger logger{"Profile"};
    const bool exists = Game().Has<PlayerProfileRecord>();
    if (!exists) logger.Error("[Player Profile] cannot get player profile");
    return exists;
}

// The order decides: the worn avatar has the active colour however it is unlocked, and only then
// does the way to unlock it count.
static Color GetColorForPlayerCardBasedOnUnlockMethod(BuyType buyType, bool isActive) {
    if (isActive) return Settings().ActiveAvatarColor;
    if (buyType == BuyType::IAP) return Settings().IAPAvatarColor;
    return buyType == BuyType::Rv ? Settings().RVAvatarColor : Settings().DefaultAvatarColor;
}

void PlayerProfileUIViewAvatar::OnLinked() {
    Part<BuyButton>()->Bought.Connect(WhileLinked, [this] { OnAvatarBoughtOrSelected(); });
}

void PlayerProfileUIViewAvatar::Setup(const AvatarData& shown) {
    // Only the address is kept, for Refresh and for the tap, so the AvatarData must outlive the
    // card.
    avatar = &shown;
    IsActive = OwnProfile().AvatarID == shown.ID;
    wasLocked = shown.BuyType != BuyType::Free && !shown.IsUnlocked();
    const Color color = GetColorForPlayerCardBasedOnUnlockMethod(shown.BuyType, IsActive);

    BuyButton& buy = *Part<BuyButton>();
    // An avatar that is already unlocked is set up as free, so that a tap selects it and asks for
    // no second payment.
    buy.Setup({.BuyType = wasLocked ? shown.BuyType : BuyType::Free, .IapProduct = shown.IAPProductData},
              "_avatar_unlock");
    buy.OnVideoRewarded = [&shown] { shown.SetAsUnlocked(); };
    buy["BuyButtonContainer"].Show(wasLocked && !*IsActive);
    buy["BuyButtonContainer"].SetTint(color);
    SetOutlineColor(color);
    Setup({.AvatarID = shown.ID}, false);
}

void PlayerProfileUIViewAvatar::OnAvatarBoughtOrSelected() {
    PlayerProfileService::SelectAvatar(*avatar);
    // IsUnlocked cannot tell here whether this tap was a purchase, as the avatar is unlocked by
    // now in either case. The exchange also keeps a second tap from reporting the unlocking again.
    if (std::exchange(wasLocked, false)) {
        TrackAvatarUnlocked(avatar->ID, avatar->BuyType == BuyType::IAP ? "iap" : "rv");
    }
}

void PlayerProfileAvatarContainerUI::OnLinked() {
    const auto refresh = [this] {
        for (PlayerProfileUIViewAvatar* card : cards) card->Refresh();
    };
    Listeners.On<Added<PlayerProfileAvatarSelected>>(LinkedEntity(),
                                                     [this, refresh] { Later(WhileLinked, 0.1, refresh); });
}

void PlayerProfileAvatarContainerUI::Setup(const PlayerProfile& profile) {
    // The list holds plain pointers, so it is emptied in the same step that ends the cards; a
    // second Setup starts with none.
    for (View* card : std::exchange(cards, {})) OwnCanvas().End(*card);
    for (const AssetRef<AvatarData>& avatar : Settings().AvatarData) {
        if (!avatar->CanBeBought && !avatar->IsUnlocked()) continue;
        auto& card = OwnCanvas().Make<PlayerProfileUIViewAvatar>("PlayerProfileUIViewAvatar", AvatarsContainer);
        card.Link(LinkedEntity());
        card.Setup(*avatar);
        // The worn avatar comes first in the container, while the vector keeps the order of the
        // config.
        if (avatar->ID == profile.AvatarID) card.Root().MoveTo(0);
        cards.push_back(&card);
    }
}

void PlayerProfileEditorUI::Setup(const PlayerProfile& profile) {
    // The saved name is remembered as well, since the player may leave the field with nothing that
    // can be drawn.
    Name = previousName = profile.PlayerName;
    std::vector<DropdownOption> options;
    for (const PlayerProfileCountry& country : Settings().CountriesListData->Countries) {
        options.push_back({country.ID, "@Country." + country.ID, country.CountrySprite.Key});
    }
    Dropdown& countries = *Part<Dropdown>();
    countries.SetOptions(std::move(options));
    countries.SetValue(countries.IndexOf(profile.CountryID));
}

PlayerProfile PlayerProfileEditorUI::GetPlayerEditorProfileWithNameAndCountry() const {
    const Dropdown& countries = *Part<Dropdown>();
    return {.PlayerName = PlayerProfileService::IsVisible(*Name) ? *Name : previousName,
            .CountryID = countries.Options().at(countries.ChosenIndex()).Id};
}

void PlayerProfileEditorUI::ApplyPlayerInfo() const {
    if (!RequireOwnProfile()) return;
    PlayerProfile profile = GetPlayerEditorProfileWithNameAndCountry();
    // The editor knows no avatar and leaves that field empty. It is read from the record now, not
    // when the popup opened, because a tap on a card may have changed it since.
    profile.AvatarID = OwnProfile().AvatarID;
    Game().Replace(PlayerProfileRecord{std::move(profile)});
}

void PickYourAvatarUIPopup::OnLinked() {
    if (!RequireOwnProfile()) return;
    Part<PlayerProfileEditorUI>()->Setup(OwnProfile());
    Part<PlayerProfileAvatarContainerUI>()->Setup(OwnProfile());
}

void PickYourAvatarUIPopup::OnConfirmButtonClicked() {
    Part<PlayerProfileEditorUI>()->ApplyPlayerInfo();
    Close();
}

void HomeAvatarButton::OnLinked() {
    // Replacing the record raises Added again, so a new name or avatar shows here without the
    // popup knowing this button.
    Listeners.On<Added<PlayerProfileRecord>>(LinkedEntity(), [this] { Setup(OwnProfile(), false); });
    Setup(OwnProfile(), false);
}
