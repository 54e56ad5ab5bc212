// What other threads want done on the main thread: The<MainThread>().Add([...] {...}). Tasks makes and runs it.
#pragma once

#include <functional>
#include <mutex>
#include <vector>

class MainThread {
public:
    // From any thread. Runs in the app's next step, in the order of arrival.
    void Add(std::function<void()> action);

    // Runs what came before the call; what comes meanwhile waits for the next one.
    void Run();

private:
    std::mutex lock;
    std::vector<std::function<void()>> waiting, running;
};
