/*
 * Turns handles into text, testing Id() before Home() because Home() fails on a handle that never
 * held an entity.
 */
#include "ecs/entity.h"

#include "base/core/error.h"

namespace ecs {

void Handle::FailNull() { Fail("this handle never held an entity"); }

std::string ToString(const Handle& entity) {
    return entity.Id() ? entity.Home().NameOf(entity.Id()) : std::string("nobody");
}

std::string Describe(const Handle& entity) {
    return entity.Id() ? entity.Home().Describe(entity.Id()) : std::string("nobody");
}

}  // namespace ecs
