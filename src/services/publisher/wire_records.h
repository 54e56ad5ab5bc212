// The records that the publisher's core sends, and the smaller answers to them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/records/raw_json.h"
#include "services/publisher/base_data.h"

// The envelope of every post.
struct OrrivantData {
    std::string Data;  // the JSON of the record, as a text
    std::int64_t CurrentSessionId = 0;
    bool IsOffline = false;  // the previous attempt had no connection
    bool IsFail = false;     // the previous attempt got a status other than 200
};
template <class F>
void Fields(F& f, OrrivantData& r) {
    f("data", r.Data);
    f("current_session_id", r.CurrentSessionId);
    f("is_offline", r.IsOffline);
    f("is_fail", r.IsFail);
}

struct SessionData : BaseData {
    std::int64_t StartTime = 0;  // also the id of the session
    std::int64_t EndTime = 0;
};
template <class F>
void Fields(F& f, SessionData& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("start_time", r.StartTime);
    f("end_time", r.EndTime);
}

struct OpenData : BaseData {
    bool IsOldUser = false, GdprSupported = false;
    std::optional<std::string> Hash;  // of the stored open response
    std::optional<std::string> TcString;
    RawJson IosAgeRangeData, AndroidAgeRangeData;
};
template <class F>
void Fields(F& f, OpenData& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("is_old_user", r.IsOldUser);
    f("gdpr_supported", r.GdprSupported);
    f("hash", r.Hash);
    f("tc_string", r.TcString);
    f("ios_age_range_data", r.IosAgeRangeData);
    f("android_age_range_data", r.AndroidAgeRangeData);
}

// Its locale is sent empty.
struct NewUserRequest : BaseData {
    std::optional<std::string> TcString;
};
template <class F>
void Fields(F& f, NewUserRequest& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("tc_string", r.TcString);
}

struct DeviceTokenRequest : BaseData {
    std::string DeviceToken;
};
template <class F>
void Fields(F& f, DeviceTokenRequest& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("device_token", r.DeviceToken);
}

// Sent as the custom data of an event.
struct VersionData {
    std::string AppVersion, SdkVersion, OsVersion, MediationVersion, StageVersion, MediationName, FendralVersion;
};
template <class F>
void Fields(F& f, VersionData& r) {
    f("appVersion", r.AppVersion);
    f("sdkVersion", r.SdkVersion);
    f("osVersion", r.OsVersion);
    f("mediationVersion", r.MediationVersion);
    f("stageVersion", r.StageVersion);
    f("mediationName", r.MediationName);
    f("fendralVersion", r.FendralVersion);
}

struct TransactionData : BaseData {
    std::string Type;
    std::int64_t Amount = 0, FinalAmount = 0;
    std::string Source;
    int Level = 0;
};
template <class F>
void Fields(F& f, TransactionData& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("type", r.Type);
    f("amount", r.Amount);
    f("final_amount", r.FinalAmount);
    f("source", r.Source);
    f("level", r.Level);
}

struct MonitoringData : BaseData {
    std::vector<double> FpsLogs;
    std::vector<int> CurrentLevelLog;  // the level at each entry of FpsLogs
    int SystemMemory = 0, MemoryUsage = 0, MemoryUsagePercentage = 0;
    float SessionStartBatteryLevel = 0, SessionEndBatteryLevel = 0;
};
template <class F>
void Fields(F& f, MonitoringData& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("fpsLogs", r.FpsLogs);
    f("currentLevelLog", r.CurrentLevelLog);
    f("systemMemory", r.SystemMemory);
    f("memoryUsage", r.MemoryUsage);
    f("memoryUsagePercentage", r.MemoryUsagePercentage);
    f("sessionStartBatteryLevel", r.SessionStartBatteryLevel);
    f("sessionEndBatteryLevel", r.SessionEndBatteryLevel);
}

struct HealthCheckResponse {
    int RetryPeriod = 300;  // seconds
    int RetryCount = 4;
};
template <class F>
void Fields(F& f, HealthCheckResponse& r) {
    f("retry_period", r.RetryPeriod);
    f("retry_count", r.RetryCount);
}
