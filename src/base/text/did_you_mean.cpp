/*
 * Finds the known name that is the fewest edits away from a wrong one. DidYouMean sets a limit
 * from the length of the wrong word and tightens it with each nearer name that Distance reports.
 */
#include "base/text/did_you_mean.h"

#include <fmt/core.h>

#include <algorithm>
#include <numeric>

static int Distance(std::string_view a, std::string_view b) {
    // Edit distance in which swapping two adjacent letters counts as one edit.
    std::vector<int> before(b.size() + 1), row(b.size() + 1), last(b.size() + 1);
    // From nothing to the first j letters of b takes j insertions.
    std::iota(last.begin(), last.end(), 0);
    for (std::size_t i = 1; i <= a.size(); ++i) {
        row[0] = static_cast<int>(i);
        for (std::size_t j = 1; j <= b.size(); ++j) {
            row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + (a[i - 1] != b[j - 1])});
            if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1])
                row[j] = std::min(row[j], before[j - 2] + 1);
        }
        // Rotates the rows: the one just filled becomes last, the old last becomes before, and the
        // oldest is reused.
        std::swap(before, last);
        std::swap(last, row);
    }
    return last[b.size()];
}

std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known) {
    std::string_view nearest;
    // Longer words may differ more: 5 letters allow 2 edits, 9 allow 4.
    int least = static_cast<int>(wrong.size()) / 3 + 1;
    for (const std::string_view name : known) {
        if (name == wrong) continue;  // it is known, but wrong in this place
        // As many edits as the name has letters can mean that nothing is shared, so "b" is not
        // offered for "a".
        if (const int distance = Distance(wrong, name); distance <= least && distance < static_cast<int>(name.size())) {
            // On a tie the earlier name stays.
            if (nearest.empty() || distance < least) nearest = name;
            least = distance;
        }
    }
    return nearest.empty() ? std::string() : fmt::format(", did you mean '{}'?", nearest);
}
