// Names and flags for invented players. The hunt race itself takes whole profiles from PlayerProfileService.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/random.h"
#include "base/text/text.h"

// content/config/LeaderboardNames.json
struct LeaderboardNameGenerator {
    std::vector<std::string> FemaleNames, MaleNames;

    const std::string& GetName(int gender, RandomService& random) const {
        return random.Element(gender % 2 == 1 ? MaleNames : FemaleNames);
    }
    const std::string& GetName(RandomService& random) const { return GetName(random.Bool(0.5f) ? 0 : 1, random); }
};
template <class F>
void Fields(F& f, LeaderboardNameGenerator& g) {
    f("FemaleNames", g.FemaleNames);
    f("MaleNames", g.MaleNames);
}

struct FlagGenerator {
    std::vector<std::string> FlagIcons;  // named by their country codes in lower case; the last is never drawn
    std::string WorldFlagCode;

    std::string GetFlagByCountryCode(std::string_view code) const {
        const std::string name = LowerCase(code);
        return std::ranges::count(FlagIcons, name) > 0 ? name : WorldFlagCode;
    }
    const std::string& GetRandomCountryFlag(RandomService& random) const {
        return FlagIcons.at(random.Int(static_cast<int>(FlagIcons.size()) - 1));
    }
};
