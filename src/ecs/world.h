// The type-erased core behind the contexts: entities, records, groups, events and cleanup. Features use contexts.h.
//
// Each record type has its own pages, indexed by entity slot, and records never move. Entities with the same set of
// records share a Kind (an archetype), which lists their groups and event queues. Adding or removing a record is a
// cached Step from one kind to another.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "ecs/changes.h"
#include "ecs/listeners.h"
#include "ecs/members.h"
#include "ecs/record_type.h"

namespace ecs {

class EntityIndex;

// The record types of a matcher, or those of a new entity (in All).
struct TypeList {
    std::span<const RecordType* const> All, Any, None;
    // Assigned at first use; worlds cache their group or kind for the list by this number. 0 is unassigned.
    mutable std::uint32_t Number = 0;
};

class World {
public:
    World(In context, std::string_view name);
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    std::string_view Name() const { return name; }

    // Entities. Free slots are reused lowest first, so that the items of a map are adjacent in memory.
    Entry Create(const TypeList& types, void* const* records);
    void Destroy(Entry entity);
    void Destroy(std::span<const Entry> entities);
    void EndMap();
    bool IsAlive(Entry entity) const { return entity.Slot < slots.size() && slots[entity.Slot].Index == entity.Index; }
    std::vector<Entry> All() const;  // in creation order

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

    // The only entity of a group, or the holder of a unique record. Empty if there is none; throws if there are
    // several.
    Entry Single(const Members& group) const;
    Entry Holder(const RecordType& type) { return Single(*PoolFor(type).Holders); }
    Entry HolderOrFail(const RecordType& type);
    Entry CreateHolder(const RecordType& type, const TypeList& types, void* record);

    Members& Group(const TypeList& matcher);
    EntityIndex& Index(const RecordType& type);

    // Tags new entities with this game's name, so that all can be found when it ends. An empty name stops tagging.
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

    // The places of the built-in notices that an entity was created or destroyed.
    static constexpr int CreatedPlace = LastPlace + 1, GonePlace = LastPlace + 2;

private:
    friend class EntityIndex;
    friend class Listeners;

    // The entities pending for one declared event, or for the cleanup of one one-frame record.
    struct Queue {
        const RecordType* Type = nullptr;
        On Change = On::Nothing;
        Ends CleanupTarget = Ends::Nothing;
        int Place = 0;
        PendingSet* Waiting = nullptr;
        bool HasSubscribers = false;  // has had a subscriber at some time
        Changes Changed = {};
        // entities that hold listeners for any entity's changes, in subscription order
        std::vector<Entry> Holders = {};
        std::string Name = {};
    };
    struct Pool {
        const RecordType& Type;
        std::vector<std::byte*> Pages = {};
        std::vector<Queue*> Added = {}, Removed = {}, SelfRemoved = {};
        std::vector<Members*> Groups = {};  // whose matchers mention this type
        Members* Holders = nullptr;
        std::unique_ptr<EntityIndex> Index = {};
        bool WasLate = false;
    };
    struct Kind;
    struct Step {
        Kind* Target = nullptr;
        std::vector<Members*> JoinedGroups = {}, LeftGroups = {};
    };
    struct Kind {
        TypeSet Records;
        std::vector<Pool*> Pools = {};
        std::vector<Members*> Groups = {};
        std::vector<Queue*> Added = {}, Removed = {};  // notified on creation and on destruction
        bool HasKeys = false;
        std::unordered_map<int, Step> Steps = {};
    };
    struct Slot {
        World::Kind* Kind = nullptr;
        ListenerBlock* Listeners = nullptr;
        std::uint32_t Index = Entry::NoIndex - 1;  // in a free slot, a value that matches no Entry
        std::uint16_t Tag = 0;
        bool LostListeners = false;
    };

    [[noreturn]] void FailAbsent(Entry entity, const RecordType& type, const char* what) const;
    void CheckKey(Entry entity, const RecordType& type, const void* record);

    Pool& PoolFor(const RecordType& type);
    void MakeEvent(Pool& pool, On change);
    Kind& KindOf(const TypeSet& records);
    Step& StepFrom(Kind& kind, const RecordType& type);
    Members& MakeGroup(const TypeSet& all, const TypeSet& any, const TypeSet& none);
    std::uint32_t TakeSlot();
    void* MakeRoom(std::uint32_t slot, Pool& pool);
    ListenerBlock& MakeBlock(Listeners& owner, Entry holder);
    static void Enqueue(const std::vector<Queue*>& queues, Entry entity);
    void NotifyReplaced(Entry entity, const RecordType& type);

    void Deliver(Queue& event);
    void NotifyHolders(const Queue& event, const Delivery& delivery);
    void CallListeners(ListenerBlock* first, const Queue& event, const Delivery& delivery);
    void End(ListenerBlock& block);
    void Free(ListenerBlock& block);
    void FreeEnded();
    // In debug builds, reports a listener that creates a one-frame record which no system will see.
    void WarnIfUnseen(const RecordType& type);
    void AddHolder(Queue& event, Entry holder);

    const In context;
    const std::string_view name;
    std::vector<std::string> tags;
    std::uint16_t tag = 0;

    std::vector<Slot> slots;
    std::vector<std::uint64_t> freeSlots;  // a bit per slot
    std::size_t lowestFree = 0;            // all words of freeSlots before this index are 0
    std::uint32_t created = 0;

    std::vector<std::unique_ptr<Pool>> pools;  // by bit
    std::unordered_map<std::size_t, std::vector<std::unique_ptr<Kind>>> kinds;
    Kind* nothing = nullptr;  // the kind without records, for new and destroyed entities
    std::vector<std::unique_ptr<Members>> groups;
    std::vector<Members*> groupsByList;
    std::vector<Kind*> kindsByList;
    std::vector<EntityIndex*> indices;

    std::vector<std::unique_ptr<Queue>> events, ends;  // by place
    PendingSet eventsWaiting, endsWaiting;
    int served = -1;  // the place of the event being delivered
    std::vector<std::function<void()>> nextFrame;

    // While a Calls guard exists, removed listeners are only marked; they are freed afterwards.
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
