// Listeners, the delivery of events and the end of the frame.
#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <memory>

#include "base/core/error.h"
#include "base/core/log.h"
#include "ecs/entity_index.h"
#include "ecs/world.h"

namespace ecs {

namespace {

const Logger logger{"Ecs"};

// A listener may replace or remove the record that it is notified of, so all listeners read a copy.
class RecordCopy {
public:
    RecordCopy(const RecordType& type, const void* record) : type(type) {
        if (!record || !type.Copy) return;
        // Records of up to 128 bytes with ordinary alignment stay inside this object; others get
        // heap memory with their own alignment.
        if (type.Size > sizeof(small) || type.Align > alignof(std::max_align_t)) {
            copy = large = ::operator new(type.Size, std::align_val_t{type.Align});
        } else {
            copy = small;
        }
        type.Copy(copy, record);
    }
    ~RecordCopy() {
        if (copy && type.Drop) type.Drop(copy);
        if (large) ::operator delete(large, std::align_val_t{type.Align});
    }
    RecordCopy(const RecordCopy&) = delete;
    RecordCopy& operator=(const RecordCopy&) = delete;

    const void* Get() const { return copy; }

private:
    const RecordType& type;
    void *copy = nullptr, *large = nullptr;
    alignas(std::max_align_t) std::byte small[128];
};

}  // namespace

// ---- Listeners

void* Listeners::Add(World& world, Entry holder, const RecordType* type, int place, Call call, int words,
                     bool isBoxed) {
    if (!world.events[place]) world.PoolFor(*type);
    World::Queue& event = *world.events[place];
    // Only the holder's last block may grow: listeners are called in order of subscription, whoever they belong to.
    ListenerBlock* block = blocks;
    const bool fits = block && block->Holder == holder && block->World == &world && !block->Next &&
                      block->Count < ListenerBlock::Room && block->UsedWords + words <= ListenerBlock::CaptureRoom;
    if (!fits) {
        if (!world.IsAlive(holder)) Fail("cannot listen to {}: {} is gone", event.Name, world.NameOf(holder));
        block = &world.MakeBlock(*this, holder);
    }
    // Must come before the new listener is entered below, since AddHolder takes a listener at this
    // place as proof that the holder is already listed. Self events need no list: Deliver goes
    // straight to the entity's own listeners.
    if (event.Change == On::Added || event.Change == On::Removed) world.AddHolder(event, holder);
    event.HasSubscribers = true;

    const int i = block->Count++;
    // Places share 64 bits, so a set bit is only a hint: 130 and 66 both give bit 2. Places[i]
    // holds the exact place.
    block->PlaceMask |= std::uint64_t{1} << (place & 63);
    block->Live |= 1u << i;
    block->Boxed |= std::uint32_t{isBoxed} << i;
    block->Places[i] = static_cast<std::uint16_t>(place);
    block->Calls[i] = call;
    // An offset in words. For a boxed listener the word there is a pointer to a Box, which Free
    // deletes.
    block->Captures[i] = block->UsedWords;
    block->UsedWords += words;
    return &block->Words[block->Captures[i]];
}

// Links a free block twice: at the head of the owner's list, and at the tail of the holder's list,
// so that the holder's listeners are called in order of subscription. When no block is free, 32
// are allocated together, and Free puts them back for reuse.
ListenerBlock& World::MakeBlock(Listeners& owner, Entry holder) {
    if (!freeBlocks) {
        constexpr int Several = 32;
        auto& made = blocks.emplace_back(std::make_unique_for_overwrite<ListenerBlock[]>(Several));
        for (int i = 0; i < Several; ++i) made[i].Next = std::exchange(freeBlocks, &made[i]);
    }
    ListenerBlock& block = *std::exchange(freeBlocks, freeBlocks->Next);
    block.World = this;
    block.Holder = holder;
    block.Owner = &owner;
    block.Next = block.PreviousOfOwner = nullptr;
    block.NextOfOwner = owner.blocks;
    block.PlaceMask = 0;
    block.Live = block.Boxed = 0;
    block.Count = block.UsedWords = 0;
    // The world is compared as well, since entries of two worlds can be equal.
    block.OwnsHolder = owner.ownHolderIn == this && owner.ownHolder == holder;
    if (owner.blocks) owner.blocks->PreviousOfOwner = &block;
    owner.blocks = &block;
    ListenerBlock** end = &slots[holder.Slot].Listeners;
    while (*end) end = &(*end)->Next;
    return *(*end = &block);
}

// Lists the holder once for an event. Dead or blanked entries keep their position while listeners
// run, because NotifyHolders walks the list by index; they are erased only when the list is full
// and no call is under way.
void World::AddHolder(Queue& event, Entry holder) {
    const Slot& slot = slots[holder.Slot];
    for (const ListenerBlock* block = slot.Listeners; block; block = block->Next) {
        if (block->ListenersFor(event.Place)) return;
    }
    // A holder that lost its listeners and gets new ones moves to the end of the order.
    if (slot.LostListeners) std::ranges::replace(event.Holders, holder, Entry{});
    if (event.Holders.size() == event.Holders.capacity() && calling == 0) {
        std::erase_if(event.Holders, [this](Entry entity) { return !IsAlive(entity); });
    }
    event.Holders.push_back(holder);
}

// Finds the entity that carries these listeners through their blocks, so once End has removed the
// blocks the next call creates a new one.
Entry Listeners::OwnHolder(World& world) {
    for (const ListenerBlock* block = blocks; block; block = block->NextOfOwner) {
        if (block->World == &world && block->OwnsHolder) return block->Holder;
    }
    // Static, because the world caches every TypeList permanently.
    static constinit const TypeList NoRecords;
    ownHolderIn = &world;
    return ownHolder = world.Create(NoRecords, nullptr);
}

void Listeners::End() {
    while (blocks) {
        World& world = *blocks->World;
        // Read now, because ending the block may free it for the next subscriber.
        const Entry own = blocks->OwnsHolder ? blocks->Holder : Entry{};
        world.End(*blocks);
        if (world.IsAlive(own)) world.Destroy(own);
    }
}

void Listeners::End(World& world, Entry holder, int place) {
    // Blocks are linked newest first, and the first subscription is the one to end.
    ListenerBlock* oldest = nullptr;
    for (ListenerBlock* block = blocks; block; block = block->NextOfOwner) {
        if (block->World == &world && block->Holder == holder && block->ListenersFor(place)) oldest = block;
    }
    if (!oldest) return;
    // The lowest bit is the earliest subscription: 0b1100 ends listener 2. Its room is not used
    // again until the whole block is freed.
    oldest->Live &= ~(1u << std::countr_zero(oldest->ListenersFor(place)));
    world.slots[holder.Slot].LostListeners = true;
    if (!oldest->Live) world.End(*oldest);
}

// Detaches a block from its owner. During delivery it is only marked, since one of its listeners may be running.
void World::End(ListenerBlock& block) {
    if (!block.Owner) return;  // already ended and waiting to be freed
    (block.PreviousOfOwner ? block.PreviousOfOwner->NextOfOwner : block.Owner->blocks) = block.NextOfOwner;
    if (block.NextOfOwner) block.NextOfOwner->PreviousOfOwner = block.PreviousOfOwner;
    // A null Owner marks the block as ended, and a zero Live keeps its listeners from being
    // called. It stays in the holder's list until it is freed, so a walk that stands on it can go
    // on.
    block.Owner = nullptr;
    block.Live = 0;
    if (calling == 0) {
        Free(block);
    } else {
        endedBlocks.push_back(&block);
    }
}

void World::Free(ListenerBlock& block) {
    // A dead holder's slot is no longer its own, so only a living holder's list is touched.
    if (IsAlive(block.Holder)) {
        Slot& slot = slots[block.Holder.Slot];
        slot.LostListeners = true;
        ListenerBlock** link = &slot.Listeners;
        while (*link != &block) link = &(*link)->Next;
        *link = block.Next;
    }
    for (std::uint32_t boxed = std::exchange(block.Boxed, 0); boxed; boxed &= boxed - 1) {
        delete reinterpret_cast<Box*>(block.Words[block.Captures[std::countr_zero(boxed)]]);
    }
    block.Next = std::exchange(freeBlocks, &block);
}

void World::CallListeners(ListenerBlock* first, const Queue& event, const Delivery& delivery) {
    // Listeners added during this delivery are first called for the next change.
    ListenerBlock* last = first;
    while (last && last->Next) last = last->Next;
    // With a Count of 3 this is 0b111, so a listener added to this block meanwhile gets index 3
    // and is passed over.
    const std::uint32_t known = last ? (std::uint64_t{1} << last->Count) - 1 : 0;

    const Calls calls(*this);
    for (ListenerBlock* block = first; block; block = block->Next) {
        for (std::uint32_t rest = block->ListenersFor(event.Place); rest; rest &= rest - 1) {
            const int i = std::countr_zero(rest);
            // The bits in rest were read before the calls, so Live is checked again for listeners
            // that ended since.
            const bool hasEnded = !(block->Live >> i & 1);
            if (hasEnded || (block == last && !(known >> i & 1))) continue;
            Guarded(logger, event.Name, [&] { block->Calls[i](&block->Words[block->Captures[i]], delivery); });
        }
        if (block == last) break;
    }
}

World::Calls::~Calls() {
    // Calls may nest, and only the outermost one frees the ended blocks.
    if (--world.calling == 0) world.FreeEnded();
}

void World::FreeEnded() {
    while (!endedBlocks.empty()) {
        ListenerBlock* block = endedBlocks.back();
        endedBlocks.pop_back();
        Free(*block);
    }
}

void World::NotifyHolders(const Queue& event, const Delivery& delivery) {
    // The end is fixed here, so holders added meanwhile wait for the next change. The entry is
    // copied because adding holders may move the vector's memory.
    for (std::size_t i = 0, end = event.Holders.size(); i < end; ++i) {
        const Entry holder = event.Holders[i];
        if (IsAlive(holder)) CallListeners(slots[holder.Slot].Listeners, event, delivery);
    }
}

// ---- The steps of a frame

void World::DeliverEvents() {
    // Places are served in rising order. What a listener changes at a higher place is heard in
    // this pass, at the same or a lower place in the next.
    for (int place = eventsWaiting.Next(0); place >= 0; place = eventsWaiting.Next(place + 1)) {
        served = place;
        Deliver(*events[place]);
    }
    served = -1;
}

void World::Deliver(Queue& event) {
    if (!event.HasSubscribers) return event.Changed.Clear();
    const RecordType& type = *event.Type;
    const bool isAdded = event.Change == On::Added || event.Change == On::SelfAdded;
    const bool isSelf = event.Change == On::SelfAdded || event.Change == On::SelfRemoved;

    // Taking the batch empties the queue, so changes that listeners make to this same event gather
    // for the next delivery.
    std::vector<Entry> batch = event.Changed.Take();
    const Calls calls(*this);
    for (Entry entity : batch) {
        // Only the current state counts, however often it changed.
        if (Has(entity, type) != isAdded) continue;
        if (isSelf && (!IsAlive(entity) || !slots[entity.Slot].Listeners)) continue;
        const RecordCopy copy(type, isAdded && type.Size ? RecordAt(entity.Slot, type) : nullptr);
        const Delivery delivery{*this, entity, copy.Get()};
        if (isSelf) {
            CallListeners(slots[entity.Slot].Listeners, event, delivery);
        } else {
            NotifyHolders(event, delivery);
        }
    }
    event.Changed.GiveBack(std::move(batch));
}

void World::WarnIfUnseen([[maybe_unused]] const RecordType& type) {
#ifndef NDEBUG
    if (type.Row.Cleanup.Target == Ends::Nothing || std::exchange(pools[type.Bit]->WasLate, true)) return;
    // An event still ahead in this pass will show the record. TapRequest, heard at 90 but set
    // while 130 is served, has none ahead, so the warning follows.
    for (const Queue* event : pools[type.Bit]->Added) {
        if (event->CleanupTarget == Ends::Nothing && event->Place > served) return;
    }
    logger.Warn("'{}' was set by a listener of {}: it ends with this frame, before anybody sees it. Use NextFrame.",
                type.Row.Name, events[served]->Name);
#endif
}

void World::CleanUp() {
    for (int place = endsWaiting.Next(0); place >= 0; place = endsWaiting.Next(place + 1)) {
        Queue& end = *ends[place];
        std::vector<Entry> batch = end.Changed.Take();
        for (Entry entity : batch) {
            // The record may have gone since it was queued, for instance with an entity destroyed
            // at an earlier place.
            if (!Has(entity, *end.Type)) continue;
            Guarded(logger, end.Type->Row.Name,
                    [&] { end.CleanupTarget == Ends::Entity ? Destroy(entity) : Remove(entity, *end.Type); });
        }
        end.Changed.GiveBack(std::move(batch));
    }
    // Indexes are otherwise updated only by lookups, so this keeps changes from piling up in one
    // that nobody asks.
    for (EntityIndex* index : indices) index->ApplyChanges();

    // Runs last, so that one-frame records made here outlive this cleanup. Callbacks that these
    // callbacks queue wait for the next CleanUp.
    const auto waiting = std::exchange(nextFrame, {});
    for (const std::function<void()>& run : waiting) Guarded(logger, "NextFrame", run);
}

}  // namespace ecs
