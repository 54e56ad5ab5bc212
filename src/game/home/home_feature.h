// The way home, and the screen there: every world as a button.
#pragma once

#include "ecs/feature.h"
#include "ui/screens/main_menu.h"

class Interface;

class HomeFeature : public Feature {
public:
    HomeFeature();
};

struct WorldRow {
    std::string Id, Name, Picture;
    bool IsOpen = false, IsCompleted = false;
};

class HomeScreen : public MainMenuView {
public:
    void Describe(Names& names) override { names("Worlds", Worlds)("Play", &HomeScreen::Play); }

private:
    void OnLinked() override;
    void RoundBegins() override {}  // it goes when a map is there
    void Play(const Act& act);

    List<WorldRow> Worlds;
};

void AddHomeViews(Interface& interface);
