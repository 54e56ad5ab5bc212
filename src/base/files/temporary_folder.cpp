/*
 * Makes a uniquely named folder and removes it along with the object.
 */
#include "base/files/temporary_folder.h"

#include "base/core/error.h"

#include <stdlib.h>

TemporaryFolder::TemporaryFolder() {
    // An array, because mkdtemp replaces the X characters in place.
    char name[] = "/tmp/trovara-XXXXXX";
    if (!::mkdtemp(name)) Fail("no folder can be made in /tmp");
    Path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;  // leftover files are harmless
    std::filesystem::remove_all(Path, ignored);
}
