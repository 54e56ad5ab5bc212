// Lets players hurry an animation on. While this exists, the next tap anywhere makes game time run faster:
//
//     Task<> Celebrate(Scope& scope) {
//         const TapToHurry hurry;
//         co_await Seconds(3);  // and tweens and animations of templates
//     }
#pragma once

#include "base/tasks/scope.h"

class TapToHurry {
public:
    TapToHurry();
    ~TapToHurry();
    TapToHurry(const TapToHurry&) = delete;
    TapToHurry& operator=(const TapToHurry&) = delete;

private:
    Scope waiting{"tap to hurry"};
};
