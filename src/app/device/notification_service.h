// Messages on the phone while the game is away, and whether the player allows them.
#pragma once

#include <string_view>

#include "engine/device/notifications.h"

class NotificationService {
public:
    NotificationService();

    // With the game's icons; the rest is for the caller. Then The<Notifications>().Schedule(...).
    Notification CreateNotification(std::string_view trackingId) const;
    bool IsEventScheduled(int id) const;

    bool HasPermissions() const { return hasPermissions; }
    Task<> CheckPermission(Scope& scope);  // asks where the player has not decided yet

private:
    void SetHasPermissions(bool value);
    bool hasPermissions = false;
};
