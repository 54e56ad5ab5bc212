// Random programs run as tasks and in a model without coroutines; both must tell the same story.
#include "base/tasks/task.h"

#include "base/core/log.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <random>
#include <set>

namespace {

// Model::Run recognizes waits by What <= Do::Until, so a new kind of wait belongs before Until and
// other steps after it. Await and Ask also wait, but are tested by name there.
enum class Do {
    Turn,
    Frames,
    NextFrame,
    EndOfFrame,
    Seconds,
    SecondsUnless,
    Until,
    Set,
    Start,
    Await,
    Ask,
    Give,
    End,
    Fail
};
// Number means what the step needs: a count of turns, frames or seconds, the index of a flag or an
// answer, or for Start a program. Scope matters only to SecondsUnless, Start and End.
struct Line {
    Do What;
    int Number;
    int Scope;
};
using Program = std::vector<Line>;

// Repeated entries are weights: Start and Await each have 4 of the 21, so tasks often wait for
// each other.
constexpr Do Likely[] = {Do::Turn,  Do::Frames, Do::NextFrame, Do::EndOfFrame, Do::Seconds, Do::SecondsUnless,
                         Do::Until, Do::Set,    Do::Set,       Do::Start,      Do::Start,   Do::Start,
                         Do::Start, Do::Await,  Do::Await,     Do::Await,      Do::Await,   Do::Ask,
                         Do::Give,  Do::End,    Do::Fail};
constexpr int Programs = 8, Flags = 3, Scopes = 4;
// Scope 0 is the root with children 1 and 3, and 2 lies in 1. Real::scopes and Model::things spell
// out the same tree and must change with it.
constexpr int Parents[Scopes] = {-1, 0, 1, 0};
constexpr double FrameSeconds = 0.1;

// What both versions share: the same programs go in, and told and alive are compared. Ids count
// from 1 in the order in which tasks begin, so 0 is free to mean no result.
struct Story {
    std::vector<Program> programs;
    std::string told;
    std::set<int> alive;
    int begun = 0;
    bool flags[Flags] = {};

    void Tell(int task, int line, int value) { told += fmt::format("{}:{}={} ", task, line, value); }
};

// --- with tasks

struct Real : Story {
    // Members are destroyed from the last to the first: the scopes end their tasks while the
    // answers, the scheduler and the base's alive, which ~Living uses, still exist.
    Clock clock;
    Provided<Tasks> tasks{clock};
    Answer<int> answers[Flags];
    Scope scopes[Scopes] = {Scope("0"), Scope("1", scopes[0]), Scope("2", scopes[1]), Scope("3", scopes[0])};

    void Start(int program, int scope) { Run(scopes[scope], this, program).Forget(); }
    void End(int scope) { scopes[scope].End(); }
    void Reopen(int scope) {
        if (scopes[scope].HasEnded()) scope ? scopes[scope].Reopen(scopes[Parents[scope]]) : scopes[scope].Reopen();
    }
    void Frame() {
        clock.Advance(FrameSeconds);
        tasks.RunTurn();
        tasks.RunEndOfFrame();
    }

    static Task<int> Run(Scope&, Real* real, int program) {
        // Its destructor runs when the task ends or is cancelled, so alive shows whether the
        // frames of cancelled tasks are really destroyed.
        struct Living {
            Real* real;
            int id;
            ~Living() { real->alive.erase(id); }
        } living{real, ++real->begun};
        real->alive.insert(living.id);

        Task<int> child;
        int number = 0;
        for (const Line& line : real->programs[program]) {
            int value = 0;
            switch (line.What) {
                case Do::Turn:
                    co_await Turn();
                    break;
                case Do::Frames:
                    co_await Frames(line.Number);
                    break;
                case Do::NextFrame:
                    co_await NextFrame();
                    break;
                case Do::EndOfFrame:
                    co_await EndOfFrame();
                    break;
                case Do::Seconds:
                    co_await Seconds(line.Number * FrameSeconds);
                    break;
                case Do::SecondsUnless:
                    // Whole seconds here: 1 takes 10 frames and 2 takes 20, more than the 12 that
                    // the test runs, so then only the end of a scope can finish the wait.
                    co_await Seconds(line.Number, real->scopes[line.Scope]);
                    break;
                case Do::Until:
                    co_await Until([&] { return real->flags[line.Number]; });
                    break;
                case Do::Set:
                    real->flags[line.Number] = !real->flags[line.Number];
                    break;
                case Do::Start:
                    child = Run(real->scopes[line.Scope], real, line.Number);
                    break;
                case Do::Await:
                    try {
                        // A child that was cancelled or never started gives 0, and a failed one
                        // ends up as -1, the value that the model passes to Close.
                        value = co_await child;
                    } catch (const std::runtime_error&) {
                        value = -1;
                    }
                    break;
                case Do::Ask:
                    value = co_await real->answers[line.Number].Asked();
                    break;
                case Do::Give:
                    value = real->answers[line.Number].Give(living.id);
                    break;
                case Do::End:
                    real->scopes[line.Scope].End();
                    break;
                case Do::Fail:
                    throw std::runtime_error("failed");
            }
            real->Tell(living.id, number++, value);
        }
        co_return living.id;
    }
};

// --- without

struct Model : Story {
    // A task as plain data. Line is the step it is at, Waits means that it is suspended there,
    // Ended that its scope has ended, and Over that its result is fixed. A job can be Ended and
    // still run up to its next wait.
    struct Job {
        int Id, Program, Scope;
        int Line = 0, Child = -1, Value = 0;
        bool Waits = false, Ended = false, Over = false;
        int Ticket = 0;  // a new one whenever it stops waiting
        Do For = Do::Turn;
        double Until = 0;
        std::vector<int> Waiting;
    };
    // Valid only while Ticket equals the job's. A job that is woken or cancelled gets a new
    // ticket, which voids its old entries without searching the queues.
    struct Queued {
        int Job, Ticket;
    };
    // What a scope ends: a task in it, a wait that it interrupts or a child scope. Each list is in
    // the order of joining and is ended from the back.
    struct Thing {
        enum { Task, Break, Scope } Kind;
        int Index;
        bool operator==(const Thing&) const = default;
    };

    std::vector<Job> jobs;
    std::vector<Queued> turnQueue, endQueue, followers;
    std::vector<Thing> things[Scopes] = {{{Thing::Scope, 1}, {Thing::Scope, 3}}, {{Thing::Scope, 2}}};
    bool ended[Scopes] = {};
    std::vector<int> asking[Flags];
    int answers[Flags] = {};
    int frame = 0, turn = 0;
    bool inTurn = false;

    void Start(int program, int scope) { Begin(program, scope); }

    // Jobs are named by index, because Run may start more of them and so move the vector's
    // elements. In an ended scope nothing runs: the job is over with value 0 and uses up no id, as
    // the body in Real never begins.
    int Begin(int program, int scope) {
        const int index = static_cast<int>(jobs.size());
        jobs.push_back({.Id = ended[scope] ? 0 : ++begun, .Program = program, .Scope = scope});
        if (ended[scope]) {
            jobs[index].Over = true;
        } else {
            things[scope].push_back({Thing::Task, index});
            alive.insert(jobs[index].Id);
            Run(index);
        }
        return index;
    }

    void Queue(int index, std::vector<Queued>& queue) { queue.push_back({index, jobs[index].Ticket}); }

    void Wake(int index) {
        jobs[index].Ticket++;
        jobs[index].For = Do::Turn;
        jobs[index].Until = 0;
        // Within a turn the job goes on right after the one that woke it; otherwise it is due in
        // the next turn, since Until is 0.
        Queue(index, inTurn ? followers : turnQueue);
    }

    void Finish(int index, int value) {
        // A running task that ended its own scope is over with 0 already, and the id it returns
        // later is dropped.
        if (jobs[index].Over) return;
        jobs[index].Over = true;
        jobs[index].Value = value;
        for (const int waiting : std::exchange(jobs[index].Waiting, {})) Wake(waiting);
    }

    void End(int scope) {
        if (!ended[scope] && scope) std::erase(things[Parents[scope]], Thing{Thing::Scope, scope});
        ended[scope] = true;
        while (!things[scope].empty()) {
            const Thing last = things[scope].back();
            things[scope].pop_back();
            if (last.Kind == Thing::Scope) End(last.Index);
            if (last.Kind == Thing::Break) Wake(last.Index);
            if (last.Kind == Thing::Task) {
                Job& job = jobs[last.Index];
                // A running job is only marked, and Run stops it at its next wait. Real may
                // destroy an older task's locals a little later, but alive is compared only
                // between frames.
                job.Ended = true;
                if (job.Waits) Leave(last.Index);
                Finish(last.Index, 0);
                if (job.Waits) alive.erase(job.Id);
            }
        }
    }

    void Reopen(int scope) {
        // A scope stays ended while its parent is. Otherwise it rejoins as the newest entry, so
        // the parent will end it first.
        if (!ended[scope] || (scope && ended[Parents[scope]])) return;
        ended[scope] = false;
        if (scope) things[Parents[scope]].push_back({Thing::Scope, scope});
    }

    // Stops to wait, for whatever it was.
    void Leave(int index) {
        jobs[index].Ticket++;
        for (std::vector<Thing>& all : things) std::erase(all, Thing{Thing::Break, index});
        for (std::vector<int>& all : asking) std::erase(all, index);
        for (Job& job : jobs) std::erase(job.Waiting, index);
    }

    // Returns true if the step does not wait. Otherwise it puts the job where something will find
    // it again: in a queue, or in the list of a child or an answer.
    bool Holds(const Line& line, int index) {
        Job& job = jobs[index];
        job.For = line.What;
        switch (line.What) {
            case Do::Turn:
                job.Until = turn + 1;
                break;
            case Do::Frames:
                // At turn 5, Number 0 is due at 6 like Turn, and Number 2 at 8.
                job.Until = turn + line.Number + 1;
                break;
            case Do::NextFrame:
                job.Until = frame + 1;
                break;
            case Do::EndOfFrame:
                Queue(index, endQueue);
                return false;
            case Do::Seconds:
                if (line.Number == 0) return true;
                job.Until = frame + line.Number;
                break;
            case Do::SecondsUnless:
                if (ended[line.Scope] || line.Number == 0) return true;
                job.Until = frame + line.Number / FrameSeconds;
                things[line.Scope].push_back({Thing::Break, index});
                break;
            case Do::Until:
                if (flags[line.Number]) return true;
                break;
            case Do::Await:
                if (job.Child < 0 || jobs[job.Child].Over) return true;
                jobs[job.Child].Waiting.push_back(index);
                return false;
            case Do::Ask:
                // 0 can stand for no answer because a job that runs has an id of at least 1.
                if (answers[line.Number]) return true;
                asking[line.Number].push_back(index);
                return false;
            default:
                return true;
        }
        Queue(index, turnQueue);
        return false;
    }

    bool IsDue(const Job& job) const {
        switch (job.For) {
            case Do::Turn:
            case Do::Frames:
                return turn >= job.Until;
            case Do::Until:
                // Line still points to the wait, as Run advances it only after the step.
                return flags[programs[job.Program][job.Line].Number];
            case Do::EndOfFrame:
                return true;
            default:
                return frame >= job.Until - 1e-3;
        }
    }

    void Run(int index) {
        const Program& program = programs[jobs[index].Program];
        while (jobs[index].Line < static_cast<int>(program.size())) {
            const Line& line = program[jobs[index].Line];
            const bool isWait = line.What <= Do::Until || line.What == Do::Await || line.What == Do::Ask;
            // Waits is still set when a job comes back from a wait, which means that this step is
            // done and must not be tested again.
            if (isWait && !jobs[index].Waits) {
                if (jobs[index].Ended) break;
                if (!Holds(line, index)) {
                    jobs[index].Waits = true;
                    return;
                }
            }
            jobs[index].Waits = false;
            int value = 0;
            switch (line.What) {
                case Do::Set:
                    flags[line.Number] = !flags[line.Number];
                    break;
                case Do::Start: {
                    const int child = Begin(line.Number, line.Scope);
                    jobs[index].Child = child;
                    break;
                }
                case Do::Await:
                    value = jobs[index].Child < 0 ? 0 : jobs[jobs[index].Child].Value;
                    break;
                case Do::Ask:
                    value = answers[line.Number];
                    break;
                case Do::Give:
                    value = !answers[line.Number];
                    if (!value) break;
                    answers[line.Number] = jobs[index].Id;
                    for (const int waiting : std::exchange(asking[line.Number], {})) Wake(waiting);
                    break;
                case Do::End:
                    End(line.Scope);
                    break;
                case Do::Fail:
                    return Close(index, -1);
                default:
                    break;
            }
            Tell(jobs[index].Id, jobs[index].Line++, value);
        }
        Close(index, jobs[index].Id);
    }

    void Close(int index, int value) {
        std::erase(things[jobs[index].Scope], Thing{Thing::Task, index});
        Finish(index, value);
        alive.erase(jobs[index].Id);
    }

    void GoOn(int index) {
        Leave(index);
        Run(index);
    }

    void RunQueue(std::vector<Queued>& queue) {
        inTurn = true;
        // Jobs that start to wait now join the emptied queue and are left for the next frame.
        const std::vector<Queued> begun = std::exchange(queue, {});
        std::vector<Queued> kept;
        for (const Queued& queued : begun) {
            // Checked only now, since a job earlier in this round may have ended or woken this
            // one.
            if (jobs[queued.Job].Ticket != queued.Ticket) continue;
            if (!IsDue(jobs[queued.Job])) {
                kept.push_back(queued);
                continue;
            }
            GoOn(queued.Job);
            while (!followers.empty()) {
                const Queued next = followers.front();
                followers.erase(followers.begin());
                if (jobs[next.Job].Ticket == next.Ticket) GoOn(next.Job);
            }
        }
        // Kept jobs have waited longer, so they go in front: if A runs and waits again while B is
        // not due, the order becomes B, A.
        queue.insert(queue.begin(), kept.begin(), kept.end());
        inTurn = false;
    }

    void Frame() {
        ++frame;
        ++turn;
        RunQueue(turnQueue);
        RunQueue(endQueue);
    }
};

TEST(Task, TellsTheSameStoryAsAModelWithoutCoroutines) {
    SetLogLevel(LogLevel::Fatal);  // most programs fail somewhere
    for (unsigned seed = 0; seed < 1000; ++seed) {
        std::mt19937 random(seed);
        // mt19937 and a remainder give the same numbers with any library, which a standard
        // distribution does not promise, so a reported seed can be repeated.
        const auto upTo = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };

        std::vector<Program> programs(Programs);
        for (int program = 0; program < Programs; ++program) {
            for (int lines = 1 + upTo(9); lines > 0; --lines) {
                Line line{Likely[upTo(std::size(Likely))], upTo(Flags), upTo(Scopes)};
                if (line.What == Do::Start) {
                    if (program + 1 == Programs) continue;  // only later ones, so that no story is endless
                    // Program 5 can start 6 or 7.
                    line.Number = program + 1 + upTo(Programs - program - 1);
                }
                programs[program].push_back(line);
            }
        }

        Real real;
        Model model;
        real.programs = model.programs = programs;
        const auto both = [&](auto act) {
            act(real);
            act(model);
        };
        for (int frame = 0; frame < 12; ++frame) {
            // Drawn once, outside the lambdas, because those run twice and must do the same in
            // both versions.
            const int program = upTo(Programs), scope = upTo(Scopes), reopened = upTo(Scopes);
            both([&](auto& story) { story.Start(program, scope); });
            if (!upTo(8)) both([&](auto& story) { story.End(scope); });
            both([&](auto& story) { story.Reopen(reopened); });
            both([](auto& story) { story.Frame(); });
            ASSERT_EQ(real.told, model.told) << "seed " << seed << ", frame " << frame;
            ASSERT_EQ(real.alive, model.alive) << "seed " << seed << ", frame " << frame;
        }
        // Ending the root must destroy every frame that is left.
        both([](auto& story) { story.End(0); });
        EXPECT_TRUE(real.alive.empty());
    }
    SetLogLevel(LogLevel::Info);
}

}  // namespace
