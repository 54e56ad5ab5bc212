// Local notifications, and whether the player permits them.
#pragma once

#include <string_view>

#include "engine/device/notifications.h"

class NotificationService {
public:
    NotificationService();

    // Adds the game's icons and a tracking id, which identifies the notification when the player taps it. Pass the
    // result to The<Notifications>().Schedule.
    static Notification CreateNotification(std::string_view trackingId, Notification notification = {});
    bool IsEventScheduled(int id) const;

    bool HasPermissions() const { return hasPermissions; }
    Task<> CheckPermission(Scope& scope);  // prompts the player if not yet decided

private:
    void SetHasPermissions(bool value);
    bool hasPermissions = false;
};
