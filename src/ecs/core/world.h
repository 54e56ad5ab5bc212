// The machinery behind the contexts, without types: entities and their records, groups, events, the end of the frame.
// Features use contexts.h.
//
// Records lie in pages by the slot of their entity, one set of pages per type, and never move. Entities with the same
// set of records share a Kind, which knows their groups and whom their changes concern. Adding or removing a record is
// a step from one kind to another, worked out once.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "ecs/core/changes.h"
#include "ecs/core/listeners.h"
#include "ecs/core/members.h"
#include "ecs/core/record_type.h"

namespace ecs {

class EntityIndex;

// The record types of a matcher, or those a new entity is made with (All).
struct TypeList {
    std::span<const RecordType* const> All, Any, None;
    // Dealt at the first use; worlds remember by it what they made of the list. Nobody has 0.
    mutable std::uint32_t Number = 0;
};

class World {
public:
    World(In context, std::string_view name);
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    std::string_view Name() const { return name; }

    // Entities. Slots of the dead are used again, the lowest first: a map's items are neighbours in memory.
    Entry Create(const TypeList& types, void* const* records);
    void Destroy(Entry entity);
    void Destroy(std::span<const Entry> entities);
    bool IsAlive(Entry entity) const { return entity.Slot < slots.size() && slots[entity.Slot].Index == entity.Index; }
    std::vector<Entry> All() const;  // by creation

    // Records
    const TypeSet& RecordsOf(Entry entity) const { return slots[entity.Slot].Kind->Records; }
    bool Has(Entry entity, const RecordType& type) const {
        return IsAlive(entity) && slots[entity.Slot].Kind->Records.Has(type.Bit);
    }
    void* Find(Entry entity, const RecordType& type) const {
        return Has(entity, type) ? RecordAt(entity.Slot, type) : nullptr;
    }
    void* Get(Entry entity, const RecordType& type) const {
        void* record = Find(entity, type);
        if (!record) FailAbsent(entity, type, "read");
        return record;
    }
    std::byte* RecordAt(std::uint32_t slot, const RecordType& type) const {
        return pools[type.Bit]->Pages[slot / RecordsPerPage] + slot % RecordsPerPage * type.Size;
    }
    void Add(Entry entity, const RecordType& type, void* record);
    void Replace(Entry entity, const RecordType& type, void* record);
    void Touch(Entry entity, const RecordType& type);
    void Remove(Entry entity, const RecordType& type);
    void Set(Entry entity, const RecordType& flag, bool value);

    // The one entity of a group or with a unique record; Nobody when there is none, an error when there are two.
    Entry Single(const Members& group) const;
    Entry Holder(const RecordType& type) { return Single(*Meet(type).Holders); }
    Entry HolderOrFail(const RecordType& type);
    Entry CreateHolder(const RecordType& type, const TypeList& types, void* record);

    Members& Group(const TypeList& matcher);
    EntityIndex& Index(const RecordType& type);

    // Entities made from now on belong to this game, so that all can be found when it ends; empty: to none.
    void TagNew(std::string_view game);
    std::string_view TagOf(Entry entity) const;
    std::vector<Entry> Tagged(std::string_view game) const;

    // The steps of a frame
    void DeliverEvents();
    void CleanUp();
    void NextFrame(std::function<void()> run) { nextFrame.push_back(std::move(run)); }

    // Texts for logs, tests and the debug panel
    std::string NameOf(Entry entity) const;
    std::string NameOf(const Members& group) const;
    std::string Describe(Entry entity) const;
    std::string Describe() const;

    // Notices beside the declared events: an entity was made, an entity is gone for good.
    static constexpr int CreatedPlace = LastPlace + 1, GonePlace = LastPlace + 2;

private:
    friend class EntityIndex;
    friend class Listeners;

    // A declared event, or the end of a one-frame record, and the entities it concerns.
    struct Queue {
        const RecordType* Type = nullptr;
        On When = On::Nothing;
        Ends What = Ends::Nothing;
        int Place = 0;
        Awake* Waiting = nullptr;
        bool IsHeard = false;  // somebody has subscribed since the world was made
        Changes Changed = {};
        std::vector<Entry> Holders = {};  // of listeners for changes on any entity, in order of subscription
        std::string Name = {};
    };
    struct Pool {
        const RecordType& Type;
        std::vector<std::byte*> Pages = {};
        std::vector<Queue*> Added = {}, Removed = {}, SelfRemoved = {};
        std::vector<Members*> Groups = {};  // that name it
        Members* Holders = nullptr;
        std::unique_ptr<EntityIndex> Index = {};
        bool WasLate = false;
    };
    struct Kind;
    struct Step {
        Kind* To = nullptr;
        std::vector<Members*> Enters = {}, Leaves = {};
    };
    struct Kind {
        TypeSet Records;
        std::vector<Pool*> Pools = {};
        std::vector<Members*> Groups = {};
        std::vector<Queue*> Added = {}, Removed = {};  // whom a birth and a death concern
        bool HasKeys = false;
        std::unordered_map<int, Step> Steps = {};
    };
    struct Slot {
        World::Kind* Kind = nullptr;
        ListenerBlock* Listeners = nullptr;
        std::uint32_t Index = Entry::Nobody - 1;  // of the dead: equal to no entry's
        std::uint16_t Tag = 0;
        bool LostListeners = false;
    };

    [[noreturn]] void FailAbsent(Entry entity, const RecordType& type, const char* what) const;
    void CheckKey(Entry entity, const RecordType& type, const void* record);

    Pool& Meet(const RecordType& type);
    Queue& MakeEvent(Pool& pool, Event event);
    Kind& KindOf(const TypeSet& records);
    Step& StepFrom(Kind& kind, const RecordType& type);
    Members& MakeGroup(const TypeSet& all, const TypeSet& any, const TypeSet& none);
    std::uint32_t TakeSlot();
    void* MakeRoom(std::uint32_t slot, Pool& pool);
    ListenerBlock& MakeBlock(Listeners& owner, Entry holder);
    static void Tell(const std::vector<Queue*>& queues, Entry entity);
    void NotifyReplaced(Entry entity, const RecordType& type);

    void Deliver(Queue& event);
    void TellHolders(const Queue& event, const Heard& heard);
    void CallListeners(ListenerBlock* first, const Queue& event, const Heard& heard);
    void End(ListenerBlock& block);
    void Free(ListenerBlock& block);
    void FreeEnded();
    // In debug builds: says so when a listener makes a one-frame record that nobody will see.
    void NoteLate(const RecordType& type);
    void AddHolder(Queue& event, Entry holder);

    const In context;
    const std::string_view name;
    std::vector<std::string> tags;
    std::uint16_t tag = 0;

    std::vector<Slot> slots;
    std::vector<std::uint64_t> freeSlots;  // one bit each
    std::size_t lowestFree = 0;            // no word before this one has any
    std::uint32_t created = 0;

    std::vector<std::unique_ptr<Pool>> pools;  // by bit
    std::unordered_map<std::size_t, std::vector<std::unique_ptr<Kind>>> kinds;
    Kind* nothing = nullptr;  // the kind without records, of newborns and of the dead
    std::vector<std::unique_ptr<Members>> groups;
    std::vector<Members*> groupsByList;
    std::vector<Kind*> kindsByList;
    std::vector<EntityIndex*> indices;

    std::vector<std::unique_ptr<Queue>> events, ends;  // by place
    Awake eventsWaiting, endsWaiting;
    int served = -1;  // the place of the event whose listeners run
    std::vector<std::function<void()>> nextFrame;

    // While listeners run, ended ones are only marked.
    struct Calls {
        explicit Calls(World& world) : world(world) { ++world.calling; }
        ~Calls();
        World& world;
    };
    int calling = 0;
    std::vector<ListenerBlock*> endedBlocks;
    std::vector<std::unique_ptr<ListenerBlock[]>> blocks;
    ListenerBlock* freeBlocks = nullptr;
};

}  // namespace ecs
