#include "engine/device/device.h"

#include "engine/device/notifications.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(Device, OpensOnlySafeLinks) {
    const std::pair<const char*, bool> cases[] = {
        {"https://example.com/a?b=c", true},
        {"HTTP://example.com", true},
        {"mailto:help@example.com", true},
        {"market://details?id=com.example", true},
        {"file:///etc/passwd", false},
        {"javascript:alert(1)", false},
        {"/usr/bin/program", false},
        {"--version", false},
        {"https://example.com/\n--version", false},
        {"", false},
    };
    Journal journal;
    Device device(journal, false);
    std::vector<std::string> opened;
    for (const auto& [address, opens] : cases) {
        EXPECT_EQ(device.OpenLink(address), opens) << address;
        if (opens) opened.push_back(fmt::format("open {}", address));
    }
    EXPECT_EQ(journal.Lines(), opened);
}

TEST(Device, KnowsLanguageAndCountryByItsLocale) {
    struct Case {
        const char* locale;
        Language language;
        const char* country;
    };
    const Case cases[] = {
        {"de_AT", Language::German, "AT"},
        {"nb_NO", Language::Norwegian, "NO"},
        {"zh_TW", Language::ChineseTraditional, "TW"},
        {"zh_CN", Language::ChineseSimplified, "CN"},
        {"es_419", Language::Spanish, "419"},
        {"fr", Language::French, ""},
        {"fil_PH", Language::Unknown, "PH"},
        {"", Language::Unknown, ""},
    };
    Journal journal;
    Device device(journal, false);
    for (const Case& c : cases) {
        device.Locale = c.locale;
        EXPECT_EQ(device.Speaks(), c.language) << c.locale;
        EXPECT_EQ(device.Country(), c.country) << c.locale;
    }
}

TEST(Notifications, AppearWhenTheirTimeHasCome) {
    Journal journal;
    Notifications notifications(journal);
    std::vector<std::string> heard;
    const auto delivered = notifications.Delivered.Connect([&](const auto& one) { heard.push_back(one.Title); });
    const auto expired = notifications.Expired.Connect([&](const auto& one) { heard.push_back("late " + one.Title); });

    DateTime now = FromUnixSeconds(1e9);
    notifications.Update(now);
    notifications.Schedule({.Id = 1, .Title = "replaced", .DeliveryTime = now + 1s});
    notifications.Schedule({.Id = 1, .Title = "coins", .DeliveryTime = now + 1s});
    notifications.Schedule({.Id = 2, .Title = "cancelled", .DeliveryTime = now + 1s});
    notifications.Schedule({.Id = 3, .Title = "tomorrow", .DeliveryTime = now + 24h});
    notifications.Schedule({.Title = "at once"});
    notifications.Cancel(2);
    for (const auto step : {100ms, 1000ms, 1000ms}) notifications.Update(now += step);
    EXPECT_EQ(heard, (std::vector<std::string>{"at once", "coins"}));
    EXPECT_EQ(notifications.Scheduled().size(), 1u);

    notifications.Update(now + 48h);
    EXPECT_EQ(heard.back(), "late tomorrow");
    EXPECT_EQ(notifications.OnDisplay().size(), 3u);
}
