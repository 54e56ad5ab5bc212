/*
 * Looks up one parameter and turns its text into a list.
 */
#include "services/publisher/ad_config.h"

#include <algorithm>

#include "base/text/text.h"

std::vector<std::string> AdConfig::GetList(std::string_view key, std::vector<std::string> missing) const {
    const auto found = std::ranges::find(Parameters, key, &AdConfigParameter::Key);
    if (found == Parameters.end()) return missing;
    // A key present without a value gives an empty list, not `missing`.
    if (!found->Value) return {};
    const std::vector<std::string_view> parts = Split(*found->Value);
    return {parts.begin(), parts.end()};
}
