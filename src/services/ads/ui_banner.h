// Room for the banner ad, at the foot of a column: "UiBanner" in its template. It is there while a game is played and
// ads are shown.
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
