#include "engine/device/notifications.h"

#include "base/text.h"

namespace {

// A longer step of the clock means that the game was away.
constexpr std::chrono::seconds LongestFrame{2};

void Remove(std::vector<Notification>& from, std::optional<int> id) {
    if (id) std::erase_if(from, [id](const Notification& one) { return one.Id == id; });
}

}  // namespace

void Notifications::OpenChannel(const NotificationChannel& channel) {
    journal.Write("notification channel {} '{}'", channel.Id, channel.Name);
}

void Notifications::Schedule(Notification notification) {
    journal.Write("notification {} '{}' for {}", notification.Data, notification.Title,
                  notification.DeliveryTime ? ToText(*notification.DeliveryTime) : "now");
    Remove(scheduled, notification.Id);
    scheduled.push_back(std::move(notification));
}

void Notifications::Cancel(int id) {
    journal.Write("cancel notification {}", id);
    Remove(scheduled, id);
}

void Notifications::CancelAll() {
    journal.Write("cancel all notifications");
    scheduled.clear();
}

void Notifications::Dismiss(int id) { Remove(onDisplay, id); }
void Notifications::DismissAll() { onDisplay.clear(); }

Task<bool> Notifications::AskPermission(Scope&) {
    co_await Seconds(SecondsToAnswer, Time::Real);
    journal.Write("asked whether notifications are allowed: {}", AreAllowed ? "yes" : "no");
    co_return AreAllowed;
}

void Notifications::Update(DateTime now) {
    const bool wasAway = now - lastUpdate > LongestFrame;
    lastUpdate = now;

    std::vector<Notification> due;
    std::erase_if(scheduled, [&](const Notification& one) {
        const bool isDue = !one.DeliveryTime || *one.DeliveryTime <= now;
        if (isDue) due.push_back(one);
        return isDue;
    });
    for (const Notification& one : due) {
        if (!AreAllowed) continue;
        journal.Write("notification {} '{}' appears", one.Data, one.Title);
        Remove(onDisplay, one.Id);
        onDisplay.push_back(one);
        (wasAway ? Expired : Delivered).Raise(one);
    }
}
