/*
 * Runs coroutines as tasks bound to scopes. Begin decides whether a co_await suspends; if so, the
 * promise joins a queue of the scheduler or the waiting list of another task's state, and
 * Tasks::Run resumes it when it is due. Enter and Leave keep the running tasks as a stack. A task
 * that ends while it is running is destroyed only in Leave, so its frame outlives the code that is
 * using it.
 */
#include "base/tasks/task.h"

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/tasks/main_thread.h"

#include <cmath>
#include <iterator>

static Logger logger{"Tasks"};

// Summed frame times have rounding errors. Without a tolerance, half a second would take 31 frames.
static constexpr double Tolerance = 1e-6;

using task::PromiseBase;
using task::WaitFor;

namespace task {

State::~State() {
    if (!failure || wasSeen) return;
    const std::string place = lastWait.line() ? fmt::format("{}, after {}", scope, NameOf(lastWait)) : scope;
    Guarded(logger, place, [&] { std::rethrow_exception(std::move(failure)); });
}

void State::Finish(TaskStatus how) {
    // The first outcome counts: a task cancelled while it runs stays Cancelled even if it then
    // returns or throws.
    if (status != TaskStatus::Running) return;
    status = how;
    Tasks* tasks = Maybe<Tasks>();
    while (!waiting.IsAlone()) {
        PromiseBase& next = PromiseBase::At(*waiting.Next());
        next.Waiter::Leave();
        if (tasks) tasks->Wake(next);
    }
}

void State::RethrowFailure() {
    if (status != TaskStatus::Failed) return;
    wasSeen = true;
    std::rethrow_exception(failure);
}

PromiseBase::PromiseBase(Scope& scope, std::coroutine_handle<> handle, State* state) : state(state), handle(handle) {
    state->scope = scope.Name();
    Tasks& tasks = The<Tasks>();
    number = ++tasks.started;
    // Enter comes before BindTo: with isRunning set, an ended scope only marks the task here and
    // does not destroy the frame that is being built.
    tasks.Enter(*this);
    if (!BindTo(scope)) ScopeEnded();
}

void PromiseBase::unhandled_exception() noexcept { state->failure = std::current_exception(); }

void PromiseBase::ScopeEnded() {
    hasEnded = true;
    Waiter::Leave();
    interrupter.Unbind();
    state->Finish(TaskStatus::Cancelled);
    if (isRunning) return;  // it is cancelled at its next co_await
    if (Tasks* tasks = Maybe<Tasks>()) {
        tasks->Destroy(*this);
    } else {
        handle.destroy();
    }
}

void PromiseBase::Interrupter::ScopeEnded() {
    Promise.waitsFor = WaitFor::Turn;
    Promise.until = 0;
    // If the task is running, its condition is being tested and will notice the ended scope itself.
    if (!Promise.isRunning) The<Tasks>().Wake(Promise);
}

// Returns true if the task may go on without suspending. False also covers a task whose own scope
// has ended: it suspends, and Suspended destroys it through Leave.
bool PromiseBase::Begin(const Wait& wait, std::source_location where) {
    state->lastWait = where;
    interrupter.Unbind();  // still bound if a condition threw immediately
    if (hasEnded) return false;
    if (wait.Life && !interrupter.BindTo(*wait.Life)) return true;

    Tasks& tasks = The<Tasks>();
    waitsFor = wait.Reason;
    // At turn 5, Turn() gives 6, which RunTurn reaches by counting before it looks at the queue.
    // Called during turn 6, it gives 7 and waits for the next turn.
    until = tasks.Now(waitsFor) + wait.Amount;
    switch (waitsFor) {
        case WaitFor::Condition:
            // The test itself may end the task's scope or wait.Life. The latter sets waitsFor to
            // Turn, which counts as fulfilled.
            if (test(condition) || waitsFor != WaitFor::Condition) return !hasEnded;
            break;
        case WaitFor::GameTime:
        case WaitFor::RealTime:
            if (wait.Amount <= 0) return true;
            break;
        case WaitFor::ScopeEnd:
            // It joins no queue: only the interrupter wakes it.
            return false;
        default:
            break;
    }
    if (!hasEnded) Waiter::JoinBefore(waitsFor == WaitFor::FrameEnd ? tasks.frameEndQueue : tasks.turnQueue);
    return false;
}

bool PromiseBase::Begin(StateUser other, std::source_location where) {
    state->lastWait = where;
    interrupter.Unbind();
    if (hasEnded) return false;
    awaited = std::move(other);
    if (!awaited || awaited->Status() != TaskStatus::Running) return true;
    Waiter::JoinBefore(awaited->waiting);
    return false;
}

void PromiseBase::Suspended() noexcept { The<Tasks>().Leave(*this); }

// The exception is taken out of the state, because Finished would otherwise report a task as
// failed that has caught it.
void PromiseBase::Resumed() {
    interrupter.Unbind();
    awaited = {};
    // Rethrow an exception from the condition that was tested during a turn.
    if (state->failure) std::rethrow_exception(std::exchange(state->failure, nullptr));
}

StateUser PromiseBase::TakeResult() {
    if (awaited) awaited->RethrowFailure();
    return std::move(awaited);
}

void PromiseBase::Finished() noexcept {
    Unbind();
    state->Finish(state->failure ? TaskStatus::Failed : TaskStatus::Succeeded);
    // Tells Leave to destroy the frame, also after a normal end.
    hasEnded = true;
    The<Tasks>().Leave(*this);
}

static Task<> Report(Scope&, StateUser task, int index, Answer<int>* first) {
    co_await EndWait{std::move(task)};
    first->Give(index);
}

Task<int> AnyOf(Scope& scope, std::vector<StateUser> tasks) {
    if (tasks.empty()) Fail<ArgumentError>("any of no tasks");
    Answer<int> first;
    // Declared after first, the scope is destroyed before it, which cancels the reports that still
    // point to first.
    Scope race("any of", scope);
    for (int i = 0; i < static_cast<int>(tasks.size()); ++i) Report(race, std::move(tasks[i]), i, &first).Forget();
    co_return co_await first.Asked();
}

Task<> AllOf(Scope&, std::vector<StateUser> tasks) {
    for (const StateUser& task : tasks) co_await EndWait{task};
    for (const StateUser& task : tasks) {
        if (task) task->RethrowFailure();
    }
}

}  // namespace task

Task<> AllOf(Scope& scope, const std::vector<Task<>>& tasks) {
    std::vector<task::StateUser> states;
    for (const Task<>& task : tasks) states.push_back(StateOf(task));
    return task::AllOf(scope, std::move(states));
}

static Task<> RunLater(Scope&, double seconds, std::function<void()> run) {
    co_await Seconds(seconds, Time::Real);
    run();
}

void Later(Scope& scope, double seconds, std::function<void()> run) {
    // 1.2345 becomes 1.234, and 0.0004 becomes 0, for which the callback runs before Later
    // returns.
    RunLater(scope, std::trunc(seconds * 1000) / 1000, std::move(run)).Forget();
}

Tasks::Tasks(const Clock& clock) : clock(clock), mainThread(std::make_unique<MainThread>()) {}

Tasks::~Tasks() { DestroyEnded(); }

void Tasks::RunTurn() {
    ++turn;
    Run(turnQueue);
}

void Tasks::RunEndOfFrame() { Run(frameEndQueue); }

void Tasks::RunMainThreadActions() { mainThread->Run(); }

void Tasks::Run(RingLink& queue) {
    if (isInTurn) Fail("a task cannot run the tasks");
    isInTurn = true;

    // ScopeEnd must come after each reason that queues a task, since its number is the size of
    // this table.
    double now[static_cast<int>(WaitFor::ScopeEnd)];
    for (int i = 0; i < std::ssize(now); ++i) now[i] = Now(static_cast<WaitFor>(i)) + Tolerance;

    // The cursor and the end marker are nodes of the queue, because tasks may join and leave it during the loop.
    RingLink place, end;
    // Tasks that join from here on land behind the end marker and wait for the next run.
    end.JoinBefore(queue);
    for (RingLink* link = queue.Next(); link != &end;) {
        PromiseBase& promise = PromiseBase::At(*link);
        if (promise.until > now[static_cast<int>(promise.waitsFor)]) {
            link = link->Next();
            continue;
        }
        place.JoinBefore(*link->Next());
        Resume(promise);
        while (!followers.IsAlone()) Resume(PromiseBase::At(*followers.Next()));
        // The resumed task may be gone or queued elsewhere, so the loop goes on from the cursor,
        // not from link.
        link = place.Next();
    }
    isInTurn = false;
}

void Tasks::Resume(PromiseBase& promise) {
    Enter(promise);
    if (promise.waitsFor == WaitFor::Condition) {
        bool isOver = true;
        try {
            isOver = promise.test(promise.condition) || promise.waitsFor != WaitFor::Condition;
        } catch (...) {
            promise.state->failure = std::current_exception();
        }
        // A task whose condition does not hold keeps its place in the queue. One whose condition
        // threw is resumed, so that Resumed can rethrow inside it.
        if (promise.hasEnded || !isOver) return Leave(promise);
    }
    promise.Waiter::Leave();
    promise.handle.resume();
}

void Tasks::Wake(PromiseBase& promise) {
    promise.waitsFor = WaitFor::Turn;
    promise.until = 0;
    promise.Waiter::JoinBefore(isInTurn ? followers : turnQueue);
}

void Tasks::Enter(PromiseBase& promise) {
    promise.caller = running;
    promise.isRunning = true;
    running = &promise;
}

void Tasks::Leave(PromiseBase& promise) {
    // Popped first, because destroying the frame runs destructors that may start or end other
    // tasks, and promise is gone afterwards.
    running = promise.caller;
    promise.isRunning = false;
    if (promise.hasEnded) promise.handle.destroy();
    if (!running) DestroyEnded();
}

// The running task may refer to the locals of older tasks, so those are destroyed only once it suspends or ends.
// Younger tasks may use its locals in their destructors, so they are destroyed immediately.
void Tasks::Destroy(PromiseBase& promise) {
    // If task 3 runs and ends the scope of tasks 2 and 5, 5 is destroyed here and 2 stays in ended
    // until no task runs.
    if (!running || promise.number > running->number) {
        promise.handle.destroy();
    } else {
        promise.Waiter::JoinBefore(ended);
    }
}

void Tasks::DestroyEnded() {
    while (!ended.IsAlone()) {
        PromiseBase& next = PromiseBase::At(*ended.Next());
        next.Waiter::Leave();
        next.handle.destroy();
    }
}

double Tasks::Now(WaitFor what) const {
    switch (what) {
        case WaitFor::Turn:
            return turn;
        case WaitFor::Frame:
            return static_cast<double>(clock.Frame());
        case WaitFor::GameTime:
            return clock.Time();
        case WaitFor::RealTime:
            return clock.UnscaledTime();
        default:
            return 0;
    }
}
