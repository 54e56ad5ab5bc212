#include "app/hub/fendral_service.h"

#include <malloc.h>

#include "app/hub/app_paused_service.h"
#include "app/hub/sessions_service.h"
#include "base/core/log.h"
#include "base/tasks/task.h"
#include "engine/draw/picture.h"
#include "engine/store/store.h"

static Logger logger{"FendralService"};

void FendralService::SetLoadingProgress(float value) {
    if (loadingProgress == value) return;
    loadingProgress = value;
    LoadingProgressed.Raise(value);
}

void FendralService::UnloadUnused() {
    UnloadingUnused.Raise();
    if (Pictures* pictures = Maybe<Pictures>()) pictures->ReleaseUnused();
    malloc_trim(0);  // returns the freed memory to the system
}

void FendralService::Update() {
    if (The<AppPausedService>().IsPaused()) return;
    if (SessionsService* sessions = Maybe<SessionsService>()) {
        Guarded(logger, "session clock", [&] { sessions->Update(); });
    }
    The<Tasks>().RunMainThreadActions();
    Updated.Raise();
    The<Store>().Save();  // after the systems, so that what a tap writes and what they make of it are saved together
}

void FendralService::Deinit() {
    if (SessionsService* sessions = Maybe<SessionsService>()) {
        Guarded(logger, "end of the session", [&] { sessions->Deinit(); });
    }
    Deinited.Raise();
}
