// Names and flags for invented players. The hunt race itself takes whole profiles from PlayerProfileService.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/random.h"
#include "base/text/text.h"

struct LeaderboardNameGenerator {
    static constexpr std::array<std::string_view, 12> FemaleNames{"Ada",  "Amara", "Clara", "Elif", "Freya", "Hana",
                                                                  "Ines", "Lena",  "Maya",  "Nora", "Priya", "Sofia"};
    static constexpr std::array<std::string_view, 12> MaleNames{"Arjun", "Ben", "Diego", "Emil", "Hugo", "Ivan",
                                                                "Kenji", "Leo", "Malik", "Noah", "Omar", "Theo"};

    static std::string_view GetName(int gender, RandomService& random) {
        return random.Element(gender % 2 == 1 ? MaleNames : FemaleNames);
    }
    static std::string_view GetName(RandomService& random) { return GetName(random.Bool(0.5f) ? 0 : 1, random); }
};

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
