/*
 * Creates the locale and notification services during loading, then asks for the notification
 * permission in a task that the loading can await.
 */
#include "app/device/loaders.h"

#include "app/device/locale_service.h"
#include "app/device/notification_service.h"
#include "app/loading/loader.h"

void CreateLocaleService(Loading& loading) { loading.Make<LocaleService>(); }
void InitNotifications(Loading& loading) { loading.Make<NotificationService>(); }

// Without a notification service the task ends at once and nobody is asked.
Task<> CheckNotificationsPermissions(Loading& loading) {
    if (NotificationService* service = Maybe<NotificationService>()) co_await service->CheckPermission(loading.Life);
}
