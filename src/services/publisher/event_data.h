// An event as the publisher's servers read it: its parameters stand in numbered slots.
#pragma once

#include <array>

#include "services/publisher/base_data.h"
#include "services/publisher/params.h"

template <class T>
struct EventSlot {
    std::optional<std::string> Key;  // null in an unused slot
    T Value{};
};
template <class T>
using EventSlots = std::array<EventSlot<T>, Params::MaxParameterCount>;

struct EventData : BaseData {
    std::string Type;
    int Level = 0;
    std::string LevelId;
    std::int64_t LevelTime = 0;  // milliseconds
    float Ltv = 0;               // the lifetime revenue from ads
    EventSlots<std::optional<std::string>> Strings;
    EventSlots<int> Ints;
    EventSlots<double> Doubles;
    std::optional<std::string> CustomData, UserState;
};

void MapParams(const Params& parameters, EventData& record);

// "key_int3". The text lives as long as the program, as a field list needs it.
const char* EventSlotName(std::string_view prefix, std::string_view typeName, std::size_t number);

template <class F>
void Fields(F& f, EventData& r) {
    const auto listSlots = [&](std::string_view typeName, auto& slots) {
        for (std::size_t i = 0; i < slots.size(); ++i) {
            f(EventSlotName("key", typeName, i + 1), slots[i].Key);
            f(EventSlotName("value", typeName, i + 1), slots[i].Value);
        }
    };
    Fields(f, static_cast<BaseData&>(r));
    f("type", r.Type);
    f("level", r.Level);
    f("level_id", r.LevelId);
    f("level_time", r.LevelTime);
    f("ltv", r.Ltv);
    listSlots("string", r.Strings);
    listSlots("int", r.Ints);
    listSlots("double", r.Doubles);
    f("custom_data", r.CustomData);
    f("user_state", r.UserState);
}
