/*
 * Keeps the player's answer about notifications in memory and in the store, and prepares
 * notifications for scheduling. The constructor opens the channel and restores the last answer;
 * CheckPermission asks the system and reports an answer that differs from it.
 */
#include "app/device/notification_service.h"

#include <algorithm>

#include "app/hub/app_paused_service.h"
#include "app/tracking/tracking.h"
#include "base/text/true_or_false.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "engine/store/values.h"

static constexpr std::string_view Key = "Fendral.Notification.Permission";

NotificationService::NotificationService() {
    The<Notifications>().OpenChannel({.Id = std::string(The<Device>().App.Identifier) + ".channel",
                                      .Name = "Game Channel",
                                      .Description = "Game Notifications"});
    SetHasPermissions(GetFlag(The<Store>(), Key));
}

// Sets the field and the stored flag together, so that the next start compares with the latest
// answer.
void NotificationService::SetHasPermissions(bool value) {
    hasPermissions = value;
    SetFlag(The<Store>(), Key, value);
}

// Overwrites the data and both icons of the passed notification and keeps its other fields. The
// tracking id "daily" becomes the data "ln_daily".
Notification NotificationService::CreateNotification(std::string_view trackingId, Notification notification) {
    notification.Data = "ln_" + std::string(trackingId);
    notification.SmallIcon = "small";
    notification.LargeIcon = "large";
    return notification;
}

bool NotificationService::IsEventScheduled(int id) const {
    return std::ranges::any_of(The<Notifications>().Scheduled(),
                               [id](const Notification& one) { return one.Id == id; });
}

Task<> NotificationService::CheckPermission(Scope& scope) {
    // While this is set, the return from the system's dialog does not start a new session.
    bool& isChecking = The<AppPausedService>().IsCheckingNotificationPermissions;
    isChecking = true;
    const bool isAllowed = co_await The<Notifications>().AskPermission(scope);
    // Cleared before the comparison, so that the early return below leaves no check pending.
    isChecking = false;
    // An unchanged answer is neither stored nor tracked again, although this check may run at
    // every start.
    if (isAllowed == hasPermissions) co_return;
    SetHasPermissions(isAllowed);
    const char* granted = TrueOrFalse(isAllowed);
    The<Tracking>().TrackEvent(fmt::format("TrackNotificationPermission({})", granted), "notification_permission",
                               {{"granted", granted}});
}
