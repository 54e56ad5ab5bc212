// Decodes atlas pages on worker threads and uploads them on the main thread, a slice at a time.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/draw/atlas_format.h"

class PageStore;

// Where a page lies in texture memory.
struct PagePlace {
    int Layer = 0, X = 0, Y = 0;
};

class PageReader {
public:
    static constexpr int Workers = 4;

    class Request;
    enum class Priority { Background, Urgent };

    PageReader() = default;
    ~PageReader();

    // The page is decoded for this place. A page that cannot be read is reported and arrives empty.
    std::shared_ptr<Request> Read(const std::filesystem::path& file, const AtlasPage& page, PagePlace place,
                                  Priority priority);
    void Cancel(const std::shared_ptr<Request>& request);
    static bool IsUploaded(const Request& request);
    bool IsBusy() const { return unfinished > 0; }

    // False when no page is decoded yet.
    bool UploadSlice(PageStore& store);
    void WaitForPage();  // only while busy

private:
    using Buffer = std::unique_ptr<std::uint8_t[]>;

    void Work();
    void Finish(Request& request);

    // Each buffer takes 5 MB, so decoding pauses when the uploads fall behind.
    static constexpr int MostBuffers = Workers + 2;

    int unfinished = 0;  // used by the main thread only

    std::mutex lock;  // guards the members below
    std::condition_variable changed;
    std::deque<std::shared_ptr<Request>> queued, decoded;
    std::vector<Buffer> pool;  // touching new memory takes longer than decoding into it
    int buffersInUse = 0;
    bool isStopping = false;
    std::vector<std::jthread> workers;  // last, because they use all of the above
};
