// A page of the home screen. One-time setup belongs in OnLinked.
#pragma once

#include "ui/views/ui_view.h"

struct HomeTarget;

class TabScreen : public UiView {
public:
    // Called each time the page comes to the front. The target says what to show, if anything in particular.
    virtual void OnForeground(const HomeTarget&) {}
};
