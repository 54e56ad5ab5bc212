// Messages on the phone while the game is away, and whether the player allows them.
#pragma once

#include <string_view>

#include "engine/device/notifications.h"

class NotificationService {
public:
    NotificationService();

    // With the game's icons, and the id by which we know it when the player comes by tapping it:
    //
    //     The<Notifications>().Schedule(service.CreateNotification("coins", {.Id = 3, .Title = ..., .DeliveryTime =
    //     ...}));
    Notification CreateNotification(std::string_view trackingId, Notification notification = {}) const;
    bool IsEventScheduled(int id) const;

    bool HasPermissions() const { return hasPermissions; }
    Task<> CheckPermission(Scope& scope);  // asks where the player has not decided yet

private:
    void SetHasPermissions(bool value);
    bool hasPermissions = false;
};
