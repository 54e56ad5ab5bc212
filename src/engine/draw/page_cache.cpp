#include "engine/draw/page_cache.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/draw/pages.h"

CachedPage::CachedPage(PageCache& cache, std::filesystem::path file, const AtlasPage& place)
    : cache(cache), file(std::move(file)), place(place) {}

std::uint8_t CachedPage::Use() {
    isUsed = true;
    if (layer == NoLayer) {
        Load(cache.pages.Take(place.Format()), PageReader::Priority::Urgent);
        cache.onDemand.push_back(this);
        if (cache.onDemand.size() > PageCache::Budget) cache.RequestSweep();
    }
    return static_cast<std::uint8_t>(layer);
}

bool CachedPage::IsLoaded() const { return layer != NoLayer && (!request || PageReader::IsUploaded(*request)); }

void CachedPage::Load(int takenLayer, PageReader::Priority priority) {
    layer = takenLayer;
    if (cache.pages.Store()) request = cache.reader.Read(file, place, layer, priority);
}

void CachedPage::Release() {
    if (layer == NoLayer) return;
    if (request) cache.reader.Cancel(std::exchange(request, nullptr));
    cache.pages.GiveBack(std::exchange(layer, NoLayer));
    std::erase(cache.onDemand, this);
}

void PageCache::Pin(std::deque<CachedPage>& set) {
    for (const PageFormat format : {PageFormat::Etc2, PageFormat::Rgba}) {
        std::vector<CachedPage*> absent;
        for (CachedPage& page : set) {
            if (page.layer == CachedPage::NoLayer && page.place.Format() == format) absent.push_back(&page);
        }
        if (absent.empty()) continue;
        int layer = pages.TakeBank(static_cast<int>(absent.size()), format);
        for (CachedPage* page : absent) page->Load(layer++, PageReader::Priority::Background);
    }
    for (CachedPage& page : set) std::erase(onDemand, &page);
}

bool PageCache::BeginFrame() {
    const bool hasMoved = std::exchange(isCompactionDue, false) && Compact();
    if (!std::exchange(isSweepDue, false)) return hasMoved;
    for (CachedPage* page : onDemand) page->isUsed = false;
    isSweeping = true;
    return true;
}

// A sweep leaves gaps. The pages that keep a bank alive beyond them are released, and demanded again into the gaps.
bool PageCache::Compact() {
    std::vector<CachedPage*> strays;
    for (CachedPage* page : onDemand) {
        if (pages.IsWorthMoving(page->layer)) strays.push_back(page);
    }
    for (CachedPage* page : strays) page->Release();
    return !strays.empty();
}

void PageCache::PrepareToDraw() {
    if (std::exchange(isSweeping, false)) {
        isCompactionDue = true;
        for (CachedPage* page : std::vector(onDemand)) {
            if (!page->isUsed) page->Release();
        }
    }
    while (reader.IsBusy() && !std::ranges::all_of(onDemand, &CachedPage::IsLoaded)) WaitAndUpload();
}

void PageCache::Upload(double milliseconds) {
    using Time = std::chrono::steady_clock;
    if (!reader.IsBusy()) return;
    const auto end = Time::now() + std::chrono::duration<double, std::milli>(milliseconds);
    while (Time::now() < end && reader.UploadSlice(*pages.Store())) {
    }
}

void PageCache::FinishLoading() {
    while (reader.IsBusy()) WaitAndUpload();
}

void PageCache::WaitAndUpload() {
    reader.WaitForPage();
    reader.UploadSlice(*pages.Store());
}
