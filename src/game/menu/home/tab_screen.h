// A page of the home screen. What it needs once it does in OnLinked.
#pragma once

#include "ui/views/ui_view.h"

struct HomeTarget;

class TabScreen : public UiView {
public:
    // Each time it comes to the front. The target is what the player was led to, if anything special.
    virtual void OnForeground(const HomeTarget&) {}
};
