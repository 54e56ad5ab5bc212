#include "ecs/entity.h"

#include "base/error.h"

namespace ecs {

void Handle::FailNobody() { Fail("this handle never held an entity"); }

void Handle::Retire() const { Home().Set(entry, RecordTypeOf<Destroyed>, true); }
bool Handle::IsRetired() const { return world && world->Has(entry, RecordTypeOf<Destroyed>); }

std::string ToString(const Handle& entity) {
    return entity.Place() ? entity.Home().NameOf(entity.Place()) : std::string("nobody");
}

std::string Describe(const Handle& entity) {
    return entity.Place() ? entity.Home().Describe(entity.Place()) : std::string("nobody");
}

}  // namespace ecs
