// What the publisher's records say about the device, the time and the place.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/core/clock.h"
#include "engine/device/language.h"

constexpr std::string_view OrrivantSdkVersion = "2026.08.9";

std::int64_t Timestamp();  // Unix milliseconds of this frame
bool IsConnected();

bool IsEeaCountry(std::string_view code);  // in any letter case
std::string_view GetIsoCode(Language language);
std::string_view GetDeviceCpuArch(std::string_view processor);
std::string TimezoneOffsetText(TimeSpan offset);  // 03:00:00, -05:00:00
