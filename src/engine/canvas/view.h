// The base class of screens, popups and their parts. The canvas creates a view from the template of the same name. It
// has the lifecycle of any Behaviour.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/canvas/value.h"
#include "engine/canvas/widget.h"
#include "engine/scene/lifecycle.h"

class Canvas;
namespace canvas {
class Runtime;
struct Instance;
}  // namespace canvas

// The states between which a view makes transitions, as defined by the theme. Covered means another view is on top.
enum class Pose { Away, Shown, Covered };

class View : public Behaviour {
public:
    // Lists the members that the template may use. It runs once at load and must not change the view's state.
    virtual void Describe(Names&) {}

    // Called after a template reload has rebuilt the widgets. Values, lists and named widgets are restored; changes
    // made directly through a Widget are lost.
    virtual void OnRebuilt() {}

    std::string_view TemplateName() const;
    Canvas& OwnCanvas() const;
    Widget Root() const { return root; }

    // Finds a widget by name. If there is none, it throws an error that suggests the closest name.
    Widget operator[](std::string_view name) const;
    Widget Find(std::string_view name) const;          // empty where there is none
    Widget FindFor(std::string_view operation) const;  // the first shown widget with this operation
    std::vector<View*> Parts() const;  // nested views: first those of the template, then those added by code
    template <class V>
    V* FindPart() const {  // the first one of that class; null where there is none
        for (View* part : Parts()) {
            if (V* const found = dynamic_cast<V*>(part)) return found;
        }
        return nullptr;
    }
    template <class V>
    V* Part() const {  // the same, but never null: where there is none, it throws an error
        if (V* const found = FindPart<V>()) return found;
        FailWithout(behaviour_detail::NameOf<V>());
    }

    // A hidden view takes no room and gets no callbacks.
    void SetShown(bool shown);

    // Plays the theme's transition to a pose (a popup springs up, a screen slides in), then calls `done`. A newer call
    // drops the callback of an older one. The view is shown or hidden as the pose requires.
    void TakePose(Pose pose, std::function<void()> done = {}, bool animated = true);
    Pose CurrentPose() const { return pose; }
    bool IsMoving() const { return isMoving; }  // whether the transition to the current pose is running
    bool TakesInput() const { return pose == Pose::Shown && !isMoving; }

    // Shows the view between two poses, with `way` from 0 to 1. Used while a screen is swiped back.
    void Drag(Pose from, Pose to, float way);

    // Plays the closing transition, then destroys the view. Templates call it as "Close".
    virtual void Close();
    void PlayAnimation(std::string_view name = {});

    // If true, its transitions also run while game time is paused.
    bool UsesRealTime = false;

private:
    friend class Canvas;
    friend class canvas::Runtime;
    friend struct canvas::Instance;
    canvas::Instance& OwnInstance() const;
    [[noreturn]] void FailWithout(std::string_view partClass) const;

    Widget root;
    Pose pose = Pose::Away;
    bool isMoving = false;
    int transitionNumber = 0;  // tells whether a callback belongs to an earlier transition
};
