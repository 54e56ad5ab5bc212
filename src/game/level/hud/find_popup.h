// A bubble next to a found item that shows its group's progress. The next touch hides it.
#pragma once

#include "ui/game_ui/game_ui_view.h"

class CollectableGroupProgressPopup : public GameUiView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnDisabled() override;
    void Show(GameEntity found);
    void PointAt(Vec2 thing);
    void Hide();
    void Slide(float alpha, Vec2 from, Vec2 to, double delay);

    Value<std::string> Picture;
    Value<int> Found, Total;
    Value<bool> Complete;
    Widget place, bubble, tip;
    Scope moving{"bubble"};
};
