/*
 * Keeps the session data in memory and writes it to two key-value stores. The constructor loads
 * the saved values and starts a session; from then on Update adds playing time, PauseChanged
 * starts further sessions, and Deinit stops listening for pauses. Construction needs
 * AppPausedService and a clock, and Update needs FendralService as well.
 */
#include "app/hub/sessions_service.h"

#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "base/core/the.h"
#include "engine/store/values.h"

static constexpr std::string_view LastSessionKey = "Fendral.Session.LastSession",
                                  TotalSessionLengthKey = "Fendral.Session.TotalLength",
                                  TotalLengthFirstSessionKey = "Fendral.Session.TotalLengthFirstSession",
                                  TotalSessionsKey = "Fendral.Session.TotalSessions";

SessionsService::SessionsService(KeyValues& deviceStore, KeyValues& userData)
    : deviceStore(deviceStore),
      userData(userData),
      sessionStartTime(FromTicks(GetLong(deviceStore, LastSessionKey))),
      totalSessions(userData.GetInt(TotalSessionsKey)),
      totalSessionLength(userData.GetFloat(TotalSessionLengthKey)),
      totalSessionLengthFirstSession(deviceStore.GetFloat(TotalLengthFirstSessionKey)),
      pauses(The<AppPausedService>().PauseChanged.Connect([this](bool paused) { PauseChanged(paused); })) {
    StartSession();
}

void SessionsService::StartSession() {
    // At launch sessionStartTime still holds the start loaded from the store, so it has to be
    // moved before it is overwritten.
    lastSessionStartTime = sessionStartTime;
    sessionStartTime = The<Clock>().UtcNow();
    StoreStartTime();
    SetTotalSessions(totalSessions + 1);
    SessionStarted.Raise();
}

void SessionsService::PauseChanged(bool paused) {
    const AppPausedService& app = The<AppPausedService>();
    // The flags are read at the moment of return, so they must still be set then.
    if (paused || app.IsShowingAd() || app.IsPurchasing || app.IsCheckingNotificationPermissions) return;
    The<FendralService>().IsFirstSession = false;
    StartSession();
}

void SessionsService::SetTotalSessions(int count) {
    totalSessions = count;
    userData.SetInt(TotalSessionsKey, count);
    TotalSessionsChanged.Raise(count);
}

void SessionsService::Update() {
    const bool isFirstSession = The<FendralService>().IsFirstSession;
    const int secondsBefore = static_cast<int>(totalSessionLength);
    totalSessionLength += The<Clock>().Delta();
    if (isFirstSession) totalSessionLengthFirstSession = totalSessionLength;

    // Writes only when the whole second changes: from 0.9 to 1.1 it does, from 1.1 to 1.35 it does
    // not.
    if (static_cast<int>(totalSessionLength) == secondsBefore) return;
    userData.SetFloat(TotalSessionLengthKey, TotalSessionLength());
    if (isFirstSession) deviceStore.SetFloat(TotalLengthFirstSessionKey, TotalSessionLengthFirstSession());
}

void SessionsService::Deinit() {
    // Stopped first, so that a late return from a pause starts no session during shutdown.
    pauses.Stop();
    StoreStartTime();
}

void SessionsService::StoreStartTime() { SetLong(deviceStore, LastSessionKey, Ticks(sessionStartTime)); }
