#include "engine/draw/page_reader.h"

#include <zstd.h>

#include <algorithm>
#include <fstream>

#include "base/core/error.h"
#include "base/core/log.h"
#include "engine/draw/pages.h"

static Logger logger{"Pictures"};

PageReader::PageReader(std::filesystem::path file, const std::vector<AtlasPage>& from, const std::vector<int>& layers)
    : file(std::move(file)) {
    for (std::size_t i = 0; i < from.size(); ++i) pages.push_back({.At = from[i], .Layer = layers[i]});
    for (int i = 0; i < Workers; ++i) workers.emplace_back([this] { Work(); });
}

float PageReader::Fraction() const {
    return stopped || pages.empty() ? 1 : static_cast<float>(handedOver) / static_cast<float>(pages.size());
}

void PageReader::Stop() {
    {
        std::scoped_lock locked(lock);
        stopped = true;
    }
    changed.notify_all();
    workers.clear();
}

void PageReader::Work() {
    for (;;) {
        std::size_t mine;
        {
            std::unique_lock locked(lock);
            changed.wait(locked, [&] { return stopped || waiting < MostWaiting; });
            if (stopped || nextToRead == pages.size()) return;
            mine = nextToRead++;
            ++waiting;
        }
        Page& page = pages[mine];
        const bool fine = Guarded(logger, file.string(), [&] { Decode(page); });
        if (!fine) page.Pixels.assign(PageBytesWithLevels, 0);
        {
            std::scoped_lock locked(lock);
            ready.push_back(mine);
        }
        changed.notify_all();
    }
}

void PageReader::Decode(Page& page) const {
    const auto [offset, size] = page.At;
    if (size < 0 || size > static_cast<std::int64_t>(ZSTD_COMPRESSBOUND(PageBytesWithLevels))) {
        Fail("a page cannot have {} bytes", size);
    }
    std::vector<char> packed(static_cast<std::size_t>(size));
    std::ifstream stream(file, std::ios::binary);
    stream.seekg(offset);
    if (!stream.read(packed.data(), size)) Fail("the page at byte {} is missing", offset);
    page.Pixels.resize(PageBytesWithLevels);
    if (ZSTD_decompress(page.Pixels.data(), page.Pixels.size(), packed.data(), packed.size()) != PageBytesWithLevels) {
        Fail("the page at byte {} is broken", offset);
    }
}

void PageReader::WaitForPage() {
    std::unique_lock locked(lock);
    changed.wait(locked, [&] { return !ready.empty(); });
}

// In slices of 1 MB, so that a frame can stop in between.
bool PageReader::HandOver(PageStore& store) {
    std::size_t next;
    {
        std::scoped_lock locked(lock);
        if (ready.empty()) return false;
        next = ready.front();
    }
    Page& page = pages[next];
    const std::uint8_t* pixels = page.Pixels.data();
    constexpr int Slices = 4, Rows = PageSize / Slices;
    if (page.Slices < Slices) {
        const auto start = static_cast<std::size_t>(page.Slices) * PageBytes(0) / Slices;
        store.Fill(page.Layer, 0, 0, page.Slices * Rows, PageSize, Rows, pixels + start);
        ++page.Slices;
        return true;
    }
    store.Fill(page.Layer, 1, 0, 0, PageSize / 2, PageSize / 2, pixels + PageBytes(0));
    store.Fill(page.Layer, 2, 0, 0, PageSize / 4, PageSize / 4, pixels + PageBytes(0) + PageBytes(1));
    std::vector<std::uint8_t>().swap(page.Pixels);  // "= {}" would keep the memory
    ++handedOver;
    {
        std::scoped_lock locked(lock);
        ready.erase(ready.begin());
        --waiting;
    }
    changed.notify_all();
    return true;
}
