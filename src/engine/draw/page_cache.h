// Decides which atlas pages are in texture memory.
//
// A page is loaded on demand: the first quad that is made of one of its pictures requests it, and the frame waits for
// it before it is drawn. Unused pages are found by mark and sweep: all quads are made anew in one frame, and the pages
// that none of them asked for are released. A pinned page is loaded in the background instead and is never swept.
#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/draw/atlas_format.h"
#include "engine/draw/page_reader.h"

class PageCache;
class Pages;

// One page of an atlas file, whether it is in texture memory or not.
class CachedPage {
public:
    CachedPage(PageCache& cache, std::filesystem::path file, const AtlasPage& place);
    ~CachedPage() { Release(); }
    CachedPage(const CachedPage&) = delete;
    CachedPage& operator=(const CachedPage&) = delete;

    // Marks the page as used and returns its layer, which is valid until BeginFrame returns true.
    std::uint8_t Use();
    bool IsLoaded() const;

private:
    friend class PageCache;
    static constexpr int NoLayer = -1;

    void Load(int takenLayer, PageReader::Priority priority);
    void Release();

    PageCache& cache;
    const std::filesystem::path file;
    const AtlasPage place;
    int layer = NoLayer;
    bool isUsed = false;
    std::shared_ptr<PageReader::Request> request;  // null when nothing is drawn
};

class PageCache {
public:
    // Loading a page on demand starts a sweep when there are more than this many of them.
    static constexpr std::size_t Budget = 12;

    explicit PageCache(Pages& pages) : pages(pages) {}

    // The pages that are not in memory yet get a bank of exactly their size.
    void Pin(std::deque<CachedPage>& set);

    void RequestSweep() { isSweepDue = true; }

    // Before any quad of a frame is made. True when all quads must be made anew in this frame.
    bool BeginFrame();
    // After the last quad of the frame is made: ends the sweep, and waits for the pages that were demanded.
    void PrepareToDraw();

    void Upload(double milliseconds);
    void FinishLoading();

    int PagesOnDemand() const { return static_cast<int>(onDemand.size()); }

private:
    friend class CachedPage;

    bool Compact();
    void WaitAndUpload();

    Pages& pages;
    PageReader reader;
    std::vector<CachedPage*> onDemand;  // the pages that have a layer and are not pinned
    bool isSweepDue = false, isSweeping = false, isCompactionDue = false;
};
