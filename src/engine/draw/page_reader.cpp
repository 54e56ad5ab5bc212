#include "engine/draw/page_reader.h"

#include <zstd.h>

#include <algorithm>
#include <fstream>

#include "base/core/error.h"
#include "base/core/log.h"
#include "engine/draw/pages.h"

static Logger logger{"Pictures"};

class PageReader::Request {
public:
    std::filesystem::path File;
    AtlasPage Page;
    PagePlace Place;
    Buffer Pixels;  // with all levels
    int SlicesUploaded = 0;
    bool IsUploaded = false;
};

namespace {

// What a worker keeps from page to page.
class Decoder {
public:
    void Decode(const std::filesystem::path& file, const AtlasPage& page, std::uint8_t* pixels) {
        if (page.Size < 0 || page.Size > static_cast<std::int64_t>(ZSTD_COMPRESSBOUND(PageBytesWithLevels))) {
            Fail("a page cannot have {} bytes", page.Size);
        }
        packed.resize(static_cast<std::size_t>(page.Size));
        std::ifstream stream(file, std::ios::binary);
        stream.seekg(page.Offset);
        if (!stream.read(packed.data(), page.Size)) Fail("the page at byte {} is missing", page.Offset);
        const std::size_t size =
            ZSTD_decompressDCtx(context.get(), pixels, PageBytesWithLevels, packed.data(), packed.size());
        if (size != page.StartOf(PageLevels)) Fail("the page at byte {} is broken", page.Offset);
    }

private:
    const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context{ZSTD_createDCtx(), &ZSTD_freeDCtx};
    std::vector<char> packed;
};

// Uploads about 1 MB, so that a frame can stop in between. True after the last slice.
bool Upload(PageStore& store, const AtlasPage& page, PagePlace place, const std::uint8_t* pixels, int slice) {
    constexpr int Rows = PageSize / 4;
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
        isStopping = true;
    }
    changed.notify_all();
}

std::shared_ptr<PageReader::Request> PageReader::Read(const std::filesystem::path& file, const AtlasPage& page,
                                                      PagePlace place, Priority priority) {
    const auto request = std::make_shared<Request>(Request{.File = file, .Page = page, .Place = place});
    ++unfinished;
    {
        const std::scoped_lock locked(lock);
        queued.insert(priority == Priority::Urgent ? queued.begin() : queued.end(), request);
    }
    if (workers.size() < Workers) workers.emplace_back([this] { Work(); });
    changed.notify_all();
    return request;
}

void PageReader::Cancel(const std::shared_ptr<Request>& request) {
    if (request->IsUploaded) return;
    std::unique_lock locked(lock);
    // A worker cannot be interrupted, but it needs only milliseconds for a page.
    changed.wait(locked, [&] { return std::erase(queued, request) + std::erase(decoded, request) > 0; });
    Finish(*request);
}

bool PageReader::IsUploaded(const Request& request) { return request.IsUploaded; }

// The caller holds the lock.
void PageReader::Finish(Request& request) {
    if (request.Pixels) {
        pool.push_back(std::move(request.Pixels));
        --buffersInUse;
    }
    if (--unfinished == 0) pool.clear();
    changed.notify_all();
}

void PageReader::Work() {
    Decoder decoder;
    std::unique_lock locked(lock);
    for (;;) {
        changed.wait(locked, [&] { return isStopping || (!queued.empty() && buffersInUse < MostBuffers); });
        if (isStopping) return;
        const std::shared_ptr<Request> request = std::move(queued.front());
        queued.pop_front();
        ++buffersInUse;
        if (pool.empty()) pool.push_back(std::make_unique_for_overwrite<std::uint8_t[]>(PageBytesWithLevels));
        request->Pixels = std::move(pool.back());
        pool.pop_back();

        locked.unlock();
        std::uint8_t* const pixels = request->Pixels.get();
        if (!Guarded(logger, request->File.string(), [&] { decoder.Decode(request->File, request->Page, pixels); })) {
            std::fill_n(pixels, PageBytesWithLevels, 0);
        }
        locked.lock();
        decoded.push_back(request);
        changed.notify_all();
    }
}

void PageReader::WaitForPage() {
    std::unique_lock locked(lock);
    changed.wait(locked, [&] { return !decoded.empty(); });
}

bool PageReader::UploadSlice(PageStore& store) {
    std::unique_lock locked(lock);
    if (decoded.empty()) return false;
    const std::shared_ptr<Request> request = decoded.front();
    locked.unlock();
    if (!Upload(store, request->Page, request->Place, request->Pixels.get(), request->SlicesUploaded++)) return true;

    request->IsUploaded = true;
    locked.lock();
    decoded.pop_front();
    Finish(*request);
    return true;
}
