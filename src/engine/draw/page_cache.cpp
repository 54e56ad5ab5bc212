#include "engine/draw/page_cache.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "base/core/error.h"
#include "engine/draw/pages.h"

CachedPage::CachedPage(PageCache& cache, std::filesystem::path file, const AtlasPage& stored)
    : cache(cache), file(std::move(file)), stored(stored) {
    for (const int length : {stored.Width, stored.Height}) {
        if (length <= 0 || length > PageSize || length % PageGrid != 0) Fail("a page cannot be {} pixels long", length);
    }
}

PagePlace CachedPage::Use() {
    if (!place) {
        Load(cache.FindRoom(stored), PageReader::Priority::Urgent);
        cache.onDemand.push_back(this);
    }
    return *place;
}

bool CachedPage::IsLoaded() const { return place && (!request || PageReader::IsUploaded(*request)); }

void CachedPage::Load(PagePlace given, PageReader::Priority priority) {
    place = given;
    if (cache.pages.Store()) request = cache.reader.Read(file, stored, given, priority);
}

// The room of a page on a shared layer is lost until the next sweep.
void CachedPage::Release() {
    if (!place) return;
    if (request) cache.reader.Cancel(std::exchange(request, nullptr));
    if (std::exchange(isPinned, false)) cache.pages.GiveBack(place->Layer);
    place.reset();
    std::erase(cache.onDemand, this);
}

PagePlace PageCache::FindRoom(const AtlasPage& page) {
    Shelf& shelf = page.IsEtc2 ? etc2 : rgba;
    const int layersInUse = shelf.Free.Pages();
    const auto [index, column, row] = shelf.Free.Place(page.Width / PageGrid, page.Height / PageGrid);
    if (index == std::ssize(shelf.Layers)) shelf.Layers.push_back(pages.Take(page.Format()));
    if (index == layersInUse) {
        bytesOnDemand += LevelStart(PageLevels, page.Format());
        if (bytesOnDemand > sweepAbove && !isSweeping) RequestSweep();
    }
    return {shelf.Layers[static_cast<std::size_t>(index)], column * PageGrid, row * PageGrid};
}

PageCache::~PageCache() {
    ReleaseOnDemand();
    GiveBackEmptyLayers();
}

void PageCache::ReleaseOnDemand() {
    for (CachedPage* page : std::exchange(onDemand, {})) page->Release();
    for (Shelf* shelf : {&rgba, &etc2}) {
        shelf->Free = Shelf().Free;
        std::ranges::sort(shelf->Layers);  // the lowest are filled first, so that the last banks can be freed
    }
    bytesOnDemand = 0;
}

void PageCache::GiveBackEmptyLayers() {
    for (Shelf* shelf : {&rgba, &etc2}) {
        while (std::ssize(shelf->Layers) > shelf->Free.Pages()) {
            pages.GiveBack(shelf->Layers.back());
            shelf->Layers.pop_back();
        }
    }
}

void PageCache::Pin(std::deque<CachedPage>& set, std::span<const std::string> groups) {
    const auto isWanted = [groups](const std::string& group) {
        return groups.empty() || group.empty() || std::ranges::find(groups, group) != groups.end();
    };
    for (const PageFormat format : {PageFormat::Etc2, PageFormat::Rgba}) {
        std::vector<CachedPage*> absent;
        for (CachedPage& page : set) {
            if (!page.isPinned && page.stored.Format() == format && isWanted(page.stored.Group))
                absent.push_back(&page);
        }
        if (absent.empty()) continue;
        int layer = pages.TakeBank(static_cast<int>(absent.size()), format);
        for (CachedPage* page : absent) {
            if (page->place) RequestSweep();  // quads point at its old place
            page->Release();
            page->isPinned = true;
            page->Load({.Layer = layer++}, PageReader::Priority::Background);
        }
    }
}

bool PageCache::BeginFrame() {
    isSweeping = std::exchange(isSweepDue, false);
    if (!isSweeping) return false;

    // A screen that outgrew the budget fills most of its layers again in this frame, and allocating their banks anew is
    // slow. Other sweeps free the memory at once, because a world may be about to need it.
    const bool keepsLayers = bytesOnDemand > sweepAbove;
    ReleaseOnDemand();
    if (!keepsLayers) GiveBackEmptyLayers();
    return true;
}

void PageCache::PrepareToDraw() {
    GiveBackEmptyLayers();
    // A screen that needs more than the budget must not be swept again for each further picture.
    if (std::exchange(isSweeping, false)) sweepAbove = std::max(BudgetBytes, bytesOnDemand + PageBytesWithLevels);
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
