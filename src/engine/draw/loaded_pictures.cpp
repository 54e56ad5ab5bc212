/*
 * Ties the loading of a picture set to the life of an object: constructors ask Pictures for the
 * set, destructors release it.
 */
#include "engine/draw/loaded_pictures.h"

#include "base/core/error.h"
#include "base/core/the.h"
#include "engine/draw/picture.h"

LoadedPictures::LoadedPictures(std::string name, std::span<const std::string> groups) : set(std::move(name)) {
    if (!The<Pictures>().LoadAhead(set, groups)) Fail("the pictures of '{}' cannot be read", set);
}

LoadedPictures::~LoadedPictures() { The<Pictures>().Unload(set); }

float LoadedPictures::Fraction() const { return The<Pictures>().LoadedFraction(set); }

// Prefetch can use set here because it is declared before isHeld.
PrefetchedPictures::PrefetchedPictures(std::string name, std::span<const std::string> groups)
    : set(std::move(name)), isHeld(The<Pictures>().Prefetch(set, groups)) {}

PrefetchedPictures::~PrefetchedPictures() {
    // Only a prefetch that was accepted is ended.
    if (isHeld) The<Pictures>().EndPrefetch(set);
}
