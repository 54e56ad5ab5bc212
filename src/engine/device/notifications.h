// Messages that the phone shows while the game is away. The stand-in keeps them, delivers them when their time has come
// and writes to the journal.
#pragma once

#include "base/clock.h"
#include "base/signal.h"
#include "base/task.h"
#include "engine/device/journal.h"

#include <optional>
#include <string>
#include <vector>

struct Notification {
    std::optional<int> Id;
    std::string Title, Subtitle, Body, Data, Group, SmallIcon, LargeIcon;
    std::optional<int> BadgeNumber;
    bool ShouldAutoCancel = false;
    std::optional<DateTime> DeliveryTime;  // none: at once
};

struct NotificationChannel {
    std::string Id, Name, Description;
    bool ShowsBadge = true, ShowsLights = false, Vibrates = true, IsHighPriority = false;
};

class Notifications {
public:
    explicit Notifications(Journal& journal) : journal(journal) {}

    void OpenChannel(const NotificationChannel& channel);

    // Replaces one with the same id.
    void Schedule(Notification notification);
    void Cancel(int id);   // one that is scheduled
    void Dismiss(int id);  // one that was delivered
    void CancelAll();
    void DismissAll();
    const std::vector<Notification>& Scheduled() const { return scheduled; }
    const std::vector<Notification>& OnDisplay() const { return onDisplay; }

    Signal<const Notification&> Delivered;
    Signal<const Notification&> Expired;  // its time came while the game was away

    // The one that the player tapped to open the game.
    std::optional<Notification> Opener;

    // Whether the player allows them. The phone asks when that is not decided yet.
    Task<bool> AskPermission(Scope& scope);
    bool AreAllowed = true;
    double SecondsToAnswer = 0;

    // Once per frame.
    void Update(DateTime now);

private:
    Journal& journal;
    std::vector<Notification> scheduled, onDisplay;
    DateTime lastUpdate;
};
