/*
 * Collects callbacks under a lock and runs them outside it.
 */
#include "base/tasks/main_thread.h"

#include "base/core/log.h"

static Logger logger{"MainThread"};

void MainThread::Add(std::function<void()> action) {
    const std::lock_guard hold(lock);
    waiting.push_back(std::move(action));
}

void MainThread::Run() {
    {
        const std::lock_guard hold(lock);
        // After the swap an action may itself call Add: the lock is free, and `running` isn't
        // changed while it is iterated.
        running.swap(waiting);
    }
    for (std::function<void()>& action : running) Guarded(logger, "queued action", action);
    running.clear();
}
