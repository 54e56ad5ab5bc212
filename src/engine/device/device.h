// Device information and platform calls. On the desktop a stand-in simulates a phone and logs each call to the journal.
#pragma once

#include "base/tasks/task.h"
#include "engine/device/journal.h"
#include "engine/device/language.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

// These values are saved and sent to servers; do not renumber them.
enum class NetworkKind : std::uint8_t { None, Carrier, Local };

// The outside parties that the game makes requests to. On the desktop each is simulated.
enum class Party : std::uint8_t { Player, Store, Ads, OnlineServices };
enum class Reply : std::uint8_t {
    Yes,
    No,
    Later,  // yes, but only after ten seconds
    Fail,   // no, because of an error instead of a refusal
    Ask,    // the player chooses on the party's own sheet; yes where it has none
};

struct AppInfo {
    std::string_view Name = "Trovara", Identifier = "com.vantide.trovara", Version = "0.60.0";
};

class Device {
public:
    // With isInteractive, the device is this desktop: it uses the system language, really opens links and uses the
    // clipboard. Otherwise it simulates a phone, which behaves the same on every machine and has no outside effects.
    Device(Journal& journal, bool isInteractive);

    // Device information. Tests and scripts may overwrite it.
    AppInfo App;
    std::string Locale = "en_US";  // without a country when the phone does not know it
    NetworkKind Network = NetworkKind::Local;
    std::string Id = "desktop";  // identifies this device, for this game only
    std::string Model = "Desktop", System, Processor;
    int MemoryMegabytes = 0;
    int NotchTop = 0, NotchBottom = 0;  // the safe area's insets in pixels
    bool CanVibrate = true;
    bool HasStorePage = true;  // where players rate the game
    bool IsInFront = true;     // false while the player uses another window and may still see this one

    Language Speaks() const { return LanguageOf(Locale); }
    std::string Country() const;  // two letters, or empty

    void Vibrate(int milliseconds);
    void CopyText(const std::string& text);
    bool OpenLink(const std::string& address);  // web, mail and store addresses; false for all others

    // Makes a request and returns whether it was granted. While offline, only requests to the player can succeed.
    Task<bool> Ask(Scope& scope, Party party, std::string what);
    std::map<Party, Reply> Replies;  // the simulated replies; the default is Yes

    // The game ends after the current frame.
    void Quit();
    bool HasQuit() const { return hasQuit; }

private:
    Journal& journal;
    const bool isInteractive;
    bool hasQuit = false;
};
