/*
 * Stores the entities of one context and keeps groups, indexes and event queues in step with them.
 * An entity is a slot that points to a Kind, the exact set of its record types, while its records
 * lie in one Pool per type. Gaining or losing a record moves the entity along a cached Step to
 * another Kind; the Step names the groups to leave and join, and queues are filled for the later
 * event and cleanup steps. Created and Gone notices are sent at once. PoolFor must have run for a
 * type before its bit is used in a Kind or a group.
 */
#include "ecs/world.h"

#include <algorithm>
#include <new>

#include "base/core/error.h"
#include "ecs/entity_index.h"
#include "ecs/places.h"

namespace ecs {

namespace {

// Type numbers are global, because a RecordType stores a single Bit that all worlds use to index their pools.
std::uint16_t lastBit = 0;
std::uint32_t lastList = 0;

std::uint32_t NumberOf(const TypeList& list) {
    if (list.Number == 0) list.Number = ++lastList;
    return list.Number;
}

}  // namespace

World::World(In context, std::string_view name) : context(context), name(name), pools(MostTypes) {
    // New and freed slots point to this empty kind, so it has to exist before the first entity.
    nothing = &KindOf({});
    events.resize(GonePlace + 1);
    ends.resize(LastPlace + 1);
    for (int place : {CreatedPlace, GonePlace}) {
        events[place] = std::make_unique<Queue>(Queue{.Change = place == CreatedPlace ? On::Added : On::SelfRemoved,
                                                      .Place = place,
                                                      .Name = place == CreatedPlace ? "Created" : "Gone"});
    }
}

World::~World() {
    events[GonePlace]->HasSubscribers = false;  // send no Gone notices during destruction
    // Runs the records' destructors while pools and groups still exist; the pages released below
    // are raw memory and destroy nothing.
    Destroy(All());
    for (const auto& pool : pools) {
        if (!pool) continue;
        for (std::byte* page : pool->Pages) {
            if (page) ::operator delete(page, std::align_val_t{pool->Type.Align});
        }
        pool->Index.reset();
    }
}

// ---- Types, kinds and groups

World::Pool& World::PoolFor(const RecordType& type) {
    // A type can have its bit from another world and still lack a pool here, so both are tested.
    if (type.Bit != 0 && pools[type.Bit]) return *pools[type.Bit];
    if ((type.Row.Context & context) != context) Fail("'{}' does not live in {}", type.Row.Name, name);
    if (type.Bit == 0) {
        if (lastBit + 1 == MostTypes) Fail("too many record types: raise MostTypes above {}", MostTypes);
        type.Bit = ++lastBit;
    }
    // Entered in the table before the rest is set up, because MakeGroup looks the pool up by its
    // bit.
    Pool& pool = *(pools[type.Bit] = std::make_unique<Pool>(Pool{type}));
    // The queues have to exist before a kind with this type is built, since KindOf copies the
    // pool's lists and does not look again.
    for (const Event& event : type.Row.Events) {
        if (event.Change != On::Nothing) MakeEvent(pool, event.Change);
    }
    if (type.Row.Cleanup.Target != Ends::Nothing) {
        const int place = CleanupPlaceOf(type.Row);
        auto& end = ends.at(place);
        if (end) Fail("'{}' and '{}' end at the same place {}", end->Type->Row.Name, type.Row.Name, end->Place);
        end = std::make_unique<Queue>(
            Queue{.Type = &type, .CleanupTarget = type.Row.Cleanup.Target, .Place = place, .Waiting = &endsWaiting});
        // Listed among the Added queues, so gaining or replacing the record also schedules the
        // entity for the cleanup step.
        pool.Added.push_back(end.get());
    }
    TypeSet self;
    self.Flip(type.Bit);
    if (type.Row.Unique) pool.Holders = &MakeGroup(self, {}, {});
    // The callback computes the key from the stored record, so it may run only while that record
    // exists.
    if (type.Key) {
        pool.Index = std::make_unique<EntityIndex>(*this, MakeGroup(self, {}, {}), [this, &type](Entry entity) {
            return type.Key(RecordAt(entity.Slot, type));
        });
    }
    return pool;
}

void World::MakeEvent(Pool& pool, On change) {
    static constexpr const char* Changes[] = {"", "Added", "Removed", "SelfAdded", "SelfRemoved"};
    const int place = PlaceOf(pool.Type.Row, change);
    auto& event = events.at(place);
    if (event) {
        Fail("'{}' and '{}' have an event at the same place {}", event->Type->Row.Name, pool.Type.Row.Name, place);
    }
    event = std::make_unique<Queue>(
        Queue{.Type = &pool.Type,
              .Change = change,
              .Place = place,
              .Waiting = &eventsWaiting,
              .Name = fmt::format("{}<{}>", Changes[static_cast<int>(change)], pool.Type.Row.Name)});
    // SelfRemoved has a list of its own because kinds copy only Added and Removed: Remove queues
    // it, Destroy does not.
    const bool isAdded = change == On::Added || change == On::SelfAdded;
    (isAdded ? pool.Added : change == On::Removed ? pool.Removed : pool.SelfRemoved).push_back(event.get());
}

// Returns the one Kind for this set. Kinds whose hashes collide share a list and are told apart by
// comparing the sets. They are allocated singly, so pointers to them in slots and steps survive
// growth of the containers.
World::Kind& World::KindOf(const TypeSet& records) {
    auto& alike = kinds[records.Hash()];
    for (const auto& kind : alike) {
        if (kind->Records == records) return *kind;
    }
    Kind& kind = *alike.emplace_back(std::make_unique<Kind>(Kind{records}));
    records.Each([&](int bit) {
        Pool& pool = *pools[bit];
        kind.Pools.push_back(&pool);
        kind.Added.insert(kind.Added.end(), pool.Added.begin(), pool.Added.end());
        kind.Removed.insert(kind.Removed.end(), pool.Removed.begin(), pool.Removed.end());
        kind.HasKeys = kind.HasKeys || pool.Type.Row.Lookup == Lookup::One;
    });
    for (const auto& group : groups) {
        if (group->Matches(records)) kind.Groups.push_back(group.get());
    }
    return kind;
}

// Flipping the bit serves both directions: from {A}, B leads to {A, B}, and from there B leads
// back to {A}. The result is kept in the kind, so later changes of the same sort need no matching.
World::Step& World::StepFrom(Kind& kind, const RecordType& type) {
    Step& step = kind.Steps[type.Bit];
    if (step.Target) return step;
    TypeSet records = kind.Records;
    records.Flip(type.Bit);
    step.Target = &KindOf(records);
    // Groups that do not name the type cannot change their answer. One that asks for A without B
    // matches {A} but not {A, B}, so it lands in LeftGroups when B is added.
    for (Members* group : pools[type.Bit]->Groups) {
        const bool was = group->Matches(kind.Records), is = group->Matches(records);
        if (is && !was) step.JoinedGroups.push_back(group);
        if (was && !is) step.LeftGroups.push_back(group);
    }
    return step;
}

// Returns the existing group for the same three sets, or makes one and catches it up with the
// world: pools, kinds, cached steps and living entities were set up without it. Kinds made later
// pick it up in KindOf.
Members& World::MakeGroup(const TypeSet& all, const TypeSet& any, const TypeSet& none) {
    for (const auto& group : groups) {
        if (group->All == all && group->Any == any && group->None == none) return *group;
    }
    Members& group = *groups.emplace_back(std::make_unique<Members>(*this, all, any, none));
    for (const TypeSet* named : {&all, &any, &none}) {
        named->Each([&](int bit) { pools[bit]->Groups.push_back(&group); });
    }
    for (auto& [hash, alike] : kinds) {
        for (auto& kind : alike) {
            const bool matches = group.Matches(kind->Records);
            if (matches) kind->Groups.push_back(&group);
            // StepFrom does not recompute cached steps. Without this, entities taking them would
            // not enter or leave the new group.
            for (auto& [bit, step] : kind->Steps) {
                const bool willMatch = group.Matches(step.Target->Records);
                if (willMatch && !matches) step.JoinedGroups.push_back(&group);
                if (matches && !willMatch) step.LeftGroups.push_back(&group);
            }
        }
    }
    for (Entry entity : All()) {
        if (group.Matches(slots[entity.Slot].Kind->Records)) group.Enter(entity);
    }
    return group;
}

Members& World::Group(const TypeList& matcher) {
    const std::uint32_t number = NumberOf(matcher);
    if (number >= groupsByList.size()) groupsByList.resize(number + 1);
    if (Members* known = groupsByList[number]) return *known;
    const auto setOf = [this](std::span<const RecordType* const> types) {
        TypeSet set;
        for (const RecordType* type : types) {
            const int bit = PoolFor(*type).Type.Bit;
            // Flip would clear the bit again if the list named a type twice.
            if (!set.Has(bit)) set.Flip(bit);
        }
        return set;
    };
    return *(groupsByList[number] = &MakeGroup(setOf(matcher.All), setOf(matcher.Any), setOf(matcher.None)));
}

// Valid only for types with a Lookup: PoolFor makes no index for others, and the pointer is then
// null.
EntityIndex& World::Index(const RecordType& type) { return *PoolFor(type).Index; }

// ---- Entities

std::uint32_t World::TakeSlot() {
    // Takes the lowest free slot, which keeps entities within few pages. With bits 3 and 5 set in
    // word 1, it returns 64 + 3 = 67 and leaves bit 5. Used-up words are not visited again until
    // Destroy moves lowestFree back.
    for (; lowestFree < freeSlots.size(); ++lowestFree) {
        std::uint64_t& word = freeSlots[lowestFree];
        if (!word) continue;
        const auto slot = static_cast<std::uint32_t>(lowestFree * 64) + __builtin_ctzll(word);
        word &= word - 1;
        return slot;
    }
    slots.push_back({.Kind = nothing});
    return static_cast<std::uint32_t>(slots.size() - 1);
}

void* World::MakeRoom(std::uint32_t slot, Pool& pool) {
    // Slot 130 lies on page 130 / 64 = 2. Growing Pages moves only the pointers, so existing
    // records stay where they are. The returned room is raw, and the caller has to construct a
    // record in it.
    const std::size_t page = slot / RecordsPerPage;
    if (page >= pool.Pages.size()) pool.Pages.resize(page + 1);
    if (!pool.Pages[page]) {
        pool.Pages[page] = static_cast<std::byte*>(
            ::operator new(std::size_t{RecordsPerPage} * pool.Type.Size, std::align_val_t{pool.Type.Align}));
    }
    return RecordAt(slot, pool.Type);
}

void World::Enqueue(const std::vector<Queue*>& queues, Entry entity) {
    for (Queue* queue : queues) {
        // The place is woken only when its queue goes from empty to filled, so the test has to
        // come before Add.
        if (queue->Changed.IsEmpty()) queue->Waiting->Wake(queue->Place);
        queue->Changed.Add(entity);
    }
}

Entry World::Create(const TypeList& types, void* const* records) {
    const std::uint32_t number = NumberOf(types);
    if (number >= kindsByList.size()) kindsByList.resize(number + 1);
    if (!kindsByList[number]) {
        TypeSet set;
        for (const RecordType* type : types.All) {
            const int bit = PoolFor(*type).Type.Bit;
            if (set.Has(bit)) Fail("an entity cannot be made with '{}' twice", type->Row.Name);
            set.Flip(bit);
        }
        kindsByList[number] = &KindOf(set);
    }
    const Kind& kind = *kindsByList[number];
    // Keys are checked before a slot is taken, so a duplicate leaves the entities as they were.
    // The empty entry stands for an entity that does not exist yet, so a present holder is a
    // conflict.
    for (std::size_t i = 0; kind.HasKeys && i < types.All.size(); ++i) CheckKey({}, *types.All[i], records[i]);

    // Construct all records before any group or listener sees the entity.
    const Entry entity{TakeSlot(), created++};
    for (std::size_t i = 0; i < types.All.size(); ++i) {
        const RecordType& type = *types.All[i];
        if (type.Size) type.Move(MakeRoom(entity.Slot, *pools[type.Bit]), records[i]);
    }
    slots[entity.Slot] = {.Kind = kindsByList[number], .Index = entity.Index, .Tag = tag};
    for (Members* group : kind.Groups) group->Enter(entity);
    Enqueue(kind.Added, entity);
    for (std::size_t i = 0; served >= 0 && i < types.All.size(); ++i) WarnIfUnseen(*types.All[i]);
    // Last, because a listener may change or destroy the entity at once; the entry returned can
    // then be dead already.
    if (events[CreatedPlace]->HasSubscribers) NotifyHolders(*events[CreatedPlace], {*this, entity, nullptr});
    return entity;
}

void World::Destroy(Entry entity) {
    if (!IsAlive(entity)) Fail("cannot destroy {}: it is gone already", NameOf(entity));
    Slot& slot = slots[entity.Slot];
    const Kind& kind = *slot.Kind;
    ListenerBlock* const listeners = slot.Listeners;
    // From here on the entity counts as gone, also for the destructors and listeners that run
    // below. Its kind and listeners had to be read before.
    slot = {.Kind = nothing};

    // Update groups and queues before destroying the records, because their destructors may call back into the world.
    for (Members* group : kind.Groups) group->RemoveDestroyed(entity);
    Enqueue(kind.Removed, entity);
    for (const Pool* pool : kind.Pools) {
        if (pool->Type.Drop) pool->Type.Drop(RecordAt(entity.Slot, pool->Type));
    }
    // Freed only after the records are destroyed. A destructor that creates an entity could
    // otherwise get this slot and build records where old ones are still being torn down. Slot 70
    // sets bit 6 of word 1.
    freeSlots.resize(std::max<std::size_t>(freeSlots.size(), entity.Slot / 64 + 1));
    freeSlots[entity.Slot / 64] |= std::uint64_t{1} << entity.Slot % 64;
    lowestFree = std::min<std::size_t>(lowestFree, entity.Slot / 64);

    if (!listeners) return;
    const Calls calls(*this);  // a Gone listener may end its own subscriptions, but their blocks stay linked
    if (events[GonePlace]->HasSubscribers) CallListeners(listeners, *events[GonePlace], {*this, entity, nullptr});
    for (ListenerBlock* block = listeners; block; block = block->Next) End(*block);
}

void World::Destroy(std::span<const Entry> entities) {
    for (Entry entity : entities) {
        // A Gone listener may already have destroyed this entity.
        if (IsAlive(entity)) Destroy(entity);
    }
}

// One record with EndsWithMap is enough to end its entity; entities without records stay. The list
// is fixed before the first is destroyed, so those created by listeners meanwhile survive.
void World::EndMap() {
    const auto endsWithMap = [](const Pool* pool) { return pool->Type.Row.EndsWithMap; };
    std::vector<Entry> ending = All();
    std::erase_if(ending,
                  [&](Entry entity) { return std::ranges::none_of(slots[entity.Slot].Kind->Pools, endsWithMap); });
    Destroy(ending);
}

std::vector<Entry> World::All() const {
    std::vector<Entry> all;
    for (std::size_t i = 0; i < slots.size(); ++i) {
        if (slots[i].Index != Slot{}.Index) all.push_back({static_cast<std::uint32_t>(i), slots[i].Index});
    }
    // Slots are reused, so their order is not that of creation: entity 5 may sit in slot 0 and
    // entity 1 in slot 1.
    std::ranges::sort(all, {}, &Entry::Index);
    return all;
}

void World::TagNew(std::string_view game) {
    if (tags.empty()) tags.emplace_back();  // tag 0 means untagged
    auto known = std::ranges::find(tags, game);
    if (known == tags.end()) known = tags.emplace(tags.end(), game);
    tag = static_cast<std::uint16_t>(known - tags.begin());
}

std::string_view World::TagOf(Entry entity) const {
    return IsAlive(entity) && !tags.empty() ? std::string_view(tags[slots[entity.Slot].Tag]) : std::string_view();
}

std::vector<Entry> World::Tagged(std::string_view game) const {
    std::vector<Entry> tagged = All();
    std::erase_if(tagged, [&](Entry entity) { return TagOf(entity) != game; });
    return tagged;
}

// ---- Records

void World::FailAbsent(Entry entity, const RecordType& type, const char* what) const {
    const char* why = IsAlive(entity) ? "it has none" : "the entity is gone";
    Fail("cannot {} '{}' of {}: {}", what, type.Row.Name, NameOf(entity), why);
}

void World::CheckKey(Entry entity, const RecordType& type, const void* record) {
    if (type.Row.Lookup != Lookup::One) return;
    const std::string key = type.Key(record);
    const Entry holder = PoolFor(type).Index->Find(key);
    // An entity may keep its own key, as when its record is replaced with the same first field.
    if (holder && holder != entity) Fail<DuplicateKey>("Entity for key '{}' already exists!", key);
}

// The refusals come first, so a refused Add leaves the entity unchanged. Then the record is stored
// before the groups are told, because the index callback reads it from its page.
void World::Add(Entry entity, const RecordType& type, void* record) {
    if (!IsAlive(entity)) Fail("cannot add '{}' to {}: the entity is gone", type.Row.Name, NameOf(entity));
    if (Has(entity, type)) Fail("cannot add '{}' to {}: it has one", type.Row.Name, NameOf(entity));
    Pool& pool = PoolFor(type);
    CheckKey(entity, type, record);

    if (type.Size) type.Move(MakeRoom(entity.Slot, pool), record);
    const Step& step = StepFrom(*slots[entity.Slot].Kind, type);
    slots[entity.Slot].Kind = step.Target;
    for (Members* group : step.LeftGroups) group->Leave(entity);
    for (Members* group : step.JoinedGroups) group->Enter(entity);
    Enqueue(pool.Added, entity);
    if (served >= 0) WarnIfUnseen(type);
}

void World::Replace(Entry entity, const RecordType& type, void* record) {
    if (!Has(entity, type)) return Add(entity, type, record);
    CheckKey(entity, type, record);
    // Swap, so that the old value is destroyed by the caller, after the world is consistent again.
    if (type.Size) type.Swap(RecordAt(entity.Slot, type), record);
    NotifyReplaced(entity, type);
}

void World::Touch(Entry entity, const RecordType& type) {
    if (!Has(entity, type)) FailAbsent(entity, type, "announce");
    // The field has been written already. A duplicate key stops the announcement but does not
    // bring the old value back.
    if (type.Size) CheckKey(entity, type, RecordAt(entity.Slot, type));
    NotifyReplaced(entity, type);
}

void World::NotifyReplaced(Entry entity, const RecordType& type) {
    const Pool& pool = *pools[type.Bit];
    for (Members* group : pool.Groups) {
        // The kind is unchanged, so nobody enters or leaves. The group may name the type in its
        // None set, so a match is not implied.
        if (group->IsWatched() && group->Matches(slots[entity.Slot].Kind->Records)) group->Replaced(entity);
    }
    // Listeners to Removed do not hear of a replacement, as just the Added queues are filled.
    Enqueue(pool.Added, entity);
}

void World::Remove(Entry entity, const RecordType& type) {
    if (!Has(entity, type)) FailAbsent(entity, type, "remove");
    const Pool& pool = *pools[type.Bit];
    const Step& step = StepFrom(*slots[entity.Slot].Kind, type);
    slots[entity.Slot].Kind = step.Target;
    for (Members* group : step.LeftGroups) group->Leave(entity);
    for (Members* group : step.JoinedGroups) group->Enter(entity);
    Enqueue(pool.Removed, entity);
    Enqueue(pool.SelfRemoved, entity);
    // Last, since a destructor may call into the world, which by now no longer counts the record
    // as present.
    if (type.Drop) type.Drop(RecordAt(entity.Slot, type));
}

void World::Set(Entry entity, const RecordType& flag, bool value) {
    // A dead entity has no flags, so switching one off does nothing, while switching it on reaches
    // Add and throws.
    if (Has(entity, flag) == value) return;
    value ? Add(entity, flag, nullptr) : Remove(entity, flag);
}

// ---- Unique records

Entry World::Single(const Members& group) const {
    // Create does not enforce uniqueness, so a second holder is noticed here, when the holder is
    // looked up.
    if (group.Count() > 1) Fail("{} entities of {} where one may be: {}", group.Count(), name, NameOf(group));
    return group.First();
}

Entry World::HolderOrFail(const RecordType& type) {
    const Entry holder = Holder(type);
    if (!holder) Fail("nobody in {} has '{}'", name, type.Row.Name);
    return holder;
}

Entry World::CreateHolder(const RecordType& type, const TypeList& types, void* record) {
    if (Holder(type)) {
        const std::string title(type.Row.Name);
        // SafeArea becomes safeArea for the entity's name and SafeAreaComponent for the record,
        // unless the row gives Record.
        const std::string holder = char(std::tolower(title[0])) + title.substr(1);
        const std::string recordName(type.Row.Record.empty() ? title + "Component" : std::string(type.Row.Record));
        Fail(
            "Could not set {0}!\n{1} already has an entity with {2}!\n"
            "You should check if the context already has a {3}Entity before setting it or use context.Replace{0}().",
            title, name, recordName, holder);
    }
    return Create(types, &record);
}

}  // namespace ecs
