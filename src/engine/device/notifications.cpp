/*
 * Plays the part of the phone: it holds the scheduled notifications and the player's permission,
 * and saves both after a change. Update takes out what is due and either lets it appear, if the
 * player was away, or drops it. Nothing is delivered before OpenChannel, and the first Update
 * after it counts as a return, since isAway starts as true.
 */
#include "engine/device/notifications.h"

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/device/device.h"

static const Logger logger{"Notifications"};

template <class F>
void Fields(F& f, Notification& n) {
    f("Id", n.Id);
    f("Title", n.Title);
    f("Subtitle", n.Subtitle);
    f("Body", n.Body);
    f("Data", n.Data);
    f("Group", n.Group);
    f("SmallIcon", n.SmallIcon);
    f("LargeIcon", n.LargeIcon);
    f("BadgeNumber", n.BadgeNumber);
    f("ShouldAutoCancel", n.ShouldAutoCancel);
    f("DeliveryTime", n.DeliveryTime);
}

Notifications::Notifications(Journal& journal, std::string path) : journal(journal), file(std::move(path)) {
    // With no file yet, nothing is scheduled and notifications are not allowed.
    const std::optional<std::string> text = file.empty() ? std::nullopt : ReadFile(file);
    Problems problems;
    if (text && !ReadJson(*text, phone, problems, {.File = file})) logger.Warn("{}", problems.Text());
}

void Notifications::Save() const {
    if (!file.empty() && !WriteFile(file, WriteJson(phone))) logger.Warn("'{}' cannot be written", file);
}

void Notifications::OpenChannel(const NotificationChannel& channel) {
    journal.Write("notification channel {} '{}'", channel.Id, channel.Name);
    isOpen = true;
}

void Notifications::Schedule(Notification notification) {
    journal.Write("notification {} '{}' for {}", notification.Data, notification.Title,
                  notification.DeliveryTime ? ToText(*notification.DeliveryTime) : "when the player leaves");
    // Those without an id are never replaced, so several can wait side by side.
    if (notification.Id) std::erase_if(phone.Scheduled, [&](const auto& one) { return one.Id == notification.Id; });
    phone.Scheduled.push_back(std::move(notification));
    Save();
}

void Notifications::Cancel(int id) {
    journal.Write("cancel notification {}", id);
    if (std::erase_if(phone.Scheduled, [id](const auto& one) { return one.Id == id; })) Save();
}

void Notifications::CancelAll() {
    journal.Write("cancel all notifications");
    phone.Scheduled.clear();
    Save();
}

void Notifications::DismissNotification(int id) { journal.Write("dismiss notification {}", id); }

void Notifications::DismissAllNotifications() { journal.Write("dismiss all notifications"); }

Task<bool> Notifications::AskPermission(Scope& scope) {
    phone.AreAllowed = co_await The<Device>().Ask(scope, Party::Player, "notifications");
    Save();
    co_return phone.AreAllowed;
}

void Notifications::Update(DateTime now) {
    if (!isOpen) return;
    // Only the first Update after Leave sees true here.
    const bool wasAway = std::exchange(isAway, false);
    // The opener stays readable during play, until the next return.
    if (wasAway) opener.reset();

    // Due ones are taken out and saved before any signal is raised, so a handler can call Schedule
    // or Cancel without disturbing this loop.
    std::vector<Notification> due;
    std::erase_if(phone.Scheduled, [&](const Notification& one) {
        // One set for 10:00 appears if the player returns at 10:05. One without a time waits for a
        // return, however long play lasts.
        const bool isDue = one.DeliveryTime ? *one.DeliveryTime <= now : wasAway;
        if (isDue) due.push_back(one);
        return isDue;
    });
    if (!due.empty()) Save();
    for (const Notification& one : due) {
        if (wasAway) {
            Appear(one);
        } else {
            journal.Write("notification {} '{}' is dropped: the player is here", one.Data, one.Title);
            Expired.Raise(one);
        }
    }
    // A simulated tap counts for one return, even if it matched nothing.
    if (wasAway) tapped.clear();
}

void Notifications::Appear(const Notification& notification) {
    if (!phone.AreAllowed) {
        journal.Write("notification {} '{}' is dropped: the player allows none", notification.Data, notification.Title);
        return;
    }
    journal.Write("notification {} '{}' appeared", notification.Data, notification.Title);
    // Set before the signal, so that handlers of Delivered can already read Opener. If several
    // match, the last one stays.
    if (!tapped.empty() && notification.Data == tapped) opener = notification;
    Delivered.Raise(notification);
}
