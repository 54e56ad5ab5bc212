// Messages that the phone shows while the game is away. A stand-in plays the phone: it keeps them over the end of the
// game and writes to the journal what appears.
//
// Whoever plays needs no such messages: what comes due in the game is dropped, and what has appeared goes when the
// player comes.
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
    explicit Notifications(Journal& journal, std::string file = {});  // without a file they end with the game

    // When the game is ready to hear what appeared before it was opened.
    void OpenChannel(const NotificationChannel& channel);

    void Schedule(Notification notification);  // replaces one with the same id
    void Cancel(int id);
    void CancelAll();
    const std::vector<Notification>& Scheduled() const { return phone.Scheduled; }

    Signal<const Notification&> Delivered;  // it appeared while the game was away
    Signal<const Notification&> Expired;    // it came due in the game: nobody has seen it

    // The one that the player tapped to come to the game.
    const std::optional<Notification>& Opener() const { return opener; }
    void TapNext(std::string data) { tapped = std::move(data); }  // the next time the player comes

    // Whether the player allows them.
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
        f("AreAllowed", p.AreAllowed), f("Scheduled", p.Scheduled);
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
