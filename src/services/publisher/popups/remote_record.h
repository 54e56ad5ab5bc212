#pragma once

#include <optional>
#include <string_view>

#include "app/config/remote_values.h"
#include "base/records/json.h"
#include "services/publisher/orrivant_log.h"

// A remote value that holds JSON. Nothing if it is empty, null or malformed; the last is logged under `logTag`.
template <class T>
std::optional<T> ReadRemoteRecord(const RemoteValues& remote, std::string_view key, std::string_view logTag,
                                  std::string_view logName = {}) {
    const std::string text = remote.Get(key, "");
    std::optional<T> record;
    if (Problems problems; !Trimmed(text).empty() && !ReadJson(text, record, problems)) {
        OrrivantLog::LogError(logTag,
                              fmt::format("Error parsing {}: {}", logName.empty() ? key : logName, problems.Text()));
        record.reset();
    }
    return record;
}
