// A screen, a popup or a part of one that has a class. Made from the template of the same name by the canvas; it lives
// by the rules of every behaviour.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/canvas/value.h"
#include "engine/canvas/widget.h"
#include "engine/scene/behaviour.h"

class Canvas;
namespace canvas {
class Runtime;
struct Instance;
}  // namespace canvas

// How a view comes and goes; the theme has the paths and times. Covered: another one lies over it.
enum class Pose { Away, Shown, Covered };

class View : public Behaviour {
public:
    // Names what the template may use; runs once at load and never touches the view's state.
    virtual void Describe(Names&) {}

    // Its widgets are new because its template changed: values, lists and named widgets are back; what was set by hand
    // through a Widget is not.
    virtual void OnRenewed() {}

    std::string_view TemplateName() const;
    Canvas& On() const;
    Widget Root() const { return root; }

    // The widget of that name; an error with the nearest name where there is none.
    Widget operator[](std::string_view name) const;
    Widget Find(std::string_view name) const;          // empty where there is none
    Widget FindFor(std::string_view operation) const;  // the first one in it that does so and is not hidden
    std::vector<View*> Parts() const;  // those with a class of their own: of its template, then put inside
    template <class V>
    V* Part() const {  // the first one of that class; null where there is none
        for (View* part : Parts()) {
            if (V* const found = dynamic_cast<V*>(part)) return found;
        }
        return nullptr;
    }

    // Switched off it is not seen, takes no room and runs no callbacks.
    void SetOn(bool on);

    // Moves to a pose as its kind does in the theme (a popup springs up, a screen slides in), then calls back. The
    // newest call wins: the callback of an older one is dropped. Sees to switching on and off.
    void Take(Pose pose, std::function<void()> done = {}, bool animated = true);
    Pose CurrentPose() const { return pose; }
    bool IsMoving() const { return isMoving; }  // on its way to the current pose
    bool TakesInput() const { return pose == Pose::Shown && !isMoving; }

    // Between two poses as the finger says, 0 to 1: a screen that is swiped back.
    void Drag(Pose from, Pose to, float way);

    // Goes as its kind does, then ends. Templates call it as "Close".
    virtual void Close();
    void PlayAnimation(std::string_view name = {});

    // It comes and goes also while the game's time stands still.
    bool UsesRealTime = false;

private:
    friend class Canvas;
    friend class canvas::Runtime;
    friend struct canvas::Instance;
    canvas::Instance& Mine() const;

    Widget root;
    Pose pose = Pose::Away;
    bool isMoving = false;
    int moves = 0;  // counts the poses it was told to take
};
