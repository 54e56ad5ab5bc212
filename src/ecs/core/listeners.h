// Those who hear of changes. A listener belongs to its subscriber and to the entity that holds it, and ends with
// whichever ends first.
#pragma once

#include <cstdint>

#include "ecs/core/changes.h"
#include "ecs/core/record_type.h"

namespace ecs {

class Listeners;
class World;

struct Heard {
    World& In;
    Entry Entity;
    const void* Record;  // a copy made before the first listener was called; null for flags and removals
};
using Call = void (*)(void* capture, const Heard& heard);

// Listeners of one subscriber on one holder. Most views have a dozen and end them together.
struct ListenerBlock {
    static constexpr int Room = 20, CaptureRoom = 24;

    World* In = nullptr;
    Entry Holder = {};
    Listeners* Owner = nullptr;
    ListenerBlock* Next = nullptr;  // on the holder, or among the free
    ListenerBlock *NextOfOwner = nullptr, *PreviousOfOwner = nullptr;

    std::uint64_t Hears = 0;  // by place modulo 64, to pass over a block at a glance
    std::uint32_t Live = 0, Boxed = 0;
    std::uint8_t Count = 0, UsedWords = 0;
    bool OwnsHolder = false;
    std::uint8_t Captures[Room];  // where each one's capture begins
    std::uint16_t Places[Room];
    Call Calls[Room];
    std::uintptr_t Words[CaptureRoom];

    // One bit for each live listener for this event.
    std::uint32_t ListenersFor(int place) const {
        if (!(Hears >> (place & 63) & 1)) return 0;
        std::uint32_t found = 0;
        for (int i = 0; i < Room; ++i) found |= std::uint32_t{Places[i] == place} << i;
        return found & Live;
    }
};

// Holds a capture that is more than a few plain words.
struct Box {
    virtual ~Box() = default;
};

// The subscriber's side.
class Listeners {
public:
    Listeners() = default;
    ~Listeners() { End(); }
    Listeners(const Listeners&) = delete;
    Listeners& operator=(const Listeners&) = delete;

    // Gives the memory for the capture: so many words, or one that owns a box. The type is null for the world's
    // notices.
    void* Add(World& world, Entry holder, const RecordType* type, int place, Call call, int words, bool isBoxed);
    // An entity of our own to hold listeners; it ends with us.
    Entry OwnHolder(World& world);
    void End();
    // Takes off the first listener for this event on this holder.
    void End(World& world, Entry holder, int place);

private:
    friend class World;
    ListenerBlock* blocks = nullptr;  // the newest first
    World* ownHolderIn = nullptr;     // entities of two worlds may have the same number
    Entry ownHolder;                  // the newest
};

}  // namespace ecs
