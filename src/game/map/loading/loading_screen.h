// Covers the game while a map is loaded: clouds close in, and part again. Where a load fails it offers the ways on.
#pragma once

#include <vector>

#include "ui/views/ui_view.h"

class LoadingScreen : public UiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

private:
    void OnLinked() override;
    void Come();
    void Go();
    void MoveClouds(float nearness);
    void TryAgain();
    void GoHome();

    Value<float> Progress;
    Value<bool> HasFailed;
    Widget Clouds;
    std::vector<Vec2> cloudPlaces;  // as the template has them
    Scope motion{"motion"};         // of the screen and its clouds: the latest
};
