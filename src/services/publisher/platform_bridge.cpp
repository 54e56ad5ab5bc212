/*
 * Delivers the plugin's answers to their callbacks and plays the phone's plugin on a desktop.
 * Plain facts are returned directly, from the device, a stored counter or the system. Permission
 * and token requests start a task that asks the device and passes the outcome to Receive, the same
 * way in which a script's answers can arrive by name.
 */
#include "services/publisher/platform_bridge.h"

#include <sys/resource.h>

#include "engine/device/device.h"
#include "engine/network/encoding.h"
#include "engine/scene/stage.h"
#include "services/publisher/counters.h"
#include "services/publisher/device_facts.h"

bool OrrivantAndroid::Receive(std::string_view name, const std::string& text) {
    // Uses find, since operator[] would create an entry for an unknown name and the next call
    // would then return true. An entry comes into being only through Callback.
    const auto found = callbacks.find(name);
    if (found == callbacks.end()) return false;
    found->second.Raise(text);
    return true;
}

namespace {

// A phone knows when an app was installed. Here the first start counts.
constexpr Counter<std::int64_t> FirstInstallTime{"desk_first_install_time"};

class OrrivantAndroidOnDesk final : public OrrivantAndroid {
public:
    OrrivantAndroidOnDesk() {
        // Written only while no time is stored, so later starts keep the first one.
        if (FirstInstallTime.Get() <= 0) FirstInstallTime.Set(Timestamp());
    }

    std::string FetchAdId() const override {
        const std::string hex = IdFor("advertising");
        // Takes the first 32 of the 64 hex digits and groups them 8-4-4-4-12, the usual form of an
        // advertising id.
        return fmt::format("{}-{}-{}-{}-{}", hex.substr(0, 8), hex.substr(8, 4), hex.substr(12, 4), hex.substr(16, 4),
                           hex.substr(20, 12));
    }
    std::string GetBuildNumber() const override { return "1"; }
    std::string GetLocale() const override { return device.Locale; }
    std::int64_t GetFirstInstallTime() const override { return FirstInstallTime.Get(); }
    float GetBatteryLevel() const override { return 1; }

    // The peak, since the current figure would have to be read from a file.
    int GameMemoryUsage() const override {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        // Linux gives ru_maxrss in kilobytes, so 204800 becomes 200 megabytes.
        return static_cast<int>(usage.ru_maxrss / 1024);
    }
    int GameMemoryUsagePercentage() const override {
        // Multiplies first, because the integer division would otherwise give 0: 200 of 8000
        // megabytes is 20000 / 8000 = 2 percent. The lower bound of 1 prevents a division by zero.
        return GameMemoryUsage() * 100 / std::max(device.MemoryMegabytes, 1);
    }

    void GetNotificationPermission() override { AskForPermission().Forget(); }
    void GetToken() override { AskForToken().Forget(); }
    void AskForIntent() override { The<Journal>().Write("plugin: askForIntent"); }

    void SetGdprConsent(std::string_view adNetwork, bool consent) override {
        The<Journal>().Write("plugin: GDPR consent for {} is {}", adNetwork, consent);
    }

    bool OpenUrlInWebView(const std::string& url) override {
        The<Journal>().Write("plugin: openURLInWebView");
        return device.OpenLink(url);
    }
    bool OpenUrlInCustomTab(const std::string& url) override {
        The<Journal>().Write("plugin: openURLInCustomTab");
        return device.OpenLink(url);
    }

    Scope Life{"publisher plugin"};

private:
    // Derives a separate id for each purpose from the one device id. It stays the same for as long
    // as the device id does, and the device id cannot be read back from it.
    std::string IdFor(std::string_view purpose) const { return Hex(HmacSha256(device.Id, purpose)); }

    Task<> AskForPermission() {
        const bool isGranted = co_await device.Ask(Life, Party::Player, "push notifications");
        Receive("ReceiveNotificationPermission", isGranted ? "granted" : "denied");
    }
    Task<> AskForToken() {
        const bool isGiven = co_await device.Ask(Life, Party::OnlineServices, "a push token");
        // One callback carries both outcomes, so its listener has to tell the text "ERROR" from a
        // token.
        Receive("SetDeviceToken", isGiven ? IdFor("push") : "ERROR");
    }

    Device& device = The<Device>();
};

// The window counts as a phone whose shorter side measures 360 dp.
class TemblaAdsAndroidOnDesk final : public TemblaAdsAndroid {
public:
    float ConvertDpToPixel(float dp) const override {
        constexpr float ShorterSideDp = 360;
        const Vec2 screen = The<Stage>().Screen();
        // The shorter side makes the result independent of the orientation: in a window of 1080 by
        // 1920, 50 dp are 50 * 1080 / 360 = 150 pixels, and 1920 by 1080 gives the same.
        return dp * std::min(screen.X, screen.Y) / ShorterSideDp;
    }
};

}  // namespace

std::unique_ptr<OrrivantAndroid> MakeOrrivantAndroidOnDesk() { return std::make_unique<OrrivantAndroidOnDesk>(); }
std::unique_ptr<TemblaAdsAndroid> MakeTemblaAdsAndroidOnDesk() { return std::make_unique<TemblaAdsAndroidOnDesk>(); }
