/*
 * Gives atlas pages a place in texture layers, has them read, and takes the place away again.
 * Demanded pages share layers that a skyline packs; pinned ones get whole layers. Each frame calls
 * BeginFrame, then makes its quads, which mark their pages through Use, and then calls
 * PrepareToDraw, which releases unmarked pages if a sweep is on and waits for the marked ones. A
 * sweep may schedule a repacking for the next frame, which loads all demanded pages again in a
 * better order.
 */
#include "engine/draw/page_cache.h"

#include <algorithm>
#include <chrono>
#include <functional>
#include <utility>

#include "base/core/error.h"
#include "engine/draw/pages.h"

CachedPage::CachedPage(PageCache& cache, std::shared_ptr<PageFile> file, const AtlasPage& stored)
    : cache(cache), file(std::move(file)), stored(stored) {
    for (const int length : {stored.Width, stored.Height}) {
        // The skylines count in units of PageGrid, so lengths must divide by it without a
        // remainder.
        if (length <= 0 || length > PageSize || length % PageGrid != 0) Fail("a page cannot be {} pixels long", length);
    }
}

// Does not mark the page as needed: unless Use follows, PrepareToDraw does not wait for it and a
// sweep releases it. A pinned page already has a place and never enters the list.
void CachedPage::Prefetch() {
    if (place) return;
    Load(cache.FindRoom(stored), PageReader::Priority::Urgent);
    cache.onDemand.push_back(this);
}

PagePlace CachedPage::Use() {
    Prefetch();
    isNeeded = true;
    return *place;
}

// A place without a request counts as loaded, because without a store there is nothing to wait
// for.
bool CachedPage::IsLoaded() const { return place && (!request || PageReader::IsUploaded(*request)); }

void CachedPage::Load(PagePlace given, PageReader::Priority priority) {
    place = given;
    if (cache.pages.Store()) request = cache.reader.Read(file, stored, given, priority);
}

// The room of a page on a shared layer is lost until the next sweep.
void CachedPage::Release() {
    if (!place) return;
    // Must come before the place is given up, or a late upload could overwrite the pixels of the
    // next page there.
    if (request) cache.reader.Cancel(std::exchange(request, nullptr));
    // Only a pinned page owns its layer. Shared layers are given back by ReleaseEmptyLayers.
    if (std::exchange(isPinned, false)) cache.pages.GiveBack(place->Layer);
    place.reset();
    std::erase(cache.onDemand, this);
}

PagePlace PageCache::FindRoom(const AtlasPage& page) {
    Shelf& shelf = page.IsEtc2 ? etc2 : rgba;
    const auto [index, column, row] = shelf.Free.Place(page.Width / PageGrid, page.Height / PageGrid);
    // The skyline's index is a position in `Layers`, not a layer number. One past the end means
    // that it has opened another page, which needs a layer.
    if (index == std::ssize(shelf.Layers)) {
        const std::size_t before = pages.BytesAllocated();
        shelf.Layers.push_back(pages.Take(shelf.Format));
        // Only a newly allocated bank asks for a sweep, not a free layer in an existing one.
        // During a sweep the request would only start another.
        if (pages.BytesAllocated() > before && !isSweeping) RequestSweep();
    }
    return {shelf.Layers[static_cast<std::size_t>(index)], column * PageGrid, row * PageGrid};
}

PageCache::~PageCache() {
    // With no page marked, all demanded pages are released and their layers given back. Pinned
    // pages still refer to the cache, so they must be destroyed before it.
    for (CachedPage* page : onDemand) page->isNeeded = false;
    ReleaseUnneeded();
}

void PageCache::ReleaseUnneeded() {
    // The list is moved out first, because Release erases from `onDemand` and would disturb the
    // loop.
    for (CachedPage* page : std::exchange(onDemand, {})) {
        if (page->isNeeded) {
            onDemand.push_back(page);
        } else {
            page->Release();
        }
    }
    for (Shelf* shelf : {&rgba, &etc2}) ReleaseEmptyLayers(*shelf);
}

// Also frees the room above the pages that stay.
void PageCache::ReleaseEmptyLayers(Shelf& shelf) {
    // If the shelf has layers 3, 0 and 5 and pages remain on 5, 0 and 5, then `kept` becomes 0 and
    // 5, and layer 3 is given back.
    std::vector<int> kept;
    for (const CachedPage* page : onDemand) {
        if (page->stored.Format() == shelf.Format) kept.push_back(page->place->Layer);
    }
    std::ranges::sort(kept);  // the lowest layers are filled first, so that the last banks can be freed
    kept.erase(std::ranges::unique(kept).begin(), kept.end());
    for (const int layer : shelf.Layers) {
        if (!std::ranges::binary_search(kept, layer)) pages.GiveBack(layer);
    }
    // The skyline starts empty and each remaining page marks its room again. Positions have
    // shifted: in the example, layer 5 now has index 1.
    shelf = {.Format = shelf.Format, .Layers = std::move(kept)};
    for (const CachedPage* page : onDemand) {
        if (page->stored.Format() != shelf.Format) continue;
        const auto index = std::ranges::lower_bound(shelf.Layers, page->place->Layer) - shelf.Layers.begin();
        shelf.Free.Occupy({static_cast<int>(index), page->place->X / PageGrid, page->place->Y / PageGrid},
                          page->stored.Width / PageGrid, page->stored.Height / PageGrid);
    }
}

// The tallest first, because they pack best in this order.
std::vector<CachedPage*> PageCache::InPackingOrder() const {
    std::vector<CachedPage*> ordered = onDemand;
    std::ranges::stable_sort(ordered, std::greater(), [](const CachedPage* page) { return page->stored.Height; });
    return ordered;
}

// Pages that stay in place can leave layers half empty.
bool PageCache::IsWorthRepacking() const {
    const auto couldFreeSome = [this](int layersNeeded) {
        return pages.CouldFreeSome(static_cast<int>(rgba.Layers.size()) - layersNeeded);
    };
    // Usually their area alone rules it out, which spares trying.
    int area = 0;
    for (const CachedPage* page : onDemand) {
        if (!page->stored.IsEtc2) area += page->stored.Width * page->stored.Height;
    }
    // The area rounded up to whole layers is the least that any packing needs. If even that frees
    // too little, no order can help.
    if (!couldFreeSome((area + PageSize * PageSize - 1) / (PageSize * PageSize))) return false;

    // A trial run on an empty skyline, in the same order that BeginFrame uses for the real
    // repacking.
    Skyline repacked = Shelf().Free;
    for (const CachedPage* page : InPackingOrder()) {
        if (!page->stored.IsEtc2) repacked.Place(page->stored.Width / PageGrid, page->stored.Height / PageGrid);
    }
    return couldFreeSome(repacked.Pages());
}

void PageCache::Pin(std::deque<CachedPage>& set, std::span<const std::string> groups) {
    const auto isWanted = [groups](const std::string& group) {
        return groups.empty() || group.empty() || std::ranges::find(groups, group) != groups.end();
    };
    // A bank has one format, so each format gets its own. Pages that are already pinned are
    // skipped, which makes repeated calls harmless.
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
            // Set only after Release, which would otherwise give back a shared layer as if the
            // page owned it.
            page->isPinned = true;
            page->Load({.Layer = layer++}, PageReader::Priority::Background);
        }
    }
}

bool PageCache::BeginFrame() {
    isRepacking = std::exchange(isRepackDue, false);
    isSweeping = std::exchange(isSweepDue, false) || isRepacking;
    if (!isSweeping) return false;
    const std::vector<CachedPage*> shown = InPackingOrder();
    for (CachedPage* page : shown) page->isNeeded = false;
    if (isRepacking) {
        // No page is marked here, so this empties the shelves. Using the pages again then packs
        // them from scratch, the tallest first.
        ReleaseUnneeded();
        for (CachedPage* page : shown) page->Use();
        // Use has marked all of them. The marks are cleared again so that only the quads of this
        // frame count.
        for (CachedPage* page : shown) page->isNeeded = false;
    }
    return true;
}

void PageCache::PrepareToDraw() {
    if (std::exchange(isSweeping, false)) {
        ReleaseUnneeded();
        // A repacking never schedules the next one, or pages could be loaded anew frame after
        // frame.
        isRepackDue = !isRepacking && IsWorthRepacking();
    }
    pages.FreeSpareBanks();
    // Prefetched pages that no quad uses do not hold up the frame.
    const auto isMissing = [](const CachedPage* page) { return page->isNeeded && !page->IsLoaded(); };
    while (reader.IsBusy(PageReader::Priority::Urgent) && std::ranges::any_of(onDemand, isMissing)) WaitAndUpload();
}

void PageCache::Upload(double milliseconds) {
    using Time = std::chrono::steady_clock;
    // Requests are made only while there is a store, so this check also keeps a run without one
    // from dereferencing null.
    if (!reader.IsBusy()) return;
    const auto end = Time::now() + std::chrono::duration<double, std::milli>(milliseconds);
    // The time is checked between slices, so the last slice can exceed the limit.
    while (Time::now() < end && reader.UploadSlice(*pages.Store())) {
    }
}

void PageCache::FinishPinned() {
    while (reader.IsBusy(PageReader::Priority::Background)) WaitAndUpload();
}

void PageCache::FinishLoading() {
    while (reader.IsBusy()) WaitAndUpload();
}

void PageCache::WaitAndUpload() {
    // Blocks until some page is decoded, then uploads just one slice. Callers therefore loop, and
    // must check that the reader is busy.
    reader.WaitForPage();
    reader.UploadSlice(*pages.Store());
}
