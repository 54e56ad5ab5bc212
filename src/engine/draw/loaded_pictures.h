// Keeps a whole set of pictures in texture memory for as long as it lives, for example those of a world:
//
//     std::optional<LoadedPictures> pictures;
//     pictures.emplace("park");
//     co_await Until([this] { return pictures->Done(); });
#pragma once

#include <span>
#include <string>

class LoadedPictures {
public:
    // Worker threads read the pages. Fails when there is no such set. If groups are named, the pages of other groups
    // are left out.
    explicit LoadedPictures(std::string set, std::span<const std::string> groups = {});
    ~LoadedPictures();
    LoadedPictures(const LoadedPictures&) = delete;
    LoadedPictures& operator=(const LoadedPictures&) = delete;

    const std::string& Set() const { return set; }
    float Fraction() const;
    bool Done() const { return Fraction() >= 1; }

private:
    const std::string set;
};

// Starts to load a set that will be needed soon, or keeps a loaded one. Its pictures do not yet replace others of the
// same name. A broken set is ignored here: the real load reports it.
class PrefetchedPictures {
public:
    explicit PrefetchedPictures(std::string set, std::span<const std::string> groups = {});
    ~PrefetchedPictures();
    PrefetchedPictures(const PrefetchedPictures&) = delete;
    PrefetchedPictures& operator=(const PrefetchedPictures&) = delete;

private:
    const std::string set;
    const bool isHeld;
};
