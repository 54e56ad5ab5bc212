// The texts of the offers' countdowns.
#pragma once

#include <optional>
#include <string>

#include "base/core/clock.h"

enum class OfferCountdownStyle { StarterPackButton, StarterPackPopup, Button, Popup };

// Makes a new text only when the old one is out of date, so it can be asked in every frame.
class OfferCountdown {
public:
    std::optional<std::string> ChangedText(TimeSpan left, OfferCountdownStyle style);

private:
    std::optional<TimeSpan> shown;  // cut to the smallest unit of its text
};
