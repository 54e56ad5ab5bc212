/*
 * Checks link filtering, locale parsing and the life of notifications without a real phone. The
 * journal shows what would have happened, and the tests move time by hand. A second Phone on the
 * same temporary folder plays the next start of the game, because scheduled messages persist
 * there.
 */
#include "engine/device/device.h"

#include "engine/device/notifications.h"

#include "base/files/temporary_folder.h"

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
    // Comparing the whole journal also proves that a refused address leaves no line there.
    EXPECT_EQ(journal.Lines(), opened);
}

TEST(Device, KnowsLanguageAndCountryByItsLocale) {
    struct Case {
        const char* locale;
        Language language;
        const char* country;
    };
    // A region need not be two letters, a locale may lack one, and an unknown language still
    // yields its country.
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

// The phone, from one start of the game to the next.
struct Phone {
    explicit Phone(const TemporaryFolder& folder) : Messages(Log, folder.Path / "notifications.json") {}

    void Open(DateTime now) {
        Messages.OpenChannel({});
        Messages.Update(now);
    }
    void Allow() {
        // The simulated player answers after half a second, so the clock moves past that and a
        // turn of the tasks lets the request finish.
        Messages.AskPermission(Life).Forget();
        Time.Advance(1);
        Waiting.RunTurn();
    }

    // Order matters: members are built from top to bottom, so the clock precedes the tasks that
    // use it, and the journal precedes the device and messages. The connections come last and are
    // therefore cut first.
    Provided<Clock> Time;
    Provided<Tasks> Waiting{Time};
    Scope Life{"phone"};
    Journal Log;
    Provided<Device> Itself{Log, false};
    Notifications Messages;
    std::vector<std::string> Heard;
    Connection Delivered = Messages.Delivered.Connect([this](const auto& one) { Heard.push_back(one.Title); });
    Connection Expired = Messages.Expired.Connect([this](const auto& one) { Heard.push_back("unseen " + one.Title); });
};
using Titles = std::vector<std::string>;

TEST(Notifications, AppearWhileThePlayerIsAway) {
    const TemporaryFolder folder;
    DateTime now = FromUnixSeconds(1e9);
    Phone phone(folder);
    Notifications& messages = phone.Messages;
    phone.Allow();
    phone.Open(now);
    // A second message with the same Id replaces the first.
    messages.Schedule({.Id = 1, .Title = "replaced", .DeliveryTime = now + 1s});
    messages.Schedule({.Id = 1, .Title = "coins", .DeliveryTime = now + 1s});
    messages.Schedule({.Id = 2, .Title = "cancelled", .DeliveryTime = now + 1s});
    messages.Schedule({.Id = 3, .Title = "tomorrow", .Data = "ln_day", .DeliveryTime = now + 24h});
    messages.Schedule({.Title = "on leaving"});
    messages.Cancel(2);
    // The clock reaches 0.9 s, then 1.9 s, so the message due at 1 s falls into the second step,
    // while the player is still in the game.
    for (const auto step : {900ms, 1000ms}) messages.Update(now += step);
    EXPECT_EQ(phone.Heard, Titles{"unseen coins"});

    messages.Leave();
    // The tap waits for the message with this data, so the one that appears first does not become
    // the opener.
    messages.TapNext("ln_day");
    messages.Update(now += 1h);
    EXPECT_EQ(phone.Heard.back(), "on leaving");
    EXPECT_FALSE(messages.Opener()) << "it has not appeared yet";
    messages.Leave();
    messages.TapNext("ln_day");
    messages.Update(now += 24h);
    EXPECT_EQ(phone.Heard.back(), "tomorrow");
    ASSERT_TRUE(messages.Opener());
    EXPECT_EQ(messages.Opener()->Title, "tomorrow");
    // Coming back without a tap clears the opener.
    messages.Leave();
    messages.Update(now += 1s);
    EXPECT_FALSE(messages.Opener());
}

TEST(Notifications, OutliveTheGame) {
    const TemporaryFolder folder;
    const DateTime now = FromUnixSeconds(1e9);
    {
        Phone phone(folder);
        phone.Allow();
        phone.Open(now);
        phone.Messages.Schedule({.Title = "soon", .DeliveryTime = now + 1h});
        phone.Messages.Schedule({.Title = "much later", .DeliveryTime = now + 48h});
    }
    {
        Phone phone(folder);
        // The message due after 1 h is held until Open opens the channel, not lost.
        phone.Messages.Update(now + 24h);
        EXPECT_EQ(phone.Heard, Titles{}) << "the game does not listen yet";
        phone.Open(now + 24h);
        EXPECT_EQ(phone.Heard, Titles{"soon"});
        phone.Itself.Replies[Party::Player] = Reply::No;
        phone.Allow();
    }
    Phone phone(folder);
    // At 72 h the message due at 48 h would have come, had the permission not been withdrawn
    // above.
    phone.Open(now + 72h);
    EXPECT_EQ(phone.Heard, Titles{}) << "the player allows none any more";
    EXPECT_TRUE(phone.Messages.Scheduled().empty());
}
