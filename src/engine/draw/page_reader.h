// Reads the pages of one set on other threads and hands them to the graphics, a slice at a time.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/draw/atlas_format.h"
#include "engine/draw/picture.h"

class PageStore;

class PageReader final : public PictureLoad {
public:
    PageReader() = default;  // has nothing to read and is done
    PageReader(std::filesystem::path file, const std::vector<AtlasPage>& pages, const std::vector<int>& layers);
    ~PageReader() override { Stop(); }

    // For the main thread. False when nothing is ready.
    bool HandOver(PageStore& store);
    void WaitForPage();
    void Stop();  // counts as done

    float Fraction() const override;

private:
    struct Page {
        AtlasPage At;
        int Layer = 0;
        std::vector<std::uint8_t> Pixels;  // with all levels
        int Slices = 0;                    // handed over
    };

    void Work();
    void Decode(Page& page) const;

    // Decoded pages take 5 MB each: never let many lie about.
    static constexpr std::size_t MostWaiting = 8;
    static constexpr int Workers = 4;

    std::filesystem::path file;
    std::vector<Page> pages;
    std::size_t handedOver = 0;

    std::mutex lock;  // for what follows
    std::condition_variable changed;
    std::size_t nextToRead = 0, waiting = 0;  // decoded or being decoded, not yet handed over
    std::vector<std::size_t> ready;
    bool stopped = false;
    std::vector<std::jthread> workers;  // last: they use all of the above
};
