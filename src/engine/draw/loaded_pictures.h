// A set of pictures that is needed only for a while: a world's, the stickers of a month. It goes with its holder:
//
//     std::optional<LoadedPictures> pictures;
//     pictures.emplace("park");
//     co_await Until([this] { return pictures->Done(); });
#pragma once

#include <memory>
#include <string>

#include "engine/draw/picture.h"

class LoadedPictures {
public:
    // Other threads read them; an error where there is no such set.
    explicit LoadedPictures(std::string set);
    ~LoadedPictures();
    LoadedPictures(const LoadedPictures&) = delete;
    LoadedPictures& operator=(const LoadedPictures&) = delete;

    float Fraction() const { return load->Fraction(); }
    bool Done() const { return load->Done(); }

private:
    const std::string set;
    const std::shared_ptr<const PictureLoad> load;
};
