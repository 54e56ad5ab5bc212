/*
 * Supplies facts about the device and the time in the form that the publisher's code needs.
 * Nothing is cached here: Timestamp and IsConnected ask the Clock and the Device at each call, and
 * the other functions depend on their arguments alone.
 */
#include "services/publisher/device_facts.h"

#include <algorithm>

#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/device/device.h"

std::int64_t Timestamp() {
    return std::chrono::floor<std::chrono::milliseconds>(The<Clock>().UtcNow().time_since_epoch()).count();
}

bool IsConnected() { return The<Device>().Network != NetworkKind::None; }

// The list is wider than the name says: it also has CH, and the United Kingdom as both UK and GB.
// Case does not matter, and an empty code matches no entry.
bool IsEeaCountry(std::string_view code) {
    constexpr std::string_view Countries[] = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE",
                                              "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT",
                                              "RO", "SK", "SI", "ES", "SE", "IS", "LI", "NO", "CH", "UK", "GB"};
    return std::ranges::any_of(Countries, [&](std::string_view country) { return EqualAnyCase(country, code); });
}

std::string_view GetIsoCode(Language language) {
    // In the order of Language. The servers expect these codes, although some are not the standard's.
    constexpr std::string_view Codes[] = {"AF", "AR", "EU", "BY", "BG", "CA", "ZH", "CS", "DA", "NL",
                                          "EN", "ET", "FO", "FI", "FR", "DE", "EL", "IW", "HU", "IS",
                                          "IN", "IT", "JA", "KO", "LV", "LT", "NO", "PL", "PT", "RO",
                                          "RU", "SH", "SK", "SL", "ES", "SV", "TH", "TR", "UK", "VI"};
    // Catches a missing or surplus code, but not two codes in the wrong order.
    static_assert(std::size(Codes) == static_cast<std::size_t>(Language::Vietnamese) + 1);
    const auto index = static_cast<std::size_t>(language);
    return index < std::size(Codes) ? Codes[index] : "EN";
}

std::string_view GetDeviceCpuArch(std::string_view processor) {
    if (processor.empty() || processor == "n/a") return "unsupported_identifier";
    // "aarch64" gives "ARM64" and "AMD64" gives "x86_64". A name that starts with neither arm nor
    // aarch counts as x86.
    const bool has64Bits = processor.find("64") != processor.npos;
    const std::string name = LowerCase(processor);  // phones write "ARM64 FP ASIMD"
    if (name.starts_with("arm") || name.starts_with("aarch")) return has64Bits ? "ARM64" : "ARM";
    return has64Bits ? "x86_64" : "x86";
}

std::string TimezoneOffsetText(TimeSpan offset) {
    // hh_mm_ss keeps absolute parts and a separate sign, so minus three and a half hours becomes
    // "-03:30:00", and plus five and a half becomes "05:30:00" without a plus sign.
    const std::chrono::hh_mm_ss parts(std::chrono::round<std::chrono::seconds>(offset));
    return fmt::format("{}{:02}:{:02}:{:02}", parts.is_negative() ? "-" : "", parts.hours().count(),
                       parts.minutes().count(), parts.seconds().count());
}
