// The views that show a player, real or simulated, in every competition. Their templates are in profile.ui.
#pragma once

#include <string>

#include "base/math/math.h"
#include "ui/views/ui_view.h"

struct PlayerProfile;

// Fills those of the widgets AvatarImage, OutlineImage, Flag, FlagImage and NameText that the template has. The
// template Portrait brings the first four. The name is always plain text.
class PlayerProfileUIViewBase : public UiView {
public:
    virtual void Setup(const PlayerProfile& profile, bool isAI);
    void SetOutlineColor(Color color);
    void SetFlagActive(bool isActive) { Find("Flag").Show(isActive); }
};

// One line of a ranking: a medal or the rank, the player, and a score. The player's own line stands out.
//
//   OwnCanvas().Make<StandingsRow>("StandingsRow", list).Show(profile, isAI, 2, "2,115");
class StandingsRow : public PlayerProfileUIViewBase {
public:
    void Describe(Names& names) override;

    void Setup(const PlayerProfile& profile, bool isAI) override;
    void Show(const PlayerProfile& profile, bool isAI, int rank, std::string score);
    void SetRank(int rank, bool hasMedals = true);  // from 1; 0 shows none
    void SetScore(std::string score) { Score = std::move(score); }

private:
    Value<std::string> Medal, Rank, Score;
    Value<bool> IsOwn;
};
