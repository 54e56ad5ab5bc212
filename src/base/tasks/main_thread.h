// A queue of callbacks to run on the main thread: The<MainThread>().Add([...] {...}). Tasks owns and runs it.
#pragma once

#include <functional>
#include <mutex>
#include <vector>

class MainThread {
public:
    // Thread-safe. The actions run in the app's next step, in the order added.
    void Add(std::function<void()> action);

    // Runs the queued actions. Those added meanwhile wait for the next call.
    void Run();

private:
    std::mutex lock;
    std::vector<std::function<void()>> waiting, running;
};
