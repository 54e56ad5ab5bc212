/*
 * Tests the country rules, the vibration setting and the permission for notifications against a
 * scripted device. The fixture provides the services that the code looks up, and the tests steer
 * them through the device's locale, the player's replies, the store and the clock. Effects are
 * read back from the journal, the signals and the analytics events.
 */
#include <gtest/gtest.h>

#include "app/config/app_config.h"
#include "app/device/locale_service.h"
#include "app/device/notification_service.h"
#include "app/device/taptic_feedback.h"
#include "app/hub/app_paused_service.h"
#include "app/tracking/tracking.h"
#include "base/files/temporary_folder.h"
#include "engine/device/device.h"
#include "engine/store/store.h"

namespace {

// The order of the members matters: the device and the notifications take the journal, the tasks
// take the clock, and the store lies in the temporary folder, so what is used is built first and
// destroyed last.
class DeviceServicesTest : public testing::Test {
protected:
    using Lines = std::vector<std::string>;
    TemporaryFolder folder;
    Provided<Clock> clock;
    Provided<Tasks> tasks{clock};
    Provided<Journal> journal;
    Provided<Device> device{journal, false};
    Provided<Notifications> notifications{journal};
    Provided<Store> store{folder.Path};
    Provided<AppPausedService> paused;
    Provided<Tracking> tracking;
    AppConfig config{.TapticFeedbackEnabledByDefault = true};
    Provide<const AppConfig> configHere{config};
};

TEST_F(DeviceServicesTest, TheCountryDecidesOnConsent) {
    struct Case {
        const char *locale, *override, *region;
        bool gdpr, ccpa;
    };
    const Case cases[] = {
        {"fr_FR", nullptr, "FR", true, false},
        {"en_US", nullptr, "US", false, true},
        {"en", nullptr, "", false, false},
        {"en_US", "CH", "CH", true, false},
    };
    // The row with an override comes last because the store keeps its value for the following
    // rounds. The service reads the country in its constructor, hence a new one for each row.
    for (const Case& c : cases) {
        device.Locale = c.locale;
        if (c.override) store.SetText("Fendral.Locale.Region", c.override);
        const LocaleService service;
        EXPECT_EQ(service.Region, c.region);
        EXPECT_EQ(service.NeedsGdprConsent(), c.gdpr) << c.region;
        EXPECT_EQ(service.NeedsCcpaConsent(), c.ccpa) << c.region;
    }
}

TEST_F(DeviceServicesTest, VibratesWhereThePlayerWantsIt) {
    TapticFeedback(ImpactFeedback::Heavy);
    TapticFeedback(ImpactFeedback::None);
    TapticFeedback(NotificationFeedback::Success);
    std::vector<bool> changes;
    const Connection heard = VibrationStateChanged().Connect([&](bool isOn) { changes.push_back(isOn); });
    // Vibration is on by default here, so true changes nothing, the first false is announced, and
    // the second false is again no change.
    for (const bool isOn : {true, false, false}) SetVibrationEnabled(isOn);
    EXPECT_EQ(changes, std::vector{false});
    TapticFeedback(ImpactFeedback::Light);
    // Heavy gives 50 ms and Success 20 ms. None is silent, and Light comes after vibration was
    // turned off.
    EXPECT_EQ(journal.Lines(), (Lines{"vibrate 50 ms", "vibrate 20 ms"}));
    EXPECT_FALSE(IsVibrationEnabled());
}

TEST_F(DeviceServicesTest, ReportsThePermissionForNotificationsWhenItChanges) {
    Lines reported;
    struct Nowhere : Analytics {
        void LogEvent(std::string_view, const FendralParameters&) override {}
        void SetUserProperty(std::string_view, std::string_view) override {}
    } nowhere;
    tracking.Open(nowhere);
    Scope scope("test");
    tracking.AnalyticsEventLogged.Connect(scope, [&](std::string_view, const FendralParameters& parameters) {
        reported.push_back(std::get<std::string>(parameters[0].Value));
    });
    struct Case {
        Reply reply;
        double seconds;
        bool isAllowed;
    };
    // Each round builds a new service, which starts from the answer that the previous round
    // stored. Yes, Yes, No, Later therefore yields three events: the second Yes changes nothing.
    // The late reply needs 11 seconds on the clock.
    for (const Case& c :
         {Case{Reply::Yes, 1, true}, {Reply::Yes, 1, true}, {Reply::No, 1, false}, {Reply::Later, 11, true}}) {
        device.Replies[Party::Player] = c.reply;
        NotificationService start;
        const Task<> asked = start.CheckPermission(scope);
        EXPECT_TRUE(paused.IsCheckingNotificationPermissions);
        clock.Advance(c.seconds);
        tasks.RunTurn();
        EXPECT_FALSE(asked.IsRunning());
        EXPECT_EQ(start.HasPermissions(), c.isAllowed);
        EXPECT_FALSE(paused.IsCheckingNotificationPermissions);
    }
    EXPECT_EQ(reported, (Lines{"True", "False", "True"}));
}

}  // namespace
