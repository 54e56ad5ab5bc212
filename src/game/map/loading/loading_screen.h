// Covers the game while a map is loaded: clouds close in, and part again. A panel tells of what must be downloaded
// first, and where a load fails it offers the ways on.
#pragma once

#include <vector>

#include "base/tasks/task.h"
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
    void ShowPanel(bool isShown);
    Task<> TellWhy(Scope& question);
    void TryAgain();
    void GoHome();

    Value<float> Progress, Downloaded;
    Value<std::string> DownloadedSize, Trouble;
    Value<bool> HasFailed;
    Widget Clouds, Panel;
    std::vector<Vec2> cloudPlaces;  // as the template has them
    bool isDownloading = false;     // also when that has failed: the player may go on with it
    bool isPanelShown = false;
    Scope motion{"motion"};  // of the screen and its clouds: the latest
    Scope panelMotion{"panel"};
    Scope question{"is the device online"};  // after the latest download that failed
};
