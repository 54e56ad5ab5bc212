#include "engine/draw/loaded_pictures.h"

#include "base/core/error.h"
#include "base/core/the.h"

LoadedPictures::LoadedPictures(std::string name) : set(std::move(name)), load(The<Pictures>().LoadAhead(set)) {
    if (!load) Fail("the pictures of '{}' cannot be read", set);
}

LoadedPictures::~LoadedPictures() { The<Pictures>().Unload(set); }
