#include "game/economy/widgets/offer_countdown.h"

#include <algorithm>

#include "base/text/text.h"
#include "ui/texts/localization.h"

namespace {

using namespace std::chrono_literals;
using enum OfferCountdownStyle;

struct CountdownRow {
    OfferCountdownStyle Style;
    TimeSpan From, SmallestUnit;
    std::string_view Text;  // a format, or after @ the key of one
};

// The starter pack's formats take the counts of their two units, and the others take the time span.
constexpr CountdownRow CountdownRows[] = {
    {StarterPackButton, 24h, 1h, "{0}d  {1}h"},
    {StarterPackButton, 1h, 1min, "{0}h  {1}m"},
    {StarterPackButton, 0s, 1s, "{0}m  {1}s"},
    {StarterPackPopup, 24h, 1h, "@StarterPack.DaysLeft"},
    {StarterPackPopup, 1h, 1min, "@StarterPack.HoursLeft"},
    {StarterPackPopup, 0s, 1s, "@StarterPack.MinutesLeft"},
    {Button, 24h, 1h, "{0:%d}d {1:hh}h"},
    {Button, 1h, 1min, "{0:hh}h {1:mm}m"},
    {Button, 0s, 1s, "{0:mm}m {1:ss}s"},
    {Popup, 24h, 1s, "{0:%d}d {1:hh}h {2:mm}m {3:ss}s"},
    {Popup, 1h, 1s, "{0:hh}h {1:mm}m {2:ss}s"},
    {Popup, 1min, 1s, "{0:mm}m {1:ss}s"},
    {Popup, 1s, 1s, "{0:ss}s"},
    {Popup, 0s, 1s, "0s"},
};

}  // namespace

std::optional<std::string> OfferCountdown::ChangedText(TimeSpan left, OfferCountdownStyle style) {
    left = std::max(left, TimeSpan{});
    if (style == Button && left > 0s) left += 1s;  // so that it reaches zero only when the offer is over
    const CountdownRow& row = *std::ranges::find_if(
        CountdownRows, [&](const CountdownRow& each) { return each.Style == style && left >= each.From; });
    left -= left % row.SmallestUnit;
    if (shown == left) return std::nullopt;
    shown = left;

    const std::string format = row.Text.starts_with('@') ? Localized(row.Text.substr(1)) : std::string(row.Text);
    if (style == Button || style == Popup) return FormatText(format, {left, left, left, left});
    const TimeSpan largerUnit = std::max<TimeSpan>(row.From, 1min);
    return FormatText(format, {left / largerUnit, left % largerUnit / row.SmallestUnit});
}
