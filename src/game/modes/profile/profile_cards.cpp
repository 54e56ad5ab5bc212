/*
 * Fills the widgets of a player's card from a profile, and adds medal, rank and score for a line
 * in a ranking. Show goes through the virtual Setup first and then sets rank and score, which can
 * also be updated alone later.
 */
#include "game/modes/profile/profile_cards.h"

#include "base/containers/lists.h"
#include "base/text/text.h"
#include "game/modes/profile/player_profile.h"

void PlayerProfileUIViewBase::Setup(const PlayerProfile& profile, bool) {
    Find("AvatarImage").SetPicture(profile.AvatarSprite());
    Find("NameText").SetText(profile.PlayerName);
    Find("FlagImage").SetPicture(profile.CountrySprite());
    SetFlagActive(true);
}

void PlayerProfileUIViewBase::SetOutlineColor(Color color) {
    Find("OutlineImage").SetTint(color);
    Find("Flag").SetTint(color);
}

void StandingsRow::Describe(Names& names) { names("Medal", Medal)("Rank", Rank)("Score", Score)("IsOwn", IsOwn); }

void StandingsRow::Setup(const PlayerProfile& profile, bool isAI) {
    PlayerProfileUIViewBase::Setup(profile, isAI);
    IsOwn = !isAI;
}

void StandingsRow::Show(const PlayerProfile& profile, bool isAI, int rank, std::string score) {
    Setup(profile, isAI);
    SetRank(rank);
    SetScore(std::move(score));
}

void StandingsRow::SetRank(int rank, bool hasMedals) {
    static constexpr const char* Medals[] = {"gold", "silver", "bronze"};
    // Rank 2 looks up index 1, silver. Rank 4 has no medal and shows #4, and rank 0 leaves both
    // texts empty.
    const auto* medal = hasMedals ? At(Medals, rank - 1) : nullptr;
    Medal = medal ? *medal : "";
    Rank = medal || rank < 1 ? "" : FormatText("#{0}", {rank});
}
