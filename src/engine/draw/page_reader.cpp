/*
 * Moves page requests from a queue through decoding workers to an upload in slices. A request is
 * in `queued`, then held by one worker, then in `decoded`, and finally finished; cancelling and
 * uploading rely on it being in just one of these stages. Queues, buffers and the byte count
 * change under the lock, while decoding and uploading run outside it. The main thread makes,
 * cancels and uploads requests, and workers only decode.
 */
#include "engine/draw/page_reader.h"

#include <fcntl.h>
#include <unistd.h>
#include <zstd.h>

#include <algorithm>

#include "base/core/error.h"
#include "base/core/log.h"
#include "engine/draw/pages.h"

static Logger logger{"Pictures"};

PageFile::~PageFile() {
    if (descriptor >= 0) close(descriptor);
}

void PageFile::Read(std::int64_t offset, std::span<char> into) {
    // Several workers may ask for the same file at once. One opens it and the others wait; if
    // opening throws, the next call tries again.
    std::call_once(opened, [this] {
        descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        if (descriptor < 0) Fail("it cannot be opened");
    });
    while (!into.empty()) {
        // pread takes its own offset, so threads can share the descriptor without moving a common
        // position. It may return fewer bytes than asked for, hence the loop; 0 means the end of
        // the file.
        const ssize_t count = pread(descriptor, into.data(), into.size(), offset);
        if (count <= 0) Fail("the page at byte {} is missing", offset);
        into = into.subspan(static_cast<std::size_t>(count));
        offset += count;
    }
}

// The worker that holds the request writes Pixels without the lock, as nobody else touches them at
// that stage. SlicesUploaded and IsUploaded belong to the main thread.
class PageReader::Request {
public:
    std::shared_ptr<PageFile> File;
    AtlasPage Page;
    PagePlace Place;
    PageReader::Priority Priority;
    Buffer Pixels;  // with all levels
    int SlicesUploaded = 0;
    bool IsUploaded = false;
};

namespace {

// What a worker keeps from page to page.
class Decoder {
public:
    void Decode(PageFile& file, const AtlasPage& page, std::uint8_t* pixels) {
        // Checked before the size is used for an allocation: no page, even at full size with all
        // levels, compresses to more than this bound.
        if (page.Size < 0 || page.Size > static_cast<std::int64_t>(ZSTD_COMPRESSBOUND(PageBytesWithLevels))) {
            Fail("a page cannot have {} bytes", page.Size);
        }
        const auto packedSize = static_cast<std::size_t>(page.Size);
        // The buffer only grows, so a worker soon stops allocating.
        if (packedSize > room) packed = std::make_unique_for_overwrite<char[]>(room = packedSize);
        file.Read(page.Offset, {packed.get(), packedSize});
        // The start of the level after the last one is the size of all levels together.
        const std::size_t wanted = page.StartOf(PageLevels);
        const std::size_t size = ZSTD_decompressDCtx(context.get(), pixels, wanted, packed.get(), packedSize);
        // Also catches zstd's error codes, which are returned as very large sizes.
        if (size != wanted) Fail("the page at byte {} is broken", page.Offset);
    }

private:
    const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context{ZSTD_createDCtx(), &ZSTD_freeDCtx};
    std::unique_ptr<char[]> packed;  // no list, which would fill new room with zeros
    std::size_t room = 0;
};

// Uploads about 1 MB, so that a frame can stop in between. True after the last slice.
bool Upload(PageStore& store, const AtlasPage& page, PagePlace place, const std::uint8_t* pixels, int slice) {
    constexpr int Rows = PageSize / 4;
    // With pages of 1024, a slice has 256 rows. A page 600 high needs slices 0 to 2, the last with
    // 88 rows; slice 3 starts at 768, past the end, and uploads the smaller levels instead.
    if (const int top = slice * Rows; top < page.Height) {
        store.Fill(place.Layer, 0, place.X, place.Y + top, page.Width, std::min(Rows, page.Height - top),
                   pixels + PixelBytes(page.Width, top, page.Format()));
        return false;
    }
    for (int level = 1; level < PageLevels; ++level) {
        store.Fill(place.Layer, level, place.X >> level, place.Y >> level, page.Width >> level, page.Height >> level,
                   pixels + page.StartOf(level));
    }
    return true;
}

}  // namespace

PageReader::~PageReader() {
    {
        const std::scoped_lock locked(lock);
        // Set under the lock, or a worker that has just checked the flag could miss the wake-up
        // and sleep on. The threads are joined when `workers` is destroyed.
        isStopping = true;
    }
    queueChanged.notify_all();
}

std::shared_ptr<PageReader::Request> PageReader::Read(const std::shared_ptr<PageFile>& file, const AtlasPage& page,
                                                      PagePlace place, Priority priority) {
    const auto request =
        std::make_shared<Request>(Request{.File = file, .Page = page, .Place = place, .Priority = priority});
    ++unfinished[static_cast<int>(priority)];
    // A frame waits for all urgent pages, so the largest come first: they take longest.
    const auto comesLater = [&](const std::shared_ptr<Request>& other) {
        return priority == Priority::Urgent && (other->Priority != priority || other->Page.Size < page.Size);
    };
    {
        const std::scoped_lock locked(lock);
        // A background request goes to the end. An urgent one goes before the first background
        // request or smaller urgent one: with urgent sizes 90 and 50 queued, 70 goes between them.
        queued.insert(std::ranges::find_if(queued, comesLater), request);
    }
    // Threads start one by one with the first requests, so a reader that is never used has none.
    if (workers.size() < Workers) workers.emplace_back([this] { Work(); });
    queueChanged.notify_one();
    return request;
}

void PageReader::Cancel(const std::shared_ptr<Request>& request) {
    if (request->IsUploaded) return;
    // The wait condition itself removes the request from whichever queue holds it. It is false
    // only while a worker has the request, and that worker signals when it is done.
    std::unique_lock locked(lock);
    // A worker cannot be interrupted, but it needs only milliseconds for a page.
    decodedChanged.wait(locked, [&] { return std::erase(queued, request) + std::erase(decoded, request) > 0; });
    Finish(*request);
}

bool PageReader::IsUploaded(const Request& request) { return request.IsUploaded; }

// The caller holds the lock.
void PageReader::Finish(Request& request) {
    // A request cancelled before decoding has no buffer and was never counted in `bytesInUse`.
    if (request.Pixels) {
        const std::size_t size = request.Page.StartOf(PageLevels);
        if (size == PageBytesWithLevels) pool.push_back(std::move(request.Pixels));
        bytesInUse -= size;
        // The lower byte count may let a paused worker go on.
        queueChanged.notify_one();
    }
    --unfinished[static_cast<int>(request.Priority)];
    // The spare buffers are kept only while more pages are on their way.
    if (!IsBusy()) pool.clear();
}

// The caller holds the lock.
PageReader::Buffer PageReader::TakeBuffer(std::size_t size) {
    bytesInUse += size;
    if (size < PageBytesWithLevels || pool.empty()) return std::make_unique_for_overwrite<std::uint8_t[]>(size);
    Buffer buffer = std::move(pool.back());
    pool.pop_back();
    return buffer;
}

void PageReader::Work() {
    Decoder decoder;
    std::unique_lock locked(lock);
    for (;;) {
        // The limit is compared before the next page is added, so the total may pass it by part of
        // one page.
        queueChanged.wait(locked, [&] { return isStopping || (!queued.empty() && bytesInUse < MostBytes); });
        if (isStopping) return;
        const std::shared_ptr<Request> request = std::move(queued.front());
        queued.pop_front();
        const std::size_t size = request->Page.StartOf(PageLevels);
        request->Pixels = TakeBuffer(size);

        locked.unlock();
        std::uint8_t* const pixels = request->Pixels.get();
        if (!Guarded(logger, request->File->Path(), [&] { decoder.Decode(*request->File, request->Page, pixels); })) {
            // A failed page is delivered blank rather than dropped, or the frame that waits for it
            // would never go on.
            std::fill_n(pixels, size, 0);
        }
        locked.lock();
        decoded.push_back(request);
        decodedChanged.notify_one();
    }
}

void PageReader::WaitForPage() {
    std::unique_lock locked(lock);
    // With no unfinished request this would wait forever.
    decodedChanged.wait(locked, [&] { return !decoded.empty(); });
}

bool PageReader::UploadSlice(PageStore& store) {
    std::unique_lock locked(lock);
    if (decoded.empty()) return false;
    const std::shared_ptr<Request> request = decoded.front();
    // The lock is released for the slow upload. Workers only append to `decoded`, so the request
    // is still at the front when it is popped below.
    locked.unlock();
    if (!Upload(store, request->Page, request->Place, request->Pixels.get(), request->SlicesUploaded++)) return true;

    request->IsUploaded = true;
    locked.lock();
    decoded.pop_front();
    Finish(*request);
    return true;
}
