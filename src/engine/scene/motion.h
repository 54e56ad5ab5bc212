// Ambient animations of map objects as plain data: trees sway, boats bob, wheels turn. The pose is a function of time
// alone, so there is no state. Lengths are in map units and y points down, as in the drawings.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"

class BezierSpline;

enum class MotionKind {
    Sway,     // leans sideways by Amount degrees: what is above the pivot one way, what hangs below it the other
    Wave,     // like Sway: three strokes in the first third of the period, then still
    Flutter,  // shears up and down by Amount degrees, more with the distance from the pivot
    Spin,     // turns round the pivot once a period
    Bob,      // rises and sinks by Amount units, swaying half as many degrees
    Drift,    // a figure of eight with Amount as half width and half height; with FacesForwards it turns with the path
    Ride,     // orbits the pivot upright once a period, starting at From; Flat is height / width
    Rise,     // floats up by Amount units, growing by Grow, appears and fades
    Blink,    // lights up to Amount and fades, dark for half the period
    Follow,   // follows Path (in map coordinates, like From) once a period; with FacesForwards it turns with the path
};

// A path in SVG syntax: "M600 1200C640 1160 760 1160 800 1200Z".
struct PathText {
    std::string Text;
    std::shared_ptr<const BezierSpline> Parsed;  // the parsed path; null if the text is empty
};
bool FromText(std::string_view text, PathText& path);
inline std::string ToText(const PathText& path) { return path.Text; }

struct Motion {
    MotionKind Kind = MotionKind::Sway;
    std::vector<float> Amount;
    float Period = 1, Phase = 0;  // seconds, turns
    std::vector<float> Pivot, From;
    std::vector<float> Place;  // x, y, size: where Rise and Blink are drawn
    bool FacesForwards = false;
    float Flat = 1;
    float Grow = 0, Lean = 0;   // for Ride: scale per unit moved nearer, and lean per unit moved sideways
    std::vector<float> Depths;  // for Ride: the depths behind and in front of the pivot
    PathText Path;
};

struct Posture {
    Affine Moved;           // relative to the object's foot, in world units with y up
    float Alpha = 1;        // alpha
    bool IsInFront = true;  // for Ride: in front of the pivot
};

Posture PostureOf(const Motion& motion, double seconds);

// The bounding box of `drawn` over the whole motion, relative to the object's foot, in world units.
Rect ReachOf(const Motion& motion, const Rect& drawn);

template <class F>
void Fields(F& f, Motion& m) {
    f("kind", m.Kind);
    f("amount", m.Amount);
    f("period", m.Period);
    f("phase", m.Phase);
    f("pivot", m.Pivot);
    f("from", m.From);
    f("at", m.Place);
    f("ahead", m.FacesForwards);
    f("flat", m.Flat);
    f("grow", m.Grow);
    f("lean", m.Lean);
    f("depths", m.Depths);
    f("path", m.Path);
}
