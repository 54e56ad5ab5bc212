// The third-party kit that plays ads on boards inside a map.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/math/math.h"
#include "base/tasks/signal.h"

// The surface of one board. It plays one ad after the other for as long as it lives.
class AmbroSurface {
public:
    virtual ~AmbroSurface() = default;

    virtual std::string Picture() const = 0;  // of the ad that plays
    virtual Vec2 Scale() const = 0;           // its shape
    virtual bool IsClickable() const = 0;
    virtual void Interact() = 0;  // opens the advertiser's destination

    Signal<> PlaybackStarted, PlaybackComplete, ChannelEmpty;
};

class AmbroKit {
public:
    struct Settings {
        std::string AppKey, AppId;
        int LogLevel = 1;
    };
    using Arguments = std::map<std::string, std::string, std::less<>>;

    virtual ~AmbroKit() = default;

    virtual void Initialize(const Settings& settings) = 0;
    virtual void Uninitialize() = 0;  // also drops the hook
    virtual void SetGdprConsent(bool consent, std::string_view tcString) = 0;
    virtual void SetPaused(bool isPaused) = 0;
    // The hook hears of each paid impression, on the main thread.
    virtual void RegisterUriHook(std::string_view scheme, std::function<void(const Arguments&)> hook) = 0;
    virtual std::unique_ptr<AmbroSurface> CreateSurface(bool isHorizontal) = 0;
};

// The desktop's stand-in. It gets its ads from AdNetworkOnDesk, as the format "board".
std::unique_ptr<AmbroKit> MakeAmbroKitOnDesk();
