// The fields that every record for the publisher's servers begins with. Other servers read these records, so the
// names, order, types and nulls of all field lists in this folder are fixed. Times are Unix milliseconds.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// A pair from the open response that every record repeats.
struct MirrorData {
    std::string Key, Value;
};
template <class F>
void Fields(F& f, MirrorData& r) {
    f("key", r.Key);
    f("value", r.Value);
}

// OrrivantCore::FillBaseData fills it.
struct BaseData {
    std::string Platform = "android";
    std::string Idfa, Idfv;  // the advertising id and the device's id
    std::string Bundle, Lang, AppVersion, BuildNumber, DeviceCpuArch, OsVersion, SdkVersion, FendralVersion,
        DeviceModel;
    std::string UserTag;
    std::int64_t CreateDate = 0, SessionId = 0, RealSessionId = 0;
    float RealTimeSinceStartUp = 0;  // seconds
    std::int64_t FirstInstallTime = 0, InstallTime = 0;
    std::string TimezoneOffset, UserId, OrrivantId, ConsentStatus;
    int Order = 0;  // numbers the records of a real session
    std::vector<::MirrorData> MirrorData;
    std::string Adid, NetworkName, CampaignName, AdgroupName, CreativeName;  // from the attribution service
    double UaCost = 0;
    std::string Locale;
};
template <class F>
void Fields(F& f, BaseData& r) {
    f("platform", r.Platform);
    f("idfa", r.Idfa);
    f("idfv", r.Idfv);
    f("bundle", r.Bundle);
    f("lang", r.Lang);
    f("app_version", r.AppVersion);
    f("build_number", r.BuildNumber);
    f("device_cpu_arch", r.DeviceCpuArch);
    f("os_version", r.OsVersion);
    f("sdk_version", r.SdkVersion);
    f("fendral_version", r.FendralVersion);
    f("device_model", r.DeviceModel);
    f("user_tag", r.UserTag);
    f("create_date", r.CreateDate);
    f("session_id", r.SessionId);
    f("real_session_id", r.RealSessionId);
    f("real_time_since_start_up", r.RealTimeSinceStartUp);
    f("first_install_time", r.FirstInstallTime);
    f("install_time", r.InstallTime);
    f("timezone_offset", r.TimezoneOffset);
    f("user_id", r.UserId);
    f("orrivant_id", r.OrrivantId);
    f("consent_status", r.ConsentStatus);
    f("order", r.Order);
    f("mirror_data", r.MirrorData);
    f("adid", r.Adid);
    f("network_name", r.NetworkName);
    f("campaign_name", r.CampaignName);
    f("adgroup_name", r.AdgroupName);
    f("creative_name", r.CreativeName);
    f("ua_cost", r.UaCost);
    f("locale", r.Locale);
}
