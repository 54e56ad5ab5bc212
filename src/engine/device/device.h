// What the phone tells the game and does for it. On the desktop a stand-in answers as a phone would, and every call is
// in the journal.
#pragma once

#include "base/tasks/task.h"
#include "engine/device/journal.h"
#include "engine/device/language.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

// The numbers are saved and sent.
enum class NetworkKind : std::uint8_t { None, Carrier, Local };

// Whom the game asks for something that is not its own. On the desktop a stand-in plays each of them.
enum class Party : std::uint8_t { Player, Store, Ads, OnlineServices };
enum class Reply : std::uint8_t {
    Yes,
    No,
    Later,  // yes, but only after ten seconds
};

struct AppInfo {
    std::string_view Name = "Trovara", Identifier = "com.vantide.trovara", Version = "0.60.0";
};

class Device {
public:
    // In the player's hands it speaks the player's language, opens links and shares copied text. Otherwise it is the
    // same on every machine and touches nothing outside.
    Device(Journal& journal, bool isInPlayersHands);

    // What it tells. Tests and scripts may change it.
    AppInfo App;
    std::string Locale = "en_US";  // without a country when the phone does not know it
    NetworkKind Network = NetworkKind::Local;
    std::string Id = "desktop";  // of this one device, for this game only
    std::string Model = "Desktop", System, Processor;
    int MemoryMegabytes = 0;
    int NotchTop = 0, NotchBottom = 0;  // pixels of the screen that content leaves free

    Language Speaks() const { return LanguageOf(Locale); }
    std::string Country() const;  // two letters, or empty

    void Vibrate(int milliseconds);
    void CopyText(const std::string& text);
    bool OpenLink(const std::string& address);  // web, mail and store addresses; false for all others

    // Whether the party does what it is asked for. Offline nobody is reached but the player.
    Task<bool> Ask(Scope& scope, Party party, std::string what);
    std::map<Party, Reply> Replies;  // yes where none is given

    // The game ends after the current frame.
    void Quit();
    bool HasQuit() const { return hasQuit; }

private:
    Journal& journal;
    const bool isInPlayersHands;
    bool hasQuit = false;
};
