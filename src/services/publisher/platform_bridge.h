// The publisher's plugin on the phone. The game calls it through this interface, and it answers later by calling one
// of the named callbacks with a text:
//
//     The<OrrivantAndroid>().Callback("OnDeepLink").Connect(life, [](const std::string& url) { ... });
//
// A script plays the phone's part with `bridge OnDeepLink trovara://shop`.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/tasks/signal.h"

class OrrivantAndroid {
public:
    virtual ~OrrivantAndroid() = default;

    virtual std::string FetchAdId() const = 0;
    virtual std::string GetBuildNumber() const = 0;
    virtual std::string GetLocale() const = 0;
    virtual std::int64_t GetFirstInstallTime() const = 0;  // Unix milliseconds
    virtual int GameMemoryUsage() const = 0;               // megabytes
    virtual int GameMemoryUsagePercentage() const = 0;
    virtual float GetBatteryLevel() const = 0;  // 0 to 1

    virtual void GetNotificationPermission() = 0;  // answered by "ReceiveNotificationPermission"
    virtual void GetToken() = 0;                   // answered by "SetDeviceToken"
    virtual void AskForIntent() = 0;               // answered by "OnDeepLink" if a link opened the game

    virtual void SetGdprConsent(std::string_view adNetwork, bool consent) = 0;

    // False for an address that is not safe to open. Closing the web view calls "OnWebViewClosed".
    virtual bool OpenUrlInWebView(const std::string& url) = 0;
    virtual bool OpenUrlInCustomTab(const std::string& url) = 0;

    Signal<const std::string&>& Callback(const std::string& name) { return callbacks[name]; }

    // Returns false if nobody has asked for a callback of that name.
    bool Receive(std::string_view name, const std::string& text);

private:
    std::map<std::string, Signal<const std::string&>, std::less<>> callbacks;
};

// The plugin's second controller, which belongs to the ad manager.
class TemblaAdsAndroid {
public:
    virtual ~TemblaAdsAndroid() = default;
    virtual float ConvertDpToPixel(float dp) const = 0;  // density-independent pixels to screen pixels
};

// The desktop's stand-ins. Every request is written to the journal.
std::unique_ptr<OrrivantAndroid> MakeOrrivantAndroidOnDesk();
std::unique_ptr<TemblaAdsAndroid> MakeTemblaAdsAndroidOnDesk();
