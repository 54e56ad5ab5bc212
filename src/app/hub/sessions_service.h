// Counts sessions and playing time. A session starts at launch and on every return to the app, except a return from an
// ad, a purchase or a system permission dialog.
#pragma once

#include "base/core/clock.h"
#include "base/tasks/signal.h"

class KeyValues;

class SessionsService {
public:
    // The device store keeps what belongs to this device, the user data what belongs to the player.
    SessionsService(KeyValues& deviceStore, KeyValues& userData);

    Signal<> SessionStarted;
    Signal<int> TotalSessionsChanged;

    DateTime SessionStartTime() const { return sessionStartTime; }
    DateTime LastSessionStartTime() const { return lastSessionStartTime; }  // of the session before this one
    int TotalSessions() const { return totalSessions; }
    float TotalSessionLength() const { return static_cast<float>(totalSessionLength); }  // seconds
    float TotalSessionLengthFirstSession() const { return static_cast<float>(totalSessionLengthFirstSession); }

    void Update();
    void Deinit();

private:
    void StartSession();
    void PauseChanged(bool paused);
    void SetTotalSessions(int count);
    void StoreStartTime();

    KeyValues& deviceStore;
    KeyValues& userData;
    DateTime sessionStartTime, lastSessionStartTime;
    int totalSessions = 0;
    // Summed in double: a float would stand still after some 145 hours.
    double totalSessionLength = 0, totalSessionLengthFirstSession = 0;
    Connection pauses;
};
