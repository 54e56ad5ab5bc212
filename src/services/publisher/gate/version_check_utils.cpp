/*
 * Compares dotted version texts number by number, after turning each into a list of integers.
 */
#include "services/publisher/gate/version_check_utils.h"

#include <algorithm>

#include "base/text/text.h"

static std::vector<int> VersionStringToInts(std::string_view version) {
    std::string plain = ReplaceAll(std::string(version), "_internal", "");
    std::erase(plain, ',');  // thousands separators
    std::vector<int> numbers;
    for (std::string_view part : Split(plain, '.')) {
        part = Trimmed(part);
        if (part.starts_with('+')) part.remove_prefix(1);
        // The element is added as 0 before the part is read, so an unreadable part still holds its
        // place.
        FromText(part, numbers.emplace_back());
    }
    return numbers;
}

int VersionCheckUtils::CompareVersions(std::string_view a, std::string_view b) {
    if (a.empty() || b.empty()) return 0;
    std::vector<int> first = VersionStringToInts(a), second = VersionStringToInts(b);
    const std::size_t length = std::max(first.size(), second.size());
    // Padding with zeros makes 1.2 equal to 1.2.0. Comparing numbers, not characters, makes 1.10
    // newer than 1.9.
    first.resize(length);
    second.resize(length);
    return first < second ? -1 : first > second;
}
