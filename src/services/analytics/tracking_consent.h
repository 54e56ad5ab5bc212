// The player's answers about tracking. They are saved, and they set the collection switches of the outside kits: at
// each start before anything is reported, and at once when an answer changes.
//
//     The<TrackingConsent>().Record(ConsentPurpose::Analytics, false);
#pragma once

#include <cstdint>
#include <optional>

enum class ConsentPurpose : std::uint8_t { Analytics, Crash, Attribution };

class TrackingConsent {
public:
    TrackingConsent() { Apply(); }

    void Record(ConsentPurpose purpose, bool isGranted);
    std::optional<bool> Answer(ConsentPurpose purpose) const;  // nothing if the player was never asked
    bool IsOptedIn(ConsentPurpose purpose) const { return Answer(purpose).value_or(true); }

    void Apply() const;  // sets the switches from the saved answers
};
