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
        Load(PageReader::Priority::Urgent);
        cache.onDemand.push_back(this);
        if (cache.onDemand.size() > PageCache::Budget) cache.RequestSweep();
    }
    return static_cast<std::uint8_t>(layer);
}

void CachedPage::Pin() {
    if (layer == NoLayer) Load(PageReader::Priority::Background);
    std::erase(cache.onDemand, this);
}

bool CachedPage::IsLoaded() const { return layer != NoLayer && (!request || PageReader::IsUploaded(*request)); }

void CachedPage::Load(PageReader::Priority priority) {
    layer = cache.pages.Take();
    if (cache.pages.Store()) request = cache.reader.Read(file, place, layer, priority);
}

void CachedPage::Release() {
    if (layer == NoLayer) return;
    if (request) cache.reader.Cancel(std::exchange(request, nullptr));
    cache.pages.GiveBack(std::exchange(layer, NoLayer));
    std::erase(cache.onDemand, this);
}

bool PageCache::BeginFrame() {
    if (!std::exchange(isSweepDue, false)) return false;
    for (CachedPage* page : onDemand) page->isUsed = false;
    isSweeping = true;
    return true;
}

void PageCache::PrepareToDraw() {
    if (std::exchange(isSweeping, false)) {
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
