/*
 * Turns the audio clock into beat records. Each system compares the time with the counter's next
 * due time, moves that on by one note length and sets a record in the audio context. The due time
 * lives in the counter, so a counter keeps its place between frames.
 */
#include "ui/sound/beats.h"

#include <limits>

// The table is indexed by BeatValue and must keep its order. At 120 quarter notes per minute, a
// QuarterBeat lasts 1 * 60 / 120 = 0.5 s.
static double Seconds(BeatValue value, float bpm) {
    // In quarter notes. The length of None is infinite, so no further beat follows it.
    static constexpr double Lengths[] = {
        std::numeric_limits<double>::infinity(), 0.25, 0.375, 0.5, 0.75, 1, 1.5, 2, 3, 4, 6};
    return Lengths[static_cast<std::size_t>(value)] * 60 / bpm;
}

static bool IsDue(BeatCounter& counter, double now) {
    const double period = Seconds(counter.Value, counter.Bpm);
    double offset = 0;
    // None must not be looked up here: its infinite length would keep the beat from ever coming
    // due.
    if (counter.Offset != BeatValue::None) {
        offset = Seconds(counter.Offset, counter.Bpm);
        // With a period of 1 s and an offset of 0.25 s, the beat comes 0.75 s after the unshifted
        // one.
        if (counter.NegativeOffset) offset = period - offset;
    }
    if (now < counter.Next + offset * counter.Scalar) return false;
    // Next holds the unshifted time, so the offset does not add up. Stepping from Next and not
    // from now keeps late frames from delaying later beats.
    counter.Next += period * counter.Scalar;
    return true;
}

static bool IsDue(PatternCounter& counter, double now) {
    // The check for an empty list also protects the index and the remainder below.
    if (counter.Values.empty() || now < counter.Next) return false;
    counter.Next += Seconds(counter.Values[counter.Index], counter.Bpm) * counter.Scalar;
    counter.Index = (counter.Index + 1) % counter.Values.size();
    return true;
}

// Counters of one type that beat in the same frame share the record.
static void Announce(AudioContext& audio, BeatType type) {
    switch (type) {
        case BeatType::OffBeat:
            audio.Set<OffBeat>(true);
            break;
        case BeatType::OnBeat:
            audio.Set<OnBeat>(true);
            break;
        case BeatType::UpBeat:
            audio.Set<UpBeat>(true);
            break;
        case BeatType::DownBeat:
            audio.Set<DownBeat>(true);
            break;
    }
}

void BeatCounterSystem::Execute(AudioContext& audio) {
    const double now = The<Audio>().Time();
    for (const AudioEntity entity : audio.Group(While)) {
        BeatCounter& counter = entity.Get<BeatCounter>();
        if (IsDue(counter, now)) Announce(audio, counter.Type);
    }
}

void PatternCounterSystem::Execute(AudioContext& audio) {
    const double now = The<Audio>().Time();
    for (const AudioEntity entity : audio.Group(While)) {
        if (IsDue(entity.Get<PatternCounter>(), now)) audio.Set<BeatPattern>(true);
    }
}
