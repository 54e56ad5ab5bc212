// Local notifications, shown while the game is in the background or closed. This stand-in for the phone keeps them
// across restarts and writes those that appear to the journal.
//
// A notification that becomes due during play is dropped, and those already shown are cleared when the player returns.
#pragma once

#include "base/core/clock.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "engine/device/journal.h"

#include <optional>
#include <string>
#include <vector>

struct Notification {
    std::optional<int> Id;
    std::string Title, Subtitle, Body, Data, Group, SmallIcon, LargeIcon;
    std::optional<int> BadgeNumber;
    bool ShouldAutoCancel = false;
    std::optional<DateTime> DeliveryTime;  // none: as soon as the player leaves
};

struct NotificationChannel {
    std::string Id, Name, Description;
    bool ShowsBadge = true, ShowsLights = false, Vibrates = true, IsHighPriority = false;
};

class Notifications {
public:
    explicit Notifications(Journal& journal, std::string file = {});  // without a file they are not saved

    // Call this once the game is ready to handle the notifications that appeared before it was opened.
    void OpenChannel(const NotificationChannel& channel);

    void Schedule(Notification notification);  // replaces one with the same id
    void Cancel(int id);
    void CancelAll();
    void DismissNotification(int id);  // removes one that has appeared from the phone's list
    void DismissAllNotifications();
    const std::vector<Notification>& Scheduled() const { return phone.Scheduled; }

    Signal<const Notification&> Delivered;  // it was shown while the player was away
    Signal<const Notification&> Expired;    // it became due during play and was not shown

    // The notification that the player tapped to open the game, if any.
    const std::optional<Notification>& Opener() const { return opener; }
    void TapNext(std::string data) { tapped = std::move(data); }  // simulates a tap at the next return

    // Asks the player to allow notifications, and returns the answer.
    Task<bool> AskPermission(Scope& scope);

    void Update(DateTime now);  // once per frame
    void Leave() { isAway = true; }

private:
    struct Phone {
        bool AreAllowed = false;
        std::vector<Notification> Scheduled;
    };
    template <class F>
    friend void Fields(F& f, Phone& p) {
        f("AreAllowed", p.AreAllowed);
        f("Scheduled", p.Scheduled);
    }
    void Save() const;
    void Appear(const Notification& notification);

    Journal& journal;
    const std::string file;
    Phone phone;
    std::optional<Notification> opener;
    std::string tapped;
    bool isOpen = false, isAway = true;
};
