// Reserves space for the banner ad at the bottom of a column ("UiBanner" in a template). It is visible while a game is
// active and ads are enabled.
#pragma once

#include "ecs/subscriptions.h"
#include "engine/canvas/view.h"

class UiBanner : public View {
public:
    void OnCreated() override;

private:
    void UpdateVisible();
    void Fit();

    Subscriptions heard;
};
