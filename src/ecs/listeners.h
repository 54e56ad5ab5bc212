// Storage for event listeners. A listener belongs to its subscriber and to a holder entity, and is removed when either
// ends.
#pragma once

#include <cstdint>

#include "ecs/changes.h"
#include "ecs/record_type.h"

namespace ecs {

class Listeners;
class World;

// What a listener is called with.
struct Delivery {
    ecs::World& World;
    Entry Entity;
    const void* Record;  // a copy made before the first listener was called; null for flags and removals
};
using Call = void (*)(void* capture, const Delivery& delivery);

// The listeners of one subscriber on one holder. Most views have about a dozen and remove them together.
struct ListenerBlock {
    static constexpr int Room = 20, CaptureRoom = 24;

    ecs::World* World = nullptr;
    Entry Holder = {};
    Listeners* Owner = nullptr;
    ListenerBlock* Next = nullptr;  // in the holder's list or in the free list
    ListenerBlock *NextOfOwner = nullptr, *PreviousOfOwner = nullptr;

    std::uint64_t PlaceMask = 0;  // a bit per event place modulo 64, to skip a block quickly
    std::uint32_t Live = 0, Boxed = 0;
    std::uint8_t Count = 0, UsedWords = 0;
    bool OwnsHolder = false;
    std::uint8_t Captures[Room];  // each listener's offset into Words
    std::uint16_t Places[Room];
    Call Calls[Room];
    std::uintptr_t Words[CaptureRoom];

    // One bit for each live listener for this event.
    std::uint32_t ListenersFor(int place) const {
        if (!(PlaceMask >> (place & 63) & 1)) return 0;
        std::uint32_t found = 0;
        for (int i = 0; i < Room; ++i) found |= std::uint32_t{Places[i] == place} << i;
        return found & Live;
    }
};

// Heap storage for a lambda that is too large or not trivially copyable.
struct Box {
    virtual ~Box() = default;
};

// All listeners of one subscriber.
class Listeners {
public:
    Listeners() = default;
    ~Listeners() { End(); }
    Listeners(const Listeners&) = delete;
    Listeners& operator=(const Listeners&) = delete;

    // Adds a listener and returns the storage for its lambda: `words` words, or one word for a Box pointer if boxed.
    // `type` is null for the Created and Gone notices.
    void* Add(World& world, Entry holder, const RecordType* type, int place, Call call, int words, bool isBoxed);
    // Returns a helper entity to hold listeners. It is destroyed when the listeners end.
    Entry OwnHolder(World& world);
    void End();
    // Removes the first listener for this event on this holder.
    void End(World& world, Entry holder, int place);

private:
    friend class World;
    ListenerBlock* blocks = nullptr;  // the newest first
    World* ownHolderIn = nullptr;     // needed because an Entry is only unique within its world
    Entry ownHolder;                  // the most recently created helper entity
};

}  // namespace ecs
