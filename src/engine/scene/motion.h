// The small life of things in the world, as plain data: trees lean in the wind, boats bob, wheels turn. Where something
// is follows from the time alone, so nothing has to be kept. Lengths are map units, y points down, as in the drawings.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"

class Spline;

enum class MotionKind {
    Sway,     // leans sideways by Amount degrees: what is above the pivot one way, what hangs below it the other
    Wave,     // the same, three strokes in the first third of the period, then still
    Flutter,  // rises and sinks by Amount degrees, the more the farther beside the pivot
    Spin,     // turns round the pivot once a period
    Bob,      // rises and sinks by Amount units, swaying half as many degrees
    Drift,    // a lying eight, Amount: half its width, half its height; with Ahead it looks where it goes
    Ride,     // round the pivot once a period, upright, on an oval Flat times as high as wide, from From on
    Rise,     // floats up by Amount units, growing by Grow, appears and fades
    Blink,    // lights up to Amount and fades, dark for half the period
    Follow,   // along Path once a period, which leads through the map as From does; with Ahead it looks where it goes
};

// A path as drawings write it: "M600 1200C640 1160 760 1160 800 1200Z".
struct PathText {
    std::string Text;
    std::shared_ptr<const Spline> Leads;  // none while the text is empty
};
bool FromText(std::string_view text, PathText& path);
inline std::string ToText(const PathText& path) { return path.Text; }

struct Motion {
    MotionKind Kind = MotionKind::Sway;
    std::vector<float> Amount;
    float Period = 1, Phase = 0;  // seconds, turns
    std::vector<float> Pivot, From;
    std::vector<float> At;  // x, y, size: where Rise and Blink are drawn
    bool Ahead = false;
    float Flat = 1;
    float Grow = 0, Lean = 0;   // on a ride, for each unit it has come nearer or moved aside
    std::vector<float> Depths;  // on a ride: behind the pivot, and before it
    PathText Path;
};

struct Posture {
    Affine Moved;      // about the thing's foot, in world units with y up
    float Seen = 1;    // alpha
    bool Near = true;  // on a ride: before the pivot
};

Posture PostureOf(const Motion& motion, double seconds);

// Round all places where the motion takes what is drawn here, about its foot, in world units.
Rect ReachOf(const Motion& motion, const Rect& drawn);

template <class F>
void Fields(F& f, Motion& m) {
    f("kind", m.Kind), f("amount", m.Amount), f("period", m.Period), f("phase", m.Phase), f("pivot", m.Pivot);
    f("from", m.From), f("at", m.At), f("ahead", m.Ahead), f("flat", m.Flat), f("grow", m.Grow), f("lean", m.Lean);
    f("depths", m.Depths), f("path", m.Path);
}
