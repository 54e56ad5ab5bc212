/*
 * Links the Android bridge to the publisher. The constructor connects three callbacks for as long
 * as Life lasts: a device token is registered with the push host and then reported, while a
 * permission answer and an opened notification each become an event. AskPushPermission calls the
 * bridge and waits for nothing.
 */
#include "services/publisher/push.h"

#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"

namespace {

constexpr std::string_view Filter = "PUSH-ORRIVANT";

void SendPushNotificationOpenEvent(const std::string& combinedIds) {
    OrrivantLog::Log(Filter, "SendPushNotificationOpenEvent is Called");
    const std::vector<std::string_view> ids = Split(combinedIds, ';');
    // The parts are taken by position, as in `a;b;c;d`. With fewer than four no event is sent, and
    // parts after the fourth are ignored.
    if (ids.size() < 4) return OrrivantLog::Log("SendPushNotificationOpenEvent", "Invalid combinedIds format");
    Orrivant::Event("orrivant_push_notification_open", -1,
                    Params()
                        .Set("notification_id", ids[0])
                        .Set("message_id", ids[1])
                        .Set("job_id", ids[2])
                        .Set("scheduled_at", ids[3]));
}

void ReceiveNotificationPermission(const std::string& response) {
    OrrivantLog::Log(Filter, "ReceiveNotificationPermission is Called");
    Orrivant::Event("push_notification_permission", -1, Params().Set("status", response));
}

}  // namespace

OrrivantPushOrrivantManager::OrrivantPushOrrivantManager(OrrivantCore& core, OrrivantAndroid& bridge)
    : core(core), bridge(bridge) {
    bridge.Callback("SetDeviceToken").Connect(Life, [this](const std::string& token) {
        SetDeviceToken(token).Forget();
    });
    bridge.Callback("ReceiveNotificationPermission").Connect(Life, ReceiveNotificationPermission);
    bridge.Callback("SendPushNotificationOpenEvent").Connect(Life, [&core](const std::string& combinedIds) {
        // Raised before the ids are checked, so listeners hear of the opening even if the ids are
        // malformed.
        core.OnNotificationOpened.Raise();
        SendPushNotificationOpenEvent(combinedIds);
    });
}

void OrrivantPushOrrivantManager::AskPushPermission() {
    OrrivantLog::Log(Filter, "AskPushPermission is Called");
    // The default of 24 hours gives 86,400,000 milliseconds. The 64-bit factor is needed because
    // from 597 hours on the product no longer fits in 32 bits.
    const std::int64_t delay = The<RemoteValues>().Get("push_delay_hour", 24) * std::int64_t{3'600'000};
    if (!core.HasHost(Endpoint::RegisterDevice) || core.InstallTime() + delay >= Timestamp()) return;
    bridge.GetNotificationPermission();
    bridge.GetToken();
}

// Takes the token by value, because the coroutine goes on after the callback that passed it has
// returned.
Task<> OrrivantPushOrrivantManager::SetDeviceToken(std::string token) {
    if (token.empty() || token == "ERROR") {
        OrrivantLog::Log("SetDeviceToken", "Device token registration failed");
        co_return;
    }
    OrrivantLog::Log(Filter, "SetDeviceToken is Called");
    // A token may come before the core is ready, so the registration is held back until then.
    co_await Until([this] { return core.IsReady(); });

    DeviceTokenRequest request;
    // Copied rather than moved, since the event at the end needs the token again.
    request.DeviceToken = token;
    const PublisherResponse response = co_await core.Post<RawJson>(Life, Endpoint::RegisterDevice, std::move(request));
    if (response.IsError()) {
        OrrivantLog::LogError("SendDeviceToken", response.ErrorMessage);
        co_return;
    }
    OrrivantLog::Log("SendDeviceToken", fmt::format("Status Code: {}", response.ResponseCode));
    Orrivant::Event("orrivant_send_device_token", -1, Params().Set("device_token", token));
}
