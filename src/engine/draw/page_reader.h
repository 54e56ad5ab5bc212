// Decodes atlas pages on worker threads and uploads them on the main thread, a slice at a time.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/draw/atlas_format.h"

class PageStore;

// The file with the pages of a set. It is opened for the first page that is read, and stays open.
class PageFile {
public:
    explicit PageFile(std::string path) : path(std::move(path)) {}
    ~PageFile();
    PageFile(const PageFile&) = delete;
    PageFile& operator=(const PageFile&) = delete;

    const std::string& Path() const { return path; }
    void Read(std::int64_t offset, std::span<char> into);  // from any thread; fails if the file ends earlier

private:
    const std::string path;
    std::once_flag opened;
    int descriptor = -1;
};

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
    std::shared_ptr<Request> Read(const std::shared_ptr<PageFile>& file, const AtlasPage& page, PagePlace place,
                                  Priority priority);
    void Cancel(const std::shared_ptr<Request>& request);
    static bool IsUploaded(const Request& request);
    bool IsBusy() const { return unfinished[0] + unfinished[1] > 0; }
    bool IsBusy(Priority priority) const { return unfinished[static_cast<int>(priority)] > 0; }

    // False when no page is decoded yet.
    bool UploadSlice(PageStore& store);
    void WaitForPage();  // only while busy

private:
    using Buffer = std::unique_ptr<std::uint8_t[]>;

    void Work();
    Buffer TakeBuffer(std::size_t size);
    void Finish(Request& request);

    // Decoding pauses when the uploads fall behind by more than this.
    static constexpr std::size_t MostBytes = (Workers + 2) * PageBytesWithLevels;

    int unfinished[2] = {};  // of each priority; used by the main thread only

    std::mutex lock;                         // guards the members below
    std::condition_variable queueChanged;    // wakes a worker
    std::condition_variable decodedChanged;  // wakes the main thread
    std::deque<std::shared_ptr<Request>> queued, decoded;
    std::vector<Buffer> pool;  // for pages of full size: touching new memory takes longer than decoding into it
    std::size_t bytesInUse = 0;
    bool isStopping = false;
    std::vector<std::jthread> workers;  // last, because they use all of the above
};
