/*
 * Finds a stat by its id and turns the date texts of a war into times, with a default where there
 * is none.
 */
#include "services/social/core/team_records.h"

#include <algorithm>

#include "base/text/text.h"

namespace social {

const MemberStat* FindStat(const std::vector<MemberStat>& stats, std::string_view statMetaId) {
    const auto found = std::ranges::find(stats, statMetaId, &MemberStat::StatMetaId);
    // An empty id finds nothing, even if a stat has an empty id itself.
    return statMetaId.empty() || found == stats.end() ? nullptr : &*found;
}

std::int64_t Player::GetStatValue(std::string_view statMetaId) const {
    const MemberStat* const stat = FindStat(Stats, statMetaId);
    return stat ? stat->Value : 0;
}

static DateTime DateIn(std::string_view text) {
    DateTime date = FromTicks(0);
    FromText(Trimmed(text), date);
    return date;
}
DateTime WarState::EndDateUtc() const { return DateIn(EndDate); }
DateTime WarState::StartDateUtc() const { return DateIn(Phase1StartDate); }

}  // namespace social
