// Beat events for animating to the music. A counter signals each beat with a record that lasts one frame:
//
//   The<AudioContext>().Create(BeatCounter{.Bpm = 96, .Type = BeatType::DownBeat, .Value = BeatValue::WholeBeat});
//   listeners.On<Added<DownBeat>>(The<AudioContext>(), [this] { Stamp(); });
//
// It counts from its creation. After a stall it catches up by one beat per frame.
#pragma once

#include <vector>

#include "base/core/the.h"
#include "ecs/contexts.h"
#include "engine/sound/audio.h"

enum class BeatType { OffBeat, OnBeat, UpBeat, DownBeat };

enum class BeatValue {
    None,
    SixteenthBeat,
    SixteenthDottedBeat,
    EighthBeat,
    EighthDottedBeat,
    QuarterBeat,
    QuarterDottedBeat,
    HalfBeat,
    HalfDottedBeat,
    WholeBeat,
    WholeDottedBeat,
};

struct BeatCounter {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "BeatCounter"};
    float Bpm = 120;  // quarter notes per minute
    BeatType Type = BeatType::OnBeat;
    BeatValue Value = BeatValue::QuarterBeat;
    int Scalar = 1;
    BeatValue Offset = BeatValue::None;
    bool NegativeOffset = false;  // the offset is measured back from the next beat
    double Next = The<Audio>().Time();
};

// Repeats a rhythm given as a list of note values.
struct PatternCounter {
    static constexpr ecs::Row Row{.Context = In::Audio, .Name = "PatternCounter"};
    float Bpm = 120;
    std::vector<BeatValue> Values;
    int Scalar = 1;
    std::size_t Index = 0;
    double Next = The<Audio>().Time();
};

struct OnBeat {
    static constexpr ecs::Row Row{.Context = In::Audio,
                                  .Name = "OnBeat",
                                  .Unique = true,
                                  .Events = {{On::Added, 6}},
                                  .Cleanup = {Ends::Entity, 1}};
};
struct OffBeat {
    static constexpr ecs::Row Row{.Context = In::Audio,
                                  .Name = "OffBeat",
                                  .Unique = true,
                                  .Events = {{On::Added, 5}},
                                  .Cleanup = {Ends::Entity, 6}};
};
struct UpBeat {
    static constexpr ecs::Row Row{.Context = In::Audio,
                                  .Name = "UpBeat",
                                  .Unique = true,
                                  .Events = {{On::Added, 7}},
                                  .Cleanup = {Ends::Entity, 5}};
};
struct DownBeat {
    static constexpr ecs::Row Row{.Context = In::Audio,
                                  .Name = "DownBeat",
                                  .Unique = true,
                                  .Events = {{On::Added, 2}},
                                  .Cleanup = {Ends::Entity, 4}};
};
struct BeatPattern {
    static constexpr ecs::Row Row{.Context = In::Audio,
                                  .Name = "BeatPattern",
                                  .Unique = true,
                                  .Events = {{On::Added, 1}},
                                  .Cleanup = {Ends::Entity, 3}};
};

struct BeatCounterSystem {
    static constexpr auto While = All<BeatCounter>();
    void Execute(AudioContext& audio);
};
struct PatternCounterSystem {
    static constexpr auto While = All<PatternCounter>();
    void Execute(AudioContext& audio);
};
