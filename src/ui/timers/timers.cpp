/*
 * Runs the state machine of the timers and drives them from one frame signal. TimerService::Run
 * raises the frame time, each connected timer checks CanTick, and then either its delay or its own
 * Count uses up the time. Listeners may change a timer from inside its signals, so the state is
 * set before a signal is raised.
 */
#include "ui/timers/timers.h"

#include "app/hub/app_paused_service.h"
#include "base/math/random.h"
#include "ui/modals/modal_service.h"

void Timer::Start(float delaySeconds) {
    if (state == TimerState::Paused) return Resume();
    if (state != TimerState::Stopped) return;
    // Lets CountdownTimer::Count notice that a listener started the timer again.
    ++starts;
    Begin();
    delay = delaySeconds;
    state = delay > 0 ? TimerState::StartingDelayed : TimerState::Started;
    if (delay <= 0) Started.Raise();
}

void Timer::Stop() {
    if (state == TimerState::Stopped) return;
    state = TimerState::Stopped;
    Stopped.Raise();
}

void Timer::Pause() {
    if (state == TimerState::Stopped || state == TimerState::Paused) return;
    state = TimerState::Paused;
    Paused.Raise();
}

void Timer::Resume() {
    if (state != TimerState::Paused) return;
    // A timer paused during its start delay also goes straight to Started, and the rest of the
    // delay is dropped.
    state = TimerState::Started;
    Started.Raise();
    Resumed.Raise();
}

bool Timer::CanTick() const {
    if (state == TimerState::Stopped || state == TimerState::Paused) return false;
    const AppPausedService& app = The<AppPausedService>();
    if (IsPausedDuringAppPause && app.IsAway()) return false;
    if (IsPausedDuringAds && app.IsShowingAd()) return false;
    if (IsPausedDuringModalUi && The<ModalService>().HasAnyModalUi()) return false;
    return !MayTick || MayTick();
}

void Timer::Tick(float passed) {
    if (!CanTick()) return;
    if (state == TimerState::Started) return Count(passed);
    // The delay runs under the same pause conditions as the counting. The tick that ends it only
    // raises Started; time left over is not counted.
    delay -= passed;
    if (delay > 0) return;
    state = TimerState::Started;
    Started.Raise();
}

void CountdownTimer::Begin() {
    loopsLeft = Loops;
    BeginLoop();
}

void CountdownTimer::BeginLoop() {
    seconds = duration = Least == Most ? Least : The<RandomServices>().Looks.Float(Least, Most);
}

// Completion is raised one frame after the last tick, which shows 0.
void CountdownTimer::Count(float passed) {
    if (seconds > 0) {
        seconds = std::max(seconds - passed, 0.0f);
        return Ticked.Raise();
    }
    // With Loops = 0 the decrement gives -1, which is not 0 and equals Endless from then on. With
    // Loops = 3 the third pass reaches 0 and completes.
    if (loopsLeft != Endless && --loopsLeft == 0) {
        const int run = starts;
        Completed.Raise();
        if (run == starts) Stop();  // unless a listener restarted it
        return;
    }
    LoopCompleted.Raise();
    BeginLoop();
}

void TimerService::Add(std::string id, std::shared_ptr<Timer> timer) {
    // Ended before the new timer takes the id, so that two timers never run under one name.
    if (const auto older = Find(id)) older->Life.End();
    if (!id.empty()) named[std::move(id)] = timer;
    // The connection owns the timer, so a timer that ends itself during its tick lives until the tick returns.
    Scope& life = timer->Life;
    // `life` is a reference taken before the move, because `timer` is empty once the lambda owns
    // it.
    frame.Connect(life, [timer = std::move(timer)](float passed) { timer->Tick(passed); });
}

std::shared_ptr<Timer> TimerService::Find(std::string_view id) const {
    const auto found = named.find(id);
    // Entries are weak and stay in the map, so a name may lead to a timer that is gone, or to one
    // that has ended but is still held elsewhere.
    const auto timer = found == named.end() ? nullptr : found->second.lock();
    return timer && !timer->Life.HasEnded() ? timer : nullptr;
}

Task<> TimerService::Run(Scope&) {
    while (true) {
        co_await NextFrame();
        frame.Raise(The<Clock>().Delta());
    }
}
