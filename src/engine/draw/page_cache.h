// Decides which atlas pages are in texture memory.
//
// A page is loaded on demand: the first quad that is made of one of its pictures requests it, and the frame waits for
// it before it is drawn. Such pages are mostly small, and are packed into shared layers in the order in which they
// come. In the frame of a sweep all quads are made anew, and the pages that none of them needs are released. That
// happens on request, and whenever these pages have needed a further bank. A pinned page is loaded in the background
// instead, has a layer of its own and is never swept.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "base/geometry/skyline.h"
#include "engine/draw/atlas_format.h"
#include "engine/draw/page_reader.h"

class PageCache;
class Pages;

// One page of an atlas file, whether it is in texture memory or not.
class CachedPage {
public:
    CachedPage(PageCache& cache, std::shared_ptr<PageFile> file, const AtlasPage& stored);
    ~CachedPage() { Release(); }
    CachedPage(const CachedPage&) = delete;
    CachedPage& operator=(const CachedPage&) = delete;

    // Begins to load the page, for quads that will soon be made.
    void Prefetch();
    // For a quad: the frame waits for the page. The place is valid until BeginFrame returns true.
    PagePlace Use();
    bool IsLoaded() const;
    bool IsPinned() const { return isPinned; }

private:
    friend class PageCache;

    void Load(PagePlace given, PageReader::Priority priority);
    void Release();

    PageCache& cache;
    const std::shared_ptr<PageFile> file;
    const AtlasPage stored;
    std::optional<PagePlace> place;
    bool isPinned = false, isNeeded = false;       // isNeeded: by a quad, since the last sweep began
    std::shared_ptr<PageReader::Request> request;  // null when nothing is drawn
};

class PageCache {
public:
    explicit PageCache(Pages& pages) : pages(pages) {}
    ~PageCache();
    PageCache(const PageCache&) = delete;
    PageCache& operator=(const PageCache&) = delete;

    // The pages that are not pinned yet get a bank of exactly their size. If groups are named, it pins only their
    // pages and those without a group.
    void Pin(std::deque<CachedPage>& set, std::span<const std::string> groups = {});

    void RequestSweep() { isSweepDue = true; }

    // Before any quad of a frame is made. True when all quads must be made anew in this frame.
    bool BeginFrame();
    // After the last quad of the frame is made: ends the sweep, and waits for the pages that were demanded.
    void PrepareToDraw();

    void Upload(double milliseconds);
    void FinishPinned();
    void FinishLoading();

    int PagesOnDemand() const { return static_cast<int>(onDemand.size()); }

private:
    friend class CachedPage;

    // The shared layers of one format.
    struct Shelf {
        PageFormat Format = PageFormat::Rgba;
        Skyline Free{PageSize / PageGrid};
        std::vector<int> Layers = {};
    };

    PagePlace FindRoom(const AtlasPage& page);
    std::vector<CachedPage*> InPackingOrder() const;
    void ReleaseUnneeded();
    void ReleaseEmptyLayers(Shelf& shelf);
    bool IsWorthRepacking() const;
    void WaitAndUpload();

    Pages& pages;
    PageReader reader;
    std::vector<CachedPage*> onDemand;  // the pages that have a place and are not pinned
    Shelf rgba{PageFormat::Rgba}, etc2{PageFormat::Etc2};
    bool isSweepDue = false, isSweeping = false, isRepackDue = false, isRepacking = false;
};
